#include "kyReport/ReportCtrl.h"

#include "core/Thread.h"
#include "kyReport/Items.h"

namespace
{
// Whatever a click would press there, be it a check box or a link; -1: nothing.
int FindButton(const ReportCell& cell)
{
    constexpr int kMostOfAnItem = 10;
    if (!cell.item) return -1;
    const int place = cell.item->HitTest(cell);
    const bool isThere =
        dynamic_cast<const CVazRecItemButton*>(cell.item) ? place >= 0 : cell.item->hasCheckbox || cell.item->isLink;
    return isThere ? cell.GetItemIndex() * kMostOfAnItem + place : -1;
}
} // namespace

CRevUvezudAzev::CRevUvezudAzev() { SetPaintManager(std::make_shared<CRirEdiDodirAvi>()); }

CXTPReportRecord& CRevUvezudAzev::AddRecord2(CXTPReportRecords::Ptr record, Where where)
{
    return GetRecords().InsertAt(where == Where::First ? 0 : GetRecords().GetCount(), std::move(record));
}

void CRevUvezudAzev::ToggleCheckItem(int row, int itemIndex)
{
    const ReportCell cell = GetCell(row, itemIndex);
    if (!cell.item) return;
    OnBeforeDraw(cell);
    if (cell.item->hasCheckbox) cell.item->OnClick(cell);
}

void CRevUvezudAzev::SetColorSet(std::optional<int> colorKind)
{
    followsColorSet_ = colorKind.has_value();
    if (auto* const look = dynamic_cast<CRirEdiDodirAvi*>(&GetPaintManager())) look->SetColorKind(colorKind);
    Populate();
}

void CRevUvezudAzev::OnMouseMove(Keys keys, CPoint at)
{
    CXTPReportControl::OnMouseMove(keys, at);
    const ReportCell cell = HitTest(at);
    const std::pair aim(cell.row, FindButton(cell));
    if (std::exchange(aim_, aim) != aim) aimedAt_ = aim.second >= 0 ? GetTickCount() : 0;
}

bool CRevUvezudAzev::IsAtHand() const
{
    if (HasCapture() || GetTickCount() < aimedAt_ + kFromAimToClick) return true;
    return aim_.second >= 0 && GetMouse() && !HasRowBeenSeen(*GetMouse(), kFromAimToClick);
}

void CRevUvezudAzev::OnBeforeDraw(const ReportCell& cell)
{
    if (IsVirtualMode()) NotifyParent(RN_BEFOREDRAW(cell));
}

void SetKyColorSet(CWnd& window, std::optional<int> colorKind)
{
    if (auto* const report = dynamic_cast<CRevUvezudAzev*>(&window)) return report->SetColorSet(colorKind);
    for (CWnd* const child : window.GetChildren())
        SetKyColorSet(*child, colorKind);
}
