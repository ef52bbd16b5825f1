/*
 * Puts an order report into words: its title, the account, what was ordered or done, and the error
 * text. GetReportContent picks the way: ready texts of one service, a report without flags,
 * foreign orders with their totals, or a line joined from words by kind of account. ReportFlags
 * and StateWord decide most of the wording, so they must be set before; nothing is kept between
 * calls. HasGoneWrong serves the makers of texts here and also the callers who choose colours and
 * what is told again.
 */
#include "trade/notices/ReportTexts.h"

#include "LmProxy2/LmProxy.h"
#include "LmProxy2/TSObject.h"
#include "kyTrade/OrderFields.h"
#include "kyTrade/OrderUtil.h"
#include "resources/texts/Deal.h"
#include "resources/texts/DealTerms.h"
#include "resources/texts/Reports.h"
#include "services/TradeSvcConfig.h"

namespace
{
bool Is(const COrder& order, unsigned flag) { return order.ReportFlags & flag; }

// Empty means that it is no change. A cancellation is asked first, so it wins if several flags are
// set.
CString NameChange(const COrder& order)
{
    using namespace orderreport;
    if (Is(order, Cancellation)) return text::DeleteOrder;
    if (Is(order, VolumeChange)) return text::ChangeQuantity;
    return Is(order, PriceChange) ? CString(text::ChangePrice) : CString();
}

CString MakeTitle(const COrder& order, const CTradeSvcConfig& config)
{
    using namespace orderreport;
    const CString change = NameChange(order);
    // Comes before all else, as neither success nor failure may be claimed while the state is
    // unknown.
    if (order.StateWord & orderstate::Unknown)
        return change.empty() ? CString(text::OrderStateUnknown) : Format(text::ChangeStateUnknown, change);
    // Our words say more than the usual ones of a server. It has others for what he did not ask for: a settlement, or
    // the end of an order's day.
    const CString usual = config.GetReportInfo(static_cast<int>(GetAccountKind(order.TT)), order.ReportType).text;
    if (!order.ReportText1.empty() && order.ReportText1 != usual) return order.ReportText1;
    const CString result = Is(order, Failure) ? text::Failed : text::Succeeded;
    if (!change.empty()) return change + result;
    // A fill says how far the order has come: with nothing left open it is filled, else partly
    // filled.
    if (Is(order, Fill)) return order.GetOpenVol() <= 0 ? text::Filled : text::PartlyFilled;
    return CString(Is(order, Reservation) ? text::Reserved : text::Ordered) + result;
}

// A price that is a word has no unit.
std::pair<CString, CString> MakePrice(const COrder& order)
{
    const CString unit = CTradeFormatUtil::GetPriceUnit(order);
    // A fill has a real price even if the order named only a kind of price, so it is shown as a
    // number.
    if (Is(order, orderreport::Fill)) return {CTradeFormatUtil::FormatPrice(order.Price), unit};
    const bool isNumber = HasLimit(order);
    // Both stay empty: a limit of 0 means that the price is not known, save for two legs, which
    // may be priced at 0.
    if (isNumber && order.Price == 0 && !HasTwoLegs(order.TT)) return {}; // a row names no kind of price
    return {CTradeFormatUtil::FormatPriceString(order), isNumber ? unit : CString()};
}

// A row alone tells neither credit nor offset.
CString MakeType(const COrder& order)
{
    // Without a condition the order was not completed from the server's list, so only its kind of
    // trade is told.
    const bool isComplete = order.Cond != Lm_COND::None;
    return isComplete ? CTradeFormatUtil::FormatTypeString(order) : CTradeFormatUtil::GetTradeTypeString(order.TT);
}

CString MakeNewPrice(const COrder& order, const CString& price, const CString& unit)
{
    // An empty term or unit would leave two blanks side by side or one at the end; both are taken
    // out.
    return Trim(Replace(Format(text::PriceChanged, CTradeFormatUtil::FormatTermString(order), price, unit), "  ", " "));
}

// Of a fill, what this one brought and not the sum in MatchVol: 3 and then 4 out of 10 are told as
// 3 and 4.
int GetReportedVol(const COrder& order) { return Is(order, orderreport::Fill) ? order.FillVol : order.Vol; }

CString MakeStockReportText(const COrder& order)
{
    const auto tell = [&order](int volume) { return CTradeFormatUtil::TellVol(order, std::abs(volume)); };
    const ToldVolume change = tell(order.ChangeVol), left = tell(order.GetOpenVol());
    const auto [price, priceUnit] = MakePrice(order);
    if (Is(order, orderreport::Cancellation)) return Format(text::CancelledQuantity, change.count, change.unit);
    if (Is(order, orderreport::VolumeChange)) {
        // A negative change adds to the order: -3 is told as an increase by 3, since tell drops
        // the sign.
        const CString direction = order.ChangeVol < 0 ? text::IncreaseWord : text::CancelWord;
        return Format(text::QuantityLeft, direction, change.count, change.unit, left.count, left.unit);
    }
    if (Is(order, orderreport::PriceChange)) return MakeNewPrice(order, price, priceUnit);
    const ToldVolume whole = tell(GetReportedVol(order));
    return Format(text::OrderedQuantity, whole.count, whole.unit, price, priceUnit);
}

CString MakeFutOptReportText(const COrder& order)
{
    const auto [price, unit] = MakePrice(order);
    if (Is(order, orderreport::Cancellation)) return Format(text::CancelledContracts, order.ChangeVol);
    if (Is(order, orderreport::VolumeChange)) return Format(text::ContractsLeft, order.ChangeVol, order.GetOpenVol());
    if (Is(order, orderreport::PriceChange)) return MakeNewPrice(order, price, unit);
    return Format(text::OrderedContracts, GetReportedVol(order), price, unit);
}

CString MakeForeignReportTextA(const COrder& order)
{
    const auto [price, currency] = MakePrice(order);
    if (Is(order, orderreport::Cancellation)) return Format(text::CancelledSharesNow, order.ChangeVol);
    // Tells what is left and at which price, not how much was taken off.
    if (Is(order, orderreport::VolumeChange))
        return CString(text::QuantityNow) + Format(text::SharesNow, order.GetOpenVol(), price, currency);
    const TextId pattern = Is(order, orderreport::Fill) ? text::FilledSharesNow : text::OrderedShares;
    return Format(pattern, GetReportedVol(order), price, currency);
}

// Of a change that has failed nothing was taken off, and of another nobody may know how much.
CString MakeQuantity(const COrder& order)
{
    // Only cancellations and changes of volume go without a text then; a new order or a new price
    // may well have a ChangeVol of 0 and is still told.
    const bool isKnown = order.ChangeVol != 0 && !HasGoneWrong(order);
    if (!isKnown && Is(order, orderreport::Cancellation | orderreport::VolumeChange)) return {};
    switch (GetAccountKind(order.TT)) {
    case AccountKind::Futures: return MakeFutOptReportText(order);
    case AccountKind::HongKong: return MakeForeignReportTextA(order);
    default: return MakeStockReportText(order);
    }
}

CString JoinWords(std::vector<CString> words)
{
    std::erase(words, CString());
    return Join(words, " ");
}

// How the whole order stands, and below that what has just happened to it.
CString MakeForeignQuantityB(const COrder& order)
{
    using namespace orderreport;
    const auto [price, currency] = MakePrice(order);
    // An order or a new price has one line only; the totals are for what has cut or filled it.
    if (!Is(order, Cancellation | VolumeChange | Fill))
        return Format(Is(order, Reservation) ? text::ReservedShares : text::OrderedShares, order.Vol, price, currency);
    // With the state unknown no totals can be told; MakeForeignReportTextB trims the line break
    // this leaves behind.
    if (order.StateWord & orderstate::Unknown) return {};

    const bool hasFailed = Is(order, Failure);
    // For an order of 10 with 2 cancelled and 5 filled, the first line has these three numbers.
    // After a failure it is left out, and only the attempt is told.
    const CString totals =
        hasFailed ? CString()
                  : Format(text::OrderCutInShares, order.Vol, "", "", order.CancelVol, order.MatchVol) + "\n";
    if (Is(order, Cancellation)) return totals + CString(hasFailed ? text::OrderNotDeleted : text::OrderDeleted);
    if (Is(order, VolumeChange))
        return totals +
               Format(text::CancelledShares, order.ChangeVol, CString(hasFailed ? text::Failed : text::Succeeded));
    return totals + Format(text::FilledShares, order.FillVol, price, currency);
}

CString MakeForeignReportTextB(const COrder& order, const CTradeSvcConfig& config)
{
    CString side = CTradeFormatUtil::FormatSideString(order);
    if (order.PT == Lm_PT::LongLasting) side = Format("%s(%s)", side, CString(text::GoodTillCancelled));
    const CString market = config.GetExchangeName(order.ProdID, {});
    return Trim(Format("%s  %s  %s\n%s", side, market, order.FormatSymbolString(), MakeForeignQuantityB(order)));
}

ReportContent MakeRpsReportText(const COrder& order, const CTradeSvcConfig& config)
{
    const CString detail =
        order.ReportText2.empty()
            ? config.GetReportInfo(static_cast<int>(GetAccountKind(order.TT)), order.ReportType).detail
            : order.ReportText2;
    // The symbol stands where other reports have the account.
    return {MakeTitle(order, config), order.FormatSymbolString(), detail, order.ErrMsg};
}
} // namespace

bool HasGoneWrong(const COrder& order)
{
    // An unknown state counts as wrong too, since nobody can tell whether the order or its change
    // stands.
    return Is(order, orderreport::Failure) || (order.StateWord & orderstate::Unknown);
}

bool StaysUntilClosed(const COrder& order) { return HasGoneWrong(order) || Is(order, orderreport::Earlier); }

bool HasFinishedTexts(const CString& service) { return service == "BRUX_RPS"; }

ReportContent GetReportContent(const COrder& order)
{
    const std::shared_ptr<ITSObject> service = order.TSID.empty() ? nullptr : LmpFindTSObject(order.TSID);
    // With no service named, or none found, an empty configuration takes its place, so a report
    // can still be put into words.
    return GetReportContent(order, service ? service->GetConfig() : ITSConfig(CXmlNode()));
}

ReportContent GetReportContent(const COrder& order, const ITSConfig& service)
{
    const CTradeSvcConfig config(service);
    if (HasFinishedTexts(order.TSID)) return MakeRpsReportText(order, config);
    const CString account = JoinWords({order.DealAcc, order.OrderNo});
    const AccountKind kind = GetAccountKind(order.TT);
    if (order.ReportFlags == 0) {
        // A copy, because FillReportInfo writes its texts into it. It is asked only if the report
        // brought no text of its own.
        COrder told = order;
        if (told.ReportText1.empty()) config.FillReportInfo(static_cast<int>(kind), told);
        return {told.ReportText1, account, told.ReportText2};
    }
    if (kind == AccountKind::HongKong && service.GetSetting("Reports").GetInt("ForeignTotals") != 0)
        return {MakeTitle(order, config), account, MakeForeignReportTextB(order, config), order.ErrMsg};
    // MakeNewPrice has the term in it already, and naming it here would tell it twice. For Hong
    // Kong MakeForeignReportTextA gives no term, so there it stays in the line.
    const bool namesTerm = Is(order, orderreport::PriceChange) && kind != AccountKind::HongKong; // MakeNewPrice
    const CString line =
        JoinWords({CTradeFormatUtil::FormatSideString(order),
                   MakeType(order),
                   order.FormatSymbolString(),
                   namesTerm ? CString() : CTradeFormatUtil::FormatTermString(order),
                   MakeQuantity(order),
                   config.GetSourceText(static_cast<int>(kind), order.OrderSource).value_or(CString())});
    return {MakeTitle(order, config), account, line, order.ErrMsg};
}

CString GetReportHeading(const COrder& order)
{
    if (order.ReportFlags == 0) return text::UnaskedReport;
    const CString heading = Is(order, orderreport::Fill) ? text::FillReport : text::OrderReport;
    return Is(order, orderreport::Earlier) ? Format(text::EarlierReport, heading) : heading;
}

CString BuildReportOpenCommand(const COrder& order)
{
    const unsigned list = Is(order, orderreport::Fill) ? orderreport::Fill : orderreport::Order;
    // Whatever is not a fill, a cancellation too, opens the list of orders. The double colon
    // leaves one field of the command empty, and the list has to stay behind it.
    return Format("Q:%s:%d:%d::%d", order.TSID, static_cast<int>(order.DealType), static_cast<int>(order.TT), list);
}
