#include "trade/strategies/wizard/WizardPages.h"

#include "resources/dialogs/Strategies.h"
#include "resources/pictures/Strategies.h"
#include "resources/texts/Strategies.h"
#include "ui/DC.h"
#include "ui/SystemColors.h"

namespace
{
using Trend = dialog::StrategyTrendPage;
using Detail = dialog::StrategyDetailPage;
using Result = dialog::StrategyResultPage;

// In the order of Outlook.
struct OutlookLook {
    ControlId<CButton> button;
    TextId name;
    int picture = 0;
    BitmapId details; // their pictures
};
constexpr OutlookLook kOutlooks[] = {{Trend::Bullish, text::OutlookBullish, 0, bitmap::BullishDetails},
                                     {Trend::Bearish, text::OutlookBearish, 1, bitmap::BearishDetails},
                                     {Trend::Sideways, text::OutlookSideways, 3, bitmap::SidewaysDetails},
                                     {Trend::Breakout, text::OutlookBreakout, 4, bitmap::BreakoutDetails},
                                     {Trend::Unclear, text::OutlookUnclear, 2, bitmap::UnclearDetails}};
constexpr int kLeast = 1, kMost = 99'999;

const OutlookLook& GetLook(Outlook outlook) { return kOutlooks[static_cast<int>(outlook)]; }

CBitmap GetPicture(Outlook outlook) { return GetWizardIcon(bitmap::MarketOutlooks, GetLook(outlook).picture); }

const OutlookDetail& GetDetail(const C3VWizardData& data) { return GetOutlookDetails(data.outlook)[data.detail]; }

bool Needs(const C3VWizardData& data, OutlookNumber number)
{
    return std::ranges::count(GetDetail(data).numbers, std::optional(number)) > 0;
}

CString DescribeNumber(OutlookNumber number, const OutlookNumbers& numbers)
{
    switch (number) {
    case OutlookNumber::Target: return Format(text::SumTarget, numbers.level);
    case OutlookNumber::Days: return Format(text::SumDays, numbers.days);
    case OutlookNumber::Range: return Format(text::SumRange, numbers.low, numbers.high);
    case OutlookNumber::Support: return Format(text::SumSupport, numbers.level);
    case OutlookNumber::Resistance: return Format(text::SumResistance, numbers.level);
    }
    return {};
}
} // namespace

void CWizardPage::TellSheet() { SendMessage(GetParent()->GetParent()->GetSafeHwnd(), WM_WIZARDPAGECHANGED()); }

// --- The outlook

CTrendPropertyPage::CTrendPropertyPage(CWnd* sheet, C3VWizardData& data) : CWizardPage(Trend::Id, sheet, data)
{
    for (const OutlookLook& outlook : kOutlooks)
        On(outlook.button, &CTrendPropertyPage::OnChosen);
}

bool CTrendPropertyPage::OnInitDialog()
{
    for (int outlook = 0; outlook < std::ssize(kOutlooks); ++outlook)
        GetDlgItem(kOutlooks[outlook].button)->SetBitmap(GetPicture(static_cast<Outlook>(outlook)));
    GetDlgItem(GetLook(data_.outlook).button)->SetCheck(true);
    return true;
}

void CTrendPropertyPage::OnChosen()
{
    for (int outlook = 0; outlook < std::ssize(kOutlooks); ++outlook)
        if (GetDlgItem(kOutlooks[outlook].button)->GetCheck()) data_.outlook = static_cast<Outlook>(outlook);
}

// --- Its details

void CTDetailListCtrl::Fill(Outlook outlook)
{
    outlook_ = outlook;
    ResetContent();
    for (const OutlookDetail& detail : GetOutlookDetails(outlook))
        AddString(detail.name);
    SetCurSel(0);
}

int CTDetailListCtrl::GetItemHeight(int) const
{
    constexpr int kHeight = 36;
    return kHeight;
}

void CTDetailListCtrl::DrawItem(CDC& dc, const DrawnItem& item)
{
    constexpr int kMargin = 2, kGap = 8;
    const bool isChosen = item.index == GetCurSel(); // also after a click below the last one
    const CBitmap picture = GetWizardIcon(GetLook(outlook_).details, item.index);
    dc.FillSolidRect(item.rect, GetSysColor(isChosen ? COLOR_HIGHLIGHT : COLOR_WINDOW));
    dc.DrawBitmap(item.rect.TopLeft() + CPoint{kMargin, kMargin}, picture);
    CBkMode clear(dc, TRANSPARENT);
    CColorText color(dc, GetSysColor(isChosen ? COLOR_HIGHLIGHTTEXT : COLOR_WINDOWTEXT));
    CRect room = item.rect;
    room.left += kMargin + picture.GetSize().cx + kGap;
    dc.DrawText(GetText(item.index), room, DT_SINGLELINE | DT_VCENTER | DT_NOPREFIX | DT_END_ELLIPSIS);
}

CTDetailPropertyPage::CTDetailPropertyPage(CWnd* sheet, C3VWizardData& data)
    : CWizardPage(Detail::Id, sheet, data), details_(this, Detail::Details), level_(this, Detail::Level),
      days_(this, Detail::Days), low_(this, Detail::Low), high_(this, Detail::High)
{
    using Me = CTDetailPropertyPage;
    On(Detail::Details, LBN_SELCHANGE, &Me::OnDetail);
    for (const ControlId<CEdit> number : {Detail::Level, Detail::Days, Detail::Low, Detail::High})
        On(number, EN_CHANGE, &Me::OnNumber);
}

CTDetailPropertyPage::~CTDetailPropertyPage() = default;

bool CTDetailPropertyPage::OnInitDialog()
{
    for (CNumEdit* const number : {&level_, &days_, &low_, &high_})
        number->SetRule({.least = kLeast, .most = kMost});
    return true;
}

// For each view of the market anew: the target of a rise is none of a fall.
void CTDetailPropertyPage::SetUsualNumbers()
{
    constexpr int kUsualDays = 5, kAround = 100;
    const double price = indexoptions::GetIndexPrice(), strike = indexoptions::GetNearestStrike(StrategyMonth::Near);
    days_.SetNumber(kUsualDays);
    level_.SetNumber(price > 0 ? std::floor(price) : kLeast);
    low_.SetNumber(strike == kNoReal ? kLeast : std::max(strike - kAround, 1.0 * kLeast));
    high_.SetNumber(strike == kNoReal ? kMost : std::min(strike + kAround, 1.0 * kMost));
}

void CTDetailPropertyPage::OnSetActive()
{
    if (std::exchange(shown_, data_.outlook) != data_.outlook) {
        data_.detail = 0;
        GetDlgItem(Detail::Outlook)->SetBitmap(GetPicture(data_.outlook));
        GetDlgItem(Detail::OutlookName)->SetWindowText(GetLook(data_.outlook).name);
        details_.Fill(data_.outlook);
        SetUsualNumbers();
    }
    LayoutParams();
}

void CTDetailPropertyPage::OnDetail(int row)
{
    if (row < 0 || row == data_.detail) return;
    data_.detail = row;
    SetUsualNumbers();
    LayoutParams();
}

// A single detail is none to choose from. Only the numbers that belong to it are asked for.
void CTDetailPropertyPage::LayoutParams()
{
    constexpr std::pair<OutlookNumber, TextId> kLevels[] = {{OutlookNumber::Target, text::AskTarget},
                                                            {OutlookNumber::Support, text::AskSupport},
                                                            {OutlookNumber::Resistance, text::AskResistance}};
    bool hasLevel = false;
    for (const auto& [number, label] : kLevels) {
        if (!Needs(data_, number)) continue;
        GetDlgItem(Detail::LevelLabel)->SetWindowText(label);
        hasLevel = true;
    }
    const bool hasDays = Needs(data_, OutlookNumber::Days), hasRange = Needs(data_, OutlookNumber::Range);
    const auto show = [this](std::initializer_list<int> ids, bool shown) {
        for (const int id : ids)
            CWnd::GetDlgItem(id)->ShowWindow(shown);
    };
    const bool hasChoice = GetOutlookDetails(data_.outlook).size() > 1;
    show({Detail::DetailsLabel.value, Detail::Details.value}, hasChoice);
    show({Detail::NumbersLabel.value}, hasChoice && (hasLevel || hasDays || hasRange));
    show({Detail::LevelLabel.value, Detail::Level.value}, hasLevel);
    show({Detail::DaysLabel.value, Detail::Days.value, Detail::DaysUnit.value}, hasDays);
    show({Detail::RangeLabel.value, Detail::Low.value, Detail::RangeTo.value, Detail::High.value}, hasRange);
    OnNumber();
}

void CTDetailPropertyPage::OnNumber()
{
    const auto read = [](const CNumEdit& edit) { return static_cast<int>(edit.GetNumber().value_or(0)); };
    data_.numbers = {.level = read(level_), .days = read(days_), .low = read(low_), .high = read(high_)};
    TellSheet();
}

bool CTDetailPropertyPage::CanGoOn() const { return data_.numbers.IsValid(GetDetail(data_)); }

// --- The strategy

C3VResultPropertyPage::C3VResultPropertyPage(CWnd* sheet, C3VWizardData& data)
    : CWizardPage(Result::Id, sheet, data), rises_(this, Result::VolatilityRises), falls_(this, Result::VolatilityFalls)
{
    using Me = C3VResultPropertyPage;
    for (const ControlId<CButton> button : {Result::Near,
                                            Result::Next,
                                            Result::Weekly,
                                            Result::VolatilityRises,
                                            Result::VolatilityFalls,
                                            Result::Refresh})
        On(button, &Me::Recommend);
}

C3VResultPropertyPage::~C3VResultPropertyPage() = default;

bool C3VResultPropertyPage::OnInitDialog()
{
    GetDlgItem(Result::Near)->SetCheck(true);
    return pane_.Create(*GetDlgItem(Result::Advice));
}

void C3VResultPropertyPage::OnSetActive()
{
    const OutlookLook& look = GetLook(data_.outlook);
    GetDlgItem(Result::Outlook)->SetBitmap(GetPicture(data_.outlook));
    GetDlgItem(Result::Detail)->SetBitmap(GetWizardIcon(look.details, data_.detail));
    GetDlgItem(Result::DetailName)->SetWindowText(CString(look.name) + "：" + CString(GetDetail(data_).name));
    CString summary;
    for (const std::optional<OutlookNumber>& number : GetDetail(data_).numbers)
        if (number) summary += (summary.empty() ? "" : "　") + DescribeNumber(*number, data_.numbers);
    GetDlgItem(Result::Summary)->SetWindowText(summary);
    Recommend();
}

StrategyMonth C3VResultPropertyPage::GetCheckedMonth() const
{
    return GetDlgItem(Result::Next)->GetCheck()     ? StrategyMonth::Next
           : GetDlgItem(Result::Weekly)->GetCheck() ? StrategyMonth::Weekly
                                                    : StrategyMonth::Near;
}

void C3VResultPropertyPage::Recommend()
{
    MarkAdvisedVolatility(rises_, falls_);
    const StrategyMonth month = GetCheckedMonth();
    const MarketView view = ClassifyView(
        data_.outlook, data_.detail, data_.numbers, indexoptions::GetIndexPrice(), indexoptions::GetDaysLeft(month));
    const StrategyAdvice advice = RecommendStrategy(month, view, GetCheckedVolatility(rises_, falls_));
    data_.pack = advice.pack;
    pane_.Show(advice);
    TellSheet();
}
