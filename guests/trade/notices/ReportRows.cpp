/*
 * Reads the rows a server pushes into events of orders and makes full reports of them when asked.
 * Read leaves out rows whose event it has met before and adds up the volumes of each order, so
 * rows have to reach it in the order they happened. Each row it returns has its own text and a
 * copy of those volumes; MakeReport needs nothing else and parses that text again. Complete then
 * adds what only the server's list of orders knows.
 */
#include "trade/notices/ReportRows.h"

#include "LmProxy2/FieldText.h"
#include "LmProxy2/OrderRow.h"
#include "resources/texts/TradeLogin.h"
#include "trade/notices/ReportTexts.h"

namespace
{
enum Head { Type = 5 };
// The numbers run on from the last one given: TradeType is 4, Quantity 8, Time 12.
enum Body { OID = 2, OrderNo, TradeType, Side = 7, Quantity, Text, Price, FillID, Time };
enum ReportType { Accepted = 1, Reduced = 3, Cancelled = 4, NewPrice = 6, Filled = 88 };

constexpr std::pair<ReportType, unsigned> kFlags[] = {
    {Accepted, orderreport::Order},
    {Reduced, orderreport::Order | orderreport::VolumeChange},
    {Cancelled, orderreport::Order | orderreport::Cancellation},
    {NewPrice, orderreport::Order | orderreport::PriceChange},
    {Filled, orderreport::Fill},
};

struct Fields {
    explicit Fields(const CString& row)
        : head(ParseFieldHead(row).value_or(FieldNumberMap())), body(ParseFieldBody(row).value_or(FieldNumberMap()))
    {
    }
    // "20261228 093000250" is the last field, so a row that has all of it is whole.
    bool AreWhole() { return body[Time].size() == 18; }
    int GetType() { return ToInt(head[Type]); }

    FieldNumberMap head;
    FieldNumberMap body;
};

// Changes have no ids, and only their texts tell them apart.
CString NameEvent(Fields& fields, const CString& row)
{
    const int type = fields.GetType();
    const CString &order = fields.body[OID], &fill = fields.body[FillID];
    // An order is taken to be accepted and cancelled once, and a fill has its id: the acceptance
    // of A1 is "A1|1|", known again even if its text differs. Any other row is its own name.
    const bool isUnique = type == Accepted || type == Cancelled || !fill.empty();
    return isUnique && !order.empty() ? Format("%s|%d|%s", order, type, fill) : row;
}

void TakeListed(COrder& report, const LMP_QUERYORDER_RECORD& order)
{
    // The import writes over the report, and the list may be further on. A fill of 2 out of 10
    // must not show the 10 the list has by now, so what the row told is kept and put back.
    const COrder told = report;
    report.ImportQueryResData(order);
    report.ErrMsg.clear();
    report.ReportFlags = told.ReportFlags;
    if (order.IsPreOrder && told.ReportType == Accepted) report.ReportFlags |= orderreport::Reservation;
    const bool isFill = told.ReportType == Filled;
    // A price of 0 counts as missing from the row, except for a fill of two legs.
    const bool isPriceKnown = told.Price != 0 || (isFill && HasTwoLegs(order.TT)); // which may fill at 0
    if (isPriceKnown && (isFill || HasOwnPrice(order.PT))) report.Price = told.Price;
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
} // namespace

CTime ReadWallClock(const CString& digits)
{
    const auto read = [&digits](int place) { return ToInt(Mid(digits, place, 2)); };
    // "20261228093000" gives that date and 9 * 3600 + 30 * 60 + 0 = 34200 seconds of the day.
    return CTime::FromDate(ToInt(Left(digits, 8)), read(8) * 3'600 + read(10) * 60 + read(12));
}

std::optional<ReportRow> CReportRows::Read(const CString& text)
{
    Fields fields(text);
    ReportRow row{.text = text};
    // A damaged row is remembered by its text alone, so the whole one can still come after it.
    if (!known_.insert(fields.AreWhole() ? NameEvent(fields, text) : text).second) return std::nullopt;
    if (!fields.AreWhole()) return row;
    const CString& stamp = fields.body[Time];
    // Skips the blank at place 8 and leaves the milliseconds, from place 15 on, to MakeReport.
    row.place.time = ReadWallClock(Left(stamp, 8) + Mid(stamp, 9, 6));
    row.kind = ReadTradeType(ToInt(fields.body[TradeType]));
    row.id = fields.body[OID];
    if (row.id.empty()) return row;

    const int type = fields.GetType(), quantity = ToInt(fields.body[Quantity]);
    // A new id starts at zero. Accepted 10, filled 3 and reduced by 2 makes 10, 3 and 2; the row
    // gets a copy, which later rows don't change.
    ReportRow::Volumes& order = orders_[row.id];
    if (type == Accepted) order.ordered = quantity;
    if (type == Filled) order.filled += quantity;
    if (type == Reduced || type == Cancelled) order.cancelled += quantity;
    row.order = order;
    return row;
}

COrder CReportRows::MakeReport(const ReportRow& row)
{
    COrder report;
    Fields fields(row.text);
    auto& [head, body] = fields;
    if (!fields.AreWhole()) {
        report.ReportText1 = text::ReportIsDamaged;
        report.ReportText2 = text::ReportDamagedAdvice;
        return report;
    }
    report.DealTime = row.place.time;
    report.DealTimeMs = ToInt(Mid(body[Time], 15));
    report.ReportType = fields.GetType();
    report.OID = body[OID];
    report.OrderNo = body[OrderNo];
    report.OMID = body[FillID];
    report.TT = row.kind;
    report.ReportText1 = body[Text];

    const auto* const kind =
        std::ranges::find(kFlags, report.ReportType, [](const auto& each) { return int{each.first}; });
    LmTradeNotify order;
    // Flags are set only below, so a type without an entry, or an order that can't be read, stays
    // a report without them and keeps its text.
    if (kind == std::end(kFlags) || !ReadOrder(row.text, order)) return report;
    report.SetSymbol(order.symbol);
    report.ProdID = order.symbol;
    report.ProdID2 = order.symbol2;
    report.DealType = GetDealType(order.TT);
    report.ETT = order.TT == Lm_TT::Emerging;
    report.BS = body[Side] == "B" ? Lm_BS::Buy : body[Side] == "S" ? Lm_BS::Sell : Lm_BS::None;
    report.Price = ToDouble(body[Price]);
    report.ReportFlags = kind->second;

    const int quantity = ToInt(body[Quantity]);
    if (report.ReportType == Filled) report.FillVol = quantity;
    if (report.ReportType == Reduced || report.ReportType == Cancelled) report.ChangeVol = quantity;
    report.Vol = row.order.ordered;
    report.MatchVol = row.order.filled;
    report.CancelVol = row.order.cancelled;
    return report;
}

// One look through the day is for all of them: he may have cancelled thousands of orders at once.
void CReportRows::Complete(std::vector<COrder>& reports, const ITSResultQueryOrder& orders)
{
    std::map<CString, const LMP_QUERYORDER_RECORD*> told;
    for (const COrder& report : reports)
        told[report.OID] = nullptr;
    for (const LMP_QUERYORDER_RECORD& order : orders)
        if (const auto found = told.find(order.OID); found != told.end()) found->second = &order;
    // An order the list does not have is still null here, and its report stays as the row made it.
    for (COrder& report : reports)
        if (const auto* const order = told[report.OID]; order && report.ReportFlags != 0) TakeListed(report, *order);
}
