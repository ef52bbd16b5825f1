#include "frame/AutoPlay.h"

#include "base/Placeholders.h"
#include "base/UserFolders.h"
#include "core/File.h"
#include "frame/AutoPlayDlg.h"
#include "frame/LinkOpener.h"
#include "frame/MainFrame.h"
#include "frame/Workspaces.h"
#include "kyTrade/OrderForm.h"
#include "kyUtil/DialogGuard.h"
#include "menus/MainMenus.h"
#include "pages/ChildViewWnd.h"
#include "pages/Doc.h"
#include "pages/DocumentMessages.h"
#include "pages/PageFiles.h"
#include "panes/SymbolCause.h"
#include "panes/Turning.h"
#include "program/StoreNotice.h"
#include "resources/commands/Pages.h"
#include "resources/texts/Pages.h"
#include "resources/texts/Services.h"
#include "resources/texts/Settings.h"
#include "ui/Around.h"
#include "ui/MessageBox.h"

namespace
{
void CollectPageFiles(const CString& folder, std::vector<CAutoPlayList::Entry>& pages)
{
    for (const FileInfo& file : ListFiles(folder + "\\*." + CString(text::PageExtension))) {
        const CString link = CollapsePlaceholders(kNewPageLink + folder + "\\" + file.name);
        if (!file.isFolder) pages.push_back({link, GetFileTitle(file.name)});
    }
    for (const FileInfo& below : ListFiles(folder + "\\*.*"))
        if (below.isFolder) CollectPageFiles(folder + "\\" + below.name, pages);
}
} // namespace

CAutoPlay::CAutoPlay(CMainFrame& frame) : frame_(frame)
{
    On(cmd::AutoPlay, &CAutoPlay::SetUp).Checked(&CAutoPlay::IsPlaying);
    On(WM_PAGERENAMED, &CAutoPlay::OnPageRenamed);
    On(WM_PAGESHOWN, &CAutoPlay::OnPageShown);
}

void CAutoPlay::SetUp()
{
    CSingleDBChecker guard;
    if (!guard.Check(&frame_)) return;
    const CString folder = GetUserDataFolder();
    CAutoPlayDlg dialog(&frame_, FindPages(), CAutoPlayList::Load(folder));
    if (dialog.DoModal() != DialogResult::Ok) return;
    if (!dialog.GetList().Save(folder))
        ShowMessage(&frame_, Format(text::NotSaved, CString(text::PageSettings)), MB_ICONEXCLAMATION);
    if (frame_.GetSafeHwnd() && frame_.IsLoggedIn()) StartAutoPlay(dialog.GetList());
}

// Those of the menus, then his own.
std::vector<CAutoPlayList::Entry> CAutoPlay::FindPages() const
{
    std::vector<CAutoPlayList::Entry> pages;
    for (const TitledLink& each : frame_.GetMenus().GetPages())
        pages.push_back({each.link, each.title});
    CollectPageFiles(GetUserPageFolder(), pages);
    return pages;
}

void CAutoPlay::StartAutoPlay(CAutoPlayList list)
{
    constexpr int kSecond = 1'000;
    StopAutoPlay();
    list_ = std::move(list);
    if (list_.entries.empty()) return;
    next_ = 0;
    clock_.Start(kSecond / kTicksPerSecond);
    ShowNextPage();
}

// A dialog may be about the page that is shown, and in the mini mode nobody sees one.
void CAutoPlay::AutoPlayTick()
{
    if (!frame_.IsWindowVisible() || !frame_.IsWindowEnabled() ||
        frame_.GetWindowPlacement().state == ShowState::Minimized)
        return StopAutoPlay();
    CWnd* const page = frame_.GetWorkspaces().GetActiveContent();
    if ((!page || MayChangeByItself(*page)) && --ticksLeft_ <= 0) ShowNextPage();
}

// Nobody may be there to close a message: a page that does not open gives its turn to the next one.
void CAutoPlay::ShowNextPage()
{
    const CSymbolChange change(SymbolCause::Automatic);
    const CAutoPlayList::Entry entry = list_.entries[next_];
    next_ = (next_ + 1) % list_.entries.size();
    isTurning_ = true;
    const bool isShown = frame_.GetLinks().OpenDocumentLink(ExpandPlaceholders(entry.link), kOpenUnasked);
    isTurning_ = false;
    ticksLeft_ = (isShown ? entry.seconds : 1) * kTicksPerSecond;
}

// He has opened a page himself, perhaps by a click on a stock, and wants to read it.
void CAutoPlay::OnPageShown()
{
    if (!isTurning_) StopAutoPlay();
}

void CAutoPlay::OnPageRenamed(const CString& from, const CString& to)
{
    const auto follow = [&](CAutoPlayList& list) {
        bool isChanged = false;
        for (CAutoPlayList::Entry& entry : list.entries) {
            if (!FollowRename(entry.link, from, to)) continue;
            entry.title = FollowTitle(entry.title, from, to);
            isChanged = true;
        }
        return isChanged;
    };
    follow(list_);
    CAutoPlayList stored = CAutoPlayList::Load(GetUserDataFolder());
    if (follow(stored) && !stored.Save(GetUserDataFolder())) TellNotStored(text::PageSettings);
}

// Escape has a command that ends it, and must not go back as well. F6 only switches the order bar. The next page would
// take an order that he begins with it, or the keyboard from that.
void CAutoPlay::OnInput(const Msg& msg)
{
    constexpr int kF6 = VK_F1 + 5;
    const auto* const pressed = msg.Get(WM_KEYDOWN);
    const int key = pressed ? std::get<Key>(*pressed).code : 0;
    if (msg.Get(WM_RBUTTONDOWN) || (pressed && key != kF6 && key != VK_ESCAPE) ||
        (msg.Get(WM_LBUTTONDOWN) && FindAround<CMiniTradeBase>(FromHandle(msg.window))))
        StopAutoPlay();
}
