// The bar above a table of warrants that the customer has searched for: by their underlying, or among the symbols of
// one of his lists. Tabs part what was found by kind.
#pragma once

#include "kyUI/FlatControls.h"
#include "panes/PaneTabCtrl.h"
#include "quote/QuoteCompanion.h"
#include "quote/QuoteModeData.h"
#include "quote/QuoteStripWnd.h"
#include "quote/warrants/WarrantLists.h"
#include "symbols/SymbolEditToolBar.h"

class CKYSymbolListMgr;

// To the parent.
inline constexpr Message<void(const CString& symbols)> WSN_FOUND{8090}; // what the chosen tab holds, joined with ","
inline constexpr Message<void()> WSN_CHOSEN{8091};                      // before: the customer wants something else

class CWarrantSearchBar : public CQuoteStripWnd
{
public:
    static constexpr ControlId<CWarrantSearchBar> kId{8074};
    static constexpr ControlId<CKYCustomizeComboBox> kLists{1322};
    static constexpr ControlId<CPaneTabCtrl> kTabs{8426};

    // The settings keep what was searched for. All must outlive the window.
    CWarrantSearchBar(CQuoteModeData::Warrants& settings, const CColorSet& colors);
    ~CWarrantSearchBar() override;
    bool Create(CWnd& parent);

    void SetFonts(const CFont& font);
    void ApplyColours();
    int GetBarHeight() const;

    void Refresh();       // searches as the settings say
    void FillListCombo(); // the customer's lists changed
    void ApplyState();
    void SearchList(const CListID& list); // among its symbols, or for its underlying

protected:
    bool OnCreate() override;
    void OnSize(CSize) override { RecalcLayout(); }

private:
    // Pages store these numbers.
    enum Source : int { FromList = 0, FromUnderlying = 1 };

    CKYSymbolListMgr& GetLists() const;
    void RecalcLayout();
    bool OnSymbolEntered();
    void SearchUnderlying(const CString& symbol);
    void OnListSelected();
    void OnTabChanged(int tab);
    void SelectList();
    bool LoadByUnderlying();
    void SendSelection();
    void SendChoice();

    CQuoteModeData::Warrants& settings_;
    CKYSymbolEditToolBar symbolBar_;
    CKYCustomizeComboBox lists_;
    CPaneTabCtrl tabs_;
    std::vector<CString> listIds_;
    WarrantTabs found_;
};

class CWarrantSearch final : public CQuoteCompanion
{
public:
    explicit CWarrantSearch(CQuotePaneWnd& table);
    ~CWarrantSearch() override;

    bool Create() override { return bar_.Create(GetWindow()); }
    void Start() override { bar_.Refresh(); }
    CRect Layout(CRect area) override { return PlaceAbove(bar_, bar_.GetBarHeight(), area); }
    void SetFonts(const CFont& font) override { bar_.SetFonts(font); }
    void ApplyColours() override { bar_.ApplyColours(); }
    void OnListsChanged() override;
    void OnListOffered(const CListID& list) override { bar_.SearchList(list); }
    void OnDataNotify(const RvNotify& notify) override;

    CWarrantSearchBar& GetBar() { return bar_; }

private:
    CWnd& GetWindow() const;
    void OnChosen();
    void ShowFound(const CString& symbols);

    CWarrantSearchBar bar_;
};
