/*
 * The common part of the chart windows in a K chart pane: the title line with symbol and quote,
 * the messages shown in place of a chart, and the box for typing another symbol. Settings, stock
 * key and fonts belong to the pane, which has to outlive its use here. LayoutTitle computes
 * nameRect_, which DrawTitleQuote draws into and the mouse handlers test, so layout comes before
 * both. Hovering over the name or clicking it brings up the box, and a typed symbol goes back to
 * the pane through ChooseSymbol.
 */
#include "ta/charts/TABaseWnd.h"

#include "draw/ColorSet.h"
#include "kyUtil/ExchAuth.h"
#include "panes/OwnerColors.h"
#include "resources/commands/Symbols.h"
#include "resources/texts/Kchart.h"
#include "resources/texts/Panes.h"
#include "symbols/SymbolEditToolBar.h"
#include "symbols/SymbolResolution.h"
#include "ta/ChartColors.h"
#include "ta/analysis/TAPlot.h"
#include "ta/pane/KChartPaneWnd.h"
#include "ui/CommandBars.h"
#include "ui/DC.h"

namespace
{
constexpr int kMargin = 4;
constexpr unsigned kOneLine = DT_SINGLELINE | DT_VCENTER | DT_NOPREFIX;
constexpr ControlId<CWnd> kSymbolBox{cmd::SymbolBarBox.value};
} // namespace

CTABaseWnd::CTABaseWnd() : symbolBar_(std::make_unique<CKYSymbolEditToolBar>())
{
    using Me = CTABaseWnd;
    On(WM_SYMBOLBARDUE, &Me::ShowSymbolBar);
    On(kSymbolBox, NC_EXECUTE, &Me::OnSymbolTyped);
    On(kSymbolBox, SBN_LEFT, &Me::HideSymbolBar);
}

// Defined here because unique_ptr needs the complete type of the bar to delete it.
CTABaseWnd::~CTABaseWnd() = default;

bool CTABaseWnd::Create(CKChartPaneWnd& pane, int id)
{
    constexpr int kBarWidth = 100;
    // Set before the window is created, since handlers such as OnSize use pane_ without checking
    // it.
    pane_ = &pane;
    if (!CWnd::Create({.parent = &pane, .id = id, .style = WS_CHILD | WS_VISIBLE, .doubleClicks = true})) return false;
    if (!symbolBar_->Create(*this, cmd::SymbolBarBox.value + 1, kBarWidth)) return false;
    // Leaving the box must not change the chart's symbol. SBN_LEFT just hides the bar, and only an
    // explicit execution reaches OnSymbolTyped.
    symbolBar_->GetBox().SetExecuteOnKillFocus(false);
    symbolBar_->HideBar();
    return true;
}

// Gives the frequency that can really be shown, which is the one asked for unless the data or the
// chart type rules it out.
int CTABaseWnd::CheckFreqData(const CStockKey& key, const CKChartModeData& settings)
{
    const int frequency = settings.GetFreq();
    // Adjusted periods need adjustment data. Without it the result of beta_From is used, and the
    // rules for ticks below are not reached.
    if (CFrequencyUtility::IsAdjustDWM(frequency) && !key.IsAdjustDataAvailable())
        return CStockKey::beta_From(frequency);
    // Duel and line break charts are built from bars, so ticks give way to days: kTick with
    // LineBreak returns kDay, while any other frequency passes unchanged. The same holds for other
    // stocks in Hong Kong without real-time rights.
    const bool needsBars =
        settings.GetChartType() == ChartType::Duel || settings.GetChartType() == ChartType::LineBreak;
    const bool lacksTrades =
        key.GetExchID() == kExchHK && key.GetSymbolType() == kTypeOtherStock && !CDirectoryExchAuthUtil::IsRT(kExchHK);
    return frequency == kTick && (needsBars || lacksTrades) ? kDay : frequency;
}

CKChartModeData& CTABaseWnd::GetHostModeData() const { return pane_->GetKChartModeData(); }
const CStockKey& CTABaseWnd::GetHostStockKey() const { return pane_->GetStockKey(); }
const CModeFontSet& CTABaseWnd::GetFonts() const { return pane_->GetFonts(); }
const CColorSet& CTABaseWnd::GetColors() const { return GetOwnerColorSet(*this); }

// No drawing tool may be placed while the inspector is shown or the symbol is unknown.
bool CTABaseWnd::AllowsPlacement() const { return !pane_->IsInspectorShown() && GetHostStockKey().IsKnown(); }

void CTABaseWnd::InitToolFont(CModeFontSet& fonts) const
{
    // One step smaller than the chart's own font, but with the same faces.
    fonts.SetFontSize(GetFontSizeStep(GetFonts().GetFontSize(), -1));
    fonts.SetFontFaces(GetHostModeData().textFont, GetHostModeData().digitFont);
}

void CTABaseWnd::OnSize(CSize)
{
    // A size can come before the pane is ready to be laid out, and is then ignored.
    if (pane_->IsReady()) RecalcLayout();
}

// --- The title

CString CTABaseWnd::GetSymbolText() const
{
    const CKChartModeData& settings = GetHostModeData();
    return ConvertSymbolID(settings.GetSymbolID(),
                           settings.showSymbolID ? SymbolNaming::NameAndCode : SymbolNaming::Name);
}

// Takes the title line off the top of room and returns it, so the caller goes on with what is
// left. A title that is switched off leaves room as it was.
CRect CTABaseWnd::LayoutTitle(CRect& room)
{
    // Cleared first, so that a hidden title leaves no old place where the mouse would still find
    // the name.
    nameRect_ = {};
    if (!GetHostModeData().showTitle) return {};
    const CFontRef& font = GetFonts().GetFont(FontKind::Text, 1);
    // Cut off at the bottom of room, so a very low pane does not get a title that sticks out of
    // it.
    const CRect title{room.left, room.top, room.right, std::min(room.top + font.GetHeight() + kMargin, room.bottom)};
    nameRect_ = {
        title.left + kMargin, title.top, title.left + kMargin + font.GetTextExtent(GetSymbolText()).cx, title.bottom};
    room.top = title.bottom;
    return title;
}

// What has no room is left out as a whole, so the close comes first where the pane is narrow. An earlier close
// never stands without its date.
void CTABaseWnd::DrawTitleQuote(CDC& dc, const CRect& title, const CTAObj& analysis, int bar) const
{
    if (title.IsEmpty() || !dc.RectVisible(title)) return;
    const CColorSet& colors = GetColors();
    const CBkMode mode(dc, TRANSPARENT);
    const CDCFontSelector nameFont(dc, GetFonts().GetFont(FontKind::Text, 1).GetFont());
    dc.SetTextColor(colors.GetColor(color::SymbolName));
    dc.DrawText(GetSymbolText(), nameRect_, kOneLine);

    struct Piece {
        CString label;
        CString value;
        int color;
        bool isEssential = false;
    };
    std::vector<Piece> pieces = {{{}, CFrequencyUtility::GetDlgString(analysis.GetFrequency()), color::Title, true}};
    const KBars bars = analysis.GetPeriodBars().GetBars();
    // With no bar at this index, -1 for instance, only the name and the frequency are written.
    if (bar >= 0 && bar < std::ssize(bars)) {
        const CKBar& own = bars[bar];
        // Changes and colors are measured against the price before this bar. Where there is none
        // the bar's own open serves, so its change is close less open.
        const int before = GetPriceBefore(analysis, bars, bar).value_or(own.GetOpen());
        // Bars hold whole units; they become a price only here, on the way to the text.
        const auto write = [&](double whole) { return analysis.FormatPrice(analysis.GetUnits().ToPrice(whole)); };
        const auto price = [&](TextId name, int value) {
            return Piece{name, write(value), GetChangeColor(value, before)};
        };
        Piece close = price(text::BarClose, own.GetClose());
        close.isEssential = true;
        const CString change = (own.GetClose() > before ? "+" : "") + write(1.0 * own.GetClose() - before) + " (" +
                               analysis.GetKey().GetPriceChangeRatioString(own.GetClose(), before, SignForm::Both) +
                               ")";
        // The date may be dropped only for the last bar. Of ten bars, bar 9 can do without it, but
        // bar 8 is an earlier one and must show it. The order here is the order from left to
        // right.
        pieces.insert(pieces.end(),
                      {{{}, analysis.FormatDate(own), color::Text, bar + 1 < std::ssize(bars)},
                       price(text::BarOpen, own.GetOpen()),
                       price(text::BarHigh, own.GetHigh()),
                       price(text::BarLow, own.GetLow()),
                       close,
                       {{}, change, close.color, true},
                       {text::BarVolume, analysis.FormatVolume(own), kcolor::Volume}});
    }

    const CFontRef& font = GetFonts().GetFont(FontKind::Digits);
    const auto measure = [&](const Piece& piece) {
        // The width includes one digit's width as the gap to the next piece, and a margin between
        // label and value where there is a label.
        return font.GetTextExtent(piece.label + piece.value).cx + font.GetDigitWidth() +
               (piece.label.empty() ? 0 : kMargin);
    };
    int x = nameRect_.right + font.GetDigitWidth();
    // Starts at x, so the sum is a right edge that can be compared with title.right directly.
    int needed = x;
    for (const Piece& piece : pieces)
        needed += measure(piece);
    dc.SelectObject(font.GetFont());
    for (const Piece& piece : pieces) {
        // If the whole row does not fit, every piece that is not essential goes, not just the last
        // ones. With a right edge of 300 and 340 needed, frequency, close and change remain, and
        // the date of an earlier bar.
        if (needed > title.right && !piece.isEssential) continue;
        const CRect place{x, title.top, x + measure(piece) - font.GetDigitWidth(), title.bottom};
        x += measure(piece);
        // An essential piece that still sticks out ends the row. Nothing after it is tried, so no
        // later value can take its place.
        if (place.right > title.right) break;
        dc.SetTextColor(colors.GetColor(kcolor::AxisText));
        dc.DrawText(piece.label, place, kOneLine);
        dc.SetTextColor(colors.GetColor(piece.color));
        // Label and value share one rectangle, the label at its left and the value at its right
        // edge; the margin from measure keeps them apart.
        dc.DrawText(piece.value, place, kOneLine | DT_RIGHT);
    }
}

// Returns true if a message was drawn in place of the chart. The first reason that applies is
// told, and the empty symbol comes first because the message about an unknown one has to name it.
bool CTABaseWnd::DrawAccessMessage(CDC& dc, const CRect& rect) const
{
    const CString& symbol = GetHostModeData().GetSymbolID();
    if (symbol.empty()) DrawMessage(dc, rect, text::ChartHasNoSymbol);
    else if (!GetHostStockKey().IsKnown()) DrawMessage(dc, rect, Format(text::ChartUnknownSymbol, symbol));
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
    // The name reacts neither while the symbol is locked nor while a tool is dragged across it.
    const bool isOnName = nameRect_.Contains(at) && !GetHostModeData().lockSymbol && !IsToolDragging();
    if (isOnName) symbolBar_->ShowBarLater();
    else if (!symbolBar_->GetBox().IsEditing()) symbolBar_->HideBar();
    CToolPaneBase::OnMouseMove(keys, at);
}

void CTABaseWnd::OnLButtonDown(Keys keys, CPoint at)
{
    pane_->ActivateFrame();
    if (nameRect_.Contains(at) && !GetHostModeData().lockSymbol && !IsToolDragging()) {
        // Fills and places the bar without the keyboard; the next call then gives it the keyboard.
        // The click ends here and does not reach the drawing tools.
        ShowSymbolBar();
        return symbolBar_->ShowBar(CKYSymbolEditToolBar::Keyboard::Take);
    }
    SetFocus();
    CToolPaneBase::OnLButtonDown(keys, at);
}

void CTABaseWnd::OnKeyDown(Key key)
{
    // A key may make the pane destroy this window. If it does, self is empty and none of the
    // window's own methods may be called any more. Otherwise the pane comes first, then the tools,
    // then OnKey, and the base class gets what nobody wanted.
    const WndPtr<CTABaseWnd> self(this);
    if (pane_->OnChartKey(key) || !self || OnToolKeyDown(key) || OnKey(key)) return;
    CWnd::OnKeyDown(key);
}

void CTABaseWnd::ShowSymbolBar()
{
    // An unknown symbol has no such text, and the box then starts empty.
    const CString text = GetSymbolInfoText(GetHostModeData().GetSymbolID()).value_or("");
    symbolBar_->SetFont(GetFonts().GetFont(FontKind::Text, 1).GetFont());
    symbolBar_->SetColors(GetColors().GetColor(color::Ground), GetColors().GetColor(color::Text));
    symbolBar_->SetEditText(text);
    // The bar begins at the left edge and reaches at least to the end of the name, so it covers
    // the name completely even when its own text is shorter.
    symbolBar_->MoveWindow(
        {0, 0, std::max(nameRect_.right, symbolBar_->GetTextWidth(text)), symbolBar_->GetComboHeight()});
    // Resting the mouse on the name must not take the keyboard away from wherever the customer is
    // typing.
    symbolBar_->ShowBar(CKYSymbolEditToolBar::Keyboard::Leave);
}

void CTABaseWnd::HideSymbolBar() { symbolBar_->HideBar(); }

// Returns false if no symbol came of the text, and the bar then stays open with what was typed.
bool CTABaseWnd::OnSymbolTyped()
{
    // This window may be gone by the time FindSymbolInList returns, so it is checked before any
    // member is touched.
    const WndPtr<CTABaseWnd> self(this);
    const std::optional<CString> symbol = FindSymbolInList(this, symbolBar_->GetEditText());
    if (!self || !GetSafeHwnd() || !symbol) return false;
    // The focus returns to the chart before the bar that held it is hidden.
    SetFocus();
    HideSymbolBar();
    // Comes last, as nothing here touches the window after the pane has begun to change its
    // symbol.
    pane_->ChooseSymbol(*symbol);
    return true;
}
