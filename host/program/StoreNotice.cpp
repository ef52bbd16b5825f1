#include "program/StoreNotice.h"

#include "base/UserFolders.h"
#include "core/File.h"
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
    GetFrameMgr()->GetNotices().Show(PushedMessage{.source = text::TextNoticeKind, .title = name, .text = advice});
}

void StoreWaiting()
{
    bool isStored = WriteWaitingFiles();
    std::vector<HWND> windows;
    for (const CWnd* const child : GetFrameMgr()->GetChildren())
        windows.push_back(child->GetSafeHwnd());
    for (int index = 0; const CMainFrame* const frame = GetFrameMgr()->GetMainFrame(index); ++index)
        windows.push_back(frame->GetSafeHwnd());
    for (const HWND window : windows)
        SendMessage(window, WM_STOREMEANWHILE(isStored));
    if (GetFrameMgr()->GetMainFrameCount() > 0 && !GetFrameMgr()->IsClosingAll()) GetFrameMgr()->StoreOpenFrames();
    if (!WriteWaitingSettings()) TellNotStored(text::SettingsFile);
    else if (isStored) told.clear();
}
