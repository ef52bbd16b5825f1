// What the customer can do with the pane for a market's bids and asks.
#include "market/bidask/BidAskPaneWnd.h"

#include "draw/Scrolling.h"
#include "frame/MainFrame.h"
#include "pages/FreqCodeMap.h"
#include "resources/commands/Market.h"
#include "resources/commands/Panes.h"
#include "resources/commands/Tools.h"
#include "ui/Menu.h"

namespace
{
using Data = CBidAskModeData;
// In the order of the period commands: a command's place is used as index without a check.
constexpr int kPeriods[] = {Data::kMinute, Data::kFiveMinutes, Data::kEachEntry};
} // namespace

void CBidAskPaneWnd::HandleCommands()
{
    using Me = CBidAskPaneWnd;
    // The place counts from 0 and the stored type from 1, hence the + 1 in ChooseStatistic and
    // HasStatistic.
    On(cmd::SetBidAskStatistic, &Me::ChooseStatistic)
        .When([this] { return GetBidAskModeData().showChart; })
        .Checked(&Me::HasStatistic);
    On(cmd::SetBidAskPeriod, &Me::ChoosePeriod).Checked(&Me::HasPeriod);
    On(WM_TOOLKIND, &Me::OnToolState);
}

void CBidAskPaneWnd::ChoosePeriod(int place) { SetFrequency(kPeriods[place]); }
bool CBidAskPaneWnd::HasPeriod(int place) const { return GetBidAskModeData().freq == kPeriods[place]; }
void CBidAskPaneWnd::OnToolState(int, bool on) { split_.GetChart().OnInspectMode(on); }

// Stores the type and compares the old one in a single step. The page is not marked as modified
// here; ChooseStatistic does that for a choice by hand. The whole pane is redrawn because its
// title names the statistic.
bool CBidAskPaneWnd::ShowStatistic(int type)
{
    if (std::exchange(GetBidAskModeData().type, type) == type) return false;
    split_.GetChart().ShowStatistic();
    Invalidate();
    return true;
}

void CBidAskPaneWnd::ChooseStatistic(int place)
{
    if (ShowStatistic(place + 1)) SetPageModified(PageChange::Content);
}

void CBidAskPaneWnd::SetFrequency(int frequency)
{
    CBidAskModeData& settings = GetBidAskModeData();
    if (settings.freq == frequency) return;
    settings.freq = frequency;
    SetPageModified(PageChange::Content);
    // Without a subscription just the setting changes; BeginRows reads it when Subscribe runs.
    if (IsFollowing()) BeginRows();
    Invalidate();
}

void CBidAskPaneWnd::CompleteMenu(CMenu& menu)
{
    // Places in the menu are chart numbers from 0, so they compare directly with the offered ids.
    const std::vector<unsigned>& offered = GetBidAskModeData().GetOfferedChartIds();
    for (int chart = 0; chart < CBidAskModeData::kStatistics; ++chart) {
        if (!std::ranges::count(offered, static_cast<unsigned>(chart)))
            menu.Remove({cmd::SetBidAskStatistic.first + chart});
    }
}

// --- Keys and wheel

bool CBidAskPaneWnd::WantsKeyMessage(const Msg& msg) const
{
    // Windows sends a typed space as WM_CHAR beside the key press that OnKeyDown acts on, so it is
    // claimed as well.
    const auto* const typed = msg.Get(WM_CHAR);
    return (typed && std::get<CString>(*typed) == " ") || COverviewPaneWnd::WantsKeyMessage(msg);
}

// The order decides who gets a key: the chart's tool, then the steps through statistics or
// periods, then the table, and last the base class. Space changes the statistic while the chart is
// shown, and otherwise the period, from five minutes to one, to each entry and back to five.
void CBidAskPaneWnd::OnKeyDown(Key key)
{
    const CBidAskModeData& settings = GetBidAskModeData();
    if (settings.showChart && split_.GetChart().OnToolKeyDown(key)) return;
    // The id from GetNextChartId counts from 0 and so serves as a place: with all ten offered,
    // type 5 gives 3, which becomes type 4.
    if (key.code == VK_BACK && settings.showChart)
        return ChooseStatistic(static_cast<int>(settings.GetNextChartId(-1)));
    if (key.code == VK_SPACE && settings.showChart)
        return ChooseStatistic(static_cast<int>(settings.GetNextChartId(1)));
    if (key.code == VK_SPACE) {
        return SetFrequency(settings.freq == Data::kFiveMinutes ? Data::kMinute
                            : settings.freq == Data::kMinute    ? Data::kEachEntry
                                                                : Data::kFiveMinutes);
    }
    if (ShiftColumnsByKey(split_.GetTable().GetGrid(), key)) return;
    if (const std::optional<ScrollCode> code = GetScrollCode(key); code && settings.showTable)
        return split_.GetTable().Scroll(*code);
    COverviewPaneWnd::OnKeyDown(key);
}

bool CBidAskPaneWnd::OnMouseWheel(Keys, int steps, CPoint)
{
    // One page for each message, however many steps it reports.
    if (GetBidAskModeData().showTable && steps != 0) split_.GetTable().Scroll(steps > 0 ? SB_PAGEUP : SB_PAGEDOWN);
    return true;
}

bool CBidAskPaneWnd::HandleShortcut(const CString& code)
{
    constexpr int kInspectorCode = 0, kPointerCode = 1;
    const std::optional<int> number = CFreqCodeMap(CodeFamily::BidAsk).Lookup(code);
    CMainFrame* const main = GetOwnerFrame(*this);
    if (!number || !main) return false;
    // Other numbers of this code family run no command but still count as handled.
    if (*number == kInspectorCode) main->ExecuteCommand(cmd::Inspector);
    if (*number == kPointerCode) main->ExecuteCommand(cmd::NoTool);
    return true;
}
