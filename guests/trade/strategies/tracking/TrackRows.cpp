/*
 * Turns tracked strategies into report rows and adds them up by product and side. CTrackDetailRec
 * makes an order of each unit through MakeLeg, lays these out as cells, and works out price, gain,
 * colours and status anew at each UpdateQuotes. It shows a gain only if nothing hinders it and no
 * needed price is missing. SumUp merges the legs of many strategies with the open ones of the
 * account, and a CTrackTotalRec shows one such entry. Cells are found by place, so they have to be
 * added in the order of the Column enums.
 */
#include "trade/strategies/tracking/TrackRows.h"

#include "core/Time.h"
#include "kyTrade/OrderUtil.h"
#include "kyTrade/StockMgr2.h"
#include "kyTrade/TradeColor.h"
#include "resources/texts/Strategies.h"
#include "trade/buckets/OrderEditor.h"
#include "trade/strategies/deal/LegOrders.h"
#include "trade/strategies/rules/RuleBase.h"

namespace
{
constexpr const char* kNothing = "--";

struct AlertLook {
    COLORREF text;
    COLORREF ground;
};

std::optional<AlertLook> GetLook(GainAlert alert)
{
    constexpr COLORREF kWhite = RGB(255, 255, 255), kBlack = RGB(0, 0, 0);
    switch (alert) {
    case GainAlert::TakeProfit: return AlertLook{kWhite, RGB(255, 0, 0)};
    case GainAlert::NearTakeProfit: return AlertLook{kBlack, RGB(254, 194, 194)};
    case GainAlert::StopLoss: return AlertLook{kBlack, RGB(187, 255, 187)};
    case GainAlert::NearStopLoss: return AlertLook{kWhite, RGB(0, 128, 0)};
    case GainAlert::None: return std::nullopt;
    }
    return std::nullopt;
}

CString DescribeAlert(GainAlert alert, const CStrategyHistoryItem& item)
{
    // Tells that no threshold is set at all, unlike the empty text for a gain that is merely far
    // from those that are.
    if (item.Profit == 0 && item.Loss == 0) return text::TrackNoAlert;
    switch (alert) {
    case GainAlert::None: return {};
    case GainAlert::TakeProfit:
    case GainAlert::NearTakeProfit: return CString(text::TrackTakeProfit) + COrderUtil::ConvertNumber(item.Profit);
    default: return CString(text::TrackStopLoss) + COrderUtil::ConvertNumber(item.Loss);
    }
}

// The sign of Vol carries the side: -2 becomes a Sell of 2 contracts. Price is what the unit has
// cost, not what the market pays.
std::shared_ptr<COrder> MakeLeg(const CStrategyHistoryUnit& unit)
{
    const Lm_BS side = unit.Vol < 0 ? Lm_BS::Sell : Lm_BS::Buy;
    const std::shared_ptr<COrder> leg = MakeLegOrder(unit.ProdID, side, std::abs(unit.Vol));
    if (leg->ProdID.empty()) std::tie(leg->ProdID, leg->ProdName) = std::tie(unit.ProdID, unit.Name); // it has ended
    leg->GTDEndDate = unit.LastDay; // another one may have its id by now
    leg->Price = unit.Price;
    return leg;
}

// None while a price is missing.
std::optional<double> CalcGain(const CStrategyHistoryUnit& unit)
{
    // A final price goes first and is reckoned with the unit's own MoneyPerPoint, so such a unit
    // needs no live quote. The signed Vol makes sales come out right: 2 sold at 100, now 90, at 50
    // a point give 50 * (90 - 100) * -2 = 1000.
    if (unit.FinalPrice) return unit.MoneyPerPoint * (*unit.FinalPrice - unit.Price) * unit.Vol;
    const double price = indexoptions::GetLivePrice(unit.ProdID), money = CStockMgr2::GetMoneyPerPoint(unit.ProdID);
    return price > 0 && money > 0 ? std::optional(money * (price - unit.Price) * unit.Vol) : std::nullopt;
}

int GetSignedVolume(const COrder& leg) { return leg.BS == Lm_BS::Sell ? -leg.Vol : leg.Vol; }

// The cell holds the number as its value but shows the text that came with it, or dashes while the
// price is not above 0.
void ShowPrice(CXTPReportRecord& row, int column, const CString& symbol)
{
    CString text;
    const double price = indexoptions::GetLivePrice(symbol, &text);
    auto& item = *row.GetItem<CXTPReportRecordItemNumber>(column);
    item.SetValue(price);
    item.SetCaption(price > 0 ? text : kNothing);
}
} // namespace

bool HasEnded(const COrder& leg)
{
    return preparedorder::HasEnded(leg) || indexoptions::IsIndexContract(leg.ProdID) == indexoptions::Belongs::Ended;
}

// The full threshold is tested before the near one, which it meets as well. With takeProfit 1000 a
// gain of 850 is near and 1000 is there; with stopLoss 500, given as a positive amount, -420 is
// near and -500 is there. Without the tests for 0, a gain of 0 would count as having reached a
// threshold that is not set.
GainAlert GetGainAlert(double gain, double takeProfit, double stopLoss)
{
    constexpr double kNear = 0.8;
    if (takeProfit != 0 && gain >= takeProfit) return GainAlert::TakeProfit;
    if (takeProfit != 0 && gain >= kNear * takeProfit) return GainAlert::NearTakeProfit;
    if (stopLoss != 0 && gain <= -stopLoss) return GainAlert::StopLoss;
    if (stopLoss != 0 && gain <= -kNear * stopLoss) return GainAlert::NearStopLoss;
    return GainAlert::None;
}

std::optional<TextId> FindHindrance(const COrder& leg)
{
    // A leg without contracts adds nothing to a gain, so neither its end nor a missing cost stands
    // in the way.
    if (leg.Vol == 0) return std::nullopt;
    if (HasEnded(leg)) return text::TrackEnded;
    return leg.Price > 0 ? std::nullopt : std::optional(text::TrackNoCost);
}

// --- Strategies

CTrackDetailRec::CTrackDetailRec(const CStrategyHistoryItem& item) : item_(item)
{
    // One order for each unit, in the same order: FindHindrance pairs legs_ and units by place.
    for (const CStrategyHistoryUnit& unit : item.units)
        legs_.push_back(MakeLeg(unit));
    const bool hasDate = IsValidDate(item.CreateDate);
    const CTime created = hasDate ? CTime::FromDate(item.CreateDate) : CTime();
    const auto button = [this](int command, TextId caption) {
        AddItem<CVazRecItemButton>(CActionArgs{{.command = command, .caption = CString(caption)}});
    };
    AddItem<CVazRecItemCheck>(true);
    AddItem<CXTPReportRecordItemDateTime>(created.GetTime(), hasDate ? created.Format("%Y/%m/%d") : CString(kNothing));
    // Fills Product, Price and Lots, with dashes if there is no leg, so that the cells after them
    // stay in their columns.
    AddLegRow(0);
    AddItem<CXTPReportRecordItemNumber>();
    button(rowcommand::Edit, text::TrackEdit);
    button(rowcommand::Delete, text::TrackRemove);
    button(rowcommand::SameWay, text::TrackSameWay);
    button(rowcommand::Send, text::TrackReverse);
    AddItem<CXTPReportRecordItemText>();
    for (int leg = 1; leg < std::ssize(legs_); ++leg)
        AddLegRow(leg);
    isExpanded = true;
    // Comes last, as it writes into cells and child rows that have to be there.
    UpdateQuotes();
}

// The first leg stands in the strategy's own row.
void CTrackDetailRec::AddLegRow(int leg)
{
    CXTPReportRecord& row = leg == 0 ? *this : GetChilds().Add(std::make_shared<CXTPReportRecord>());
    // The row of a further leg starts empty and gets two blank items, which puts its product under
    // Product. The strategy's own row has two items by now.
    while (row.GetItemCount() < Product)
        row.AddItem<CXTPReportRecordItem>();
    const CString product = leg < std::ssize(legs_) ? legs_[leg]->FormatSymbolString() : CString(kNothing);
    row.AddItem<CReportRecordItemProdID>(product);
    row.AddItem<CXTPReportRecordItemNumber>();
    row.AddItem<CXTPReportRecordItemNumber>(leg < std::ssize(legs_) ? GetSignedVolume(*legs_[leg]) : 0);
    while (leg > 0 && row.GetItemCount() <= Status)
        row.AddItem<CXTPReportRecordItem>();
}

std::optional<TextId> CTrackDetailRec::FindHindrance() const
{
    if (std::ranges::any_of(item_.units, &CStrategyHistoryUnit::IsUnknown)) return text::TrackUnknown;
    for (int place = 0; place < std::ssize(legs_); ++place) {
        const std::optional<TextId> hindrance = ::FindHindrance(*legs_[place]);
        // An ended leg hinders nothing once its final price and its cost are known, as CalcGain
        // needs no quote for it.
        const bool isSettled = item_.units[place].FinalPrice && legs_[place]->Price > 0;
        if (hindrance && !isSettled) return hindrance;
    }
    return std::nullopt;
}

std::optional<double> CTrackDetailRec::CalcStrategyPL() const
{
    if (FindHindrance()) return std::nullopt;
    double sum = 0;
    for (const CStrategyHistoryUnit& unit : item_.units) {
        // Skipped before its price is asked for, so that a missing one does not cost the other
        // legs their sum.
        if (unit.Vol == 0) continue;
        const std::optional<double> gain = CalcGain(unit);
        // A sum of only some legs would pass for the gain of the whole.
        if (!gain) return std::nullopt;
        sum += *gain;
    }
    return sum;
}

void CTrackDetailRec::UpdateQuotes()
{
    for (int leg = 0; leg < std::ssize(legs_); ++leg) {
        CXTPReportRecord& row = leg == 0 ? *this : *GetChilds().GetAt(leg - 1);
        ShowPrice(row, Price, legs_[leg]->ProdID);
        if (HasEnded(*legs_[leg])) row.GetItem(Price)->SetCaption(text::TrackSettled);
    }
    const std::optional<double> gain = CalcStrategyPL();
    const bool isOver = std::ranges::all_of(legs_, [](const auto& leg) { return HasEnded(*leg); });
    // When all legs have ended the gain still shows, but raises no alert.
    const GainAlert alert = gain && !isOver ? GetGainAlert(*gain, item_.Profit, item_.Loss) : GainAlert::None;
    const std::optional<AlertLook> look = GetLook(alert);
    auto& cell = *GetItem<CXTPReportRecordItemNumber>(PL);
    cell.SetValue(gain.value_or(0));
    cell.SetCaption(gain ? COrderUtil::ConvertNumber(*gain) : CString(kNothing));
    // Both colours are written each time, even as none, or those of an earlier alert would stay.
    cell.textColor = look ? std::optional(look->text) : std::nullopt;
    cell.backgroundColor = look ? std::optional(look->ground) : std::nullopt;
    const std::optional<TextId> hindrance = FindHindrance();
    GetItem<CXTPReportRecordItemText>(Status)->SetValue(hindrance ? CString(*hindrance)
                                                        : isOver  ? CString(text::TrackSettled)
                                                                  : DescribeAlert(alert, item_));
}

std::optional<COLORREF> CTrackDetailRec::GetRowColor(const CXTPReportControl&, int row) const
{
    return row % 2 ? RGB(255, 255, 215) : GetColor(ColorIndexVaz::TrackingEvenRow);
}

// --- Totals

namespace
{
// What he has bought and sold has closed each other, as far as the account does not hold it side by side.
void TakeOutClosed(std::vector<TrackTotal>& totals)
{
    const auto isNothing = [](const TrackTotal& total) { return total.strategies == 0 && total.leg->Vol == 0; };
    for (auto one = totals.begin(); one != totals.end(); ++one) {
        // Looks only behind one, so a pair is met once. It matches on the product alone, and takes
        // it that a product has no more than one entry for each side.
        const auto other = std::find_if(
            one + 1, totals.end(), [one](const TrackTotal& total) { return total.leg->ProdID == one->leg->ProdID; });
        if (other == totals.end()) continue;
        const int inBoth = std::min(one->strategies, other->strategies);
        // Say strategies bought 3 and sold 2, and the account has 1 bought and 0 sold: inBoth is
        // 2, the smaller open volume 0, so 2 go from each side and 1 bought is left. With 1 open
        // on both sides only 1 goes. The max guards against a negative count where the account
        // holds more on both sides than the strategies.
        const int closed = std::max(inBoth - std::min(one->leg->Vol, other->leg->Vol), 0);
        one->strategies -= closed;
        other->strategies -= closed;
        // The empty entry moves to other, so that what is erased lies behind one. Erasing at one
        // would invalidate the loop's own iterator.
        if (isNothing(*one)) std::swap(*one, *other);
        if (isNothing(*other)) totals.erase(other);
    }
}
} // namespace

std::vector<TrackTotal> SumUp(const std::vector<CStrategyHistoryItem>& items, const std::optional<OrderArray>& open)
{
    // The account's legs go in first and the strategies are added to them. A list without legs
    // means that the account holds nothing; no list means that it is not known.
    std::vector<TrackTotal> totals;
    for (const auto& leg : open.value_or(OrderArray()))
        if (indexoptions::IsIndexContract(leg->ProdID) == indexoptions::Belongs::Yes) totals.push_back({leg});
    for (const CStrategyHistoryItem& item : items)
        for (const CStrategyHistoryUnit& unit : item.units) {
            const std::shared_ptr<COrder> leg = MakeLeg(unit);
            if (HasEnded(*leg)) continue;
            const auto same = std::ranges::find_if(totals, [&leg](const TrackTotal& total) {
                return total.leg->ProdID == leg->ProdID && total.leg->BS == leg->BS;
            });
            if (same != totals.end()) {
                same->strategies += leg->Vol;
            } else {
                // Vol of an entry is what the account holds, and no such leg was found there. The
                // contracts are therefore put into strategies before Vol becomes 0. The leg is
                // fresh from MakeLeg, so no row loses its volume by this.
                totals.push_back({leg, leg->Vol, open.has_value()});
                leg->Vol = 0;
            }
        }
    // Only the account's own volumes tell a closed pair from one held side by side, so without
    // them both sides stay.
    if (open) TakeOutClosed(totals);
    return totals;
}

CTrackTotalRec::CTrackTotalRec(const TrackTotal& total) : symbol_(total.leg->ProdID)
{
    // Sales show as negative: 3 sold in strategies and 2 open read -3 and -2, and both cells get
    // the first of the two colours below.
    const int sign = total.leg->BS == Lm_BS::Sell ? -1 : 1, open = total.leg->Vol;
    AddItem<CReportRecordItemProdID>(total.leg->FormatSymbolString());
    for (const int volume : {total.strategies, open}) {
        auto& item = AddItem<CXTPReportRecordItemNumber>(sign * volume);
        if (!total.isOpenKnown) continue;
        if (open < total.strategies) item.backgroundColor = RGB(245, 251, 183);
        if (open > total.strategies) item.backgroundColor = RGB(182, 252, 184);
    }
    // A plain 0 would say that the account holds none.
    if (!total.isOpenKnown) GetItem<CXTPReportRecordItemNumber>(Open)->SetCaption(kNothing);
    AddItem<CXTPReportRecordItemNumber>();
    UpdateQuote();
}

void CTrackTotalRec::UpdateQuote() { ShowPrice(*this, Price, symbol_); }
