// What other programs have on an X11 desktop. The main thread may stand still meanwhile: nothing here waits for the
// toolkit. Elsewhere no program learns of others' windows.
#include <unistd.h>
#include <xcb/xcb.h>

#include <QGuiApplication>
#include <algorithm>
#include <cstdlib>
#include <memory>

#include "vcl/Toolkit.h"

namespace {

xcb_connection_t* Desktop()    // null without one
{
    auto* x11 = qGuiApp ? qGuiApp->nativeInterface<QNativeInterface::QX11Application>() : nullptr;
    return x11 ? x11->connection() : nullptr;
}

xcb_window_t Root(xcb_connection_t* desktop) { return xcb_setup_roots_iterator(xcb_get_setup(desktop)).data->root; }

template <class T>
std::unique_ptr<T, decltype(&std::free)> Own(T* reply)
{
    return {reply, std::free};
}

xcb_atom_t Word(xcb_connection_t* desktop, std::string_view name)
{
    const auto request = xcb_intern_atom(desktop, 0, static_cast<uint16_t>(name.size()), name.data());
    const auto reply = Own(xcb_intern_atom_reply(desktop, request, nullptr));
    return reply ? reply->atom : 0;
}

// Empty also for a window that is gone.
std::vector<uint32_t> Numbers(xcb_connection_t* desktop, xcb_window_t window, xcb_atom_t property)
{
    const auto request = xcb_get_property(desktop, 0, window, property, XCB_ATOM_ANY, 0, 4096);
    const auto reply = Own(xcb_get_property_reply(desktop, request, nullptr));
    if (!reply || reply->format != 32)
        return {};
    const auto* first = static_cast<const uint32_t*>(xcb_get_property_value(reply.get()));
    return {first, first + reply->value_len};
}

// A script's windows are those of the programs that it starts: whatever ours starts has a session of its own.
bool BelongsTo(pid_t owner, pid_t process) { return owner == process || getsid(owner) == process; }

// Of several the one on top; 0 when there is none. Whoever minimises one wants to see what is behind it.
xcb_window_t WindowOf(xcb_connection_t* desktop, pid_t process, const char* windows)
{
    const std::vector<uint32_t> all = Numbers(desktop, Root(desktop), Word(desktop, windows));
    const xcb_atom_t owner = Word(desktop, "_NET_WM_PID"), state = Word(desktop, "_NET_WM_STATE"),
                     minimised = Word(desktop, "_NET_WM_STATE_HIDDEN");
    const auto own = std::find_if(all.rbegin(), all.rend(), [&](xcb_window_t window) {
        const std::vector<uint32_t> id = Numbers(desktop, window, owner);
        return !id.empty() && BelongsTo(static_cast<pid_t>(id[0]), process) &&
               !std::ranges::count(Numbers(desktop, window, state), minimised);
    });
    return own == all.rend() ? 0 : *own;
}

}

void vcl::BringToFront(uint32_t process)
{
    xcb_connection_t* desktop = Desktop();
    if (!desktop || !WindowOf(desktop, getpid(), "_NET_ACTIVE_WINDOW"))
        return;
    const xcb_window_t window = WindowOf(desktop, static_cast<pid_t>(process), "_NET_CLIENT_LIST_STACKING");
    if (!window)
        return;
    xcb_client_message_event_t wish{.response_type = XCB_CLIENT_MESSAGE, .format = 32, .window = window};
    wish.type = Word(desktop, "_NET_ACTIVE_WINDOW");
    wish.data.data32[0] = 2;    // as from a taskbar: a program's own wish may only make the window's entry blink
    xcb_send_event(desktop, 0, Root(desktop), XCB_EVENT_MASK_SUBSTRUCTURE_NOTIFY | XCB_EVENT_MASK_SUBSTRUCTURE_REDIRECT,
                   reinterpret_cast<const char*>(&wish));
    xcb_flush(desktop);
}
