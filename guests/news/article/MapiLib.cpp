/*
 * Hands an article to the desktop's mail program as an attached file. SendArticle wraps it in a
 * page, AttachFile writes that to disk, and SendMail starts the program on a thread of its own. A
 * failure comes back as a posted message, which OnFailed shows.
 */
#include "news/article/MapiLib.h"

#include "core/File.h"
#include "core/Process.h"
#include "core/Thread.h"
#include "resources/texts/News.h"
#include "resources/texts/Services.h"
#include "ui/MessageBox.h"

#include <thread>

namespace
{
constexpr Message<void()> WM_MAILFAILED{0x613};
constexpr const char* kFolder = "Mail"; // the customer's alone

// A mail program reads the file when it likes: it stays for a day.
void DeleteOldMails()
{
    constexpr std::int64_t kDay = 24 * 60 * 60;
    const std::int64_t now = CTime::GetCurrentTime().GetTime();
    // Both times are in seconds: a folder last changed 86,401 seconds ago goes, one of 86,400
    // stays.
    for (const FileInfo& mail : ListFiles(Format("%s\\*", kFolder)))
        if (mail.isFolder && now - mail.changed.GetTime() > kDay) DeleteFolder(Format("%s\\%s", kFolder, mail.name));
}
} // namespace

bool CMapiMailMessage::AttachFile(const CString& name, const CString& content)
{
    DeleteOldMails();
    // The tick count names a folder for the mail, so the attachment itself can keep a plain name.
    const CString file = Format("%s\\%d\\%s", kFolder, GetTickCount(), name);
    if (!ReplaceFile(file, content)) return false;
    attachment_ = FindPath(file);
    return true;
}

CMapiLib::CMapiLib() { On(WM_MAILFAILED, &CMapiLib::OnFailed); }
CMapiLib::~CMapiLib() { DestroyWindow(); }

bool CMapiLib::Create(CWnd& parent) { return CWnd::Create({.parent = &parent, .style = WS_CHILD}); }

// The mail program may take its time to start.
void CMapiLib::SendMail(const CMapiMailMessage& message)
{
    // The thread is detached and may outlive this object, so it holds copies of the handle and the
    // message. Posting brings the failure to the window's thread, where a message box can be
    // shown.
    std::thread([window = GetSafeHwnd(), message] {
        const std::vector<CString> arguments{"--utf8", "--subject", message.subject_, "--attach", message.attachment_};
        if (RunProgram("xdg-email", arguments) != 0) PostMessage(window, WM_MAILFAILED());
    }).detach();
}

void CMapiLib::SendArticle(const CString& title, const CString& article)
{
    CMapiMailMessage message;
    message.SetSubject(Trim(title));
    // The file is read outside the program, so it has to name its encoding itself.
    const CString page = R"(<html><head><meta charset="utf-8"></head><body>)" + article + "</body></html>";
    const CString name = "test.htm";
    if (message.AttachFile(name, page)) SendMail(message);
    else ShowMessage(GetParent(), Format(text::NotSaved, name), MB_ICONEXCLAMATION);
}

void CMapiLib::OnFailed() { ShowMessage(GetParent(), text::NoMailProgram, MB_ICONEXCLAMATION); }
