#include "kyUI/SpinBox.h"

#include "resources/texts/Controls.h"

#include <cmath>

double CKYSpinBox::GetScale() const { return std::pow(10.0, GetRule().decimals); }

void CKYSpinBox::SetRange(CDataExchange::Range range, int decimals)
{
    const double scale = std::pow(10.0, decimals);
    SetRule({.least = range.least / scale, .most = range.most / scale, .decimals = decimals, .step = delta_ / scale});
}

std::optional<int> CKYSpinBox::GetValue() const
{
    const std::optional<double> number = GetNumber();
    return number ? std::optional(static_cast<int>(std::lround(*number * GetScale()))) : std::nullopt;
}

void CDeltaSpinBox::SetDelta(int step)
{
    delta_ = step;
    Rule rule = GetRule();
    rule.step = step / GetScale();
    SetRule(rule);
}

void DDX_SpinBox(CDataExchange& dx, CKYSpinBox& box, int& value, CDataExchange::Range range, int decimals)
{
    if (!dx.IsSaving()) {
        box.SetRange(range, decimals);
        return box.SetValue(value);
    }
    const std::optional<int> typed = box.GetValue();
    if (typed) value = *typed;
    if (typed || !box.IsWindowEnabled() || !box.IsWindowVisible()) return;
    const CString form = Format("%%.%df", box.GetRule().decimals);
    dx.Refuse(box.GetDlgCtrlID(),
              Format(text::DecimalOutOfRange, Format(form, box.GetRule().least), Format(form, box.GetRule().most)));
}
