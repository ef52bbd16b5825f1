#include "kyReport/ReportCtrl.h"

CRevUvezudAzev::CRevUvezudAzev() { SetPaintManager(std::make_shared<CRirEdiDodirAvi>()); }

CXTPReportRecord& CRevUvezudAzev::AddRecord2(CXTPReportRecords::Ptr record, Where where)
{
    return GetRecords().InsertAt(where == Where::First ? 0 : GetRecords().GetCount(), std::move(record));
}

void CRevUvezudAzev::ReplaceRecord(int index, CXTPReportRecords::Ptr record)
{
    GetRecords().RemoveAt(index);
    GetRecords().InsertAt(index, std::move(record));
}

void CRevUvezudAzev::Clear()
{
    GetRecords().RemoveAll();
    GetColumns().Clear();
    SetVirtualMode(nullptr, 0);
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
