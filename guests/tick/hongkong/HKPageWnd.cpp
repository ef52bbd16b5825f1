/*
 * Hosts ten module views of one symbol and places them in a grid that is computed anew from the
 * window's size. A notice, for a symbol that is not from Hong Kong or lacks real time data, leaves
 * no kinds to show. Two of the modules are tab containers, which get their view classes once the
 * base has created the window, and whose chosen tabs can be written to a text and read back.
 * Questions about activity, descriptor, changes and links go to the pane around the page where
 * there is one.
 */
#include "tick/hongkong/HKPageWnd.h"

#include "frame/MainFrame.h"
#include "kyStock/StockKey.h"
#include "kyStock/SymbolKinds.h"
#include "resources/texts/Tick.h"
#include "tick/hongkong/HKModuleViewWnd.h"
#include "tick/hongkong/TabContainerWnd.h"
#include "tick/pane/TickTitleWnd.h"
#include "ui/Around.h"
#include "ui/ScrollBar.h"

#include <algorithm>

namespace
{
using namespace hkmodule;

const RuntimeClass<CHKPageWnd> record;

// Indexed by module minus Quote, so the order must be that of hkmodule::Module. A missing entry
// would still compile and leave an empty name at the end.
constexpr std::array<std::string_view, kLast> kClasses = {
    "CTickQuoteHKModule_1Wnd",
    "CTickSymbolInfoWnd",
    "CTickTSHKModuleWnd",
    "CTickQuoteHKModuleWnd",
    "CTickBidAskWnd",
    "CTabContainerWnd",
    "CTickCreditRateWnd",
    "CTickHKBrokerWnd",
    "CTabContainerWnd",
    "CTickNewsHKModuleWnd",
};

// The position in these lists is the number that GetTabStateText writes. Reordering them changes
// which view a stored text brings back, and also which one a container starts with, as it begins
// at index 1.
const std::vector<CMQTabContainerWnd::ViewClass> kPriceTabs = {
    {tickview::Levels, "CTickRSInfoHKModuleWnd"},
    {tickview::VolumeTable, "CTickHKModulePVHTableWnd1"},
};
const std::vector<CMQTabContainerWnd::ViewClass> kChartTabs = {
    {tickview::Derived, "CTickHKModuleDerivedWnd"},
    {tickview::Compared, "CTickHKModuleCompareWnd"},
    {tickview::Chart, "CTickChartHKModuleWnd"},
    {tickview::Candles, "CTickKHKModuleWnd"},
};
} // namespace

// The news stand below everything, in three rows.
std::vector<CRect> ArrangeHKPage(CSize size, int rowHeight)
{
    const int width = size.cx, height = size.cy;
    // With rows of 20 and a height of 800 the news take 75 and leave 725. When nothing is left,
    // upper is 0, the other nine places are empty and the news have the whole window.
    const int upper = std::max(height - (3 * rowHeight + 15), 0);
    // The middle is twice the rounded quarter, so what the division drops goes to the right half:
    // a width of 1003 gives 250, 500 and a right half of 503.
    const int quarter = width / 4, middle = 2 * quarter;
    // The limit is the news' share plus this line, 75 + 26 = 101 for rows of 20. Below it the
    // ratings would not fit whole and get no height.
    const int line = height < 4 * rowHeight + 21 ? 0 : rowHeight + 6;
    const int trades = upper / 4, sides = trades + upper / 10;
    // The minimum holds the title and the best price of CTickBidAskWnd, two rows, and the 4 pixels
    // its painting leaves free. At upper = 725 and rows of 20 it is 253 + max(216, 44) = 469.
    const int book = std::min(sides + std::max(6 * (upper / 20), 2 * rowHeight + 4), upper); // its prices are whole
    const int brokers = std::min(line + std::max(height - 4 * rowHeight - 9, 0) / 2, upper);
    return {{0, 0, quarter, 7 * upper / 8},
            {0, 7 * upper / 8, quarter, upper},
            {quarter, 0, middle, trades},
            {quarter, trades, middle, sides},
            {quarter, sides, middle, book},
            {quarter, book, middle, upper},
            {middle, 0, width, std::min(line, upper)},
            {middle, std::min(line, upper), width, brokers},
            {middle, brokers, width, upper},
            {0, upper, width, height}};
}

CHKPageWnd::CHKPageWnd() = default;
// Destroyed here, while the overrides of this class still answer and settings_ still exists; in
// the base's destructor neither would be true.
CHKPageWnd::~CHKPageWnd() { DestroyWindow(); }

bool CHKPageWnd::Create(CHKModuleViewWnd& parent)
{
    // GetModeData hands out these settings, so they are filled before the window and its views are
    // created.
    settings_.layout = ticklayout::HongKong;
    settings_.showTab = false;
    settings_.showTitle = false;
    settings_.watchListID = {kListSymbols, {}};
    settings_.ApplyDefaultFonts();
    return CWnd::Create({.parent = &parent, .id = kId, .style = WS_CHILD, .doubleClicks = true});
}

bool CHKPageWnd::OnCreate()
{
    if (!CTickPaneWnd::OnCreate()) return false;
    // SetViewClasses is called on the containers at once, so the base's OnCreate must already have
    // made them.
    GetTabs(PriceTabs)->SetViewClasses(kPriceTabs);
    GetTabs(ChartTabs)->SetViewClasses(kChartTabs);
    return true;
}

std::string_view CHKPageWnd::GetChildViewClass(int kind) const
{
    return kind >= Quote && kind <= kLast ? kClasses[kind - Quote] : std::string_view();
}

std::vector<int> CHKPageWnd::GetKindsToShow() const
{
    std::vector<int> kinds;
    // The condition also covers the start: without a symbol or with a notice the list stays empty,
    // otherwise it is 1 to 10.
    for (int module = Quote; GetStockKey() && GetNotice().empty() && module <= kLast; ++module)
        kinds.push_back(module);
    return kinds;
}

void CHKPageWnd::Layout()
{
    const std::vector<CRect> places = ArrangeHKPage(GetClientRect().Size(), GetTitleWnd().GetRowHeight());
    // A module that is not shown has no view and is passed over; its place stays free, as the
    // others don't move up.
    for (int module = Quote; module <= kLast; ++module)
        if (CTickChildWnd* const view = GetView(module)) view->MoveWindow(places[module - Quote]);
    Invalidate();
}

// A customer without the data of Hong Kong in real time must see neither its trades nor its orders.
CString CHKPageWnd::GetNotice() const
{
    const CStockKey* const key = GetStockKey();
    if (!key) return CTickPaneWnd::GetNotice();
    // The kind of symbol is tested first, so a foreign one gets this notice whatever data the
    // customer has.
    if (!IsHKStockType(key->GetSymbolType(), key->GetSubType())) return text::NoHongKongView;
    return LacksRealTime(*key) ? CString(text::ViewNeedsRealTime) : CString();
}

void CHKPageWnd::TakeFonts(const CModeData& settings)
{
    settings_.fontSize = settings.fontSize;
    settings_.textFont = settings.textFont;
    settings_.digitFont = settings.digitFont;
    settings_.useDefaultFaces = settings.useDefaultFaces;
    OnFontChanged();
}

void CHKPageWnd::TakeFontSize(int size)
{
    settings_.fontSize = size;
    settings_.ApplyDefaultFonts();
    OnFontChanged();
}

void CHKPageWnd::ShowSymbol(const CString& symbol, const CListID& list)
{
    // SendMessage returns after the list has been handled, so the new symbol is set with its own
    // list in place. Before the window is ready the list waits in the settings, replacing the one
    // from Create.
    if (IsReady()) SendMessage(GetSafeHwnd(), WM_SETSYMBOLLIST(list));
    else settings_.watchListID = list;
    SetSymbol(symbol, Lock::Ignore);
}

// --- What is around it

CTickPaneWnd* CHKPageWnd::FindOuterPane() const { return FindAround<CTickPaneWnd>(GetParent()); }

bool CHKPageWnd::IsActivePane() const
{
    // The search begins at the parent, because this page is a CTickPaneWnd itself and would
    // otherwise find itself.
    if (const CTickPaneWnd* const outer = FindOuterPane()) return outer->IsActivePane();
    const auto* const view = dynamic_cast<const CHKModuleViewWnd*>(GetParent());
    return view && view->IsInActiveChild();
}

CPaneDescriptor* CHKPageWnd::GetPaneDescriptor() const
{
    return FindOuterPane() ? FindOuterPane()->GetPaneDescriptor() : nullptr;
}

void CHKPageWnd::SetPageModified(PageChange change)
{
    if (CTickPaneWnd* const outer = FindOuterPane()) outer->SetPageModified(change);
}

bool CHKPageWnd::IsUpdateSuspended() const { return FindOuterPane() && FindOuterPane()->IsUpdateSuspended(); }

// Another stock of its lists is for the other panes; what he opens is for everybody.
void CHKPageWnd::LinkSymbol(const SymbolLink& link)
{
    // The outer pane takes the whole link, opening included; the main frame's symbol input serves
    // a page that has none around it.
    if (CTickPaneWnd* const outer = FindOuterPane()) return outer->LinkSymbol(link);
    CMainFrame* const main = GetOwnerFrame(*this);
    if (!main || link.symbol.empty()) return;
    main->GetSymbolInput().ShowSymbol(link.symbol);
    if (link.opens) main->GetSymbolInput().OpenSymbol(link.symbol);
}

void CHKPageWnd::RefreshFrameTitles()
{
    if (auto* const view = dynamic_cast<CHKModuleViewWnd*>(GetParent())) view->OnPageChanged();
}

// --- Tabs

CTabContainerWnd* CHKPageWnd::GetTabs(int module) const { return dynamic_cast<CTabContainerWnd*>(GetView(module)); }

CString CHKPageWnd::GetTabStateText() const
{
    CString entries;
    int count = 0;
    for (const int module : {PriceTabs, ChartTabs}) {
        // A container that does not exist is neither written nor counted: with the chart tabs
        // alone the text is "1;8,3#", and with neither it is "0;".
        if (!GetTabs(module)) continue;
        entries += Format("%d,%d#", module - Quote, GetTabs(module)->GetTab());
        ++count;
    }
    return Format("%d;", count) + entries;
}

void CHKPageWnd::RestoreTabState(const CString& text)
{
    // In "2;5,1#8,3#" the search starts at the semicolon: 5 + Quote is PriceTabs and gets tab 1,
    // then from the first # on 8 + Quote is ChartTabs and gets tab 3.
    std::size_t at = text.find(';');
    for (int left = ToInt(text); left > 0 && at != CString::npos; --left) {
        const std::size_t end = text.find('#', at + 1), comma = text.find(',', at + 1);
        // A comma that is not found is npos, the largest value, so this test catches it too.
        // Entries read before a broken one stay applied.
        if (end == CString::npos || comma >= end) return;
        if (CTabContainerWnd* const tabs = GetTabs(ToInt(text.substr(at + 1)) + Quote))
            tabs->SetTab(ToInt(text.substr(comma + 1)));
        at = end;
    }
}

// --- Input

// None while he points elsewhere: the views around this page would hand the key back to it.
std::vector<CTickChildWnd*> CHKPageWnd::GetInputViews() const
{
    CTickChildWnd* view = nullptr;
    // Goes up from the window under the pointer and keeps the first tick view it meets, the
    // innermost one. It counts only if the way up then reaches this page.
    for (CWnd* window = WindowFromPoint(GetCursorPos()); window; window = window->GetParent()) {
        if (window == this) return view ? std::vector{view} : std::vector<CTickChildWnd*>();
        if (!view) view = dynamic_cast<CTickChildWnd*>(window);
    }
    return {};
}

// The others are for the layouts of the usual page.
void CHKPageWnd::OnKeyDown(Key key)
{
    if (!key.held.control) CTickPaneWnd::OnKeyDown(key);
}
