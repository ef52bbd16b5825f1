#include "program/StoreNotice.h"

#include "KYSProxy/KYSProxy.h"
#include "base/UserFolders.h"
#include "core/File.h"
#include "core/Thread.h"
#include "frame/GuestMessages.h"
#include "frame/MainFrame.h"
#include "program/FrameMgr.h"
#include "resources/texts/Notices.h"
#include "resources/texts/Services.h"
#include "resources/texts/Settings.h"
#include "symbols/RecentSymbols.h"
#include "symbols/StockMgr.h"

#include <set>

namespace
{
constexpr Message<void(CString path, TextId name)> WM_STOREFILE{0x78D};

std::set<CString> told; // each with the customer's folder: the next one does not know of it

class CStoring : public CProgramPart
{
public:
    explicit CStoring(CFrameMgr&) { On(WM_STOREFILE, &CStoring::Store); }

private:
    // Comes again when the disk has answered.
    void Store(const CString& path, TextId name)
    {
        const auto again = [path, name, window = GetFrameMgr()->GetSafeHwnd()] {
            PostMessage(window, WM_STOREFILE(path, name));
        };
        if (!WriteWaitingFileBeside(path, again).value_or(true)) TellNotStored(name);
    }
};
const ProgramPart<CStoring> record;
} // namespace

void TellNotStored(TextId name)
{
    if (!GetFrameMgr() || !told.insert(GetWritableFolder() + GetUserDataFolder() + CString(name)).second) return;
    GetFrameMgr()->GetNotices().Show(
        PushedMessage{.source = text::TextNoticeKind, .title = name, .text = Format(text::SavedLater, CString(name))});
}

// The end of the program writes what the message has not come to.
void StoreSoon(const CString& path, TextId name)
{
    PostMessage(GetFrameMgr()->GetSafeHwnd(), WM_STOREFILE(path, name));
}

FileStorer StoreMeanwhile(TextId name)
{
    return [name](const CString& path) {
        StoreSoon(path, name);
        return true;
    };
}

void StoreWaiting()
{
    if (IsWorkingBeside()) return; // a slow disk would hold him up until then; the next minute will do
    bool isStored = WriteWaitingFiles();
    std::vector<HWND> windows;
    for (const CWnd* const child : GetFrameMgr()->GetChildren())
        windows.push_back(child->GetSafeHwnd());
    for (int index = 0; const CMainFrame* const frame = GetFrameMgr()->GetMainFrame(index); ++index)
        windows.push_back(frame->GetSafeHwnd());
    for (const HWND window : windows) {
        SendMessage(window, WM_STOREMEANWHILE(isStored));
        SendMessageToDescendants(window, WM_STOREMEANWHILE(isStored));
    }
    if (GetFrameMgr()->GetMainFrameCount() > 0 && !GetFrameMgr()->IsClosingAll()) GetFrameMgr()->StoreOpenFrames();
    GetRecentSymbols().Save();
    if (!WriteWaitingSettings()) TellNotStored(text::SettingsFile);
    else if (isStored) told.clear();
    if (KYSGetConnState() == ConnectState::LoggedIn) GetStockMgr()->TellFileTroubles();
}
