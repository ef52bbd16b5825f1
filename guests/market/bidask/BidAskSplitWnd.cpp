/*
 * Holds the chart and the table and decides which of them are shown and how they share the height.
 * Both exist from the constructor on, but their windows are made in OnCreate and stay hidden until
 * FollowSettings shows them. ReloadViews goes to the newest rows, while OnNewRows lets the table
 * stay where it was scrolled to.
 */
#include "market/bidask/BidAskSplitWnd.h"

#include "market/bidask/BidAskPaneWnd.h"

CBidAskSplitWnd::CBidAskSplitWnd(CBidAskPaneWnd& pane)
    : pane_(pane), chart_(std::make_unique<CBidAskChart>(pane)), table_(std::make_unique<CBidAskQuoteTable>(pane))
{
}

CBidAskSplitWnd::~CBidAskSplitWnd() { DestroyWindow(); }

bool CBidAskSplitWnd::OnCreate()
{
    return chart_->Create({.parent = this, .id = 1, .style = WS_CHILD, .doubleClicks = true}) &&
           table_->Create({.parent = this, .id = 2, .style = WS_CHILD});
}

// Bars that the customer has dragged stay where they are. With letters so large that the chart beside the table would
// be empty, that has its room.
void CBidAskSplitWnd::FollowSettings()
{
    constexpr int kWidth = 1000, kHeight = 1000, kLeastLines = 3;
    const CBidAskModeData& settings = pane_.GetBidAskModeData();
    // Divided by below, so the two sizes must not add up to 0.
    const std::int64_t both = std::int64_t{settings.topSize} + settings.downSize;
    // At height 210 and equal sizes the chart gets 105, too little for three lines of 40.
    const bool hasRoom = GetClientRect().Height() * std::int64_t{settings.topSize} / both >=
                         kLeastLines * pane_.GetFontRef(FontKind::Text).GetHeight();
    const std::pair shown(settings.showChart && (hasRoom || !settings.showTable), settings.showTable);
    if (std::exchange(shown_, shown) != shown) {
        std::vector<CWnd*> cells;
        if (shown.first) cells.push_back(chart_.get());
        if (shown.second) cells.push_back(table_.get());
        // Sizes 300 and 200 put the bar at 600 of 1000; the limits keep either cell from being
        // empty.
        const int middle =
            std::clamp(static_cast<int>(kHeight * std::int64_t{settings.topSize} / both), 1, kHeight - 1);
        std::vector<CRect> rects{{0, 0, kWidth, cells.size() > 1 ? middle : kHeight}};
        if (cells.size() > 1) rects.push_back({0, middle, kWidth, kHeight});
        chart_->ShowWindow(shown.first);
        table_->ShowWindow(shown.second);
        if (!cells.empty()) SetCells(CArea({kWidth, kHeight}, rects), std::move(cells));
    }
    chart_->FollowSettings();
    table_->FollowSettings();
}

void CBidAskSplitWnd::ReloadViews()
{
    chart_->ShowStatistic();
    table_->ScrollToNewest();
}

void CBidAskSplitWnd::OnNewRows()
{
    chart_->OnRowsChanged();
    table_->FollowNewData();
}

void CBidAskSplitWnd::OnBarMoved(const CArea&)
{
    pane_.KeepSplitSizes(chart_->GetClientRect().Height(), table_->GetClientRect().Height());
}
