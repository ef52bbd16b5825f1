#include "commands/Shared.h"

#include "protocol/Converters.h"

namespace
{
// Times have at most nine digits.
constexpr std::int64_t kTimes = 1'000'000'000;

constexpr MemberTable kPositionMembers{
    "6..7 F0  14 F18  15 F24  16..19 F19  20 F27  21 F33  22..25 F28  26..32 F2  33..39 F11  40..46 F18  47..53 F27  "
    "54..57 F50  63..64 F9  67..68 F25  70..71 F34  72..73 F36  84..86 F38  87..88 F48  89 F41  90..95 F42  "
    "96..107 F54"};

// The market's number is the trade type: exchange and counter are the regular one, emerging stocks have their own.
std::string_view ToTradeType(std::string_view market)
{
    if (market == "3") return {};
    return market == "1" || market == "2" ? "0" : "5";
}
} // namespace

// Quantities end with the kind of holding: 0 cash in lots, 9 cash in single shares, 3 margin, 4 short.
extern constexpr FieldTable kStockPositionFields{
    "STOCK F0  SNAME F1  R_QTY0 F2  I_ORDQTY0 F3  I_MATQTY0 F4  O_ORDQTY0 F5  O_MATQTY0 F6  SALEQTY0 F7  NETQTY0 F8  "
    "I_CTLQTY0 F9  O_CTLQTY0 F10  R_QTY9 F11  I_ORDQTY9 F12  I_MATQTY9 F13  O_ORDQTY9 F14  O_MATQTY9 F15  "
    "SALEQTY9 F16  NETQTY9 F17  R_QTY3 F18  I_ORDQTY3 F19  I_MATQTY3 F20  O_ORDQTY3 F21  O_MATQTY3 F22  "
    "SALEQTY3 F23  NETQTY3 F24  O_CTLQTY3 F25  I_CTLQTY3 F26  R_QTY4 F27  I_ORDQTY4 F28  I_MATQTY4 F29  "
    "O_ORDQTY4 F30  O_MATQTY4 F31  SALEQTY4 F32  NETQTY4 F33  O_CTLQTY4 F34  I_CTLQTY4 F35  DTRQTY F36  RLPRICE F37  "
    "ASSET F38  ASSET_REAL F39  NETPL F40  MKTYPE F41  ORI_PRICE0 F42  ORI_PRICE3 F43  ORI_PRICE4 F44  "
    "AVG_PRICE0 F45  AVG_PRICE3 F46  AVG_PRICE4 F47  EXPDATE F48  QUNIT F49  AORDQTY0 F50  AORDQTY9 F51  "
    "AORDQTY3 F52  AORDQTY4 F53  DTQTY0 F54  DTCHECK0 F55  I_RQTY0 F56  O_RQTY0 F57  S_RQTY0 F58  CURR_NAME F59  "
    "CURRENCY F60  B_RQTY F61  LSML04001 F62  LSML04003 F63  AORDQTY5 F64  EDN_QTY F65"};

void FillStockPosition(CStockPositionRecord& record, const DUDRow& row)
{
    Fill(record, kPositionMembers, row);
    // Lots and single shares together: held, net, bought and sold.
    constexpr std::pair<int, int> kSums[] = {{2, 11}, {8, 17}, {3, 12}, {4, 13}, {5, 14}, {6, 15}};
    int member = CStockPositionRecord::Cash;
    for (const auto& [lots, shares] : kSums) {
        const auto sum = ToInt64(row.F(49)) * ToInt64(row.F(lots)) + ToInt64(row.F(shares));
        record.Set(member++, std::to_string(sum));
    }
    record.Set(CStockPositionRecord::TradeType, ToTradeType(row.F(41)));
}

// The time may have its date before it.
SortKey MatchMoment(const CXmlAttributeReader& row)
{
    const std::string_view moment = row.Find("MatchTime"), time = moment.substr(moment.rfind(' ') + 1);
    return {ToInt64(row.Find("TDate")) * kTimes + ToInt64(time), row.Find("OMID")};
}

SortKey CreateSecond(const CXmlAttributeReader& row)
{
    std::string_view date, time;
    SplitDateTime(row.Find("CreateTime"), date, time);
    return {ToInt64(date) * kTimes + ToInt64(time), row.Find("OrderNo")};
}

SortKey CreateMoment(const CXmlAttributeReader& row)
{
    std::string_view date, time, milliseconds;
    SplitDateTimeMs(row.Find("CreateTime"), date, time, milliseconds);
    return {ToInt64(date) * kTimes + ToInt64(time) * 1000 + ToInt64(milliseconds), row.Find("OrderNo")};
}

SortKey StockOrder(const CXmlAttributeReader& row) { return {0, row.Find("StockID")}; }

SortKey ContractOrder(const CXmlAttributeReader& row)
{
    constexpr int kPlaces[] = {0, 1, 1, 0, 0, 1}; // by product type; unknown ones stand last
    const auto type = static_cast<std::size_t>(ToInt(row.Find("ProductType")));
    return {type < std::size(kPlaces) ? kPlaces[type] : 2, row.Find("CommID")};
}

void SetSecond(DUDRow& row, std::string_view stamp, int field)
{
    std::string_view date, time;
    if (!SplitDateTime(stamp, date, time)) return;
    row.Set(field, date);
    row.Set(field + 1, time);
}

void SetSecondOrEmpty(DUDRow& row, std::string_view stamp, int field)
{
    row.Set(field, {});
    row.Set(field + 1, {});
    SetSecond(row, stamp, field);
}

void SetSecond(CTradeRecord& record, std::string_view stamp, int date)
{
    std::string_view day, time;
    if (!SplitDateTime(stamp, day, time)) return;
    record.Set(date, day);
    record.Set(date + 1, time);
}

void SetMoment(CTradeRecord& record, std::string_view stamp, int date, int milliseconds)
{
    std::string_view parts[3];
    if (!SplitDateTimeMs(stamp, parts[0], parts[1], parts[2])) return;
    record.Set(date, parts[0]);
    record.Set(date + 1, parts[1]);
    record.Set(milliseconds, parts[2]);
}

std::string_view GetRowStatus(const DUDRow& row) { return row.F(1).empty() && row.F(2).empty() ? "0" : "8200"; }

void SendIntervalCancel(DUDParamRow& row, DUDCall&) { Change(row, 1, KindToSF); }

std::string_view GetMode(const DUDRow& row) { return row.H(0).empty() ? "0" : row.H(0); }

void ApplyBoardRule(CTradeRecord& record, int boardMember, int conditionMember)
{
    const auto board = ParseBoardCode(record.Get(boardMember));
    if (board == 7) record.Set(conditionMember, "16");
    if (board == 10) record.Set(conditionMember, "20");
}
