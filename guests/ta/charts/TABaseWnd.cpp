/*
 * Gives chart windows their shared title, messages, input handling and box for typing another
 * symbol. Symbol, settings and fonts are read from the pane through pane_, so Create must come
 * before the methods that use them. Keys and clicks pass through a fixed order of takers, and what
 * none of them wants goes to the base class. The symbol box is shown by a resting mouse or a click
 * on the name; what is typed there is resolved and handed to the pane, which makes the change.
 */
#include "ta/charts/TABaseWnd.h"

#include "draw/ColorSet.h"
#include "kyStock/SymbolKinds.h"
#include "kyZelkSymbolAlertMgr/SymbolAlertMgr.h"
#include "panes/OwnerColors.h"
#include "panes/ToolMgr.h"
#include "resources/commands/Kchart.h"
#include "resources/commands/Symbols.h"
#include "resources/texts/Kchart.h"
#include "resources/texts/Panes.h"
#include "symbols/SymbolEditToolBar.h"
#include "symbols/SymbolResolution.h"
#include "symbols/SymbolTexts.h"
#include "ta/pane/KChartPaneWnd.h"
#include "ui/CommandBars.h"
#include "ui/DC.h"

namespace
{
constexpr ControlId<CWnd> kSymbolBox{cmd::SymbolBarBox.value};
} // namespace

CTABaseWnd::CTABaseWnd() : symbolBar_(std::make_unique<CKYSymbolEditToolBar>())
{
    using Me = CTABaseWnd;
    On(WM_SYMBOLBARDUE, &Me::OnSymbolBarDue);
    On(WM_SYMBOLBARLEFT, &Me::HideSymbolBar);
    On(kSymbolBox, NC_EXECUTE, &Me::OnSymbolTyped);
}

// Defined here because the header only declares the tool bar's class, and unique_ptr needs the
// whole type to delete it.
CTABaseWnd::~CTABaseWnd() = default;

bool CTABaseWnd::Create(CKChartPaneWnd& pane, int id)
{
    constexpr int kBarWidth = 100;
    // Set before the window is made, since creation already sends messages such as WM_SIZE, whose
    // handler reads pane_.
    pane_ = &pane;
    if (!CWnd::Create({.parent = &pane, .id = id, .style = WS_CHILD | WS_VISIBLE, .doubleClicks = true})) return false;
    if (!symbolBar_->Create(*this, cmd::SymbolBarBox.value + 1, kBarWidth)) return false;
    symbolBar_->GetBox().SetExecuteOnKillFocus(false);
    symbolBar_->HideBar();
    return true;
}

int CTABaseWnd::CheckFreqData(const CStockKey& key, const CKChartModeData& settings)
{
    const int frequency = settings.GetFreq();
    // Adjusted periods need adjusted data; without it the period is converted, and the test for
    // ticks below is skipped.
    if (CFrequencyUtility::IsAdjustDWM(frequency) && !key.IsAdjustDataAvailable())
        return CStockKey::beta_From(frequency);
    const bool needsBars =
        settings.GetChartType() == ChartType::Duel || settings.GetChartType() == ChartType::LineBreak;
    // Ticks become days for the two types above and for symbols without real time; any other
    // period stays as asked.
    return frequency == kTick && (needsBars || LacksRealTime(key)) ? kDay : frequency;
}

CKChartModeData& CTABaseWnd::GetHostModeData() const { return pane_->GetKChartModeData(); }
const CStockKey& CTABaseWnd::GetHostStockKey() const { return pane_->GetStockKey(); }
const CModeFontSet& CTABaseWnd::GetFonts() const { return pane_->GetFonts(); }
const CColorSet& CTABaseWnd::GetColors() const { return GetOwnerColorSet(*this); }

bool CTABaseWnd::AllowsPlacement() const { return !pane_->IsInspectorShown() && GetHostStockKey().IsKnown(); }

void CTABaseWnd::InitToolFont(CModeFontSet& fonts) const
{
    fonts.SetFontSize(GetFontSizeStep(GetFonts().GetFontSize(), -1));
    fonts.SetFontFaces(GetHostModeData().textFont, GetHostModeData().digitFont);
}

void CTABaseWnd::OnSize(CSize)
{
    if (pane_->IsReady()) RecalcLayout();
}

// --- The title

CString CTABaseWnd::GetSymbolText(const CString& symbol) const
{
    return ConvertSymbolID(symbol, GetHostModeData().showSymbolID ? SymbolNaming::NameAndCode : SymbolNaming::Name);
}

void CTABaseWnd::LayoutTitle(CRect& room)
{
    // Title and marks go first, so that nothing of them stays when the title is switched off.
    title_.Hide();
    if (IZelkSymbolAlertMgr* const marks = GetIZelkSymbolAlertMgr()) marks->Forget(GetSafeHwnd());
    const CString& symbol = GetHostModeData().GetSymbolID();
    if (GetHostModeData().showTitle) title_.Layout(room, GetFonts(), GetSymbolText(symbol));
    // It covers the new name with the former one. What he is typing stays.
    const bool isOther = std::exchange(namedSymbol_, symbol) != symbol;
    if (isOther && !symbolBar_->GetBox().IsChanged()) HideSymbolBar();
}

bool CTABaseWnd::DrawAccessMessage(CDC& dc, const CRect& rect) const
{
    const CString& symbol = GetHostModeData().GetSymbolID();
    // The id comes from the settings and the key from the pane; either one lacking is described by
    // the id.
    if (symbol.empty() || !GetHostStockKey().IsKnown()) DrawMessage(dc, rect, DescribeMissingSymbol(symbol));
    else if (pane_->IsEODIntraday()) DrawMessage(dc, rect, Format(text::ChartNotAvailable, CString(text::ChartPane)));
    else return false;
    return true;
}

void CTABaseWnd::DrawMessage(CDC& dc, const CRect& rect, const CString& message) const
{
    const CBkMode mode(dc, TRANSPARENT);
    const CDCFontSelector font(dc, GetFonts().GetFont(FontKind::Text).GetFont());
    dc.SetTextColor(GetColors().GetColor(color::Text));
    dc.DrawText(message, rect, DT_CENTER | DT_VCENTER | DT_WORDBREAK | DT_NOPREFIX);
}

// --- Input. The box for another symbol comes when the mouse rests on the name, or with a click on it.

void CTABaseWnd::OnMouseMove(Keys keys, CPoint at)
{
    const bool isOnName = GetMarginRect().Contains(at) && !GetHostModeData().lockSymbol && !IsToolDragging();
    if (isOnName) symbolBar_->ShowBarLater();
    else if (!symbolBar_->GetBox().IsEditing()) symbolBar_->HideBar();
    CToolPaneBase::OnMouseMove(keys, at);
}

void CTABaseWnd::OnLButtonDown(Keys keys, CPoint at)
{
    pane_->ActivateFrame();
    // Marks get the click before the name does, and the name before the tools.
    if (IZelkSymbolAlertMgr* const marks = GetIZelkSymbolAlertMgr(); marks && marks->OnClick(*this, at)) return;
    if (GetMarginRect().Contains(at) && !GetHostModeData().lockSymbol && !IsToolDragging()) {
        ShowSymbolBar();
        // ShowSymbolBar has shown the bar without the keyboard, as for a resting mouse; a click
        // also takes the keyboard.
        return symbolBar_->ShowBar(CKYSymbolEditToolBar::Keyboard::Take);
    }
    SetFocus();
    CToolPaneBase::OnLButtonDown(keys, at);
}

std::optional<ToolTip> CTABaseWnd::OnToolHitTest(CPoint at)
{
    const std::optional<ToolTip>& badge = title_.GetBadgeTip();
    return badge && badge->rect.Contains(at) ? badge : std::nullopt;
}

void CTABaseWnd::OnKeyDown(Key key)
{
    // The pane's answer to a key may end this window. Then self is empty, and the test stops
    // before any member is used.
    const WndPtr<CTABaseWnd> self(this);
    if (pane_->OnChartKey(key) || !self || OnToolKeyDown(key) || OnKey(key)) return;
    CWnd::OnKeyDown(key);
}

// The wheel zooms; with Shift it scrolls.
bool CTABaseWnd::OnMouseWheel(Keys keys, int steps, CPoint)
{
    if (keys.shift) ScrollBars(-steps * GetBarsOfWheel());
    // One command for each step: -3 without Shift narrows the bars three times.
    for (int step = 0; !keys.shift && step < std::abs(steps); ++step)
        pane_->ExecuteCommand(steps > 0 ? cmd::WiderBars : cmd::NarrowerBars);
    return true;
}

// The result is relative to the present position and is not clamped. With least 0, most 99 and
// position 40, SB_TOP gives -40 and SB_BOTTOM 60, one past the last. The position argument matters
// only in the default case, where the thumb says where to go.
int CTABaseWnd::GetScrollStep(ScrollCode code, int position, const SCROLLINFO& view)
{
    switch (code) {
    case SB_LINEUP: return -1;
    case SB_LINEDOWN: return 1;
    case SB_PAGEUP: return -view.page;
    case SB_PAGEDOWN: return view.page;
    case SB_TOP: return view.least - view.position;
    case SB_BOTTOM: return view.most + 1 - view.position;
    default: return position - view.position;
    }
}

void CTABaseWnd::OnChartDblClk(Keys keys, CPoint at, std::optional<CommandId> command)
{
    const WndPtr<CTABaseWnd> self(this);
    const int kind = GetToolMgr() ? GetToolMgr()->GetActiveToolKind() : kPointerTool;
    // The inspector leaves the double click to the command. The pointer lets the tools try first
    // and goes on if they decline and the window still exists. With any other tool the command is
    // not posted, whether the tool used the click or not.
    if (kind != kInspectorTool && (DispatchToolMouse(WM_LBUTTONDBLCLK, keys, at) || !self || kind != kPointerTool))
        return;
    if (command) PostMessage(pane_->GetSafeHwnd(), WM_COMMAND(*command));
}

void CTABaseWnd::OnSymbolBarDue()
{
    // The message comes with a delay, so the mouse may have left the name by now. A bar already in
    // view is left alone, as filling it again would replace what is typed.
    const bool isOnName = GetMarginRect().Contains(ScreenToClient(GetCursorPos()));
    if (isOnName && !symbolBar_->IsWindowVisible()) ShowSymbolBar();
}

void CTABaseWnd::ShowSymbolBar()
{
    const CString text = GetSymbolInfoText(GetHostModeData().GetSymbolID()).value_or("");
    symbolBar_->SetFont(GetFonts().GetFont(FontKind::Text, 1).GetFont());
    symbolBar_->SetColors(GetColors().GetColor(color::Ground), GetColors().GetColor(color::Text));
    symbolBar_->SetEditText(text);
    // At least as wide as the name it covers: a right edge of 80 and a text of 120 give 120.
    symbolBar_->MoveWindow(
        {0, 0, std::max(GetMarginRect().right, symbolBar_->GetTextWidth(text)), symbolBar_->GetComboHeight()});
    symbolBar_->ShowBar(CKYSymbolEditToolBar::Keyboard::Leave);
}

void CTABaseWnd::HideSymbolBar() { symbolBar_->HideBar(); }

bool CTABaseWnd::OnSymbolTyped()
{
    const WndPtr<CTABaseWnd> self(this);
    const std::optional<CString> symbol = FindSymbolInList(this, symbolBar_->GetEditText());
    // The window may be gone after the search, so it is checked before the result is used. Without
    // a symbol the box stays open with its text.
    if (!self || !GetSafeHwnd() || !symbol) return false;
    SetFocus();
    HideSymbolBar();
    // Comes last, because the pane may put another window in this one's place; no member is used
    // afterwards.
    pane_->ChooseSymbol(*symbol);
    return true;
}
