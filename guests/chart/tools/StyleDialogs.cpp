/*
 * Lets the user change the colours or the line style of one drawing in a modal dialog. Both
 * dialogs hold a reference to the copy that Edit owns, fill their controls from it when they open
 * and write to it only on OK. Edit then hands that copy back, so the caller's drawing is untouched
 * until the caller stores the result.
 */
#include "chart/tools/StyleDialogs.h"

#include "chart/ColorPicker.h"
#include "chart/tools/BaseTool.h"
#include "kyUI/LineCombos.h"
#include "kyUtil/DialogGuard.h"
#include "resources/dialogs/Drawings.h"
#include "ui/Dialog.h"

namespace
{
class CLineColorDlg : public CDialog
{
    using Item = dialog::DrawingColors;

public:
    CLineColorDlg(CWnd& chart, ToolDataItem& item) : CDialog(Item::Id, &chart), chart_(chart), item_(item)
    {
        On(Item::Line, [this] { line_.DropDown(); });
        On(Item::Fill, [this] { fill_.DropDown(); });
    }

private:
    bool OnInitDialog() override
    {
        const auto show = [](CKyColorPicker& picker, int own, int usual) {
            picker.SetDefaultColor({std::uint32_t(usual)});
            picker.SetColor({std::uint32_t(own)});
        };
        const int usualFill = CBaseTool::GetKindFillColor(chart_, item_.kind);
        show(line_, CBaseTool::GetLineColor(chart_, item_), CBaseTool::GetKindLineColor(chart_, item_.kind));
        show(fill_, CBaseTool::GetFillColor(chart_, item_), usualFill);
        // A usual fill of -1 marks a kind that has none. Picker and label are then disabled, and
        // OnOK, which asks the picker whether it is enabled, leaves fillColor as it was.
        fill_.EnableWindow(usualFill != -1);
        GetDlgItem(Item::FillLabel)->EnableWindow(usualFill != -1);
        return true;
    }

    void OnOK() override
    {
        item_.lineColor = line_.GetColor().value;
        if (fill_.IsWindowEnabled()) item_.fillColor = fill_.GetColor().value;
        CDialog::OnOK();
    }

    const CWnd& chart_;
    ToolDataItem& item_;
    CKyColorPicker line_{this, Item::Line};
    CKyColorPicker fill_{this, Item::Fill};
};

class CLineStyleDlg : public CDialog
{
    using Item = dialog::LineStyle;

public:
    CLineStyleDlg(CWnd& chart, ToolDataItem& item) : CDialog(Item::Id, &chart), item_(item) {}

private:
    bool OnInitDialog() override
    {
        width_.SetPenWidth(item_.penWidth);
        style_.SetPenStyle(item_.penStyle);
        return true;
    }

    void OnOK() override
    {
        item_.penWidth = width_.GetPenWidth();
        item_.penStyle = style_.GetPenStyle();
        CDialog::OnOK();
    }

    ToolDataItem& item_;
    CKyLineWidthComboBox width_{this, Item::Width};
    CKyLineStyleComboBox style_{this, Item::Style};
};

template <class Dialog>
std::optional<ToolDataItem> Edit(CWnd& chart, ToolDataItem item)
{
    // Taken before the dialog runs, because the chart may be destroyed while it is open.
    // Afterwards only the handle may be used to ask whether the window still exists, not the
    // reference.
    const HWND window = chart.GetSafeHwnd();
    CSingleDBChecker guard;
    // The order matters: a refused check opens no dialog, and the window is looked up only after
    // OK.
    if (!guard.Check(&chart) || Dialog(chart, item).DoModal() != DialogResult::Ok || !FromHandle(window)) return {};
    return item;
}
} // namespace

std::optional<ToolDataItem> EditDrawingColors(CWnd& chart, const ToolDataItem& item)
{
    return Edit<CLineColorDlg>(chart, item);
}

std::optional<ToolDataItem> EditLineStyle(CWnd& chart, const ToolDataItem& item)
{
    return Edit<CLineStyleDlg>(chart, item);
}
