// Which symbols the places of a split page show.
#include "model/Page.h"
#include "panes/PaneFrame.h"
#include "resources/texts/Split.h"
#include "symbols/StockMgr.h"
#include "tick/pane/TickPaneWnd.h"
#include "tick/split/SplitPageView.h"

void CSplitPageView::ReloadWatchList()
{
    // Parsing starts from the default list, and the text that CListID makes of the result goes
    // back into the parameters, so what is saved later is in its form. TurnPage and Rebuild call
    // this first because both depend on list_.
    CListID list(kListDefault, {});
    list.FromString(parameters_.watchListID);
    list_ = GetStockMgr()->CreateList(list);
    parameters_.watchListID = list.ToString();
}

bool CSplitPageView::HasSymbols() const { return list_ && list_->GetCount() > 0; }

// A list index is the page's first index plus the place's position. With three symbols and
// baseSymbolIndex 3, place 4 has position 1 and so shows index 4, as place 1 does.
CString CSplitPageView::GetSymbolOf(int place) const
{
    const std::optional<int> position = parameters_.GetPosition(place);
    return position && list_ ? list_->GetSymbolID(parameters_.baseSymbolIndex + *position) : CString();
}

void CSplitPageView::FeedPanes()
{
    if (!list_) return;
    // He may have shortened the list since he was there.
    if (HasSymbols() && parameters_.baseSymbolIndex >= list_->GetCount()) parameters_.baseSymbolIndex = 0;
    // The calls for one place may end this view, so self is tested again before each place.
    const WndPtr<CSplitPageView> self(this);
    const CListID list = list_->GetListID();
    for (int place = 0; self && place < GetPaneCount(); ++place) {
        CTickPaneWnd* const pane = GetSymbolPane(place);
        // Places without a position are passed over; on the special page TellOrderPlaces supplies
        // those.
        if (!pane || !parameters_.GetPosition(place)) continue;
        const CString symbol = GetSymbolOf(place);
        pane->GiveList(list);
        // Past the list's end the pane gets the blank text as its symbol, so nothing of the page
        // before stays there.
        pane->SetSymbol(symbol.empty() ? CString(text::BlankPlace) : symbol, CTickPaneWnd::Lock::Ignore);
        GetPaneFrame(place)->ShowNotice(symbol.empty() ? CString(text::BlankPlace) : CString());
    }
}

void CSplitPageView::TurnPage(int step)
{
    ReloadWatchList();
    if (!HasSymbols()) return;
    // The length comes from the list just reloaded, and the new index is stored before the panes
    // are fed.
    parameters_.TurnPage(step, list_->GetCount());
    WriteParameters(PageChange::View);
    FeedPanes();
}

bool CSplitPageView::OnSetSymbolList(const CListID& list)
{
    parameters_.watchListID = list.ToString();
    // The old index counted in another list, so the new one starts at its first symbol.
    parameters_.baseSymbolIndex = 0;
    ReloadWatchList();
    WriteParameters(PageChange::View);
    FeedPanes();
    return true;
}

// The members of a special list change all day.
int CSplitPageView::OnDataNotify(const RvNotify& notify)
{
    std::vector<int> changed;
    const bool isSpecial = list_ && list_->GetListID().GetType() == kListSpecial;
    // The panes are fed again only if the list takes the notice and names no changed positions.
    if (isSpecial && list_->OnDataNotify(notify, &changed) && changed.empty()) FeedPanes();
    return 1;
}

// --- A symbol that the customer picks

// Both rows show it.
bool CSplitPageView::OnSetSymbol(const CString& lent)
{
    // Copied because the sends below may change or end the string that was lent.
    const CString symbol = lent;
    const int active = GetCurrentPage()->activePane;
    const std::optional<int> position = parameters_.GetPosition(active);
    const WndPtr<CSplitPageView> self(this);
    for (int place = 0; self && place < GetPaneCount(); ++place) {
        // With three symbols and place 1 active, place 4 is its partner, as 4 % 3 is 1. An active
        // place without a position has no partner and takes the symbol alone.
        const bool isPartner = position && parameters_.GetPosition(place) == position;
        CPaneFrame* const frame = isPartner || place == active ? GetPaneFrame(place) : nullptr;
        if (!frame) continue;
        frame->ShowNotice({});
        frame->SendSymbolToModes(symbol);
    }
    if (self) TellOrderPlaces(symbol);
    return true;
}

void CSplitPageView::LinkSymbol(CPaneWnd& sender, const SymbolLink& link)
{
    const CString symbol = link.symbol;
    const WndPtr<CSplitPageView> self(this);
    CPageViewWnd::LinkSymbol(sender, link);
    if (self && !link.opens) TellOrderPlaces(symbol);
}

// Of the special page: the order form, and the place beside it that tells about the same symbol.
void CSplitPageView::TellOrderPlaces(const CString& symbol)
{
    const WndPtr<CSplitPageView> self(this);
    for (const int place : {SplitParameters::kInformationPlace, SplitParameters::kOrderPlace}) {
        // On an ordinary page the frame is null, so callers need not ask which page it is.
        CPaneFrame* const frame = self && IsSpecialPage() ? GetPaneFrame(place) : nullptr;
        if (frame) frame->SendSymbolToModes(symbol);
    }
}
