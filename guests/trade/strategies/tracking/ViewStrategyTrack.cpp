/*
 * Keeps the view in step with the stored history, the account's open positions and the quotes.
 * Reload builds the strategy rows from the history and has ShowTotals set their sums beside open_;
 * HandleResult brings new positions and rebuilds the totals alone; UpdateQuotes refreshes figures
 * in the rows that are there. Clicks in a row end in a change of the history or in orders handed
 * to the order view. Messages go on while a dialog is open, so code after one must not count on
 * the row, or on this view, still being there.
 */
#include "trade/strategies/tracking/ViewStrategyTrack.h"

#include "LmProxy2/Queries.h"
#include "draw/Fonts.h"
#include "kyReport/Columns.h"
#include "kyTrade/DealMgr.h"
#include "kyTrade/OrderUtil.h"
#include "resources/texts/Deal.h"
#include "resources/texts/Strategies.h"
#include "trade/TradeNotices.h"
#include "trade/buckets/BucketOrderMgr.h"
#include "trade/strategies/deal/LegOrders.h"
#include "trade/strategies/tracking/RecordEditor.h"
#include "ui/DC.h"
#include "ui/MessageBox.h"

namespace
{
const RuntimeClass<CViewStrategyTrack> record;

using Detail = CTrackDetailRec;
// itemIndex ties a column to the item at that place in the record, so this table, the Column enum
// and the order in which CTrackDetailRec adds its items have to change together.
constexpr KyroFieldReport kDetails[] = {
    {.make = MakeColumn<CVuvAriZadUzove>,
     .itemIndex = Detail::Ticked,
     .width = 36,
     .isSortable = false,
     .isEditable = true},
    {.itemIndex = Detail::Created, .title = text::TrackCreated, .width = 80, .alignment = DT_CENTER},
    {.itemIndex = Detail::Product, .title = text::TrackProduct, .width = 180},
    {.itemIndex = Detail::Price, .title = text::TrackPrice, .width = 64, .alignment = DT_RIGHT},
    {.itemIndex = Detail::Lots, .title = text::TrackLots, .width = 50, .alignment = DT_RIGHT},
    {.itemIndex = Detail::PL, .title = text::TrackPL, .width = 96, .alignment = DT_RIGHT},
    {.itemIndex = Detail::Edit, .title = text::TrackEdit, .width = 44, .isSortable = false, .isEditable = true},
    {.itemIndex = Detail::Delete, .title = text::TrackRemove, .width = 44, .isSortable = false, .isEditable = true},
    {.itemIndex = Detail::SameWay, .title = text::TrackSameWay, .width = 44, .isSortable = false, .isEditable = true},
    {.itemIndex = Detail::Reverse, .title = text::TrackReverse, .width = 44, .isSortable = false, .isEditable = true},
    {.itemIndex = Detail::Status, .title = text::TrackStatus, .width = 150},
};

constexpr KyroFieldReport kTotalColumns[] = {
    {.itemIndex = CTrackTotalRec::Product, .title = text::TrackProduct, .width = 180},
    {.itemIndex = CTrackTotalRec::Strategies, .title = text::TrackStrategies, .width = 85, .alignment = DT_RIGHT},
    {.itemIndex = CTrackTotalRec::Open, .title = text::TrackOpenInterest, .width = 85, .alignment = DT_RIGHT},
    {.itemIndex = CTrackTotalRec::Price, .title = text::TrackMarketPrice, .width = 64, .alignment = DT_RIGHT},
};

// Holds for the report's own records, which Reload makes. The row of a further leg is a plain
// CXTPReportRecord, so handlers that may be given one use dynamic_cast instead.
CTrackDetailRec& ToRow(const CXTPReportRecords::Ptr& each) { return static_cast<CTrackDetailRec&>(*each); }
} // namespace

CViewStrategyTrack::CViewStrategyTrack()
    : CViewStrategyTitleReport({.market = AccountKind::Futures, .shown = shows::Fills})
{
    using Me = CViewStrategyTrack;
    // The first two messages may have to wait in FollowStrategies, while WM_SERIESRELOADED
    // rebuilds the rows at once.
    On(WM_STRATEGIESCHANGED, &Me::FollowStrategies);
    On(WM_ORDERDAY, &Me::FollowStrategies);
    On(WM_SERIESRELOADED, &Me::Reload);
    On(WM_RVNOTIFY, &Me::OnRvNotify);
    // OnTicked reads the state from the row instead of toggling it, so it does no harm if both
    // notices come for one tick.
    On(kReport, RN_CONTROLCHANGED, &Me::OnTicked);
    On(kReport, RN_CHECKED, &Me::OnTicked);
    On(kReport, RN_BUTTONCLICK, &Me::OnRowButton);
}

// The window goes while this class is still whole. In the destructor of the base, virtual calls
// would no longer reach the OnDestroy below, and the members would be gone.
CViewStrategyTrack::~CViewStrategyTrack() { DestroyWindow(); }

// --- The window

bool CViewStrategyTrack::OnCreate()
{
    const auto label = [this](CStatic& control, const CString& text, bool right = false) {
        return control.Create(*this,
                              {.kind = ControlKind::Label, .text = text, .style = {.right = right, .middle = true}});
    };
    // Stops at the first part that fails. The base goes first, since the others are created as
    // children of this window.
    if (!CViewStrategyTitleReport::OnCreate() || !label(title_, text::TrackDetails) || !label(totalPL_, {}, true) ||
        !label(totalsTitle_, text::TrackTotals) || !totals_.Create(*this, kTotals.value) || !index_.Create(*this) ||
        !panes_.Create(*this))
        return false;
    constexpr int kTitleSize = 15;
    CModeFontSet fonts;
    fonts.SetFontSize(kTitleSize);
    for (CStatic* const title : {&title_, &totalPL_, &totalsTitle_})
        title->SetFont(fonts.GetFont(FontKind::Text).GetFont());
    GetDlgItem(kQuery.value)->SetWindowText(text::TrackUpdate);
    CCustomReportHeader::InitHeader(GetReport(), kDetails);
    for (const int column : {Detail::Price, Detail::PL})
        GetReport().GetColumns().Find(column)->isAutoSize = false; // whole at any price
    CCustomReportHeader::InitHeader(totals_, kTotalColumns);
    totals_.GetColumns().Find(CTrackTotalRec::Price)->isAutoSize = false;
    GetReport().GetPaintManager().noItemsText = text::TrackNothing;
    FollowOrders();
    // Registered last, when both reports have their columns and can take a notice of change. The
    // result decides whether the creation has succeeded.
    return CStrategyHistory::Get().AddNotifyWnd(GetSafeHwnd());
}

void CViewStrategyTrack::OnDestroy()
{
    // Taken back before the base does its part, so that the history keeps no handle of a window
    // that is gone.
    CStrategyHistory::RemoveNotifyWnd(GetSafeHwnd());
    CViewStrategyTitleReport::OnDestroy();
}

void CViewStrategyTrack::LayoutBody(const CRect& body)
{
    constexpr int kTitle = 24, kGap = 6, kGainWidth = 200;
    // The reports share the upper two fifths, split at three fifths of the width, and the panes
    // get the rest. A body 1000 wide and 500 high from top 30 gives right 600 and middle 230, so
    // the strategies lie in 0 to 600 by 54 to 230 under their title.
    const int right = body.right * 3 / 5, middle = body.top + body.Height() * 2 / 5;
    title_.MoveWindow({kGap, body.top, std::max(right - kGainWidth, kGap), body.top + kTitle});
    totalPL_.MoveWindow(
        {std::max(right - kGainWidth, kGap), body.top, std::max(right - kGap, kGap), body.top + kTitle});
    totalsTitle_.MoveWindow({right + kGap, body.top, body.right, body.top + kTitle});
    // In a body less than 60 high, middle would lie above the lower edge of the titles; the max
    // makes the report empty instead of turning its rectangle upside down.
    CViewStrategyTitleReport::LayoutBody({0, body.top + kTitle, right, std::max(middle, body.top + kTitle)});
    totals_.MoveWindow({right + 1, body.top + kTitle, body.right, std::max(middle, body.top + kTitle)});
    panes_.MoveWindow({0, middle, body.right, body.bottom});
}

// Out of sight it has missed all prices.
void CViewStrategyTrack::OnInitialUpdate()
{
    CViewStrategyTitleReport::OnInitialUpdate();
    UpdateQuotes();
}

void CViewStrategyTrack::ResetView()
{
    // Dropped before anything is drawn, so that strategies are not compared with holdings read
    // earlier. Until HandleResult sets it again, the totals show dashes for what is open.
    open_.reset();
    if (DealMgr()->IsLoggedIn()) return Reload();
    GetReport().GetRecords().RemoveAll();
    GetReport().Populate();
    totals_.GetRecords().RemoveAll();
    totals_.Populate();
    // With no rows left, these two bring the sum back to dashes and give the panes an empty list.
    ShowTotalPL();
    ShowAnalysis();
}

// --- Strategies

// Those of an earlier version name no account, and stand in each.
std::vector<CStrategyHistoryItem> CViewStrategyTrack::GetStrategies() const
{
    // With no account chosen, only the strategies that name none are left.
    const std::vector<AccInfo> chosen = GetSelectedAccounts();
    std::vector<CStrategyHistoryItem> items = CStrategyHistory::Get().GetItems();
    std::erase_if(items, [&chosen](const CStrategyHistoryItem& item) {
        return !item.DealAcc.empty() && std::ranges::count(chosen, item.DealAcc, &AccInfo::tradeID) == 0;
    });
    return items;
}

// A fill comes at any time, and would end his click.
void CViewStrategyTrack::FollowStrategies()
{
    constexpr int kNextLook = 30;
    // The timer calls this same method, so it looks again and again until the report is free, and
    // reloads then.
    if (GetReport().IsAtHand()) following_.StartOnce(kNextLook);
    else Reload();
}

void CViewStrategyTrack::Reload()
{
    if (!DealMgr()->IsLoggedIn()) return;
    // Before the rows are made, so that none is built for a strategy that is about to go.
    PurgeUnsupported();
    MakeRowsAnew([this] {
        for (const CStrategyHistoryItem& item : GetStrategies()) {
            const auto row = std::make_shared<CTrackDetailRec>(item);
            // Rows are made anew each time, so the ticks live on in unticked_ by key. A strategy
            // that is not in there, such as a new one, starts ticked.
            row->GetItem(Detail::Ticked)->isChecked = !unticked_.contains(item.Key);
            GetReport().AddRecord2(row);
        }
    });
    // These steps need the new rows: ShowTotals replaces the totals and their subscription,
    // UpdateQuotes brings figures and sum up to date, and ShowAnalysis gathers the legs of the
    // ticked rows.
    ShowTotals();
    UpdateQuotes();
    GetReport().AdjustColWidth(CXTPReportControl::Fit::Tight, {Detail::Product, 80});
    ShowAnalysis();
}

// Only what the market tells to be something else goes.
void CViewStrategyTrack::PurgeUnsupported()
{
    using namespace indexoptions;
    CStrategyHistory& history = CStrategyHistory::Get();
    const auto isForeign = [](const CStrategyHistoryUnit& unit) { return IsIndexContract(unit.ProdID) == Belongs::No; };
    // Keys are gathered first and removed afterwards, so that the list does not change while it is
    // walked. One foreign leg takes the whole strategy with it; ended contracts are not
    // Belongs::No and stay.
    std::vector<CString> foreign;
    for (const CStrategyHistoryItem& item : history.GetItems())
        if (std::ranges::any_of(item.units, isForeign)) foreign.push_back(item.Key);
    for (const CString& key : foreign)
        history.RemoveByKey(key);
}

int CViewStrategyTrack::OnRvNotify(const RvNotify& notify)
{
    constexpr int kCalm = 200;
    if (!quotes_.DoRvSDataNotify(notify) && !indexoptions::ConcernsFigures(notify)) return 0;
    // A timer that runs is left alone: started again at each quote, it would never fire in a busy
    // market. So a burst of quotes ends in one update. Hidden, the view skips the work, and
    // OnInitialUpdate makes up for it.
    if (IsWindowVisible() && !update_.IsRunning()) update_.StartOnce(kCalm);
    return 1;
}

void CViewStrategyTrack::UpdateQuotes()
{
    for (const CXTPReportRecords::Ptr& each : GetReport().GetRecords().GetAll())
        ToRow(each).UpdateQuotes();
    for (const CXTPReportRecords::Ptr& each : totals_.GetRecords().GetAll())
        static_cast<CTrackTotalRec&>(*each).UpdateQuote();
    GetReport().Populate();
    totals_.RedrawControl();
    ShowTotalPL();
    panes_.OnPriceChanged();
}

std::optional<double> CViewStrategyTrack::CalcTotalPL()
{
    // Stays none until a first gain is added, which tells an empty list from a sum of 0. Hindered
    // strategies are left out, but one that merely waits for a price leaves the whole without a
    // sum: 500, a hindered one and -200 make 300, while 500 and a missing price make none.
    std::optional<double> sum;
    for (const CXTPReportRecords::Ptr& each : GetReport().GetRecords().GetAll()) {
        if (ToRow(each).FindHindrance()) continue;
        const std::optional<double> gain = ToRow(each).CalcStrategyPL();
        if (!gain) return std::nullopt;
        sum = sum.value_or(0) + *gain;
    }
    return sum;
}

void CViewStrategyTrack::ShowTotalPL()
{
    const std::optional<double> gain = CalcTotalPL();
    totalPL_.SetWindowText(CString(text::TrackTotalPL) + "　" +
                           (gain ? COrderUtil::ConvertNumber(*gain) : CString("--")));
}

void CViewStrategyTrack::ShowAnalysis()
{
    OrderArray legs;
    for (const CXTPReportRecords::Ptr& each : GetReport().GetRecords().GetAll())
        if (ToRow(each).IsTicked())
            std::ranges::copy_if(ToRow(each).GetLegs(), std::back_inserter(legs), [](const auto& leg) {
                // Zero contracts count as no hindrance, so they need a test of their own. An ended
                // leg is left out here even if its final price lets it count in the gain.
                return leg->Vol > 0 && !FindHindrance(*leg);
            });
    panes_.SetLegs(legs);
}

// --- Beside the account

RequestPtr CViewStrategyTrack::MakeRequest(ITSObject& object) { return LmpRequest_TFXQueryOI(object); }

void CViewStrategyTrack::HandleResult(const std::vector<Answer>& answers)
{
    // No answer leaves none, not an empty list, which would mean that the account holds nothing.
    open_ = answers.empty() ? std::nullopt : ReadOpenLegs(answers[0].result);
    CStrategyHistory::Get().Update();
    // After Update, as it reads the strategies from the history once more. The strategy rows are
    // not rebuilt here.
    ShowTotals();
}

void CViewStrategyTrack::ShowTotals()
{
    std::vector<CString> symbols;
    totals_.GetRecords().RemoveAll();
    for (const TrackTotal& total : SumUp(GetStrategies(), open_)) {
        totals_.GetRecords().Add(std::make_shared<CTrackTotalRec>(total));
        symbols.push_back(total.leg->ProdID);
    }
    totals_.Populate();
    totals_.AdjustColWidth(CXTPReportControl::Fit::Tight, {CTrackTotalRec::Product, 80});
    // The new list is subscribed before the old one is given up, so a product in both is not
    // without quotes in between. A 0 stands for no earlier subscription.
    const int before = std::exchange(subscription_, quotes_.AddQuoteListWithData(Join(symbols, ",")));
    if (before != 0) quotes_.RemoveQuoteListWithData(before);
}

// --- What he does with a row

CString CViewStrategyTrack::IdentifyRecord(const CXTPReportRecord& record) const
{
    const auto* const row = dynamic_cast<const CTrackDetailRec*>(&record); // the leg below has none
    return row ? row->GetItem().Key : CString();
}

void CViewStrategyTrack::OnTicked(const ReportCell& cell)
{
    const auto* const row = dynamic_cast<const CTrackDetailRec*>(cell.record.get());
    if (!row || cell.GetItemIndex() != Detail::Ticked) return;
    // Only unticked keys are kept, for Reload to apply to the next rows.
    if (row->IsTicked()) unticked_.erase(row->GetItem().Key);
    else unticked_.insert(row->GetItem().Key);
    ShowAnalysis();
}

void CViewStrategyTrack::OnRowButton(const ReportCell& cell)
{
    const auto* const row = dynamic_cast<const CTrackDetailRec*>(cell.record.get());
    if (!row) return;
    // hit is the command that the constructor of CTrackDetailRec gave to the button.
    switch (cell.hit) {
    case rowcommand::Edit: return EditStrategy(row->GetItem());
    case rowcommand::Delete: return DeleteStrategy(row->GetItem(), text::TrackDelete);
    case rowcommand::SameWay: return SendToDeal(*row, false);
    case rowcommand::Send: return SendToDeal(*row, true);
    default: return;
    }
}

// He reads which one it is.
void CViewStrategyTrack::DeleteStrategy(const CStrategyHistoryItem& item, TextId question)
{
    // Copied before the question, as a Reload may replace the row that item belongs to while the
    // box is open. Nothing of item is read after it.
    const CString key = item.Key;
    CString text;
    for (const CStrategyHistoryUnit& unit : item.units)
        text += unit.GetName() + "\n";
    if (ShowMessage(GetTopLevel(), text + CString(question), MB_YESNO | MB_ICONQUESTION) == DialogResult::Yes)
        CStrategyHistory::Get().RemoveByKey(key);
}

// One that names no account becomes that of the account beside which he sees it.
void CViewStrategyTrack::EditStrategy(CStrategyHistoryItem item)
{
    // The item comes by value, so it outlasts its row while the dialog is open. The view may be
    // closed in that time too, which self tells afterwards.
    const WndPtr<CViewStrategyTrack> self(this);
    const std::vector<AccInfo> accounts = GetSelectedAccounts();
    if (item.DealAcc.empty() && !accounts.empty()) item.DealAcc = accounts[0].tradeID;
    CStrategyRecordEditSetting dialog(GetTopLevel(), item);
    if (dialog.DoModal() != DialogResult::Ok) return;
    const CStrategyHistoryItem edited = dialog.GetItem();
    // The history does not belong to this view, so the change is kept even if the view has gone.
    CStrategyHistory::Get().Change(edited);
    // The change is stored by now. If he answers no, the strategy stays with its zeros.
    const bool isAllZero = std::ranges::all_of(edited.units, [](const auto& unit) { return unit.Vol == 0; });
    if (self && isAllZero) DeleteStrategy(edited, text::TrackAllZero);
}

// Who turns a strategy round means to close it.
bool CViewStrategyTrack::AskForOpening(const CStrategyHistoryItem& item, const OrderArray& closing)
{
    const std::vector<AccInfo> accounts = GetSelectedAccounts();
    const auto mayBeClosed = [&](const CStrategyHistoryUnit& unit) {
        COrder leg{.ProdID = unit.ProdID};
        if (!accounts.empty()) leg.DealAcc = accounts[0].tradeID;
        return MayBeClosed(leg);
    };
    // open_ counts only while the view is current and MayBeClosed holds for none of the units.
    // Otherwise it is put aside, SumUp finds 0 open for each leg, and he is asked with the text
    // for unknown holdings.
    const bool isKnown = IsCurrent() && std::ranges::none_of(item.units, mayBeClosed);
    const std::optional<OrderArray> open = isKnown ? open_ : std::nullopt;
    CString lacking;
    for (const TrackTotal& total : SumUp({item}, open)) {
        // With 3 contracts in the strategy and 2 in the account, 3 > 2 makes the product a lacking
        // one. Entries that only the account holds have 0 in strategies and pass.
        if (total.strategies <= total.leg->Vol) continue;
        lacking += total.leg->FormatSymbolString() + "\n";
        // The orders change before he is asked. That has no effect if he refuses, since SendToDeal
        // then drops them.
        for (const auto& order : closing)
            if (order->ProdID == total.leg->ProdID) order->Offset = GetUsualOffset(order->DealType);
    }
    if (lacking.empty()) return true;
    // The second button, No, is the default, so a hasty Enter opens no position.
    constexpr unsigned kQuestion = MB_YESNO | MB_ICONEXCLAMATION | MB_DEFBUTTON2;
    const WndPtr<CViewStrategyTrack> self(this);
    const CString question = open ? Format(text::TrackReverseOpens, lacking) : CString(text::TrackOpenUnknown);
    // A yes does not count if the view was closed under the question; SendToDeal then stops
    // without touching it.
    return ShowMessage(GetTopLevel(), question, kQuestion) == DialogResult::Yes && self;
}

// At the prices of now, for the account that he sees. All legs of a strategy stay one when it is tracked again. A leg
// that has ended is closed: the others are turned round without it, but the whole can't be had once more.
void CViewStrategyTrack::SendToDeal(const CTrackDetailRec& row, bool reverse)
{
    if (std::ranges::any_of(row.GetItem().units, &CStrategyHistoryUnit::IsUnknown)) {
        ShowMessage(GetTopLevel(), text::TrackUnknown, MB_ICONEXCLAMATION);
        return;
    }
    const std::vector<AccInfo> accounts = GetSelectedAccounts();
    OrderArray orders;
    CString ended;
    // Made once for all legs, as the shared key is what holds them together as one strategy.
    const CString key = NewGuidText();
    for (const auto& leg : row.GetLegs()) {
        if (leg->Vol == 0) continue;
        if (HasEnded(*leg)) {
            ended += leg->FormatSymbolString() + "\n";
            continue;
        }
        // A copy, since the row's leg has to keep its cost, side and volume for the gain.
        COrder& order = *orders.emplace_back(std::make_shared<COrder>(*leg));
        order.StateWord = reverse ? orderstate::Held : 0;
        if (reverse) SetLegSide(order, GetOpposite(order.BS));
        order.Price = 0;
        order.StrategyKey = key;
        if (!accounts.empty()) order.DealAcc = accounts[0].tradeID;
    }
    // With one of two legs ended, the reverse goes on with the other, while the same way is
    // refused. If no leg is left to turn round, the reverse is refused as well.
    if (!ended.empty() && (!reverse || orders.empty())) {
        ShowMessage(GetTopLevel(), ended + CString(text::CheckEnded), MB_ICONEXCLAMATION);
        return;
    }
    // Asked only after all orders are made, because AskForOpening may change their Offset.
    if (reverse && !AskForOpening(row.GetItem(), orders)) return;
    if (GetVazViewFace()) GetVazViewFace()->ForwardOrderToView(ViewKind::Order, orders);
}
