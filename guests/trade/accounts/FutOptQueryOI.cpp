// The kinds of open futures and options.
#include "LmProxy2/Queries.h"
#include "RvProxy/RvProxy.h"
#include "kyTradeView/TradeViewParser.h"
#include "resources/texts/Accounts.h"
#include "trade/accounts/AccountQueryView.h"
#include "trade/accounts/Position.h"
#include "trade/reports/QuickQueries.h"
#include "trade/views/QueryColumns.h"

namespace
{
using Row = const COrder&;
using enum QueryColumn::Price;

// A second leg has none of its own.
QueryCell Number(Row row, double number)
{
    // A leg has no volume and gets an empty text with the value 0. Such rows come from merging,
    // since MakeRows drops what has no volume before that.
    return row.Vol > 0 ? QueryCell{COrderUtil::ConvertNumber(number), number} : QueryCell{{}, 0};
}
// Without a positive price the text is empty, but the cell keeps the number.
QueryCell Price(double price) { return {price > 0 ? CTradeFormatUtil::FormatPrice(price) : CString(), price}; }

// clang-format off
constexpr QueryColumn kColumns[] = {
    {.title = text::PositionProduct, .read = querycolumn::kProduct.read},
    {.title = text::PositionSide, .read = querycolumn::kSide.read, .showsSide = true},
    {.title = text::PositionOpen, .read = [](Row row) { return Number(row, row.Vol); }, .isNumber = true, .close = ClosePosition},
    {.title = text::PositionAverage, .read = querycolumn::ReadAverage, .isNumber = true},
    {.title = text::PositionPrice, .read = [](Row row) { return Price(GetLastPrice(row)); }, .isNumber = true, .price = Follows, .isMinor = true},
    {.title = text::PositionGain, .read = [](Row row) { return HasGain(row) ? Number(row, GetGain(row)) : QueryCell(); }, .isNumber = true, .price = Gain, .isMinor = true},
    {.title = text::PositionCurrency, .read = [](Row row) { return QueryCell{row.CurrencyName}; }, .isMinor = true},
};
// clang-format on

RequestPtr Ask(ITSObject& object, AccountKind, int, int) { return LmpRequest_TFXQueryOI(object); }

// As the clearing house has them.
RequestPtr AskClearing(ITSObject& object, AccountKind, int, int)
{
    // The account kind and the two numbers are not used; they are there so that the function fits
    // the pointer that Make takes.
    return LmpRequest_MIXQueryData(object, "efOptionsPositionQuery");
}

// Both readers end here, so the positions of either source are completed, sifted and merged alike.
// Each row starts from the blank order and keeps what the import does not set.
std::vector<COrder> MakeRows(const ITSResultTFXQueryOI& positions, Row blank)
{
    std::vector<COrder> rows;
    for (const LMP_TFX_QUERYOI_REC& position : positions) {
        COrder row = blank;
        row.ImportFutOptQueryOIData(position);
        CompleteOrder(row);
        // The volume is known only after the import, so empty positions are dropped here, before
        // they can take part in merging.
        if (row.Vol > 0) rows.push_back(std::move(row));
    }
    return MergePositions(rows);
}

// The trade types are template arguments, so each selection is a plain function that the table of
// kinds can hold. Read<> keeps everything.
template <Lm_TT... types>
std::vector<COrder> Read(const ResultPtr& result, Row blank)
{
    // This is a copy, because unwanted positions are erased from it while the result itself stays
    // whole.
    ITSResultTFXQueryOI positions = *LmpResult_TFXQueryOI(result);
    // With no types given the fold yields false, and its negation would erase every position. The
    // test of the count prevents that.
    std::erase_if(positions, [](const LMP_TFX_QUERYOI_REC& position) {
        return sizeof...(types) > 0 && !((position.TT == types) || ...);
    });
    return MakeRows(positions, blank);
}

std::vector<COrder> ReadClearing(const ResultPtr& result, Row blank)
{
    // Each name is the place of its field in a parsed row, and kFields ties it to the name that
    // the field has in the answer.
    enum { Side, Lots, Average, Last, Currency, Code, Kind, Name };
    constexpr ViewFieldDef kFields[] = {{Side, "TR003120", true},
                                        {Lots, "TR003390", true},
                                        {Average, "PRICE", true},
                                        {Last, "MPRICE"},
                                        {Currency, "TR003480"},
                                        {Code, "COMMNO1", true},
                                        {Kind, "CM001290"},
                                        {Name, "CommName"}};
    using Rows = std::vector<CTradeViewParser::Row>;
    ITSResultTFXQueryOI positions;
    // An answer that cannot be parsed counts as one without positions, so the list is then empty.
    for (const auto& fields : CTradeViewParser::ParseXml(result->GetXml(), kFields).value_or(Rows())) {
        LMP_TFX_QUERYOI_REC& position = positions.emplace_back();
        // Everything but "F" is taken as an option, just as every side but "B" is a sale below.
        position.TT = fields[Kind] == "F" ? Lm_TT::Futures : Lm_TT::Options;
        position.StockID = RvGetZelkID(kExchTF, fields[Code]);
        position.Name = fields[Name];
        position.BS = fields[Side] == "B" ? Lm_BS::Buy : Lm_BS::Sell;
        position.Qty = ToInt(fields[Lots]);
        position.Price = ToDouble(fields[Average]);
        position.CurPrice = ToDouble(fields[Last]);
        position.Currency = fields[Currency];
        // Futures from this source stay single rows, while options may still be joined into
        // combinations.
        position.NeverMerges = position.TT == Lm_TT::Futures;
    }
    return MakeRows(positions, blank);
}

// The request and the reader must fit each other: ReadClearing parses the XML that AskClearing
// brings, while the Read functions need the answer to Ask, which is therefore the default.
constexpr AccountQueryKind Make(TextId name, std::vector<COrder> (*read)(const ResultPtr&, Row),
                                RequestPtr (*ask)(ITSObject&, AccountKind, int, int) = Ask)
{
    return {name, {.className = "", .market = AccountKind::Futures, .ask = ask, .read = read, .columns = kColumns}};
}

constexpr AccountQueryKind kKinds[] = {
    Make(text::PositionsAll, Read<>),
    Make(text::PositionsFutures, Read<Lm_TT::Futures>),
    Make(text::PositionsSpreads, Read<Lm_TT::FuturesSpread>),
    Make(text::PositionsOptions, Read<Lm_TT::Options>),
    Make(text::PositionsCombinations, Read<Lm_TT::OptionCombination>),
    Make(text::PositionsAtClearing, ReadClearing, AskClearing),
};
} // namespace

CModeViewFutOptTFXQueryOI::CModeViewFutOptTFXQueryOI() : CAccountQueryView(kKinds, Style::Whole) {}
