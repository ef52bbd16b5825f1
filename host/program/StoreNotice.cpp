#include "program/StoreNotice.h"

#include "base/UserFolders.h"
#include "core/File.h"
#include "core/LostSettings.h"
#include "core/WaitingFiles.h"
#include "frame/GuestMessages.h"
#include "frame/MainFrame.h"
#include "program/FrameMgr.h"
#include "resources/texts/Notices.h"

#include <set>

namespace
{
std::set<CString> told; // each with the customer's folder: the next one does not know of it
} // namespace

void TellNotStored(TextId name, TextId advice)
{
    if (!GetFrameMgr() || !told.insert(FindPath(GetUserDataFolder()) + CString(name)).second) return;
    GetFrameMgr()->GetNotices().ShowMessagePopup({.source = text::TextNoticeKind, .title = name, .text = advice});
}

void StoreWaiting()
{
    bool isStored = WriteWaitingFiles();
    std::vector<const CWnd*> windows;
    std::ranges::copy(GetFrameMgr()->GetChildren(), std::back_inserter(windows));
    for (int index = 0; const CMainFrame* const frame = GetFrameMgr()->GetMainFrame(index); ++index)
        windows.push_back(frame);
    for (const CWnd* const window : windows)
        SendMessage(window->GetSafeHwnd(), WM_STOREMEANWHILE(isStored));
    if (AreSettingsLost()) TellNotStored(text::SettingsFile);
    else if (isStored) told.clear();
}
