#include "pages/PictureList.h"

#include "ui/DC.h"
#include "ui/Screen.h"
#include "ui/SystemColors.h"

namespace
{
constexpr ControlId<CScrollBar> kScrollBar{1};
constexpr ControlId<CEdit> kEdit{2};

constexpr int kBorder = 3;
constexpr int kGap = 4;
constexpr int kLineHeight = 22;
constexpr int kColumnWidth = 150;
constexpr int kIconSide = 16;
constexpr CSize kThumbnail{64, 48};
constexpr int kThumbnailMargin = 7;
} // namespace

CPictureListCtrl::CPictureListCtrl(CDialog* dialog, ControlId<CWnd> id) : CControl(dialog, id.value)
{
    On(kScrollBar, WM_VSCROLL, &CPictureListCtrl::OnVScroll);
    On(kEdit, EN_KILLFOCUS, &CPictureListCtrl::EndEdit);
}

CPictureListCtrl::~CPictureListCtrl() = default;

void CPictureListCtrl::OnCreateControl(const ControlTemplate&)
{
    scrollBar_.Create(*this, kScrollBar.value);
    edit_.Create(*this, {.kind = ControlKind::Edit, .id = kEdit.value, .style = {.hidden = true}});
    OnSize(GetClientRect().Size());
}

void CPictureListCtrl::SetDispStyle(Display display)
{
    display_ = display;
    ScrollTo(0);
    Select(selected_);
}

void CPictureListCtrl::SetCaptions(std::vector<CString> captions)
{
    CancelEdit();
    captions_ = std::move(captions);
    ScrollTo(0);
    Select(std::nullopt);
}

void CPictureListCtrl::Select(std::optional<int> index)
{
    selected_ = index;
    marked_.clear();
    if (index) {
        marked_.insert(*index);
        const int row = *index / GetColumnCount();
        ScrollTo(std::clamp(topRow_, row - GetRowsInView() + 1, row));
    }
    Invalidate();
    NotifyParent(PLN_CHANGED());
}

void CPictureListCtrl::SelectUpTo(int index)
{
    const int from = selected_.value_or(index);
    std::set<int> marked = marked_;
    for (int each = std::min(from, index); each <= std::max(from, index); ++each)
        marked.insert(each);
    Select(index);
    marked_ = std::move(marked);
    NotifyParent(PLN_CHANGED());
}

void CPictureListCtrl::Toggle(int index)
{
    std::set<int> marked = marked_;
    if (marked.erase(index) == 0) marked.insert(index);
    Select(index);
    marked_ = std::move(marked);
    if (!marked_.contains(index)) selected_ = marked_.empty() ? std::nullopt : std::optional(*marked_.begin());
    NotifyParent(PLN_CHANGED());
}

// The scroll bar's room is always left free, so that the columns do not jump when it comes.
CRect CPictureListCtrl::GetItemArea() const
{
    CRect area = GetClientRect().Inflate(-kBorder, -kBorder);
    area.right -= GetSystemMetrics(SM_CXVSCROLL);
    return area;
}

int CPictureListCtrl::GetColumnCount() const
{
    if (display_ == Display::OneColumn) return 1;
    const int least = display_ == Display::Columns ? kColumnWidth : kThumbnail.cx + 2 * kThumbnailMargin;
    return std::max(1, GetItemArea().Width() / least);
}

CSize CPictureListCtrl::GetItemSize() const
{
    const int picture = display_ == Display::Thumbnails ? kThumbnailMargin + kThumbnail.cy : 0;
    return {GetItemArea().Width() / GetColumnCount(), picture + kLineHeight};
}

int CPictureListCtrl::GetRowsInView() const { return std::max(1, GetItemArea().Height() / GetItemSize().cy); }

CRect CPictureListCtrl::GetItemRect(int index) const
{
    const CSize size = GetItemSize();
    const CPoint place{index % GetColumnCount() * size.cx, (index / GetColumnCount() - topRow_) * size.cy};
    return CRect{0, 0, size.cx, size.cy}.Offset(GetItemArea().TopLeft() + place);
}

CRect CPictureListCtrl::GetPictureRect(int index) const
{
    const CRect item = GetItemRect(index);
    if (display_ != Display::Thumbnails)
        return CRect{0, 0, kIconSide, kIconSide}.Offset({item.left + kGap, item.CenterPoint().y - kIconSide / 2});
    const CPoint corner{item.CenterPoint().x - kThumbnail.cx / 2, item.top + kThumbnailMargin};
    return CRect{0, 0, kThumbnail.cx, kThumbnail.cy}.Offset(corner);
}

CRect CPictureListCtrl::GetCaptionRect(int index) const
{
    CRect caption = GetItemRect(index);
    if (display_ == Display::Thumbnails) caption.top = GetPictureRect(index).bottom;
    else caption.left = GetPictureRect(index).right + kGap;
    return caption;
}

std::optional<int> CPictureListCtrl::ItemFromPoint(CPoint at) const
{
    for (int index = 0; index < GetCount(); ++index) {
        if (GetItemRect(index).Contains(at)) return index;
    }
    return {};
}

void CPictureListCtrl::OnSize(CSize size)
{
    scrollBar_.MoveWindow({size.cx - 1 - GetSystemMetrics(SM_CXVSCROLL), 1, size.cx - 1, size.cy - 1});
    ScrollTo(topRow_);
}

void CPictureListCtrl::ScrollTo(int row)
{
    const int rows = (GetCount() + GetColumnCount() - 1) / GetColumnCount();
    topRow_ = std::clamp(row, 0, std::max(0, rows - GetRowsInView()));
    scrollBar_.SetScrollInfo({.most = rows - 1, .page = GetRowsInView(), .position = topRow_});
    scrollBar_.ShowWindow(rows > GetRowsInView());
    if (edited_) edit_.MoveWindow(GetCaptionRect(*edited_));
    Invalidate();
}

void CPictureListCtrl::OnPaint()
{
    CPaintDC dc(*this);
    dc.FillSolidRect(GetClientRect(), GetSysColor(COLOR_WINDOW));
    dc.SelectObject(GetFont());
    dc.SetBkMode(TRANSPARENT);
    for (int index = topRow_ * GetColumnCount(); index < GetCount(); ++index) {
        if (dc.RectVisible(GetItemRect(index))) DrawEntry(dc, index);
    }
    dc.FrameRect(GetClientRect(), {GetSysColor(HasFocus() ? COLOR_HIGHLIGHT : COLOR_BTNSHADOW)});
}

void CPictureListCtrl::DrawEntry(CDC& dc, int index)
{
    const bool isSelected = marked_.contains(index);
    // Small pictures would vanish on the mark.
    const CRect mark =
        display_ == Display::Thumbnails ? GetItemRect(index) : GetCaptionRect(index).Inflate(kGap / 2, 0);
    if (isSelected) dc.FillSolidRect(mark, GetSysColor(COLOR_HIGHLIGHT));
    DrawPicture(dc, index, GetPictureRect(index));
    dc.SetTextColor(GetSysColor(isSelected ? COLOR_HIGHLIGHTTEXT : COLOR_WINDOWTEXT));
    const unsigned across = display_ == Display::Thumbnails ? DT_CENTER : DT_LEFT;
    const unsigned flags = across | DT_VCENTER | DT_SINGLELINE | DT_NOPREFIX | DT_END_ELLIPSIS;
    dc.DrawText(captions_[index], GetCaptionRect(index), flags);
}

std::optional<ToolTip> CPictureListCtrl::OnToolHitTest(CPoint at)
{
    const std::optional<int> index = ItemFromPoint(at);
    if (!index || GetTextExtent(GetFont(), captions_[*index]).cx <= GetCaptionRect(*index).Width()) return {};
    return ToolTip{.rect = GetItemRect(*index), .text = captions_[*index]};
}

void CPictureListCtrl::OnLButtonDown(Keys keys, CPoint at)
{
    SetFocus();
    const std::optional<int> clicked = ItemFromPoint(at);
    if (isMultiple_ && clicked && keys.control) Toggle(*clicked);
    else if (isMultiple_ && clicked && keys.shift) SelectUpTo(*clicked);
    else Select(clicked);
}

void CPictureListCtrl::OnLButtonDblClk(Keys, CPoint at)
{
    if (selected_ && selected_ == ItemFromPoint(at)) OnActivateItem();
}

bool CPictureListCtrl::OnMouseWheel(Keys, int steps, CPoint)
{
    constexpr int kLinesPerStep = 3;
    ScrollTo(topRow_ - steps * (display_ == Display::Thumbnails ? 1 : kLinesPerStep));
    return true;
}

void CPictureListCtrl::OnKeyDown(Key key)
{
    if (captions_.empty()) return;
    const auto moveBy = [this, extends = isMultiple_ && key.held.shift](int count) {
        const int next = selected_ ? std::clamp(*selected_ + count, 0, GetCount() - 1) : 0;
        if (extends) SelectUpTo(next);
        else Select(next);
    };
    switch (key.code) {
    case VK_LEFT: return moveBy(-1);
    case VK_RIGHT: return moveBy(1);
    case VK_UP: return moveBy(-GetColumnCount());
    case VK_DOWN: return moveBy(GetColumnCount());
    case VK_PRIOR: return moveBy(-GetColumnCount() * GetRowsInView());
    case VK_NEXT: return moveBy(GetColumnCount() * GetRowsInView());
    case VK_HOME: return Select(0);
    case VK_END: return Select(GetCount() - 1);
    default: return;
    }
}

// To the next entry that begins so.
void CPictureListCtrl::OnChar(const CString& text)
{
    for (int step = 1; step <= GetCount(); ++step) {
        const int index = (selected_.value_or(-1) + step) % GetCount();
        if (MakeLower(captions_[index]).starts_with(MakeLower(text))) return Select(index);
    }
}

void CPictureListCtrl::EditCaption(int index)
{
    Select(index);
    edited_ = index;
    edit_.SetWindowText(captions_[index]);
    edit_.MoveWindow(GetCaptionRect(index));
    edit_.ShowWindow(true);
    edit_.SetFocus();
    edit_.SelectAll();
}

// While a caption is edited, Enter and Escape end that and not the dialog.
bool CPictureListCtrl::PreTranslateMessage(const Msg& msg)
{
    const auto* const pressed = msg.Get(WM_KEYDOWN);
    const int code = pressed && edited_ ? std::get<Key>(*pressed).code : 0;
    if (code != VK_RETURN && code != VK_ESCAPE) return false;
    if (code == VK_RETURN) EndEdit();
    else CancelEdit();
    return true;
}

void CPictureListCtrl::EndEdit()
{
    if (!edited_) return;
    const int index = *edited_;
    const CString caption = Trim(edit_.GetWindowText());
    CancelEdit();
    if (!caption.empty() && caption != captions_[index]) OnCaptionEdited(index, caption);
}

void CPictureListCtrl::CancelEdit()
{
    if (!std::exchange(edited_, std::nullopt)) return;
    if (edit_.HasFocus()) SetFocus();
    edit_.ShowWindow(false);
}
