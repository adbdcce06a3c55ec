#include "rtl/Autostart.h"

#include <cerrno>
#include <filesystem>
#include <fstream>
#include <sstream>
#include <sys/stat.h>
#include <unistd.h>

#include "rtl/Exceptions.h"
#include "rtl/Files.h"
#include "rtl/FreshFile.h"
#include "rtl/Seams.h"

namespace {

constexpr char call[] = "WriteFile";

// A word of the Exec line: quoted, and then written as every text of the file is.
std::string Word(const std::string& text)
{
    std::string word = "\"";
    for (const char c : text) {
        if (c == '\\')
            word += "\\\\\\";
        else if (c == '"' || c == '`' || c == '$')
            word += "\\\\";
        else if (c == '%')
            word += '%';
        word += c;
    }
    return word + '"';
}

std::string Contents(const std::string& file)
{
    std::stringstream text;
    text << std::ifstream(file).rdbuf();
    return text.str();
}

}

void rtl::Autostart::Set(const AnsiString& name, const AnsiString& title, const AnsiString& program)
{
    const std::string folder = Seams::AutostartFolder.empty() ? "/etc/xdg/autostart" : Seams::AutostartFolder;
    const std::string file = folder + "/" + name.Utf8() + ".desktop";
    if (program.IsEmpty()) {
        if (unlink(file.c_str()) != 0 && errno != ENOENT)
            EMWin32LastError::Generate(call);
        return;
    }
    const std::string entry = "[Desktop Entry]\nType=Application\nName=" + title.Utf8() +
                              "\nExec=" + Word(Files::Native(program)) + "\n";
    if (Contents(file) == entry)
        return;
    std::error_code ignored;    // the new file then tells the reason
    std::filesystem::create_directories(folder, ignored);
    const TFreshFile fresh(file);
    if (fresh.Descriptor < 0 || fchmod(fresh.Descriptor, 0644) != 0 ||
        !WriteAll(fresh.Descriptor, entry) || rename(fresh.Path.c_str(), file.c_str()) != 0)
        EMWin32LastError::Generate(call);
}
