// Text and look of a comment. Every change is told at once, so that the chart can show it.
#pragma once

#include "chart/ColorPicker.h"
#include "model/ToolData.h"
#include "ui/CommandBars.h"
#include "ui/Dialog.h"

#include <functional>

// Single bits that add up in textStyle: 5 is bold and underlined.
inline constexpr int kBoldComment = 1;
inline constexpr int kItalicComment = 2;
inline constexpr int kUnderlinedComment = 4;

class CCommentEditDlg : public CDialog
{
public:
    using Preview = std::function<void(const ToolDataItem&)>;
    CCommentEditDlg(CWnd& chart, ToolDataItem comment, Preview preview);
    ~CCommentEditDlg() override;

    const ToolDataItem& GetComment() const { return comment_; }

protected:
    bool OnInitDialog() override;
    void OnOK() override;

private:
    void CreateBars();
    void OnTextChanged();
    void OnSizeChanged();
    void OnColorChosen();
    void ToggleStyle(int place);
    // The place is the number of a bit, not its value: place 2 tests 1 << 2, which is
    // kUnderlinedComment. ToggleStyle counts in the same way.
    bool HasStyle(int place) const { return (comment_.textStyle & 1 << place) != 0; }
    void SetAlignment(int alignment);
    // A negative alignment counts as 0, the left one, so exactly one choice holds for it, as in
    // the painted comment.
    bool HasAlignment(int alignment) const { return std::max(comment_.alignment, 0) == alignment; }
    void Refresh();

    ToolDataItem comment_;
    const Preview preview_;
    CComboBox size_;
    CEdit text_;
    CToolBar styles_;
    CToolBar alignments_;
    CKyColorPicker swatch_;
};
