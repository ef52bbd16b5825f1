/*
 * Runs the program for tests on a feed of its own and at a fixed time. Open logs in if need be,
 * opens a page and keeps its table in table_; the waiting and reading methods go through that
 * pointer, so Open has to come first.
 */
#include "quote/testing/TablePage.h"

#include "exchange/HouseFeed.h"
#include "frame/MainFrame.h"
#include "pages/ChildViewWnd.h"
#include "pages/Doc.h"
#include "testing/FindWindow.h"
#include "testing/Steps.h"

#include <gtest/gtest.h>

CTablePage::CTablePage()
{
    // 10:30 is 630 minutes, or 37,800,000 milliseconds. The clock is set before the program
    // starts, so it never sees the real time.
    house::SetClock({.date = 20261224, .millisecond = (10 * 60 + 30) * 60'000}, 0);
    program_.emplace(house::MakeFeed(market_));
    GetFrame().SetWindowPlacement({.normal = {0, 0, 1400, 900}});
}

CTablePage::~CTablePage()
{
    // The program ends before the clock is given back, for the same reason.
    program_.reset();
    house::ResetClock();
}

void CTablePage::Open(const CString& page)
{
    if (!GetFrame().IsLoggedIn()) program_->LogIn("2330.TW");
    GetFrame().SetForegroundWindow();
    GetFrame().OpenLink("page://[Kyro.RCFILE]\\" + page);
    // The page's data are awaited before its table is looked up.
    EXPECT_TRUE(Await(house::HasToldAll));
    table_ = FindWindow<CQuotePaneWnd>(*GetFrame().GetActiveChildDocument()->GetContentWindow());
    ASSERT_TRUE(table_);
}

bool CTablePage::AwaitPrices() const
{
    const auto hasPrice = [this](const CString& symbol) {
        const CQuoteFieldItem* const item = FindItem(symbol);
        return item && item->GetKey().IsQuoteValid();
    };
    const auto isFilled = [&] {
        const std::vector<CString> symbols = table_->GetSymbolsInView();
        // An empty view is refused explicitly, as all_of is true for no symbols.
        return !symbols.empty() && std::ranges::all_of(symbols, hasPrice) &&
               !table_->GetFieldEngine().GetChangeSet().HasChanges(); // columns are wide enough
    };
    return Await(isFilled) && Await(house::HasToldAll) && Await(isFilled); // the last prices may bring other rows
}

const CQuoteFieldItem* CTablePage::FindItem(const CString& symbol) const
{
    const CQuoteRows& rows = table_->GetRows();
    const int row = rows.FindRowOfSymbol(symbol);
    // The row is a place in the table, while the engine goes by the index in the list, so one is
    // turned into the other.
    return row < 0 ? nullptr : table_->GetFieldEngine().FindItem(rows[row].listIndex);
}

CString CTablePage::GetCell(const CString& symbol, int field) const
{
    const CQuoteFieldItem* const item = FindItem(symbol);
    // A symbol without a row or item reads as kNoText and not as an error.
    return item ? table_->GetFieldEngine().GetFieldString(item->GetID(), field) : CString(kNoText);
}
