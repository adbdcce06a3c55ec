#include "vcl/Dialogs.h"

#include <QFileDialog>
#include <QLineEdit>
#include <algorithm>

#include "rtl/Files.h"
#include "rtl/Seams.h"
#include "tollib/TxTools.h"
#include "vcl/Forms.h"
#include "vcl/Toolkit.h"

// ---- Files and folders

static bool Run(QFileDialog& dialog, const AnsiString& title, AnsiString& path)
{
    if (!title.IsEmpty())                           // else it has a usual one
        dialog.setWindowTitle(ToQt(title));
    if (!RunDialog(dialog) || dialog.selectedFiles().isEmpty())
        return false;
    path = Files::FromNative(dialog.selectedFiles().first().toStdString());
    return true;
}

static QString StartFrom(const AnsiString& path) { return path.IsEmpty() ? QString() : ToQt(Replace(path, "\\", "/")); }

bool TOpenDialog::Execute()
{
    Application.Start();
    QFileDialog dialog;                             // with a parent, it would give each control there a window of its own
    dialog.setFileMode(QFileDialog::ExistingFile);
    dialog.setOption(QFileDialog::HideNameFilterDetails);
    QStringList filters;
    const QStringList words = ToQt(Filter).split('|');
    for (int i = 0; i + 1 < words.size(); i += 2)
        filters += words[i] + " (" + QString(words[i + 1]).replace(';', ' ').replace("*.*", "*") + ")";
    if (!filters.isEmpty())
        dialog.setNameFilters(filters);
    // Not for a file that has no ending.
    QObject::connect(dialog.findChild<QLineEdit*>(), &QLineEdit::textChanged, [&](const QString& name) {
        dialog.setDefaultSuffix(QFileInfo::exists(dialog.directory().filePath(name)) ? QString() : ToQt(DefaultExt));
    });
    if (const QFileInfo file(StartFrom(FileName)); !FileName.IsEmpty() && file.dir().exists()) {
        dialog.setDirectory(file.absolutePath());
        dialog.selectFile(file.filePath());
    }
    return Run(dialog, Title, FileName);
}

bool TMFolderDialog::Execute()
{
    Application.Start();
    QFileDialog dialog;
    dialog.setFileMode(QFileDialog::Directory);
    dialog.setOption(QFileDialog::ShowDirsOnly);
    dialog.setDirectory(Files::FolderExists(Folder) ? StartFrom(Folder) : QDir::homePath());
    return Run(dialog, Title, Folder);
}

// ---- Errors

constexpr size_t remembered = 50;

void TMExceptionDialog::SetUsed(bool used)
{
    if (used == FUsed)
        return;
    FUsed = used;
    if (used)
        Seams::ShowException = [this](const Exception& error) {
            const bool canOpen = OnMainThread() && Application.GetHasScreen();
            if (canOpen)
                Show(error);
            return canOpen;
        };
    else
        Seams::ShowException = nullptr;
}

TMExceptionDialog::TError TMExceptionDialog::Describe(const Exception& error)
{
    const auto* known = dynamic_cast<const EMException*>(&error);
    if (!known)
        return {"Błąd", error.GetMessage(), "", 0};
    AnsiString details = known->MacCode();
    const auto add = [&details](const AnsiString& text) {
        if (!details.IsEmpty() && !text.IsEmpty())
            details += "\r\n";
        details += text;
    };
    add(known->MacDescription());
    if (const Exception* cause = known->GetCause()) {
        const TError inner = Describe(*cause);
        add(AnsiString("Przyczyna: ") + inner.Message);
        add(inner.Details);
    }
    return {known->MacTitle(), known->MacMessage(), details, known->MacIcon()};
}

void TMExceptionDialog::Show(const Exception& error)
{
    const TError described = Describe(error);
    if (Join(described))
        return;
    Remember(described);
    const TSubstitute shown(FShown, FCount), below(FBelow, Application.GetModalFormCount());
    const TForm* form = Application.GetActiveForm();
    if (form && form->GetRolledUp())                // in a corner
        form = nullptr;
    int x = form ? form->GetLeft() + form->GetWidth() / 2 : Screen::GetWidth() / 2;
    int y = form ? form->GetTop() + form->GetHeight() / 2 : Screen::GetHeight() / 2;
    bool show = true;
    if (OnDlgShow)
        OnDlgShow(this, x, y, dynamic_cast<const EMException*>(&error), show);
    if (show)
        TxTools::MsgBox(described.Message, described.Caption, 0x10);
}

// What another window over the error's reports, such as the lock screen, is shown over that one.
bool TMExceptionDialog::Join(const TError& error)
{
    if (!FShown || Application.GetModalFormCount() > FBelow + 1)
        return false;
    const auto last = FErrors.begin() + std::min<int>(GetLater() + 1, static_cast<int>(FErrors.size()));
    if (std::find(FErrors.begin(), last, error) == last) {     // else it would soon push out all others
        Remember(error);
        if (OnJoined)
            OnJoined(this);
    }
    return true;
}

void TMExceptionDialog::Remember(const TError& error)
{
    FCount++;
    FErrors.push_front(error);
    if (FErrors.size() > remembered)                // the one in the window stays, as the last
        FErrors.erase(FErrors.end() - (GetLater() < static_cast<int>(remembered) ? 1 : 2));
}

void TMExceptionDialog::ShowSingleError(int& position, AnsiString& caption, AnsiString& message, AnsiString& details,
                                        int& flags) const
{
    const int count = static_cast<int>(FErrors.size());
    flags = 0;
    if (count == 0)
        return;
    const int place = std::clamp(position + GetLater(), 0, count - 1);
    position = place - GetLater();
    const TError& error = FErrors[static_cast<size_t>(place)];
    caption = error.Caption;
    message = error.Message;
    details = error.Details;
    flags = error.Icon | (place + 1 < count ? HasEarlier : 0) | (place > 0 ? HasLater : 0);
}
