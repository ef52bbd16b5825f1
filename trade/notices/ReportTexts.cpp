/*
 * Puts an order and its report flags into the customer's words: a title, the account with the
 * order number, a line on what was ordered, and the reason of a failure. GetReportContent gathers
 * these parts, and the quantity is worded by the kind of account: futures, Hong Kong, or stocks
 * for the rest. Flags are tested in a fixed order and the first that matches decides, so moving a
 * test changes the text of orders with several flags. Nothing is kept between calls.
 */
#include "trade/notices/ReportTexts.h"

#include "kyTrade/OrderUtil.h"
#include "resources/texts/Deal.h"
#include "resources/texts/Reports.h"
#include "resources/texts/Symbols.h"

namespace
{
// True when at least one bit of the mask is set, so two flags joined by | ask for either.
bool Is(const COrder& order, unsigned flag) { return order.ReportFlags & flag; }

// An unknown state outranks everything, then a text that came with the report, then the flags.
// Failure with Cancellation gives DeleteOrder followed by Failed. A fill gets no result word: with
// 0 open it is Filled, with 3 open PartlyFilled.
CString MakeTitle(const COrder& order)
{
    using namespace orderreport;
    if (order.StateWord & orderstate::Unknown) return text::OrderStateUnknown;
    if (!order.ReportText1.empty()) return order.ReportText1;
    const CString result = Is(order, Failure) ? text::Failed : text::Succeeded;
    if (Is(order, Cancellation)) return CString(text::DeleteOrder) + result;
    if (Is(order, VolumeChange)) return CString(text::ChangeQuantity) + result;
    if (Is(order, PriceChange)) return CString(text::ChangePrice) + result;
    if (Is(order, Fill)) return order.GetOpenVol() <= 0 ? text::Filled : text::PartlyFilled;
    return CString(Is(order, Reservation) ? text::Reserved : text::Ordered) + result;
}

// A price that is a word has no unit.
std::pair<CString, CString> MakePrice(const COrder& order, const CString& unit)
{
    // A fill was made at a number, so it has its unit even when the order's own price is a word.
    if (Is(order, orderreport::Fill)) return {CTradeFormatUtil::FormatPrice(order.Price), unit};
    const bool isNumber = HasOwnPrice(order.PT) && order.TT != Lm_TT::FixedPrice;
    return {CTradeFormatUtil::FormatPriceString(order), isNumber ? unit : CString()};
}

int GetReportedVol(const COrder& order) { return Is(order, orderreport::Fill) ? order.FillVol : order.Vol; }

CString MakeStockReportText(const COrder& order)
{
    const CString unit = order.GetVolUnitTypeString();
    // The sign is dropped because a word tells the direction: -3000 at a unit of 1000 counts as 3.
    const auto count = [&order](int volume) { return std::abs(volume) / order.GetVolUnit(); };
    const auto [price, priceUnit] = MakePrice(order, text::Dollars);
    if (Is(order, orderreport::Cancellation)) return Format(text::CancelledQuantity, count(order.ChangeVol), unit);
    if (Is(order, orderreport::VolumeChange)) {
        // ChangeVol is what was taken off, so a negative one is an increase: -2000 at a unit of
        // 1000 reads as IncreaseWord with 2.
        const CString direction = order.ChangeVol < 0 ? text::IncreaseWord : text::CancelWord;
        return Format(text::QuantityLeft, direction, count(order.ChangeVol), unit, count(order.GetOpenVol()), unit);
    }
    if (Is(order, orderreport::PriceChange)) return Format(text::PriceChanged, "", price, priceUnit);
    return Format(text::OrderedQuantity, count(GetReportedVol(order)), unit, price, priceUnit);
}

CString MakeFutOptReportText(const COrder& order)
{
    const auto [price, unit] = MakePrice(order, text::Points);
    // Without a positive ChangeVol the text is empty, and JoinWords then leaves it out of the
    // line.
    if (Is(order, orderreport::Cancellation))
        return order.ChangeVol > 0 ? Format(text::CancelledContracts, order.ChangeVol) : CString();
    if (Is(order, orderreport::VolumeChange)) return Format(text::ContractsLeft, order.ChangeVol, order.GetOpenVol());
    if (Is(order, orderreport::PriceChange)) return Format(text::PriceChanged, "", price, unit);
    return Format(text::OrderedContracts, GetReportedVol(order), price, unit);
}

CString MakeForeignReportText(const COrder& order)
{
    const auto [price, currency] =
        MakePrice(order, order.CurrencyID == "MUT" ? CString(text::AnyCurrency) : order.CurrencyID);
    if (Is(order, orderreport::Cancellation)) return Format(text::CancelledSharesNow, order.ChangeVol);
    // Here the volume still open is told, not the size of the change.
    if (Is(order, orderreport::VolumeChange))
        return CString(text::QuantityNow) + Format(text::SharesNow, order.GetOpenVol(), price, currency);
    const TextId pattern = Is(order, orderreport::Fill) ? text::FilledSharesNow : text::OrderedShares;
    return Format(pattern, GetReportedVol(order), price, currency);
}

// Of a change that has failed nothing was taken off.
CString MakeQuantity(const COrder& order)
{
    // An unknown outcome counts as gone wrong too. A failed price change is not stopped here and
    // keeps its text.
    if (HasGoneWrong(order) && Is(order, orderreport::Cancellation | orderreport::VolumeChange)) return {};
    switch (GetAccountKind(order.TT)) {
    case AccountKind::Futures: return MakeFutOptReportText(order);
    case AccountKind::HongKong: return MakeForeignReportText(order);
    default: return MakeStockReportText(order);
    }
}

// Empty parts go first, so they leave no double blanks: "A", "" and "B" become "A B".
CString JoinWords(std::vector<CString> words)
{
    std::erase(words, CString());
    return Join(words, " ");
}
} // namespace

bool HasGoneWrong(const COrder& order)
{
    return Is(order, orderreport::Failure) || (order.StateWord & orderstate::Unknown);
}

ReportContent GetReportContent(const COrder& order)
{
    const CString account = JoinWords({order.DealAcc, order.OrderNo});
    // Without flags there is no event to word: the report's own texts serve as title and line, and
    // the reason stays empty.
    if (order.ReportFlags == 0) return {order.ReportText1, account, order.ReportText2};
    const CString line = JoinWords({CTradeFormatUtil::FormatSideString(order),
                                    CTradeFormatUtil::FormatTypeString(order),
                                    order.FormatSymbolString(),
                                    order.PT == Lm_PT::LongLasting ? CString(text::GoodTillCancelled)
                                                                   : CTradeFormatUtil::GetCondString(order.Cond),
                                    MakeQuantity(order)});
    return {MakeTitle(order), account, line, order.ErrMsg};
}

CString GetReportHeading(const COrder& order)
{
    if (order.ReportFlags == 0) return text::UnaskedReport;
    return Is(order, orderreport::Fill) ? text::FillReport : text::OrderReport;
}

// DealType goes in as its number, so the values of its enumerators are part of the command's
// format.
CString BuildReportOpenCommand(const COrder& order)
{
    return Format("Q:%s:%d", order.TSID, static_cast<int>(order.DealType));
}
