// Everything about an account in one reply: orders with their fills, matches and positions, each in a section of its
// own. The caller gets records alone; member 4 of each tells its section.
#include "commands/Commands.h"

#include "LmProxy2/border/FuturesRecords.h"
#include "commands/Shared.h"
#include "protocol/Converters.h"
#include "protocol/RowReader.h"

namespace
{
// The hidden columns bear the numbers of the members that they fill.
constexpr MemberTable kSameMembers{"1..3 H1  5..107 H5"};

constexpr FieldTable kOrderFields{
    "AID H1  TDate H5  TT H6  StockID H7  BS H8  OT H9  PriceType H10  Price H11  Qoriginal H12  OrderNo H13  "
    "IsPreOrder H14  Qmatched H15  QCancel H16  State H21  StateMsg H22  OID H23  Source H24  CID H25  Code H26  "
    "CodeMsg H27  Qcurrent H28  PayType H30  AvgPrice H31  PromoteBroker H36  Amt H37  ORDCOND H47  "
    "MARKETPRICETYPE H48  DAYTRD H49  CanCancel H108  CanModify H109  CanHigh H110  CreateTime H111  "
    "UpdateTime H112  ConfirmTime H113"};
constexpr FieldTable kFillFields{
    "Action H1  Qcancel H4  Qcurrent H5  ODID H6  TDate H7  TT H8  StockID H9  BS H10  OT H11  Price H12  "
    "Qmatched H13  OrderNo H14  MatchTime H15  Fee H16  Tax H17  OID H18  OMID H19  ORDCOND H26  "
    "MARKETPRICETYPE H27  DAYTRD H28  PriceType H29  Code H31  CodeMsg H32  CreateTime H33  ConfirmTime H34"};
constexpr MemberTable kFillMembers{"4..32 H4"};
constexpr FieldTable kMatchFields{
    "AID H1  TDate H5  TT H6  StockID H7  StockName H8  BS H9  OT H10  Price H11  Qmatched H12  OrderNo H14  "
    "MatchTime H16  Fee H17  Tax H18  OID H19  OMID H20  Source H21  CID H22  ORDCOND H24  DAYTRD H27"};
constexpr FieldTable kGroupFields{
    "AID H1  TT H5  StockID H6  StockName H7  Cost H58  RefPrice H59  AMT H60  Restricted H61  Remit H62  "
    "Payment H65  CRSellOut H66  DBSellOut H69  CRRedeem H74  DBRedeem H75  CRAmount H76  DBAmount H77  "
    "CRSecurityAmt H78  DBGuarantee H79  CRInt H80  DBInt H81  Fee H82  Qty0Info1 H110  Qty0Info2 H111  "
    "Qty0Info3 H112  Qty0Info4 H113  Qty0Info5 H114  Qty3Info1 H115  Qty3Info2 H116  Qty3Info3 H117  Qty3Info4 H118  "
    "Qty3Info5 H119  Qty1Info1 H120  Qty1Info2 H121  Qty1Info3 H122  Qty1Info4 H123  Qty1Info5 H124  Qty2Info1 H125  "
    "Qty2Info2 H126  Qty2Info3 H127  Qty2Info4 H128  Qty2Info5 H129"};

constexpr FieldTable kFuturesOrderFields{
    "AID H1  TDate H5  ProductType H6  CommID H7  CommName H8  BS H9  PriceType H10  Price H11  Qoriginal H12  "
    "Offset H13  Cond H14  CommID2 H15  CommName2 H16  BS2 H17  IsPreOrder H18  OrderNo H19  Qmatched H20  "
    "State H26  StateMsg H27  OID H28  Source H29  CID H30  Qcurrent H31  AvgPrice H33  Code H38  CodeMsg H39  "
    "Amt H40  CanCancel H108  CanModify H109  CreateTime H111  UpdateTime H112  ConfirmTime H113"};
constexpr FieldTable kFuturesFillFields{
    "Action H1  Qcancel H4  Qcurrent H5  ODID H6  TDate H7  ProductType H8  CommID H9  CommName H10  BS H11  "
    "PriceMatch H12  QtyMatch H13  Offset H14  CommID2 H15  CommName2 H16  BS2 H17  PriceMatch2 H18  QtyMatch2 H19  "
    "OrderNo H20  MatchTime H21  Fee H22  Tax H23  Currency H24  OID H25  OMID H26  Price H35  CreateTime H36  "
    "ConfirmTime H37"};
constexpr MemberTable kFuturesFillMembers{"4..35 H4"};
constexpr FieldTable kFuturesMatchFields{
    "AID H1  TDate H5  ProductType H6  CommID H7  CommName H8  BS H9  PriceMatch H11  QtyMatch H12  Offset H13  "
    "Cond H14  CommID2 H15  CommName2 H16  BS2 H17  PriceMatch2 H18  QtyMatch2 H19  OrderNo H20  MatchTime H21  "
    "Fee H22  Tax H23  Currency H24  OID H25  OMID H26  Source H27  CID H28"};
constexpr FieldTable kFuturesPositionFields{
    "ProductType H5  CommID H6  CommName H7  BS H8  CommID2 H9  CommName2 H10  BS2 H11  Qty H12  AvgPrice H13  "
    "Gain H14  RefPrice H15  Deposit1 H16  TDate H17  Qty2 H18  AvgPrice2 H19  Gain2 H20  RefPrice2 H21  "
    "Deposit2 H22  PreTDate H23  Cost H24  Cost2 H25  Currency H26  Symb H27  Symb2 H28  BQty H29  SQty H30  "
    "BMQty H31  SMQty H32  ChargeQty H33  MixQty H34  SetQty H35  CID H36  Source H37  CurPrice H38  Offset H39  "
    "OrderNo H40  OrderNo2 H41"};
constexpr FieldTable kFuturesTotalFields{
    "ProductType H5  CommID H6  BS H7  CommLongName H8  CommName H9  Qty H10  AvgPrice H11  Gain H12  RefPrice H13  "
    "Deposit H14  CommID2 H15  BS2 H16  CommLongName2 H17  CommName2 H18  Qty2 H19  AvgPrice2 H20  Gain2 H21  "
    "RefPrice2 H22  Deposit2 H23  ChargeQty H24  MixQty H25  SetQty H26  CID H27  Source H28  Currency H29  "
    "SortKey H30"};

// A new record with all that goes over as it is. Null when the caller gave no list.
template <class Record>
Record* Begin(DUDRow& row, DUDCall& call)
{
    Record* const record = call.AddRecord<Record>();
    row.record = record;
    if (!record) return nullptr;
    Fill(*record, kSameMembers, row);
    record->Set(CTradeRecord::Section, std::to_string(row.section));
    return record;
}

void ConvertSide(CTradeRecord& record, int member) { record.Set(member, SideToCode(record.Get(member))); }

bool FinishOrder(DUDRow& row, DUDCall& call)
{
    using enum COrderRecord::Member;
    auto* const order = Begin<COrderRecord>(row, call);
    if (!order) return true;
    ConvertSide(*order, Side);
    order->Set(OrderKind, IsYes(row.H(OrderKind)) ? "1" : "0");
    order->Set(Actions, YesBits3(row.H(108), row.H(109), row.H(110)));
    order->Set(IsFinal, StatusFlagA(row.H(State)));
    order->Set(Open, Difference(row.H(Current), row.H(Matched)));
    SetMoment(*order, row.H(111), CreateDate, CreateMilliseconds);
    SetMoment(*order, row.H(112), UpdateDate, UpdateMilliseconds);
    SetMoment(*order, row.H(113), ConfirmDate);
    return true;
}

bool FinishFill(DUDRow& fill, DUDRow& row, DUDCall&)
{
    using Record = CFillRecord;
    if (!row.record) return true;
    auto record = std::make_unique<Record>();
    Fill(*record, kFillMembers, fill);
    record->Set(Record::Action, CheckStatusB(fill.H(1)));
    SetMoment(*record, fill.H(33), Record::CreateDate, Record::CreateMilliseconds);
    SetMoment(*record, fill.H(34), 22); // confirmed
    if (const std::string_view time = fill.H(Record::MatchTime); time.size() == 9) {
        record->Set(Record::MatchTime, time.substr(0, 6));
        record->Set(Record::MatchMilliseconds, time.substr(6));
    }
    ApplyBoardRule(*record, Record::DayTrade, Record::OrderCondition);
    row.record->children.push_back(std::move(record));
    return true;
}

bool FinishMatch(DUDRow& row, DUDCall& call)
{
    using Record = CMatchRecord;
    auto* const match = Begin<Record>(row, call);
    if (!match) return true;
    ConvertSide(*match, Record::Side);
    match->Set(Record::Amount, Product(row.H(Record::Price), row.H(Record::Matched)));
    match->Set(Record::MatchDate, row.H(Record::TradeDate));
    if (const std::string_view time = row.H(Record::MatchTime); time.size() == 9) {
        match->Set(Record::MatchTime, time.substr(0, 6));
        match->Set(Record::MatchMilliseconds, time.substr(6));
    }
    return true;
}

// The report of several accounts tells matches to the second, however finely the server does.
bool FinishMatchToSecond(DUDRow& row, DUDCall& call)
{
    FinishMatch(row, call);
    if (!row.record) return true;
    row.record->Set(CMatchRecord::MatchTime, row.H(CMatchRecord::MatchTime).substr(0, 6));
    row.record->Set(CMatchRecord::MatchMilliseconds, {});
    return true;
}

bool FinishPosition(DUDRow& row, DUDCall& call)
{
    if (auto* const position = call.AddRecord<CStockPositionRecord>()) {
        FillStockPosition(*position, row);
        position->Set(CTradeRecord::Section, "2");
    }
    return true;
}

// Quantities in groups of five: held, buys and sales ordered, bought, sold.
bool FinishGroups(DUDRow& row, DUDCall& call)
{
    using Record = CStockPositionRecord;
    auto* const position = Begin<Record>(row, call);
    if (!position) return true;
    const auto info = [&](int group, int number) { return CString(row.H(110 + group * 5 + number - 1)); };
    enum { Lots, Shares, MarginGroup, ShortGroup };
    const auto net = [&](int group) { return SumMinus(info(group, 1), info(group, 4), info(group, 5)); };
    const CString values[] = {
        Sum(info(Lots, 1), info(Shares, 1)),
        Sum(net(Lots), net(Shares)),
        Sum(info(Lots, 2), info(Shares, 2)),
        Sum(info(Lots, 4), info(Shares, 4)),
        Sum(info(Lots, 3), info(Shares, 3)),
        Sum(info(Lots, 5), info(Shares, 5)),
        std::to_string(ToInt64(info(MarginGroup, 1))),
        net(MarginGroup),
        info(MarginGroup, 2),
        info(MarginGroup, 4),
        info(MarginGroup, 3),
        info(MarginGroup, 5),
        std::to_string(ToInt64(info(ShortGroup, 1))),
        SumMinus(info(ShortGroup, 1), info(ShortGroup, 5), info(ShortGroup, 4)), // short sales add
        info(ShortGroup, 2),
        info(ShortGroup, 4),
        info(ShortGroup, 3),
        info(ShortGroup, 5),
    };
    int member = Record::Cash;
    for (const CString& value : values)
        position->Set(member++, value);
    return true;
}

bool FinishFuturesOrder(DUDRow& row, DUDCall& call)
{
    using enum DUDFutOrderItem::Member;
    auto* const order = Begin<DUDFutOrderItem>(row, call);
    if (!order) return true;
    ConvertSide(*order, Side);
    ConvertSide(*order, Side2);
    order->Set(Condition, PriceFlagToCode(row.H(Condition)));
    order->Set(OrderKind, IsYes(row.H(OrderKind)) ? "1" : "0");
    order->Set(TakenOff, RemainingByStatus(row.H(Ordered), row.H(Current), row.H(State)));
    order->Set(Actions, YesBits3(row.H(108), row.H(109), {}));
    order->Set(IsFinal, StatusFlagA(row.H(State)));
    order->Set(Open, Difference(row.H(Current), row.H(Matched)));
    SetSecond(*order, row.H(111), CreateDate);
    SetSecond(*order, row.H(112), UpdateDate);
    SetSecond(*order, row.H(113), 41); // confirmed
    return true;
}

bool FinishFuturesFill(DUDRow& fill, DUDRow& row, DUDCall&)
{
    if (!row.record) return true;
    auto record = std::make_unique<DUDFutFillItem>();
    Fill(*record, kFuturesFillMembers, fill);
    record->Set(1, CheckStatusB(fill.H(1)));
    ConvertSide(*record, DUDFutFillItem::Side);
    ConvertSide(*record, DUDFutFillItem::Side2);
    SetSecond(*record, fill.H(36), DUDFutFillItem::CreateDate);
    SetSecond(*record, fill.H(37), 29);
    row.record->children.push_back(std::move(record));
    return true;
}

template <class Record> // that may have two legs
bool FinishLegs(DUDRow& row, DUDCall& call)
{
    if (auto* const record = Begin<Record>(row, call)) {
        ConvertSide(*record, Record::Side);
        ConvertSide(*record, Record::Side2);
    }
    return true;
}

constexpr DUDCommand kOrders{.fields = &kOrderFields,
                             .finishRow = FinishOrder,
                             .details = &kFillFields,
                             .finishDetail = FinishFill,
                             .order = RowOrder::Descending,
                             .sortKey = CreateMoment};
constexpr DUDCommand kMatches{
    .fields = &kMatchFields, .finishRow = FinishMatch, .order = RowOrder::Descending, .sortKey = MatchMoment};
constexpr DUDCommand kMatchesToSecond{
    .fields = &kMatchFields, .finishRow = FinishMatchToSecond, .order = RowOrder::Descending, .sortKey = MatchMoment};
constexpr DUDCommand kPositions{.fields = &kStockPositionFields, .finishRow = FinishPosition};
constexpr DUDCommand kGroups{
    .fields = &kGroupFields, .finishRow = FinishGroups, .order = RowOrder::Ascending, .sortKey = StockOrder};

constexpr DUDCommand kFuturesOrders{.fields = &kFuturesOrderFields,
                                    .finishRow = FinishFuturesOrder,
                                    .details = &kFuturesFillFields,
                                    .finishDetail = FinishFuturesFill,
                                    .order = RowOrder::Descending,
                                    .sortKey = CreateSecond};
constexpr DUDCommand kFuturesMatches{.fields = &kFuturesMatchFields,
                                     .finishRow = FinishLegs<DUDFutMatchItem>,
                                     .order = RowOrder::Descending,
                                     .sortKey = MatchMoment};
constexpr DUDCommand kFuturesPositions{.fields = &kFuturesPositionFields,
                                       .finishRow = FinishLegs<DUDFutPositionItem>,
                                       .order = RowOrder::Ascending,
                                       .sortKey = ContractOrder};
constexpr DUDCommand kFuturesTotals{.fields = &kFuturesTotalFields, .finishRow = FinishLegs<DUDFutPositionTotalItem>};

// By the "Type" of a Data element.
constexpr const DUDCommand* kStockSections[] = {&kOrders, &kMatches, &kPositions};
constexpr const DUDCommand* kGroupSections[] = {&kOrders, &kMatchesToSecond, &kGroups};
constexpr const DUDCommand* kFuturesSections[] = {
    &kFuturesOrders, &kFuturesMatches, &kFuturesPositions, &kFuturesTotals};

template <const auto& sections>
bool ReadSections(const DUDCommand&, const CXmlNode& result, DUDCall& call)
{
    for (const CXmlNode& data : result.GetChildren("Data")) {
        const int type = data.GetInt("Type", -1);
        if (type < 0 || type >= std::ssize(sections)) continue;
        DUDRowReader(*sections[type], call).ReadRows(data, type, [](const DUDRow&) {});
    }
    return true;
}

constexpr DUDCommand eQueryTradeEx1000{
    .name = "eQueryTradeEx1000", .traits = DUDCommand::LogsReply, .parse = ReadSections<kStockSections>};
constexpr DUDCommand eQueryTrade{.name = "eQueryTrade",
                                 .traits = DUDCommand::LogsReply | DUDCommand::ManyAccounts,
                                 .parse = ReadSections<kGroupSections>};
constexpr DUDCommand efQueryTrade{
    .name = "efQueryTrade", .traits = DUDCommand::LogsReply, .parse = ReadSections<kFuturesSections>};

constexpr DUDCommandEntry kEntries[] = {
    {2, 22, &eQueryTradeEx1000},
    {2, 50, &eQueryTrade},
    {4, 30, &efQueryTrade},
};
} // namespace

CommandEntries GetTradeReportCommands() { return kEntries; }
