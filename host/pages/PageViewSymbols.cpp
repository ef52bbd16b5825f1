// How a symbol or a list spreads: to the active pane, to the panes of its group, and to the other pages. Whoever is
// told may change or close the page in turn, so nothing is relied on across a send but the frames' objects.
#include "pages/PageViewWnd.h"

#include "frame/LinkOpener.h"
#include "frame/MainFrame.h"
#include "menus/MenuConfig.h"
#include "model/Page.h"
#include "pages/Doc.h"
#include "pages/LinkQuery.h"
#include "pages/PageRules.h"
#include "pages/PageSplitWnd.h"
#include "panes/ListSort.h"
#include "panes/PaneFrame.h"
#include "program/FrameMgr.h"
#include "symbols/StockList.h"
#include "symbols/StockMgr.h"

// A pane that is told a symbol may announce it as if the customer had picked it there. That echo goes nowhere.
class CPageViewWnd::CSpreading
{
public:
    // Scopes may nest, as when OnSetSymbol calls SyncAllPages. Each one puts back the value it
    // found, so the inner one leaves the flag true and only the outermost clears it.
    explicit CSpreading(CPageViewWnd& view) : view_(&view), wasSpreading_(std::exchange(view.isSpreadingSymbol_, true))
    {
    }
    ~CSpreading()
    {
        // The page may have been closed by a send within the scope; the WndPtr is then empty and
        // there is no flag to put back.
        if (view_) view_->isSpreadingSymbol_ = wasSpreading_;
    }
    CSpreading(const CSpreading&) = delete;
    CSpreading& operator=(const CSpreading&) = delete;

private:
    const WndPtr<CPageViewWnd> view_;
    const bool wasSpreading_;
};

namespace
{
const CPageSplitWnd* GetSplitWndOf(const CPaneWnd& pane)
{
    // Null for a pane without a frame or with a frame that sits in some other window. Callers use
    // this to work on the sender's own page, which need not be the one shown.
    const CPaneFrame* const frame = pane.GetPaneFrame();
    return frame ? dynamic_cast<const CPageSplitWnd*>(frame->GetParent()) : nullptr;
}

// The sender only names who is left out; he may be gone.
void SendSymbolToGroup(const CPageSplitWnd& split, int group, const CString& symbol, const CPaneWnd* sender)
{
    // Unlinked panes all carry kNoSync, but that does not make them a group.
    if (group == kNoSync) return;
    for (CPaneFrame* const frame : split.GetFrames())
        frame->SendSymbolToModes(symbol, sender, group);
}

CString GetFirstSymbol(CListID list)
{
    // Empty if the list cannot be made; OnSetSymbolList then leaves the symbols as they are.
    const std::shared_ptr<CStockList> members = GetStockMgr()->CreateList(list);
    return members ? members->GetSymbolID(0) : CString();
}

// The ticks of one symbol name the members of such a list, and a chart stays with that symbol.
bool StaysWithItsSymbol(const CPaneWnd& pane, const CListID& list)
{
    const int kind = pane.GetPaneModeKind();
    return list.GetType() == kListSpecial && (kind == pane::Tick || kind == pane::KChart);
}

// A pane without lists gets the first symbol of each.
bool KeepsItsList(const CPaneWnd& pane, const CListID& offered)
{
    // False for a pane that already has the offered list, so OnSetSymbolList goes on and turns to
    // its first symbol even if the pane did not take the list.
    const CModeData* const settings = pane.GetCurrentModeData();
    return settings && settings->GetListID() && *settings->GetListID() != offered;
}

// For a page that has no windows yet.
void StoreInActiveGroup(const PageData& page, const CString& symbol, const CListID* list)
{
    const int group = page.GetPagePaneInfo(page.activePane)->syncID;
    for (const Owned<PagePane>& place : page.panes) {
        for (const Owned<CPaneDescriptor>& tab : place->tabs) {
            CModeData* const settings = tab->GetCurrentModeData();
            // A tab whose symbol is locked gets neither the symbol nor the list.
            if (tab->syncID != group || !settings || settings->IsSymbolLocked()) continue;
            if (list && settings->UsesSymbolList()) settings->SetListID(*list);
            settings->SetSymbol(symbol, CModeData::Symbol::TakeAsIs);
        }
    }
}
} // namespace

void CPageViewWnd::HandleSymbols()
{
    On(WM_SETSYMBOL, &CPageViewWnd::OnSetSymbol);
    On(WM_SETSYMBOLLIST, &CPageViewWnd::OnSetSymbolList);
    On(WM_PAGESYMBOL, &CPageViewWnd::OnPageSymbol);
    On(WM_SORTCOLUMN, &CPageViewWnd::ApplySortColumn);
}

CString CPageViewWnd::GetSymbolText() const
{
    const CPaneWnd* const pane = GetActivePaneWnd();
    return pane ? pane->GetSymbolId() : CString();
}

CString CPageViewWnd::GetSymbolListText() const
{
    // Empty without an active pane, settings or a list; OpenSymbolUrl then makes its link from the
    // symbol alone.
    const CPaneWnd* const pane = GetActivePaneWnd();
    const CModeData* const settings = pane ? pane->GetCurrentModeData() : nullptr;
    return settings && settings->GetListID() ? settings->GetListID()->ToString() : CString();
}

bool CPageViewWnd::CanAcceptSymbol(const CString& symbol) const
{
    const CPaneWnd* const pane = GetActivePaneWnd();
    return pane && pane->CanTakeSymbol(symbol);
}

// On a page that is made for one kind of symbol, another kind leads to its own page. The list goes along.
bool CPageViewWnd::OpenSymbolUrl(const CString& symbol, const CString& list)
{
    CMainFrame* const main = GetMainFrame();
    const CkyDoc* const document = GetDocument();
    // True is returned only once a link has been posted, and the callers then stop, as the other
    // page takes over. In all other cases the symbol is for this page to show.
    if (!main || !document || symbol.empty() || !CanAcceptSymbol(symbol)) return false;
    const CPageMap& pages = main->GetFrameManager().GetMenuConfig().GetPageMap();
    if (!pages.IsSpecialPage(document->GetLinkPath())) return false;
    // Symbol X with list L goes out as "X|L".
    const CString link = pages.GetSymbolTrendLink(list.empty() ? symbol : symbol + "|" + list);
    // A link back to this same page is not followed. The "?" ends the path, so "tick?" is not
    // found in "ticks?x" and a longer path does not count as this one.
    if (link.empty() || link.find(document->GetLinkPath() + "?") != CString::npos) return false;
    main->GetLinks().PostLink(link);
    return true;
}

bool CPageViewWnd::OnSetSymbol(const CString& lent)
{
    const CString symbol = lent; // it may be the very text that a pane is about to replace
    CPaneFrame* const frame = GetActivePaneFrame();
    // Held by a WndPtr because the pane may be destroyed by the send below; it is tested again
    // before the group is told.
    const WndPtr<CPaneWnd> pane(GetActivePaneWnd());
    if (!pane || OpenSymbolUrl(symbol, GetSymbolListText())) return false;
    // Set before the first send, so that LinkSymbol and PublishSymbol, if a pane calls them in
    // answer, return at once.
    const CSpreading spreading(*this);
    SendMessage(pane->GetSafeHwnd(), WM_SETSYMBOL(symbol));
    // The focus moves only while this page is in the active child and accepts input, so a symbol
    // set from elsewhere does not pull it away.
    if (IsInActiveChild() && IsWindowEnabled()) frame->SetFocus();
    SyncAllPages(symbol, nullptr);
    if (frame->IsMultiSync()) frame->SyncCurrentSymbol();
    else frame->RefreshTitles();
    if (pane) SyncPagePanes(*pane, symbol);
    return true;
}

bool CPageViewWnd::OnSetSymbolList(const CListID& lent)
{
    const CListID list = lent;
    if (shown_) CPageRules(*shown_).ApplyList(list);
    CPaneFrame* const frame = GetActivePaneFrame();
    const WndPtr<CPaneWnd> pane(GetActivePaneWnd());
    if (!pane) return false;
    const CSpreading spreading(*this);
    const bool isTaken = SendMessage(pane->GetSafeHwnd(), WM_SETSYMBOLLIST(list));
    // A pane that has list A and refuses B ends it here. One without a list, or already with B,
    // goes on to the first symbol of B.
    if (!isTaken && pane && KeepsItsList(*pane, list)) return false;

    const CString first = GetFirstSymbol(list);
    // True even if the pane refused the list, since the page being opened takes it along with the
    // symbol.
    if (OpenSymbolUrl(first, list.ToString())) return true;
    // Worked out once, before the next sends, and used again at the end so that the group turns
    // only if the pane itself was turned.
    const bool turns = pane && !first.empty() && !StaysWithItsSymbol(*pane, list);
    if (turns) {
        SendMessage(pane->GetSafeHwnd(), WM_SETSYMBOL(first));
        SyncAllPages(first, &list);
    }
    if (frame->IsMultiSync()) frame->SyncLists();
    else frame->RefreshTitles();
    // The group must have the list before it can find the symbol in it.
    const CModeData* const settings = pane ? pane->GetCurrentModeData() : nullptr;
    // The pane's own list is passed on, as read after the sends, which need not be the one
    // offered.
    if (settings && settings->GetListID()) LinkSymbolList(*pane, *settings->GetListID());
    if (turns && pane) SyncPagePanes(*pane, first);
    return isTaken;
}

void CPageViewWnd::ApplySortColumn(const ListSort& sort)
{
    if (shown_) CPageRules(*shown_).ApplySort(sort);
}

void CPageViewWnd::OnPageSymbol(const CString& lent, PageSymbol use)
{
    // Copied for the same reason as in OnSetSymbol: the text may belong to a pane that is about to
    // change it.
    const CString symbol = lent;
    const CSpreading spreading(*this);
    for (CPaneFrame* const frame : GetPaneFrames()) {
        if (use == PageSymbol::Show) {
            frame->SendSymbolToModes(symbol);
            continue;
        }
        // The tab count is read anew on each pass, since a pane that is told something may change
        // its frame.
        for (int tab = 0; tab < frame->GetTabCount(); ++tab) {
            const CPaneWnd& pane = *frame->GetPane(tab);
            // Hidden tabs are told only in a frame that keeps all its tabs together; a pane that
            // is not ready is left out in either case.
            const bool listens = pane.IsReady() && (pane.IsCurrentPane() || frame->IsMultiSync());
            if (listens) SendMessage(pane.GetSafeHwnd(), WM_PAGESYMBOL(symbol, use));
        }
        frame->RefreshTitles();
    }
}

void CPageViewWnd::LinkSymbol(CPaneWnd& sender, const SymbolLink& link)
{
    const CPaneWnd* const active = GetActivePaneWnd();
    // Only a pane on the shown page may lead the others, and not while a symbol is already being
    // spread.
    if (link.symbol.empty() || !active || isSpreadingSymbol_ || GetSplitWndOf(sender) != shown_) return;
    // An alias replaces the symbol for the input and the panes, while the page's rules below still
    // get the symbol itself.
    const CString symbol = link.alias.empty() ? link.symbol : link.alias;
    const int kind = active->GetPaneModeKind();
    // Kind and group are read before the rules are applied, because their sends may change the
    // active pane; after that, active serves only to be compared with the sender.
    const int group = active->GetPaneDescriptor()->syncID;
    const CSpreading spreading(*this);
    const CPageSplitWnd& split = *shown_;
    if (kind == pane::Quote || kind == pane::QuickReport) CPageRules(split).ApplySymbol(link.symbol);

    CMainFrame* const main = GetMainFrame();
    if (!main) return;
    if (IsInActiveChild()) main->GetSymbolInput().ShowSymbol(symbol);
    // A symbol that is to be opened goes to the input alone; no pane of this page turns.
    if (link.opens) {
        main->GetSymbolInput().OpenSymbol(symbol);
        return;
    }
    // The active pane's group counts here, not the sender's. If the active pane is in group 2, a
    // click in any other pane turns group 2, provided the active pane can take the symbol. If it
    // is unlinked, its own frame gets the symbol directly and the group send does nothing.
    const bool isFromActive = &sender == active;
    if (!isFromActive && !CanAcceptSymbol(symbol)) return;
    if (!isFromActive && group == kNoSync) GetActivePaneFrame()->SendSymbolToModes(symbol, &sender);
    SendSymbolToGroup(split, group, symbol, &sender);
}

void CPageViewWnd::PublishSymbol(CPaneWnd& sender, const CString& lent)
{
    const CString symbol = lent;
    if (isSpreadingSymbol_ || symbol.empty()) return;
    const CSpreading spreading(*this);
    // Asked before the panes are told, as a send may make another pane active. Only the active
    // pane's symbol goes on to the other pages; any sender's goes to its own page.
    const bool isActive = &sender == GetActivePaneWnd();
    SyncPagePanes(sender, symbol);
    if (isActive) SyncAllPages(symbol, nullptr);
}

void CPageViewWnd::LinkSymbolList(CPaneWnd& sender, const CListID& lent)
{
    const CListID list = lent;
    const CPageSplitWnd* const split = GetSplitWndOf(sender);
    const int group = split ? sender.GetPaneDescriptor()->syncID : kNoSync;
    if (group == kNoSync) return;
    for (CPaneFrame* const frame : split->GetFrames()) {
        // Only the current tab of each frame is considered; the sender and panes of other groups
        // are passed over.
        CPaneWnd* const pane = frame->GetCurrentPaneWnd();
        if (!pane || pane == &sender || pane->GetPaneDescriptor()->syncID != group) continue;
        pane->GiveList(list);
        frame->RefreshTitles();
    }
}

void CPageViewWnd::ShowSameAs(CPaneFrame& frame, const CModeData& settings)
{
    const CSpreading spreading(*this); // with its new list a pane announces that list's first symbol
    // The list is given before the symbol, so the symbol set below prevails over the first one of
    // the list. Without a list the loop does not run.
    for (int tab = 0; settings.GetListID() && tab < frame.GetTabCount(); ++tab) {
        CPaneWnd& pane = *frame.GetPane(tab);
        if (pane.IsCurrentPane() || frame.IsMultiSync()) pane.GiveList(*settings.GetListID());
    }
    CString symbol;
    if (settings.GetLinkSymbol(symbol) && !symbol.empty()) frame.SendSymbolToModes(symbol);
    frame.RefreshTitles();
}

// Within the sender's page, by its rules and by the sender's group.
void CPageViewWnd::SyncPagePanes(const CPaneWnd& sender, const CString& symbol)
{
    const CPageSplitWnd* const split = GetSplitWndOf(sender);
    if (!split) return;
    // Read before the rules are applied, as their sends may remove the sender. Afterwards only its
    // address is used, to leave it out.
    const int group = sender.GetPaneDescriptor()->syncID;
    CPageRules(*split).ApplySymbol(symbol);
    SendSymbolToGroup(*split, group, symbol, &sender);
}

void CPageViewWnd::SyncAllPages(const CString& symbol, const CListID* list)
{
    if (!model_->syncSymbol || symbol.empty()) return;
    model_->symbol = symbol;
    const CSpreading spreading(*this);
    // A send may close this page or change its set, so the window and the page count are checked
    // again on every pass.
    for (int index = 0; GetSafeHwnd() && index < GetPageCount(); ++index) {
        if (index == model_->current) continue;
        const PageData& page = *model_->GetPage(index);
        const std::optional<CListID> components = FindComponentList(page, symbol);
        // A component list found for this page and symbol goes before the list handed in; with
        // neither, the pointer is null and the page keeps its list.
        const CListID* const pageList = components ? &*components : list;
        // Pages with windows are told through their panes; for the others the settings are
        // changed, to be used once they are shown.
        if (const CPageSplitWnd* const split = FindSplitWnd(&page)) SyncShownPage(*split, symbol, pageList);
        else StoreInActiveGroup(page, symbol, pageList);
    }
}

void CPageViewWnd::SyncShownPage(const CPageSplitWnd& split, const CString& symbol, const CListID* list)
{
    CPaneFrame* const frame = split.GetActiveFrame();
    // Giving the list or the symbol may destroy the pane, so it is tested before each further use,
    // while the frame is used on.
    const WndPtr<CPaneWnd> pane(frame ? frame->GetCurrentPaneWnd() : nullptr);
    if (!pane) return;
    if (list) pane->GiveList(*list);
    // The group must have the list before it can find the symbol in it.
    if (list && pane) LinkSymbolList(*pane, *list);
    frame->SendSymbolToModes(symbol);
    if (pane) SyncPagePanes(*pane, symbol);
}
