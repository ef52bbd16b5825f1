/*
 * Puts a symbol box and a search button above the title and the tabbed views of one symbol. To the
 * base pane there is just one view, the container; the views behind its tabs come from
 * GetViewClasses, which is all that the pane for odd lots replaces. An entered text is resolved by
 * the main frame and handed to TakeChosenSymbol, after which the box shows the symbol that the
 * pane really has.
 */
#include "trade/mini/MiniTradeQuoteWnd.h"

#include "draw/ColorSet.h"
#include "frame/MainFrame.h"
#include "frame/SymbolInput.h"
#include "program/FrameMgr.h"
#include "resources/commands/Symbols.h"
#include "resources/commands/Tick.h"
#include "tick/pane/TickModeData.h"
#include "tick/pane/TickTitleWnd.h"
#include "ui/CommandBars.h"

namespace
{
const RuntimeClass<CMiniTradeQuoteWnd> record;
const RuntimeClass<CMiniTradeOddQuoteWnd> recordOfOddLots;

// The same number is used once more for a tab inside the container; the two lists are separate.
constexpr int kContainer = tickview::Chart; // its place among the views of the pane
constexpr ControlId<CSymbolComboBox> kSymbol{25271};
constexpr CommandId kSearch{25270};
// Measured for the width of the box, at creation and in Layout alike, so both must use the same
// text.
constexpr const char* kRoomForSymbol = "XXXXXXXXXXX.XX";
} // namespace

CMiniTradeQuoteWnd::CMiniTradeQuoteWnd()
{
    On(kSymbol, NC_EXECUTE, &CMiniTradeQuoteWnd::OnSymbolEntered);
    On(kSearch, [this] { ExecuteCommand(cmd::SwitchSymbol); });
}

std::vector<CMQTabContainerWnd::ViewClass> CMiniTradeQuoteWnd::GetViewClasses() const
{
    return {{tickview::Chart, "CMQTickChartWnd"},
            {tickview::Quote, "CMQTickQuoteWnd"},
            {tickview::Trades, "CMQTickTSWnd"},
            {tickview::Candles, "CMQTickKWnd"},
            {tickview::Integrated, "CIntegratedInfoWnd"},
            {tickview::IntegratedTwo, "CIntegratedInfoTwoWnd"}};
}

std::vector<CMQTabContainerWnd::ViewClass> CMiniTradeOddQuoteWnd::GetViewClasses() const
{
    return {{tickview::OddLotChart, "CMQTickOddChartWnd"},
            {tickview::OddLotQuote, "CMQTickOddQuoteWnd"},
            {tickview::OddLotTrades, "CMQTickOddTSWnd"}};
}

std::string_view CMiniTradeQuoteWnd::GetChildViewClass(int kind) const
{
    return kind == kContainer ? "CMQTabContainerWnd" : std::string_view();
}

CMQTabContainerWnd& CMiniTradeQuoteWnd::GetContainer() const
{
    // The view must exist, so this may be called only after the base class has created its views.
    // A view of another class would throw std::bad_cast.
    return dynamic_cast<CMQTabContainerWnd&>(*GetView(kContainer));
}

bool CMiniTradeQuoteWnd::OnCreate()
{
    if (!CTickPaneWnd::OnCreate()) return false;
    // Asked here and not in the constructor, where the override of a derived class would not be
    // reached yet.
    GetContainer().SetViewClasses(GetViewClasses());
    if (!symbol_.Create(*this, kSymbol.value, symbol_.GetWidthFor(kRoomForSymbol)) ||
        !search_.Create(*this, kSearch.value))
        return false;
    search_.SetWindowText(GetCommandName(cmd::SearchSymbol));
    // Both controls must exist by now, since it colours the two together.
    ColorControls();
    return true;
}

void CMiniTradeQuoteWnd::OnColorsChanged()
{
    CTickPaneWnd::OnColorsChanged();
    ColorControls();
}

void CMiniTradeQuoteWnd::ColorControls()
{
    const CColorSet& colors = GetColors();
    symbol_.SetColors(
        colors.GetColor(color::ComboText), colors.GetColor(color::ComboGround), colors.GetColor(color::ComboBorder));
    search_.ColorSetChange(colors.GetKind());
}

// He can go on with the next one at once.
bool CMiniTradeQuoteWnd::OnSymbolEntered()
{
    const CString typed = Trim(symbol_.GetWindowText());
    const WndPtr<CMiniTradeQuoteWnd> self(this);
    CMainFrame* const main = GetFrameMgr()->GetActiveFrame();
    const std::optional<CString> chosen =
        main && !typed.empty() ? main->GetSymbolInput().ResolveSymbolInput(typed) : std::nullopt;
    // The window may be gone when the resolver returns; no member may be touched before this test.
    if (!self) return true;
    if (chosen) TakeChosenSymbol(*chosen);
    // Runs after a failure too, so a text that led to nothing gives way to the present symbol. It
    // is selected, and the next typing replaces it.
    symbol_.SetWindowText(GetSymbolId());
    symbol_.SelectAll();
    return true;
}

std::vector<int> CMiniTradeQuoteWnd::GetKindsToShow() const
{
    // Without a stock key no view is asked for.
    return GetStockKey() ? std::vector{kContainer} : std::vector<int>();
}

void CMiniTradeQuoteWnd::Layout()
{
    constexpr int kGap = 2, kSearchWidth = 70;
    CRect rest = GetClientRect();
    const CSize box{symbol_.GetWidthFor(kRoomForSymbol), symbol_.GetBestHeight()};
    symbol_.MoveWindow({kGap, kGap, kGap + box.cx, kGap + box.cy});
    // A box of 110 lies from 2 to 112, the button from 114 to 184.
    search_.MoveWindow({box.cx + 2 * kGap, kGap, box.cx + 2 * kGap + kSearchWidth, kGap + box.cy});
    // A layout in the middle of his typing must not wipe out what he has typed.
    if (!symbol_.IsEditing()) symbol_.SetWindowText(GetSymbolId());
    // A box 22 high puts the title at 26. The limits here and below keep the rectangles from
    // turning over in a very low window.
    rest.top = std::min(rest.top + box.cy + 2 * kGap, rest.bottom);
    CRect title = rest;
    title.bottom = rest.top = std::min(title.top + GetTitleWnd().GetTitleHeight(), title.bottom);
    GetTitleWnd().MoveWindow(title);
    GetTitleWnd().ShowWindow(true);
    GetContainer().MoveWindow(rest);
    Invalidate();
}
