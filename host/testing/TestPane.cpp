/*
 * Puts a simple pane in the place of an existing kind by registering its settings, window and
 * settings sheet under that kind's class names. The window writes down calls and messages as they
 * arrive, so tests can check their order. The settings live in the tab's descriptor, and the
 * window reads and changes them there, so what it takes is also what gets saved.
 */
#include "testing/TestPane.h"

#include "draw/ColorSet.h"
#include "model/PaneDescriptor.h"
#include "panes/ModePropertySheet.h"
#include "ui/DC.h"

namespace
{
// Both pages use this one edit. The shared id does not clash, because each page is a dialog of its
// own.
constexpr std::array<ControlTemplate, 1> kControls = {
    {{.kind = ControlKind::Edit, .id = kTestEdit.value, .rect = {8, 8, 160, 32}}}};

class CSymbolPage : public CModePropertyPage
{
public:
    CSymbolPage() : CModePropertyPage({kTemplate.id}) {}

private:
    static constexpr DialogTemplate kTemplate = {101, "商品", {200, 100}, {.child = true}, kControls};
    // The constructor passes only the id; the template itself is found here.
    const DialogTemplate* FindTemplate() const override { return &kTemplate; }
    void DoDataExchange(CDataExchange& dx) override { dx(kTestEdit, symbol_); }
    void ReadFrom(const CModeData& settings) override { settings.GetSymbol(symbol_); }
    // Written without the check, so the sheet can set a symbol that a locked pane would refuse
    // when told.
    void WriteTo(CModeData& settings) override { settings.SetSymbol(symbol_, CModeData::Symbol::TakeAsIs); }

    CString symbol_;
};

class CFontPage : public CModePropertyPage
{
public:
    CFontPage() : CModePropertyPage({kTemplate.id}) {}

private:
    static constexpr DialogTemplate kTemplate = {102, "字型", {520, 280}, {.child = true}, kControls};
    const DialogTemplate* FindTemplate() const override { return &kTemplate; }
    // The size is exchanged with 10 and 32 as its bounds.
    void DoDataExchange(CDataExchange& dx) override { dx(kTestEdit, size_, {10, 32}); }
    void ReadFrom(const CModeData& settings) override { size_ = settings.fontSize; }
    void WriteTo(CModeData& settings) override { settings.fontSize = size_; }

    int size_ = 0;
};

class CTestSheet : public CModePropertySheet
{
public:
    CTestSheet() : CModePropertySheet(kTestPane)
    {
        // The order of adding is the order of the tabs: the symbol is page 0, the font page 1. The
        // pages are members, so they last as long as the sheet.
        AddPage(symbol_);
        AddPage(font_);
    }

private:
    CSymbolPage symbol_;
    CFontPage font_;
};

// Makes the program create a T wherever it asks for the class of this name. A repeated call only
// puts the same maker there again.
template <class T>
void Record(std::string_view name)
{
    runtime::ReplaceClass(name, [] { return std::unique_ptr<CObject>(std::make_unique<T>()); });
}
} // namespace

bool CTestModeData::Save(CAttrSet& element, int) const
{
    SaveChoices(element);
    element.SetView("Symbol", symbol);
    element.SetView("ListID", list);
    element.SetAttr("LockSymbol", isLocked);
    // Written only when set, so that ordinary test pages don't carry it; Load takes a missing one
    // as false.
    if (failsToOpen) element.SetAttr("FailsToOpen", true);
    return true;
}

bool CTestModeData::Load(CAttrSet& element, int)
{
    // What the element lacks gets its default, so no older value survives a load.
    LoadChoices(element);
    element.GetOptionalAttr("Symbol", symbol, {});
    element.GetOptionalAttr("ListID", list, {});
    element.GetOptionalAttr("LockSymbol", isLocked, false);
    element.GetOptionalAttr("FailsToOpen", failsToOpen, false);
    return true;
}

void CTestModeData::SetParamHead(const CString& text)
{
    const std::vector<CString> parts = Split(text, "|");
    // An empty or missing part leaves its setting alone: "2330.TW|1,A" sets both, "|1,A" only the
    // list, and "2330.TW" only the symbol.
    if (!parts.front().empty()) symbol = parts.front();
    if (parts.size() > 1) list.FromString(parts[1]);
}

bool CTestModeData::GetSymbol(CString& text) const
{
    text = symbol;
    return !text.empty();
}

bool CTestModeData::SetSymbol(const CString& text, Symbol how)
{
    // Only Check asks whether the pane is locked or refuses the symbol. On refusal the old symbol
    // stays.
    if (how == Symbol::Check && !AcceptsSymbol(text)) return false;
    symbol = text;
    return true;
}

CTestPaneWnd::CTestPaneWnd()
{
    On(WM_SETSYMBOL, &CTestPaneWnd::OnSetSymbol);
    On(WM_SETSYMBOLLIST, &CTestPaneWnd::OnSetSymbolList);
    On(WM_RELOAD, &CTestPaneWnd::OnReload);
}

CTestModeData& CTestPaneWnd::GetSettings() const { return GetTestSettings(*GetPaneDescriptor()); }

void CTestPaneWnd::OnInitialUpdate()
{
    // Written down before the base class acts, so "start" precedes whatever that call sets off.
    told_.emplace_back("start");
    CPaneWnd::OnInitialUpdate();
}

void CTestPaneWnd::Activate(bool active)
{
    told_.emplace_back(active ? "active" : "inactive");
    CPaneWnd::Activate(active);
}

void CTestPaneWnd::OnFontChanged()
{
    told_.emplace_back("font");
    CPaneWnd::OnFontChanged();
}

CString CTestPaneWnd::GetTitle(Title title) const
{
    // Trim removes the blank that would lead the title while there is no symbol.
    return title == Title::Current ? Trim(GetSymbolId() + " " + GetKindName()) : GetKindName();
}

bool CTestPaneWnd::OnSetSymbol(const CString& symbol)
{
    // Recorded before the decision, so a refused symbol appears in the record too.
    told_.push_back("symbol " + symbol);
    Invalidate();
    const bool isTaken = GetSettings().SetSymbol(symbol, CModeData::Symbol::Check);
    // Runs after the settings have changed and the answer is fixed; what the test does here can't
    // alter the result.
    if (onSymbol) onSymbol();
    return isTaken;
}

bool CTestPaneWnd::OnSetSymbolList(const CListID& list)
{
    told_.push_back("list " + list.ToString());
    // A locked pane has recorded the list but keeps its own.
    if (GetSettings().isLocked) return false;
    GetSettings().list = list;
    Invalidate();
    return true;
}

void CTestPaneWnd::DrawBody(CDC& dc)
{
    const CColorText ink(dc, GetColors().GetColor(color::Text));
    dc.DrawText(GetSymbolLinkText(), GetClientRect(), DT_CENTER | DT_VCENTER | DT_SINGLELINE);
}

std::unique_ptr<CPaneDescriptor> MakeTestTab(const CString& symbol, int syncID)
{
    // The classes are replaced before the tab asks for its mode data. Otherwise the data would be
    // of the program's own kind, and GetTestSettings would misread it.
    Record<CTestSheet>("CMultiChartModeSheet");
    Record<CTestModeData>("CMultiChartModeData");
    Record<CTestPaneWnd>("CMultiChartPaneWnd");
    auto tab = std::make_unique<CPaneDescriptor>();
    tab->mode = kTestPane;
    tab->syncID = syncID;
    tab->NeedModeData(kTestPane);
    GetTestSettings(*tab).symbol = symbol;
    return tab;
}

CTestModeData& GetTestSettings(const CPaneDescriptor& tab)
{
    // The cast is not checked, so the tab must hold data of the test kind, as one from MakeTestTab
    // does.
    return static_cast<CTestModeData&>(*tab.GetModeData(kTestPane));
}
