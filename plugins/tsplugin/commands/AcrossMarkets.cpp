// Orders of several accounts in several markets at once, and requests to endpoints that the caller names.
#include "commands/Commands.h"

#include "LmProxy2/border/FuturesRecords.h"
#include "commands/Shared.h"
#include "protocol/Converters.h"
#include "protocol/RowReader.h"

namespace
{
// What stays of a row that is sent; each begins with its account.
constexpr MemberTable kStockValues{"1 P0  6 P2  7 P5  8 P4  9 P3  11 P8  25 P10  47 P14  49 P15"};
constexpr MemberTable kStockPayValues{"36 P11  30 P12"};
constexpr MemberTable kStockChangeValues{"1 P0  5..6 P2  7 P7  8 P8  9 P4  13 P6  14 P12  23 P5"};
constexpr MemberTable kStockCancelValues{"47 P16  49 P17"};
constexpr MemberTable kFuturesCancelValues{"1 P0  5 P2  6 P6  18 P9  19 P4  28 P3"};
constexpr MemberTable kHongKongValues{"1 P0  5..6 P1"};
constexpr MemberTable kHongKongCancelValues{"1 P0  5..6 P2  22 P5  29 P11"};

constexpr FieldTable kHongKongOrderFields{"ErrCode F1  ErrMsg F2  OrderNo F4  OID F5  TDate F6  Mode H0  Type H1"};
constexpr FieldTable kHongKongCancelFields{
    "ErrCode F1  ErrMsg F2  OrderNo F4  TDate F5  OID F6  ODID F8  Mode H0  Type H1"};

DUDAccountRecord::Market GetMarket(const DUDCall& call)
{
    return call.accounts.empty() ? DUDAccountRecord::Market() : call.accounts.front().market;
}

void SendStockOrder(DUDParamRow& row, DUDCall& call)
{
    if (auto* const record = call.AddRecord<COrderRecord>()) {
        const int kind = ToInt(At(row, 2));
        Fill(*record, kStockValues, row);
        record->Set(COrderRecord::Ordered,
                    kind == 0 || kind == 2 ? call.LotsToShares(At(row, 5), At(row, 6)) : At(row, 6));
        if (At(row, 2) == "5") Fill(*record, kStockPayValues, row);
        ApplyBoardRule(*record, COrderRecord::DayTrade, COrderRecord::OrderCondition);
    }
    Change(row, 4, CodeToSide);
}

void SendOrder(DUDParamRow& row, DUDCall& call)
{
    switch (GetMarket(call)) {
    case DUDAccountRecord::Stock: SendStockOrder(row, call); break;
    case DUDAccountRecord::Futures:
        efMultiOrder.sendRow(row, call);
        if (auto* const record = call.GetRecord<DUDFutOrderItem>(call.currentRow))
            record->Set(DUDFutOrderItem::CustomerId, At(row, 13));
        break;
    case DUDAccountRecord::HongKong:
        if (auto* const record = call.AddRecord<CTSHKOrderItem>()) Fill(*record, kHongKongValues, row);
        Change(row, 4, CodeToSide);
        break;
    }
}

void SendStockChange(DUDParamRow& row, DUDCall& call)
{
    if (GetMarket(call) != DUDAccountRecord::Stock) return;
    if (auto* const record = call.AddRecord<COrderRecord>()) Fill(*record, kStockChangeValues, row);
    Change(row, 8, CodeToSide);
}

void SendStockCancel(DUDParamRow& row, DUDCall& call)
{
    if (auto* const record = call.AddRecord<COrderRecord>()) {
        Fill(*record, kStockChangeValues, row);
        Fill(*record, kStockCancelValues, row);
        ApplyBoardRule(*record, COrderRecord::DayTrade, COrderRecord::OrderCondition);
    }
    Change(row, 8, CodeToSide);
}

void SendFuturesCancel(DUDParamRow& row, DUDCall& call)
{
    if (auto* const record = call.AddRecord<DUDFutOrderItem>()) {
        Fill(*record, kFuturesCancelValues, row);
        if (const DUDParamRow* const contracts = call.GetAuxRow()) {
            record->Set(DUDFutOrderItem::ContractId, At(*contracts, 1));
            record->Set(DUDFutOrderItem::ContractId2, At(*contracts, 2));
        }
    }
    Change(row, 11, CodeToSide);
    Change(row, 12, CodeToSide);
}

void SendCancel(DUDParamRow& row, DUDCall& call)
{
    switch (GetMarket(call)) {
    case DUDAccountRecord::Stock: SendStockCancel(row, call); break;
    case DUDAccountRecord::Futures: SendFuturesCancel(row, call); break;
    case DUDAccountRecord::HongKong:
        if (auto* const record = call.AddRecord<CTSHKOrderItem>()) Fill(*record, kHongKongCancelValues, row);
        Change(row, 7, CodeToSide);
        break;
    }
}

bool FinishHongKongOrder(DUDRow& row, DUDCall&)
{
    row.Set(0, GetRowStatus(row));
    if (row.F(0) == "0") row.Set(3, row.H(1));
    row.Set(7, GetMode(row));
    return true;
}

bool FinishHongKongCancel(DUDRow& row, DUDCall& call)
{
    FinishHongKongOrder(row, call);
    if (row.F(0) == "0" && row.F(3).empty()) row.Set(3, "0");
    return true;
}

constexpr DUDCommand kHongKongOrder{.fields = &kHongKongOrderFields, .finishRow = FinishHongKongOrder};
constexpr DUDCommand kHongKongCancel{.fields = &kHongKongCancelFields, .finishRow = FinishHongKongCancel};

struct Markets {
    const DUDCommand* stock;
    const DUDCommand* futures;
    const DUDCommand* hongKong;

    const DUDCommand* Find(const CString& name) const
    {
        if (CompareNoCase(name, "S") == 0) return stock;
        if (CompareNoCase(name, "F") == 0) return futures;
        return CompareNoCase(name, "HK") == 0 ? hongKong : nullptr;
    }
};
constexpr Markets kNewOrders{&kStockOrderBlock, &efMultiOrder, &kHongKongOrder};
constexpr Markets kCancels{&kStockCancelBlock, &efMultiCancelOrder, &kHongKongCancel};

// Each Data element answers one account's orders, in the order in which they were sent.
void ReadBlock(const CXmlNode& data, const DUDCommand* rows, DUDCall& call)
{
    const CString id = data.GetAttribute("id"), market = data.GetAttribute("mk");
    call.result.AddOrderBlock(id, market);
    if (DUDItemList* const items = call.result.GetItems(); items && !items->blocks.empty()) {
        const auto block = std::min(static_cast<std::size_t>(call.result.GetBlockIndex()), items->blocks.size() - 1);
        items->blocks[block].id = id;
        items->blocks[block].market = market;
    }
    if (!rows) return;
    DUDRowReader(*rows, call).ReadRows(data, 0, [&](const DUDRow& row) { call.result.AddBlockRow(row.GetFields()); });
}

template <const Markets& markets>
bool ReadBlocks(const DUDCommand&, const CXmlNode& result, DUDCall& call)
{
    for (const CXmlNode& data : result.GetChildren("Data"))
        ReadBlock(data, markets.Find(data.GetAttribute("mk")), call);
    return true;
}

bool ReadStockBlocks(const DUDCommand&, const CXmlNode& result, DUDCall& call)
{
    for (const CXmlNode& data : result.GetChildren("Data"))
        ReadBlock(data, &kStockChangeBlock, call);
    return true;
}

// The signatures travel with the order sets.
constexpr unsigned kOrders = DUDCommand::TradeServer | DUDCommand::Password | DUDCommand::ManyAccounts;

constexpr DUDCommand eXMultiOrder{
    .name = "eXMultiOrder", .traits = kOrders, .sendRow = SendOrder, .parse = ReadBlocks<kNewOrders>};
constexpr DUDCommand eXMultiCancelOrder{
    .name = "eXMultiCancelOrder", .traits = kOrders, .sendRow = SendCancel, .parse = ReadBlocks<kCancels>};
constexpr DUDCommand eWStkModifyOrder{
    .name = "eWStkModifyOrder", .traits = kOrders, .sendRow = SendStockChange, .parse = ReadStockBlocks};
constexpr DUDCommand eXMultiModifyOrder{
    .name = "eXMultiModifyOrder", .traits = kOrders, .sendRow = SendStockChange, .parse = ReadStockBlocks};

// The endpoint comes with the call.
constexpr DUDCommand DUDGenericCommand{.traits = DUDCommand::ManyAccounts | DUDCommand::LogsReply, .parse = ReadData};

constexpr DUDCommandEntry kEntries[] = {
    {6, 1, &eXMultiOrder},
    {6, 2, &eXMultiCancelOrder},
    {6, 3, &eXMultiOrder},
    {6, 4, &eXMultiCancelOrder},
    {6, 5, &DUDGenericCommand},
    {6, 6, &DUDGenericCommand},
    {6, 7, &eWStkModifyOrder},
    {6, 8, &eXMultiModifyOrder},
};
} // namespace

CommandEntries GetAcrossMarketCommands() { return kEntries; }
