/*
 * Writes an article to a file and passes it to the desktop's mail program on a thread of its own,
 * so the window isn't held up. Failure comes back to the window as a posted message.
 */
#include "news/article/ArticleMail.h"

#include "core/File.h"
#include "core/Process.h"
#include "core/Thread.h"
#include "resources/texts/News.h"
#include "ui/MessageBox.h"
#include "ui/Wnd.h"

#include <thread>

namespace
{
constexpr const char* kFolder = "Mail"; // the customer's alone

// A mail program reads the file when it likes: it stays for a day.
void DeleteOldMails()
{
    constexpr std::int64_t kDay = 24 * 60 * 60;
    const std::int64_t now = CTime::GetCurrentTime().GetTime();
    for (const FileInfo& mail : ListFiles(Format("%s\\*", kFolder)))
        if (mail.isFolder && now - mail.changed.GetTime() > kDay) DeleteFolder(Format("%s\\%s", kFolder, mail.name));
}
} // namespace

void MailArticle(const CWnd& sender, const CString& title, const CString& article)
{
    DeleteOldMails();
    // The tick count gives each mail a folder of its own, so a file still being read isn't
    // replaced by the next one.
    const CString file = Format("%s\\%d\\test.htm", kFolder, GetTickCount());
    const CString page =
        R"(<html><head><meta charset="utf-8"></head><body>)" + article + "</body></html>";
    // The thread may outlive the window object, so it gets the handle and copies of the texts,
    // never the reference.
    const HWND window = sender.GetSafeHwnd();
    if (!ReplaceFile(file, page)) return PostMessage(window, WM_MAILFAILED());
    std::thread([window, title, path = FindPath(file)] {
        if (RunProgram("xdg-email", {"--utf8", "--subject", title, "--attach", path}) != 0)
            PostMessage(window, WM_MAILFAILED());
    }).detach();
}

void TellMailFailed(CWnd& sender) { ShowMessage(&sender, text::NoMailProgram, MB_ICONEXCLAMATION); }
