/*
 * Turns rows of report text into orders, dropping those already seen, and later fills them out
 * from the order list. Read takes the fields apart, names the event to detect repeats, and adds
 * its quantity to the running counts of its order. Complete then imports the matching record, but
 * puts back what the report itself said. known_ and orders_ last from row to row, so rows must be
 * read in the order of their arrival.
 */
#include "trade/notices/ReportRows.h"

#include "LmProxy2/FieldText.h"
#include "LmProxy2/OrderRow.h"
#include "resources/texts/TradeLogin.h"
#include "trade/notices/ReportTexts.h"

namespace
{
enum Head { Type = 5 };
// Numbers of the fields in the body, counting on from the last one given: Quantity is 8, Time is
// 12.
enum Body { OID = 2, OrderNo, Side = 7, Quantity, Text, Price, FillID, Time };
enum ReportType { Accepted = 1, Reduced = 3, Cancelled = 4, NewPrice = 6, Filled = 88 };

constexpr std::pair<ReportType, unsigned> kFlags[] = {
    {Accepted, orderreport::Order},
    {Reduced, orderreport::Order | orderreport::VolumeChange},
    {Cancelled, orderreport::Order | orderreport::Cancellation},
    {NewPrice, orderreport::Order | orderreport::PriceChange},
    {Filled, orderreport::Fill},
};

// "20261228 093000250". It is the last field, so a row that has all of it is whole.
bool ReadTime(const CString& stamp, COrder& report)
{
    if (stamp.size() != 18) return false;
    // The blank at place 8 is skipped: the example gives 20261228093000, and the 250 from place 15
    // on are the milliseconds.
    report.DealTime = ReadWallClock(Left(stamp, 8) + Mid(stamp, 9, 6));
    report.DealTimeMs = ToInt(Mid(stamp, 15));
    return true;
}

// Changes have no ids, and only their texts tell them apart.
CString NameEvent(const COrder& report, const CString& row)
{
    // An acceptance or cancellation is named by order and type, a fill also by its own id, so the
    // same event in a differently worded row is still a repeat. Anything else is named by its
    // whole row.
    const bool isUnique = report.ReportType == Accepted || report.ReportType == Cancelled || !report.OMID.empty();
    return isUnique && !report.OID.empty() ? Format("%s|%d|%s", report.OID, report.ReportType, report.OMID) : row;
}
} // namespace

CTime ReadWallClock(const CString& digits)
{
    const auto read = [&digits](int place) { return ToInt(Mid(digits, place, 2)); };
    // The time becomes seconds of the day: 093000 is 9 * 3,600 + 30 * 60 = 34,200.
    return CTime::FromDate(ToInt(Left(digits, 8)), read(8) * 3'600 + read(10) * 60 + read(12));
}

std::optional<COrder> CReportRows::Read(const CString& row)
{
    FieldNumberMap head = ParseFieldHead(row).value_or(FieldNumberMap());
    FieldNumberMap body = ParseFieldBody(row).value_or(FieldNumberMap());
    COrder report;
    // A row that cannot be parsed leaves the map empty, so it ends here too. It is reported once;
    // the same text again gives nothing.
    if (!ReadTime(body[Time], report)) {
        report.ReportText1 = text::ReportIsDamaged;
        report.ReportText2 = text::ReportDamagedAdvice;
        return known_.insert(row).second ? std::optional(report) : std::nullopt;
    }
    report.ReportType = ToInt(head[Type]);
    report.OID = body[OID];
    report.OrderNo = body[OrderNo];
    report.OMID = body[FillID];
    // This must come before the counting below, or a repeated fill would be added twice.
    if (!known_.insert(NameEvent(report, row)).second) return std::nullopt;

    const auto* const kind =
        std::ranges::find(kFlags, report.ReportType, [](const auto& each) { return int{each.first}; });
    LmTradeNotify order;
    const bool isOrder = ReadOrder(row, order);
    report.TT = order.TT;
    report.ReportText1 = body[Text];
    // A row of another type, or without a readable order, still shows its text, but counts for
    // nothing and gets no flags here.
    if (kind == std::end(kFlags) || !isOrder) return report;
    report.SetSymbol(order.symbol);
    report.ProdID = order.symbol;
    report.ProdID2 = order.symbol2;
    report.DealType = GetDealType(order.TT);
    report.ETT = order.TT == Lm_TT::Emerging;
    report.BS = body[Side] == "B" ? Lm_BS::Buy : body[Side] == "S" ? Lm_BS::Sell : Lm_BS::None;
    report.Price = ToDouble(body[Price]);
    report.ReportFlags = kind->second;

    const int quantity = ToInt(body[Quantity]);
    // The counts belong to the order, the single quantity to the report. Accepted with 10, then
    // filled with 3 and 4, the last report has FillVol 4, MatchVol 7 and Vol 10.
    Progress& progress = orders_[report.OID];
    if (report.ReportType == Accepted) progress.ordered = quantity;
    if (report.ReportType == Filled) progress.filled += report.FillVol = quantity;
    if (report.ReportType == Reduced || report.ReportType == Cancelled)
        progress.cancelled += report.ChangeVol = quantity;
    report.Vol = progress.ordered;
    report.MatchVol = progress.filled;
    report.CancelVol = progress.cancelled;
    return report;
}

void CReportRows::Complete(COrder& report, const ITSResultQueryOrder& orders)
{
    const auto found = std::ranges::find(orders, report.OID, &LMP_QUERYORDER_RECORD::OID);
    if (report.ReportFlags == 0 || found == orders.end()) return;
    // The import overwrites the report, so its own values are kept aside first.
    const COrder told = report;
    report.ImportQueryResData(*found);
    report.ErrMsg.clear();
    report.ReportFlags = told.ReportFlags;
    if (found->IsPreOrder && told.ReportType == Accepted) report.ReportFlags |= orderreport::Reservation;
    const bool isFill = told.ReportType == Filled;
    // A price of 0 otherwise means that the report named none, and the list's price stays. A price
    // from anything but a fill counts only if the order's price type has one of its own.
    const bool isPriceKnown = told.Price != 0 || (isFill && HasTwoLegs(found->TT)); // which may fill at 0
    if (isPriceKnown && (isFill || HasOwnPrice(found->PT))) report.Price = told.Price;
    // The list may already include later events; these values stay as they were at the time of
    // this report.
    for (int COrder::*const count : {&COrder::ReportType,
                                     &COrder::MatchVol,
                                     &COrder::CancelVol,
                                     &COrder::FillVol,
                                     &COrder::ChangeVol,
                                     &COrder::DealTimeMs})
        report.*count = told.*count;
    report.ReportText1 = told.ReportText1;
    report.DealTime = told.DealTime;
}
