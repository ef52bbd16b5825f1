/*
 * Builds the pages around the rate charts: one puts a strip of choices above the chart of all
 * deals, the others a strip of terms above the chart of one term. Each page creates its pane first
 * and its strip second, and in InitialUpdate takes the symbol from the link or else from its
 * RateKind. After that, messages from the strips change the filter or the symbol, and the date
 * told by a rate chart goes back up into the strip of terms.
 */
#include "tick/bills/RatePages.h"

#include "frame/MainFrame.h"
#include "pages/Doc.h"
#include "panes/ToolKinds.h"
#include "panes/ToolMgr.h"
#include "tick/bills/RateCharts.h"

namespace
{
const RuntimeClass<CTickChartBaseModuleWnd> plainPage;
const RuntimeClass<CTickChartChequeRateBaseModuleWnd> dealPage;
const RuntimeClass<CTickChartChequeSymbolRateBaseModuleWnd> intervalPage;
const RuntimeClass<CTickChartChequeAccRateBaseModuleWnd> totalPage;

constexpr int kPaneId = 9285;
constexpr ControlId<CTermStripWnd> kStrip{10009};
constexpr std::array kMonths = {1, 3, 6, 9, 12};
} // namespace

CTickChartBaseModuleWnd::CTickChartBaseModuleWnd(RateKind kind) : CPaneModuleWnd(kPaneId), pane_(kind) {}

void CTickChartBaseModuleWnd::InitialUpdate()
{
    const CString symbol = GetLinkSymbol();
    // Set before the base class updates the pane, so its first update already has the symbol.
    pane_.SetSymbol(symbol.empty() ? pane_.GetRateKind().symbol : symbol, CTickPaneWnd::Lock::Ignore);
    CPaneModuleWnd::InitialUpdate();
}

// --- All deals

CTickChartChequeRateBaseModuleWnd::CTickChartChequeRateBaseModuleWnd()
    : CTickChartBaseModuleWnd({"CTickChartChequeRateModuleWnd", "SIRQ.TW"})
{
    On(WM_DEALCHOICES, &CTickChartChequeRateBaseModuleWnd::OnChoices);
}

bool CTickChartChequeRateBaseModuleWnd::OnCreate()
{
    // The strip is created only once the pane exists; if either fails, so does the page.
    return CTickChartBaseModuleWnd::OnCreate() && choices_.Create({.parent = this, .style = WS_CHILD | WS_VISIBLE});
}

void CTickChartChequeRateBaseModuleWnd::InitialUpdate()
{
    CTickChartBaseModuleWnd::InitialUpdate();
    choices_.ApplyModeFonts(*GetPane().GetModeData());
    // The link's view state is what GetViewState has written, so the customer finds the same
    // choices again.
    choices_.ShowChoices(GetDocument()->GetLink().GetViewState());
}

void CTickChartChequeRateBaseModuleWnd::Layout()
{
    const CRect all = GetClientRect();
    // The choices get the upper third: of a height of 600 they take 200, and the chart the other
    // 400.
    const int middle = all.Height() / 3;
    choices_.MoveWindow({all.left, all.top, all.right, middle});
    GetPane().MoveWindow({all.left, middle, all.right, all.bottom});
}

void CTickChartChequeRateBaseModuleWnd::OnFontChanged()
{
    // The strip takes its fonts from the pane's mode data, which the pane has changed before it
    // sent its message.
    choices_.ApplyModeFonts(*GetPane().GetModeData());
    Layout();
}

void CTickChartChequeRateBaseModuleWnd::OnChoices(const CString& text)
{
    const std::optional<DealChoices> choices = ParseDealChoices(text);
    // Text that can't be parsed leaves the filter and the charts as they are.
    if (!choices) return;
    // The filter must be changed before the views are told, as they start over with what it holds
    // then.
    filter_.Apply(*choices);
    for (CTickChildWnd* const chart : GetPane().GetShownViews())
        chart->OnSymbolChanged();
}

// --- One term

CTermRateModuleWnd::CTermRateModuleWnd(RateKind kind, const char* symbols, CTermStripWnd& strip)
    : CTickChartBaseModuleWnd(kind), symbols_(symbols), strip_(strip)
{
    On(kStrip, TSN_TERMCHOSEN, &CTermRateModuleWnd::SelectTenor);
    On(WM_DATADATE, &CTermRateModuleWnd::OnDataDate);
}

bool CTermRateModuleWnd::OnCreate()
{
    return CTickChartBaseModuleWnd::OnCreate() &&
           strip_.Create({.parent = this, .id = kStrip.value, .style = WS_CHILD | WS_VISIBLE});
}

void CTermRateModuleWnd::OnDataDate(const CString& date) { strip_.SetDateText(date); }

// A symbol of no term leaves all buttons out.
void CTermRateModuleWnd::InitialUpdate()
{
    CTickChartBaseModuleWnd::InitialUpdate();
    // Each term's symbol is built from the pattern and compared without regard to case: three
    // months in "rit%02d.tw" give "rit03.tw", which also matches "RIT03.TW".
    const auto shown = std::ranges::find_if(
        kMonths, [this](int months) { return CompareNoCase(Format(symbols_, months), GetPane().GetSymbolId()) == 0; });
    // The choice is a position in kMonths, not a number of months: six months is choice 2.
    strip_.ShowChoice(shown == kMonths.end() ? -1 : static_cast<int>(shown - kMonths.begin()));
}

void CTermRateModuleWnd::Layout()
{
    const CRect all = GetClientRect();
    // In a low window the strip is cut at the bottom edge, and the pane is left with no height
    // rather than a negative one.
    const int top = std::min(strip_.Layout(all.Width()), all.bottom);
    strip_.MoveWindow({all.left, all.top, all.right, top});
    GetPane().MoveWindow({all.left, top, all.right, all.bottom});
}

// The link follows, so the way back leads to this term.
void CTermRateModuleWnd::SelectTenor(int term)
{
    // The term must be 0 to 4, as it indexes kMonths: 4 gives twelve months, so "rit12.tw".
    const CString symbol = Format(symbols_, kMonths[term]);
    GetPane().SetSymbol(symbol, CTickPaneWnd::Lock::Ignore);
    GetDocument()->FollowLink(Format("module://%s?%s", GetDocument()->GetLinkPath(), symbol), CkyDoc::History::Replace);
    // The click on a button took place outside the pane; with the inspector active, the keyboard
    // has to go back to the chart.
    if (GetOwnerFrame(*this)->GetToolMgr().GetActiveToolKind() == kInspectorTool) GetPane().SetFocus();
}

CTickChartChequeSymbolRateBaseModuleWnd::CTickChartChequeSymbolRateBaseModuleWnd()
    : CTermRateModuleWnd({"CTickChartChequeSymbolRateModuleWnd", "rit01.TW"}, "rit%02d.tw", strip_)
{
}

// This one always shows a term.
void CTickChartChequeSymbolRateBaseModuleWnd::InitialUpdate()
{
    CTermRateModuleWnd::InitialUpdate();
    // No button matched the link's symbol, so the first term is shown, and chart and button are
    // set together to keep them in agreement.
    if (strip_.GetChoice() >= 0) return;
    GetPane().SetSymbol("rit01.tw", CTickPaneWnd::Lock::Ignore);
    strip_.ShowChoice(0);
}

CTickChartChequeAccRateBaseModuleWnd::CTickChartChequeAccRateBaseModuleWnd()
    : CTermRateModuleWnd({"CTickChartChequeAccRateModuleWnd", "ri01.TW"}, "ri%02d.tw", strip_)
{
}
