// What a sector is made of: its sub-industries, and the stocks of the one on which the cursor stands.
#pragma once

#include "kyStock/StockKey.h"
#include "panes/PaneTabCtrl.h"
#include "tick/lists/SymbolGridWnd.h"

class CSectorPaneWnd;

// The quotes of the members. A click on a name gives the symbol to the page.
class CSectorIdxGrid : public CSymbolGridWnd
{
public:
    explicit CSectorIdxGrid(CSectorPaneWnd& pane) : pane_(pane) {}

protected:
    void OnKeyDown(Key key) override;

private:
    void ShowRowMenu(int row, const CString& symbol, CPoint onScreen) override;

    CSectorPaneWnd& pane_;
};

// Of stocks; the sub-industries differ by where they come from and by their tabs.
class CSectorIdxInfo : public CWnd
{
public:
    static constexpr ControlId<CSectorIdxGrid> kGrid{8889};
    static constexpr ControlId<CPaneTabCtrl> kTabs{8891};

    explicit CSectorIdxInfo(CSectorPaneWnd& pane);
    ~CSectorIdxInfo() override;

    void SetActive(bool active); // subscribes its members, and follows the settings
    void Reload();
    void OnDataNotify(const RvNotify& notify);
    void SelectSymbol(const CString& symbol); // if it is a member
    void StepTab(int steps);

    const std::vector<CString>& GetMembers() const { return members_; }
    CString GetActiveItem() const { return grid_.GetSelectedSymbol(); }
    CSectorIdxGrid& GetGrid() { return grid_; }

protected:
    struct Tab {
        TextId name;
        std::vector<CSymbolGridWnd::Column> columns;
    };
    virtual const std::vector<Tab>& GetTabs() const;
    virtual int GetTable() const; // of CSectorModeData
    virtual CString GetSource() const;
    virtual int GetMemberSet() const;
    virtual int GetTab() const;
    virtual void SetTab(int tab);
    virtual void OnActiveMemberChanged() {}

    bool OnCreate() override;
    void OnSize(CSize) override { Layout(); }
    void OnEraseBkgnd(CDC&) override {}

    CSectorPaneWnd& pane_;

private:
    void LoadMembers();
    void ShowTab();
    void OnTabSelected(int tab);
    void OnSelected();
    void OnSorted();
    void OnScrolled();
    void Layout();

    CSectorIdxGrid grid_;
    CPaneTabCtrl tabs_;
    CTAStockKey source_; // whose members they are
    std::vector<CString> members_;
    bool isActive_ = false;
    bool isLoading_ = false;
};

class CSectorIdxInfoFI : public CSectorIdxInfo
{
public:
    using CSectorIdxInfo::CSectorIdxInfo;
    ~CSectorIdxInfoFI() override;

protected:
    const std::vector<Tab>& GetTabs() const override;
    int GetTable() const override;
    CString GetSource() const override;
    int GetMemberSet() const override;
    int GetTab() const override;
    void SetTab(int tab) override;
    void OnActiveMemberChanged() override;
};
