/*
 * Looks up symbols and their facts, and searches for them, in a table built on the small test
 * market. The code 2330 exists there on two exchanges, which makes the order of exchanges visible.
 */
#include "kySymbol/SymbolTable.h"
#include "kySymbol/tests/TestSource.h"

namespace
{
CString GetText(const CSymbolTableMgr& table, int field, const CString& symbol, const CString& exchange = {})
{
    // A failed lookup leaves this word in place, so it shows in the comparison.
    CString text = "unknown";
    table.LookUpSymbolGetString(field, symbol, exchange, text);
    return text;
}

int GetInt(const CSymbolTableMgr& table, int field, const CString& symbol)
{
    int value = -1;
    table.LookUpSymbolGetInt(field, symbol, {}, value);
    return value;
}

TEST(SymbolTable, ACodeMeansTheFirstExchangeThatHasIt)
{
    const TestSource source;
    CSymbolTableMgr table(source);
    EXPECT_EQ(GetText(table, field::ID, "2330"), "2330.TW");
    EXPECT_EQ(GetText(table, field::ID, "2330", "hk"), "2330.HK");
    EXPECT_EQ(GetText(table, field::ID, "txfa7"), "TXFA7.TF");
    EXPECT_EQ(GetText(table, field::ID, "9999"), "unknown");

    // The given order replaces the source's own, so the bare code now means Hong Kong, and only
    // that suffix can be dropped.
    table.SetDefaultExchanges({kExchHK, kExchTW});
    EXPECT_EQ(GetText(table, field::ID, "2330"), "2330.HK");
    EXPECT_EQ(table.GetDefaultExchange("2317"), "TW");
    EXPECT_EQ(table.HandleDefaultExchangeSymbol("2330.HK"), "2330");
    EXPECT_EQ(table.HandleDefaultExchangeSymbol("2330.TW"), "2330.TW");
}

TEST(SymbolTable, EveryFactHasItsKind)
{
    const TestSource source;
    const CSymbolTableMgr table(source);
    EXPECT_EQ(GetText(table, field::Name, "2330.HK"), "O'Neil & <Co>");
    EXPECT_EQ(GetText(table, field::Board, "2330"), "T");
    EXPECT_EQ(GetText(table, field::Exchange, "TXFA7"), "TF");
    EXPECT_EQ(GetText(table, field::EnglishName, "2330"), "E2330.TW");
    EXPECT_EQ(GetInt(table, field::Exchange, "TXFA7"), kExchTF);
    // The date belongs to the symbol's exchange; Hong Kong's is a day earlier than the others.
    EXPECT_EQ(GetInt(table, field::TableDate, "2330.HK"), 20261224);
    EXPECT_EQ(GetInt(table, field::LotSize, "2330"), 1000);
    EXPECT_EQ(GetInt(table, field::StrikePrice, "2330"), -1) << "a missing value leaves the result alone";
}

TEST(SymbolTable, ASearchKnowsNewSymbolsOnceTheyAreToldAndNoListsOfSignals)
{
    TestSource source;
    CSymbolTableMgr table(source);
    EXPECT_EQ(table.FindSymbols("2330").size(), 2u);
    source.Add("23301.TW", "新", kExchTW, kTypeStock);
    source.Add("AL002330.TW", "大单", kExchTW, 21);
    table.RebuildSymbolTable();
    // The two 2330 symbols and 23301.TW. AL002330.TW contains the digits too, but its type 21
    // keeps it out.
    EXPECT_EQ(table.FindSymbols("2330").size(), 3u);
}
} // namespace
