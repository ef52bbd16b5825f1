/*
 * Loads the bars of the current symbol into analysis_, lays out the plot and paints it, or a
 * notice in its place. Showing the view, another symbol, changed settings and a chosen period all
 * lead to LoadData, while hiding the view clears the analysis. GetViewFrequency stands between the
 * stored period and the one in use, so the setting may name a period that the symbol lacks.
 */
#include "tick/views/TickKWnd.h"

#include "kyStock/SymbolKinds.h"
#include "kyUtil/ExchAuth.h"
#include "resources/commands/Kchart.h"
#include "resources/commands/Panes.h"
#include "resources/commands/Tools.h"
#include "resources/pictures/Strips.h"
#include "resources/texts/Kchart.h"
#include "resources/texts/Panes.h"
#include "ta/charts/ChartNotices.h"
#include "ta/pane/PeriodMenu.h"
#include "tick/pane/TickModeData.h"

namespace
{
const RuntimeClass<CTickKWnd> record;

constexpr int kMargin = 2;
constexpr int kButton = 16;
constexpr int kMenuImage = 10;
} // namespace

CTickKWnd::CTickKWnd()
{
    using Me = CTickKWnd;
    On(cmd::ChartPeriodMenu, &Me::ShowPeriodMenu);
    On(cmd::SetPeriod, &Me::ChoosePeriod).Checked(&Me::IsPeriodChosen);
}

CTickKWnd::~CTickKWnd() = default;

bool CTickKWnd::OnCreate()
{
    if (!CTAChartOf::OnCreate() || !button_.Create(*this, cmd::ChartPeriodMenu.value)) return false;
    button_.SetBitmap(bitmap::ViewButtons, kMenuImage);
    button_.SetToolTip(text::ChartPeriod);
    OnColorSetChanged();
    return true;
}

int CTickKWnd::GetViewFrequency() const
{
    // The setting itself is never altered here, only its use falls back. No symbol, an invalid
    // frequency, or ticks without real time give days. An adjusted period goes through beta_From
    // as long as the symbol has no adjust data.
    const CStockKey* const key = GetCurrentStockAttr();
    const int frequency = GetPaneModeData() ? GetPaneModeData()->freqType : kDay;
    if (!key || !CFrequencyUtility::IsValid(frequency) || (frequency == kTick && LacksRealTime(*key))) return kDay;
    return CFrequencyUtility::IsAdjustDWM(frequency) && !key->IsAdjustDataAvailable() ? CStockKey::beta_From(frequency)
                                                                                      : frequency;
}

bool CTickKWnd::IsAvailable() const
{
    const CStockKey* const key = GetCurrentStockAttr();
    // True without a symbol, and for bars without times whatever the authorisation.
    return !key || !analysis_.HasTimes() || !CExchAuthUtil::IsEOD(key->GetField(field::Authorisation));
}

// --- What changes

void CTickKWnd::OnShowView(bool shown)
{
    if (shown) LoadData();
    else analysis_.Clear();
}

void CTickKWnd::LoadData()
{
    const CStockKey* const key = GetCurrentStockAttr();
    const CString symbol = key ? key->GetID() : CString();
    KChartPeriod period = GetDefaultPeriod(GetViewFrequency());
    for (CKChartSubSetting& sub : period.subs)
        sub.isShown = sub.indicator.id == indicator::Volume;

    // The old indicators go before the bars are replaced, and the new ones are created on the new
    // history.
    analysis_.RemoveAllIndicators();
    analysis_.LoadHistory(symbol, GetViewFrequency());
    analysis_.CreateIndicators(period);
    analysis_.GetKey().IsAdjustDataAvailable(); // asks for them, so that the menu of periods knows
    SetToolDataSymbol(symbol);
    SetAtLatest(true);
    CalcLayout();
}

void CTickKWnd::OnRvDataNotify(const RvNotify& notify, bool)
{
    // What GetViewFrequency gives can change without a new setting, as when the adjust data asked
    // for in LoadData have come. The loaded bars are then of the wrong period, and all is loaded
    // again.
    if (notify.code == RvCode::HistDataChange && GetViewFrequency() != analysis_.GetFrequency()) LoadData();
    else TakeNotification(notify);
}

void CTickKWnd::OnColorSetChanged()
{
    button_.ColorSetChange(GetColorSet().GetKind());
    Invalidate();
}

void CTickKWnd::OnInspectMode(bool on)
{
    if (on) InspectLastBar();
    else ShowToolValue({});
}

// That of the scale: a smaller value would leave a digit of a number there beside it.
void CTickKWnd::InitToolFont(CModeFontSet& fonts) const
{
    const CTickModeData* const settings = GetPaneModeData();
    if (!settings) return;
    fonts.SetFontSize(GetFontSizeStep(settings->fontSize, -1));
    fonts.SetFontFaces(settings->textFont, settings->digitFont);
}

void CTickKWnd::CalcLayout()
{
    const CTickModeData* const settings = GetPaneModeData();
    if (!settings) return;
    CModeFontSet fonts;
    fonts.SetFontSize(settings->fontSize);
    fonts.SetFontFaces(settings->textFont, settings->digitFont);
    const CRect room = GetClientRect().Inflate(-kMargin, -kMargin);
    // The indent keeps the title clear of the button. In a client area that starts at 0,0 the room
    // starts at 2,2 and the button covers 3 to 19 both ways.
    plot_.Layout(room, fonts, {.titleIndent = kButton});
    button_.MoveWindow(CRect{0, 0, kButton, kButton}.Offset(room.TopLeft() + CPoint{1, 1}));
    OnPlotChanged();
}

void CTickKWnd::OnPaintDraw(CDC& dc)
{
    if (!GetCurrentStockAttr()) return;
    // Asked before the bars are looked at, so that a lack of rights is told as such and not as a
    // lack of bars.
    if (!IsAvailable()) return DrawNotice(dc, Format(text::ChartNotAvailable, CString(text::ChartPane)));
    if (const CString notice = GetBarsNotice(analysis_); !notice.empty()) return DrawNotice(dc, notice);
    DrawCharts(dc);
    DrawActiveTool(dc);
}

// --- Input

void CTickKWnd::OnLButtonDblClk(Keys, CPoint at)
{
    if (IsAvailable() && GetChartRect().Contains(at)) SwitchInspector();
}

void CTickKWnd::ShowPeriodMenu()
{
    MakePeriodMenu(analysis_.GetKey()).TrackPopupMenu(button_.GetWindowRect().TopLeft(), *this);
}

// The place is an index into GetAll. It is compared with the period in use, so where the setting
// has fallen back to days, days are checked.
bool CTickKWnd::IsPeriodChosen(int place) const { return CFrequencyUtility::GetAll()[place] == GetViewFrequency(); }

void CTickKWnd::ChoosePeriod(int place)
{
    if (!GetPaneModeData() || IsPeriodChosen(place)) return;
    // Stored before loading, for LoadData reads the period back through GetViewFrequency.
    GetPaneModeData()->freqType = CFrequencyUtility::GetAll()[place];
    SetOwnerModified();
    LoadData();
}
