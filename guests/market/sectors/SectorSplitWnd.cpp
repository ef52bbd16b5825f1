/*
 * Divides the pane between the board on the left and, if the settings ask for them, the sector's
 * members and the bubbles on the right. FollowSettings is the centre: it compares the wanted parts
 * and rates with those in place, lays the cells again if they differ, and switches the parts on or
 * off. Moved bars go back to the pane as rates, so that they are found again next time. Other
 * calls are handed to the parts they concern.
 */
#include "market/sectors/SectorSplitWnd.h"

#include "market/sectors/SectorPaneWnd.h"

namespace
{
// Cells are given in thousandths of the window, not in pixels.
constexpr int kWhole = 1000;

// Rates come in pairs, a part and its whole, with place at the part. {301, 1000} gives 301; a
// missing pair or a whole of 0 gives the usual share. The result is held between 50 and 950, so no
// part is squeezed out of sight.
int TakeShare(const std::vector<unsigned>& rates, std::size_t place, double usual)
{
    const bool isThere = rates.size() > place + 1 && rates[place + 1] > 0;
    const double share = isThere ? static_cast<double>(rates[place]) / rates[place + 1] : usual;
    return std::clamp(static_cast<int>(kWhole * share), kWhole / 20, kWhole * 19 / 20);
}
} // namespace

CSectorSplitWnd::CSectorSplitWnd(CSectorPaneWnd& pane)
    : pane_(pane), board_(std::make_unique<CSectorBoardWnd>(pane)),
      subIndustries_(std::make_unique<CSectorIdxInfoFI>(pane)), stocks_(std::make_unique<CSectorIdxInfo>(pane)),
      bubbles_(std::make_unique<CSectorScatterWnd>(pane))
{
}

// The windows are destroyed before the members that own the parts are.
CSectorSplitWnd::~CSectorSplitWnd() { DestroyWindow(); }

bool CSectorSplitWnd::OnCreate()
{
    // Created hidden; PlaceParts shows those that have a cell. The first failure ends the row and
    // is passed on.
    const std::pair<CWnd*, int> parts[] = {
        {board_.get(), 1}, {subIndustries_.get(), 8029}, {stocks_.get(), 8030}, {bubbles_.get(), 8031}};
    return std::ranges::all_of(parts, [this](const auto& part) {
        return part.first->Create({.parent = this, .id = part.second, .style = WS_CHILD, .doubleClicks = true});
    });
}

// --- What it shows

void CSectorSplitWnd::SetActive(bool active)
{
    isActive_ = active;
    FollowSettings();
}

void CSectorSplitWnd::FollowSettings()
{
    const CSectorModeData& settings = pane_.GetSectorModeData();
    const Shown shown{settings.showIdxInfo, settings.showScatter, settings.separateRate};
    if (shown_ != shown) PlaceParts(shown);
    board_->FollowSettings();
    // A part that is not shown is made inactive even in an active pane, so it need not be fed.
    subIndustries_->SetActive(isActive_ && shown.members);
    stocks_->SetActive(isActive_ && shown.members);
    bubbles_->SetActive(isActive_ && shown.bubbles);
}

// Left and right of an upright bar; at the right one below the other.
void CSectorSplitWnd::PlaceParts(const Shown& shown)
{
    shown_ = shown;
    std::vector<CWnd*> cells{board_.get()};
    // With nothing on the right the board takes the whole width, whatever the rates say.
    const int middle = shown.members || shown.bubbles ? TakeShare(shown.rates, 0, 0.5) : kWhole;
    std::vector<CRect> rects{{0, 0, middle, kWhole}};
    std::vector<CWnd*> right;
    if (shown.members) right = {subIndustries_.get(), stocks_.get()};
    if (shown.bubbles) right.push_back(bubbles_.get());
    // The bubbles get the lowest third: the members end at 666, and with equal halves the upper
    // one ends at 333.
    const int membersEnd = shown.bubbles ? kWhole * 2 / 3 : kWhole;
    const int upper = membersEnd * TakeShare(shown.rates, 2, 0.5) / kWhole;
    std::vector<int> ends;
    if (shown.members) ends = {upper, membersEnd};
    if (shown.bubbles) ends.push_back(kWhole);
    // Each part starts where the one above ended. With all three the rows are 0 to 333, 333 to 666
    // and 666 to 1000.
    for (std::size_t part = 0, top = 0; part < right.size(); top = static_cast<std::size_t>(ends[part++])) {
        cells.push_back(right[part]);
        rects.push_back({middle, static_cast<int>(top), kWhole, ends[part]});
    }
    for (CWnd* const each : {static_cast<CWnd*>(subIndustries_.get()),
                             static_cast<CWnd*>(stocks_.get()),
                             static_cast<CWnd*>(bubbles_.get())})
        each->ShowWindow(std::ranges::count(cells, each) > 0);
    board_->ShowWindow(true);
    // Rectangles and windows are matched by position, so both lists have to be filled in the same
    // order.
    SetCells(CArea({kWhole, kWhole}, rects), std::move(cells));
}

void CSectorSplitWnd::OnBarMoved(const CArea&)
{
    const auto widthOf = [](const CWnd& part) { return static_cast<unsigned>(part.GetClientRect().Width()); };
    const auto heightOf = [](const CWnd& part) { return static_cast<unsigned>(part.GetClientRect().Height()); };
    // Written as the pairs that TakeShare reads: width first, then the members' heights. The added
    // 1 and 2 keep the second pair usable at no height, where it gives 1 to 2. Heights of 99 and
    // 199 give 100 to 300, a third. The start of the bubbles is not stored.
    std::vector<unsigned> rates{widthOf(*board_) + 1, widthOf(*this)};
    if (shown_->members) {
        rates.push_back(heightOf(*subIndustries_) + 1);
        rates.push_back(heightOf(*subIndustries_) + heightOf(*stocks_) + 2);
    }
    shown_->rates = rates; // the bars stay where they are
    // The record above already has these rates, so the next FollowSettings sees no difference and
    // leaves the cells alone.
    pane_.KeepSeparateRate(std::move(rates));
}

// --- What changes

void CSectorSplitWnd::OnRowsChanged() { board_->OnRowsChanged(); }
void CSectorSplitWnd::OnOrderChanged() { board_->OnOrderChanged(); }
void CSectorSplitWnd::OnTypeChanged() { board_->OnTypeChanged(); }

void CSectorSplitWnd::OnActiveSectorChanged()
{
    board_->OnActiveSectorChanged();
    // Both tables show what the sector is made of, so they are read again, while the bubbles
    // decide by their view.
    subIndustries_->Reload();
    stocks_->Reload();
    bubbles_->OnActiveSectorChanged();
}

void CSectorSplitWnd::ShowMember(const CString& symbol) { subIndustries_->SelectSymbol(symbol); }

// The board is left out: it hears from the pane once the list has taken the news in.
void CSectorSplitWnd::OnDataNotify(const RvNotify& notify)
{
    subIndustries_->OnDataNotify(notify);
    stocks_->OnDataNotify(notify);
    bubbles_->OnDataNotify(notify);
}
