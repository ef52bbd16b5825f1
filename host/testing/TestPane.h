// A kind of pane for tests: it takes every symbol and list, and remembers what it was told.
#pragma once

#include "kySymbol/ListID.h"
#include "model/ModeData.h"
#include "panes/PaneWnd.h"

#include <functional>

class CEdit;
class CPaneDescriptor;

// The first test tab takes the place of this kind in the program.
inline constexpr int kTestPane = pane::MultiChart;

class CTestModeData : public CModeData
{
public:
    void CopyFrom(const CModeData& source) override { *this = static_cast<const CTestModeData&>(source); }
    bool Save(CAttrSet& element, int version) const override;
    bool Load(CAttrSet& element, int version) override;

    void SetParamHead(const CString& text) override; // "symbol|list"
    bool GetSymbol(CString& text) const override;
    bool SetSymbol(const CString& text, Symbol) override;
    bool AcceptsSymbol(const CString& text) const override { return !isLocked && text != refused; }
    bool IsSymbolLocked() const override { return isLocked; }
    const CListID* GetListID() const override { return &list; }
    void SetListID(const CListID& id) override { list = id; }
    bool UsesSymbolList() const override { return true; }
    int GetColumn() const override { return columns; }
    void SetColumn(int count) override { columns = count; }

    CString symbol;
    int columns = 1;
    CListID list;
    bool isLocked = false;
    CString refused;          // a symbol that it has no use for
    bool failsToOpen = false; // its window cannot be made
};

class CTestPaneWnd : public CPaneWnd
{
public:
    CTestPaneWnd();

    CTestModeData& GetSettings() const;
    // What it was told since the last question: "start", "active", "inactive", "shown", "hidden", "font", "reload",
    // "symbol 2330.TW", "list 1,A".
    std::vector<CString> TakeTold() { return std::exchange(told_, {}); }
    std::function<void()> onSymbol; // runs while it is told one
    CToolWnd* chart = nullptr;      // a child that a test has given it

    void OnInitialUpdate() override;
    void Activate(bool active) override;
    void OnViewShown(bool shown) override { told_.emplace_back(shown ? "shown" : "hidden"); }
    void OnFontChanged() override;
    CString GetSymbolId() const override { return GetSettings().symbol; }
    CToolWnd* GetToolWindow() const override { return chart; }
    CString GetTitle(Title title) const override;

protected:
    bool OnCreate() override { return !GetSettings().failsToOpen && CPaneWnd::OnCreate(); }
    void DrawBody(CDC& dc) override;

private:
    bool OnSetSymbol(const CString& symbol);
    bool OnSetSymbolList(const CListID& list);
    void OnReload() { told_.emplace_back("reload"); }

    std::vector<CString> told_;
};

// Its settings sheet has two pages, each with one edit of this id: for the symbol, and for the size of the font.
inline constexpr ControlId<CEdit> kTestEdit{1121};

// A tab of this kind.
std::unique_ptr<CPaneDescriptor> MakeTestTab(const CString& symbol = {}, int syncID = -1);
CTestModeData& GetTestSettings(const CPaneDescriptor& tab);
