#include "trade/strategies/wizard/StrategySetting.h"

#include "resources/dialogs/Strategies.h"
#include "resources/pictures/Strategies.h"
#include "resources/texts/Strategies.h"
#include "ui/ControlColors.h"
#include "ui/SystemColors.h"

namespace
{
using Control = dialog::StrategyQuickWizard;

constexpr ControlId<CButton> kViews[] = {
    Control::RisesFar, Control::Rises, Control::Sideways, Control::Falls, Control::FallsFar};
} // namespace

void MarkAdvisedVolatility(CButton& rises, CButton& falls)
{
    const VolatilityView advised = indexoptions::GetVolatilityView();
    if (advised == VolatilityView::Unknown) return;
    const bool isChosen = rises.GetCheck() || falls.GetCheck();
    for (CButton* const button : {&rises, &falls}) {
        const bool isAdvised = (button == &rises) == (advised == VolatilityView::Rises);
        const CString plain = Replace(button->GetWindowText(), CString(text::WizardAdvised), "");
        button->SetWindowText(isAdvised ? plain + CString(text::WizardAdvised) : plain);
        SetControlColors(*button,
                         {.ground = GetSysColor(COLOR_WINDOW),
                          .text = isAdvised ? RGB(255, 0, 0) : GetSysColor(COLOR_WINDOWTEXT),
                          .border = GetSysColor(COLOR_BTNSHADOW)});
        if (!isChosen && isAdvised) button->SetCheck(true);
    }
}

VolatilityView GetCheckedVolatility(const CButton& rises, const CButton& falls)
{
    return rises.GetCheck()   ? VolatilityView::Rises
           : falls.GetCheck() ? VolatilityView::Falls
                              : VolatilityView::Unknown;
}

CBitmap GetWizardIcon(BitmapId strip, int index) { return CImageList(strip).GetImage(index); }

C3VStrategySetting::C3VStrategySetting(CWnd* owner)
    : CDialog(Control::Id, owner), rises_(this, Control::VolatilityRises), falls_(this, Control::VolatilityFalls),
      order_(this, Control::Ok)
{
    using Me = C3VStrategySetting;
    for (const ControlId<CButton> view : kViews)
        On(view, &Me::Refresh);
    On(Control::VolatilityRises, &Me::Refresh);
    On(Control::VolatilityFalls, &Me::Refresh);
    On(Control::Refresh, &Me::Refresh);
    On(indexoptions::WM_INDEXNEWS, &Me::OnIndexNews);
}

C3VStrategySetting::~C3VStrategySetting() = default;

bool C3VStrategySetting::OnInitDialog()
{
    for (int view = 0; view < std::ssize(kViews); ++view)
        GetDlgItem(kViews[view])->SetBitmap(GetWizardIcon(bitmap::MarketViews, view));
    quotes_.Create(*this);
    pane_.Create(*GetDlgItem(Control::Advice));
    Refresh();
    return true;
}

// What he reads stays as it is.
void C3VStrategySetting::OnIndexNews()
{
    if (advice_.pack.legs.empty()) Refresh();
}

MarketView C3VStrategySetting::GetCheckedView() const
{
    for (int view = 0; view < std::ssize(kViews); ++view)
        if (GetDlgItem(kViews[view])->GetCheck()) return static_cast<MarketView>(view);
    return MarketView::Unclear;
}

// In the last days of a month he gets the next one.
void C3VStrategySetting::Refresh()
{
    constexpr int kLastDays = 5;
    MarkAdvisedVolatility(rises_, falls_);
    const int days = indexoptions::GetDaysLeft(StrategyMonth::Near);
    const StrategyMonth month = days != kNoInt && days < kLastDays ? StrategyMonth::Next : StrategyMonth::Near;
    advice_ = RecommendStrategy(month, GetCheckedView(), GetCheckedVolatility(rises_, falls_));
    pane_.Show(advice_);
    order_.EnableWindow(!advice_.pack.legs.empty());
}
