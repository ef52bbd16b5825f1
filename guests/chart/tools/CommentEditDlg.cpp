/*
 * Edits a chart comment held in comment_ and hands it to the preview callback as it changes, so
 * the effect can be seen before the dialog closes. Handlers for size, colour, style and alignment
 * change comment_ and call Refresh, which also restyles the text box; typing goes straight to the
 * preview. OnOK reads the size once more and refuses a text that is blank.
 */
#include "chart/tools/CommentEditDlg.h"

#include "chart/tools/CommentTool.h"
#include "resources/colors/Schemes.h"
#include "resources/commands/Tools.h"
#include "resources/dialogs/Panes.h"
#include "resources/menus/Bars.h"
#include "resources/texts/Panes.h"
#include "ui/ControlColors.h"
#include "ui/Edits.h"
#include "ui/MessageBox.h"
#include "ui/SystemColors.h"

namespace
{
using Item = dialog::Comment;
using Me = CCommentEditDlg;

constexpr ControlId<CButton> kSwatch{5824};
constexpr int kLongestText = 512;
constexpr int kSmallestSize = 6;
constexpr int kLargestSize = 200;
} // namespace

CCommentEditDlg::CCommentEditDlg(CWnd& chart, ToolDataItem comment, Preview preview)
    : CDialog(Item::Id, &chart), comment_(std::move(comment)), preview_(std::move(preview)), size_(this, Item::Size),
      text_(this, Item::Text)
{
    // A negative style such as -1 has its high bits set, so ToggleStyle would switch styles off
    // where it should switch them on.
    comment_.textStyle = std::max(comment_.textStyle, 0);
    On(CommandRange{cmd::BoldText.value, cmd::UnderlinedText.value}, &Me::ToggleStyle).Checked(&Me::HasStyle);
    On(CommandRange{cmd::AlignLeft.value, cmd::AlignRight.value}, &Me::SetAlignment).Checked(&Me::HasAlignment);
    On(Item::Preview, &Me::OnSizeChanged);
    On(Item::Size, CBN_SELENDOK, &Me::OnSizeChanged);
    On(Item::Text, EN_CHANGE, &Me::OnTextChanged);
    On(kSwatch, [this] { swatch_.DropDown(); });
    On(kSwatch, CPN_COLORCHOSEN, &Me::OnColorChosen);
}

CCommentEditDlg::~CCommentEditDlg() = default;

bool CCommentEditDlg::OnInitDialog()
{
    // Has to come before Refresh, which reads the colour of the swatch made here.
    CreateBars();
    size_.SetWindowText(Format("%d", comment_.textSize));
    text_.SetLimitText(kLongestText);
    text_.SetWindowText(comment_.text);
    SetPrompt(text_, text::EnterNote);
    Refresh();
    text_.SetFocus();
    // False tells Windows that the focus is already set; true would move it to the first control.
    return false;
}

// In a row with the size.
void CCommentEditDlg::CreateBars()
{
    constexpr int kGap = 5;
    constexpr int kSwatchWidth = 50;
    // The screen's origin in client coordinates is the shift needed: with the client area at (300,
    // 200) it is (-300, -200), and a left edge of 340 becomes 40.
    const CRect size = size_.GetWindowRect().Offset(ScreenToClient({}));
    int left = size.right + kGap;
    for (const auto& [bar, id] : {std::pair(&styles_, toolbar::TextStyle), {&alignments_, toolbar::TextAlignment}}) {
        bar->Create(*this, id.value);
        bar->SetOwner(*this);
        bar->EnableDocking({});
        bar->LoadToolBar(id);
        const CSize needed = bar->CalcFixedLayout(true);
        bar->MoveWindow(CRect{0, 0, needed.cx, needed.cy}.Offset({left, size.CenterPoint().y - needed.cy / 2}));
        bar->ShowWindow(true);
        left += needed.cx + kGap;
    }
    swatch_.Create(*this, {.kind = ControlKind::Button, .id = kSwatch.value, .style = {.ownerDrawn = true}});
    swatch_.MoveWindow({left, size.top, left + kSwatchWidth, size.bottom});
    swatch_.SetDefaultColor(RGB(255, 0, 0));
    swatch_.SetColor({std::uint32_t(comment_.textColor)});
}

void CCommentEditDlg::OnTextChanged()
{
    comment_.text = text_.GetWindowText();
    preview_(comment_);
}

// What is no size leaves the size as it was.
void CCommentEditDlg::OnSizeChanged()
{
    const int size = ToInt(size_.GetWindowText());
    if (size >= kSmallestSize && size <= kLargestSize) comment_.textSize = size;
    Refresh();
}

void CCommentEditDlg::OnColorChosen()
{
    comment_.textColor = swatch_.GetColor().value;
    Refresh();
}

void CCommentEditDlg::ToggleStyle(int place)
{
    // Each style is one bit, so they combine: place 1 turns a style of 1 into 3, and a second time
    // back into 1.
    comment_.textStyle ^= 1 << place;
    Refresh();
}

void CCommentEditDlg::SetAlignment(int alignment)
{
    // Choosing the alignment already in force takes it back to 0.
    comment_.alignment = HasAlignment(alignment) ? 0 : alignment;
    Refresh();
}

// On the ground of the chart, where its colour is to be read.
void CCommentEditDlg::Refresh()
{
    text_.SetFont(GetCommentFont(comment_));
    SetControlColors(text_,
                     {CBaseTool::GetColor(*this, color::Ground), swatch_.GetColor(), GetSysColor(COLOR_BTNSHADOW)});
    preview_(comment_);
}

void CCommentEditDlg::OnOK()
{
    // A size typed into the box has no handler of its own for each keystroke, so it is picked up
    // here at the latest.
    OnSizeChanged();
    if (!Trim(comment_.text).empty()) return CDialog::OnOK();
    ShowMessage(this, text::NoteIsEmpty, MB_ICONEXCLAMATION);
    text_.SetFocus();
}
