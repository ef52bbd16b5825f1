// The whole program with a customer on the house market, which stands still in the middle of a trading day, and one of
// the pages with a quote table that come with it.
#pragma once

#include "clock/Clock.h"
#include "exchange/Market.h"
#include "quote/QuotePaneWnd.h"
#include "testing/TestProgram.h"

class CTablePage
{
public:
    CTablePage();
    ~CTablePage();

    LoginData& GetLoginData() { return program_->GetLoginData(); } // before the first page
    CMainFrame& GetFrame() const { return program_->GetFrame(); }
    house::Market& GetMarket() { return market_; }
    CQuotePaneWnd& GetTable() const { return *table_; }
    template <class Companion>
    Companion& GetCompanion() const
    {
        return dynamic_cast<Companion&>(*table_->GetCompanion());
    }

    void Open(const CString& page); // by its name in the package. The first one logs in
    [[nodiscard]] bool AwaitPrices() const;
    CString GetCell(const CString& symbol, int field) const;
    double GetNumber(const CString& symbol, int field) const { return ToDouble(GetCell(symbol, field)); }

private:
    const CQuoteFieldItem* FindItem(const CString& symbol) const;

    house::Market market_;
    std::optional<CTestProgram> program_;
    CQuotePaneWnd* table_ = nullptr;
};
