// Tables that the data service keeps beside quotes and series. The texts of a row are counted from 0.
#pragma once

// Of the whole market.
namespace infoset
{
inline constexpr int EmergingBrokers = 1;     // code, name, two further names
inline constexpr int LevelNames = 2;          // code ("SR0018" highest to "SR0021" lowest), name
inline constexpr int BondParticipants = 5;    // code, name
inline constexpr int SymbolGroups = 6;        // group id; the row's number is the place of its colour
inline constexpr int HongKongBrokers = 7;     // first number, last number, name
inline constexpr int FinancialIndicators = 8; // code that is shown, -, key that is stored, name; so also 10, 11, 24
inline constexpr int CommonIndicators = 10;
inline constexpr int OptionIndicators = 11;
inline constexpr int Contracts = 12; // product code, -, multiplier; the last row of a code holds
inline constexpr int OptionParameters = 14;
inline constexpr int OptionParameters2 = 15;
inline constexpr int OptionProducts =
    17;                                  // exchange's name, underlying, class, shown name, product's symbol, "1" hidden
inline constexpr int OptionFutures = 21; // product's id, then lists of futures joined with ","
inline constexpr int SymbolQualifiers = 22; // symbol's id, -, two qualifiers of its groups
inline constexpr int MaterialIndicators = 24;
inline constexpr int MoneyFlow = 26;  // group's name, key "1" to "4", "0" without categories, category's name and id,
                                      // ..., index of the sector, shown name
inline constexpr int Volatility = 28; // first row, text 2: "0" it will rise
inline constexpr int FilterBrokers = 43; // name, code
} // namespace infoset

// Of one symbol.
namespace dataset
{
inline constexpr int PriceVolumes = 1;      // price, volume, optional low and high, of earlier days
inline constexpr int Levels = 2;            // code of infoset::LevelNames, price: support and resistance
inline constexpr int DatedPriceVolumes = 9; // as PriceVolumes; the date says whether today is in it
inline constexpr int BasicAnalysis = 15;    // a block of HTML
inline constexpr int DailyRecords = 16;     // close; the newest first
inline constexpr int CreditRatings = 17;    // date, texts
inline constexpr int Products = 35;         // "1" ..., ids of derived products; "2" ..., list of compared ones
inline constexpr int SectorMembers = 37;    // list of constituents and sub-indices
inline constexpr int SubSectorMembers = 38; // list of stocks
inline constexpr int Dividends = 44;        // date, description, "1" dividend, "2" rights, "3" both
inline constexpr int HistoryDays = 47;      // key "yyyymm" or "yyyymm,yyyymm": days joined with ",", the newest first
inline constexpr int RelatedFutures = 50;   // as Products
} // namespace dataset
