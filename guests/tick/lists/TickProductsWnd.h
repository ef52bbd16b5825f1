// The products that belong to the page's symbol, one in each row with its living quote: what is derived from it, what
// it is compared with, its warrants and its futures. The lists differ by their columns and by who names the products.
#pragma once

#include "tick/lists/SymbolGridWnd.h"
#include "tick/views/TickChildWnd.h"

// Its keys give the symbol under the cursor to the linked panes; Enter opens it.
class CProductGridWnd : public CSymbolGridWnd
{
protected:
    void OnKeyDown(Key key) override;
};

class CTickProductsWnd : public CTickChildWnd
{
public:
    static constexpr ControlId<CProductGridWnd> kGrid{5566};

    CTickProductsWnd();
    ~CTickProductsWnd() override;

    CProductGridWnd& GetGrid() { return grid_; }

    void OnShowView(bool shown) override;
    void OnSymbolChanged() override;
    void OnRvDataNotify(const RvNotify& notify, bool concernsSymbol) override;
    void OnDataReload() override;
    void OnPaneActivate(bool) override { LoadProducts(); }
    void OnSettingsChanged() override;
    void OnColorSetChanged() override;

protected:
    using Columns = std::vector<CSymbolGridWnd::Column>;
    virtual const Columns& GetColumns() const = 0;
    virtual std::vector<CString> FindProducts(const CStockKey& key) const = 0;
    virtual bool HasNewProducts(const RvNotify& notify) const = 0;   // of the current symbol
    virtual CString GetNotice(const CStockKey&) const { return {}; } // in place of the rows
    virtual int GetStripHeight() const { return 0; }                 // above the rows

    bool OnCreate() override;
    void OnSize(CSize) override { Layout(); }
    void OnPaintDraw(CDC& dc) override;

private:
    void LoadProducts(); // the rows and their order stay while the products are the same
    void Layout();
    void RestoreOrder(); // as he has sorted the rows last
    void KeepOrder();
    void OnKeyOfPane(Key key);
    void OnScroll(ScrollCode code, int position);

    CProductGridWnd grid_;
    std::vector<CString> products_;
    bool isShown_ = false;
};

// Named by one of the symbol's data sets.
class CTickDataSetProductsWnd : public CTickProductsWnd
{
protected:
    virtual int GetDataSet() const = 0;
    virtual std::string_view GetRecordKind() const { return "1"; }
    std::vector<CString> FindProducts(const CStockKey& key) const override;
    bool HasNewProducts(const RvNotify& notify) const override;
};

class CTickDerivedWnd : public CTickDataSetProductsWnd
{
protected:
    const Columns& GetColumns() const override;
    int GetDataSet() const override;
};

class CTickCompareWnd : public CTickDerivedWnd
{
protected:
    std::string_view GetRecordKind() const override { return "2"; }
    std::vector<CString> FindProducts(const CStockKey& key) const override; // without those that the market lacks
};

class CTickRelatedFuture : public CTickDataSetProductsWnd
{
protected:
    const Columns& GetColumns() const override;
    int GetDataSet() const override;
    CString GetNotice(const CStockKey& key) const override;
};

// A group of the symbol lists, which the symbol names.
class CTickRelatedWarrant : public CTickProductsWnd
{
protected:
    const Columns& GetColumns() const override;
    std::vector<CString> FindProducts(const CStockKey& key) const override;
    bool HasNewProducts(const RvNotify& notify) const override;
};

// As the page of Hong Kong shows them, among its tabs.
class CTickHKModuleDerivedWnd : public CTickDerivedWnd
{
protected:
    int GetStripHeight() const override { return 1; }
};

class CTickHKModuleCompareWnd : public CTickCompareWnd
{
protected:
    int GetStripHeight() const override { return 1; }
};
