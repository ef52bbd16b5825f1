/*
 * Keeps the rows of a popup list, places it at its parent box, and turns mouse input into
 * selection, scrolling or a new height. Measures come from the list's font, so Popup sets that
 * before it computes a size. SetEntries, the mouse and MoveSelection all change the selection
 * through Select, which passes on to ScrollTo; there first_ is brought into range and the window
 * repainted. A press on the lower edge takes the mouse capture, and having it is what tells a drag
 * from a choice of an entry.
 */
#include "symbols/SymbolDropList.h"

#include "core/Settings.h"
#include "resources/texts/Symbols.h"
#include "symbols/RecentSymbols.h"
#include "symbols/SymbolResolution.h"
#include "ui/DC.h"
#include "ui/Screen.h"
#include "ui/SystemColors.h"

namespace
{
using Kind = SymbolCandidate::Kind;

constexpr ControlId<CScrollBar> kScrollBar{1};
constexpr const char* kSavedHeight = "SymbolWindowHeight";

// The columns are as wide as these.
constexpr const char* kLongestID = "XXXXXXXXXXX.XX";
constexpr const char* kLongestName = " 國國國國國國國國國國";

// The lower limit for a dragged height and for a saved one.
constexpr int kFewestRows = 5;
constexpr int kFewestRowsAtFirst = 10;
constexpr int kMostRowsAtFirst = 20;
constexpr int kWheelRows = 3;
constexpr int kBorder = 1;
constexpr int kIndent = 3;
constexpr int kGripHeight = 6;

constexpr COLORREF kNameColor = RGB(0, 0, 255);
constexpr COLORREF kSelection = RGB(210, 227, 243);
constexpr unsigned kOneLine = DT_SINGLELINE | DT_VCENTER | DT_END_ELLIPSIS | DT_NOPREFIX;

CFont MakeBold(const CFont& font, bool isUnderlined = false)
{
    LOGFONT bold = font.GetLogFont();
    bold.weight = FW_BOLD;
    bold.underline = isUnderlined;
    return CFont(bold);
}

// Answers whether the text holds what is marked.
bool DrawMarked(CDC& dc, const CString& text, const CString& marked, CRect rect)
{
    // The width is measured in the font that is selected at that moment, so each part must be
    // drawn and measured before the font changes. "2330.TW" with "30" marked is drawn as "23",
    // bold "30" and ".TW".
    const auto drawPart = [&](const CString& part) {
        dc.DrawText(part, rect, kOneLine);
        rect.left += dc.GetTextExtent(part).cx;
    };
    // Both sides are raised to capitals, so case does not matter. The position is then used in the
    // unchanged text. An empty mark counts as not found, and the text is drawn plain.
    const int first = marked.empty() ? -1 : Find(MakeUpper(text), MakeUpper(marked));
    if (first < 0) {
        drawPart(text);
        return false;
    }
    const int length = static_cast<int>(marked.size());
    drawPart(Left(text, first));
    {
        // The block ends the bold font before the rest of the text is drawn.
        const CDCFontSelector bold(dc, MakeBold(dc.GetCurrentFont()));
        drawPart(Mid(text, first, length));
    }
    drawPart(Mid(text, first + length));
    return true;
}
} // namespace

CKYSymbolEditComboBoxList::CKYSymbolEditComboBoxList()
{
    On(kScrollBar, WM_VSCROLL, &CKYSymbolEditComboBoxList::OnVScroll);
}

CKYSymbolEditComboBoxList::~CKYSymbolEditComboBoxList() = default;

bool CKYSymbolEditComboBoxList::Create(CWnd& box, int id)
{
    return CWnd::Create({.parent = &box, .id = id, .style = WS_POPUP, .passive = true});
}

bool CKYSymbolEditComboBoxList::OnCreate() { return scrollBar_.Create(*this, kScrollBar.value); }

void CKYSymbolEditComboBoxList::Popup()
{
    // A list that is already seen keeps its place, its font and the height to which it has been
    // dragged.
    if (IsWindowVisible()) return;
    SetFont(GetParent()->GetFont());
    const CRect box = GetParent()->GetWindowRect();
    const CRect screen = MonitorFromRect(box).workArea;
    const int columns = GetTextExtent(GetFont(), CString(kLongestID) + kLongestName).cx;
    const int width = std::max(columns + GetSystemMetrics(SM_CXVSCROLL), box.Width());
    const int roomBelow = screen.bottom - box.bottom;
    const int roomAbove = box.top - screen.top;
    // Below is preferred if the list fits there or has at least as much room as above. With 300
    // wanted, 200 below and 500 above, it opens above at 300; with only 150 above, it opens below,
    // cut to 200.
    const bool isBelow = GetWantedHeight() <= roomBelow || roomBelow >= roomAbove;
    const int height = std::min(GetWantedHeight(), isBelow ? roomBelow : roomAbove);
    // Moves the list left if it would pass the right edge of the screen. If it is wider than the
    // screen, the left edge wins.
    const int left = std::max(std::min(box.left, screen.right - width), screen.left);
    const int top = isBelow ? box.bottom : box.top - height;
    MoveWindow({left, top, left + width, top + height});
    ShowWindow(true);
}

// --- Measures

int CKYSymbolEditComboBoxList::GetRowHeight() const { return GetTextMetrics(GetFont()).height + 2; }

int CKYSymbolEditComboBoxList::GetHeightOfRows(int rows) const
{
    // With a row height of 18, five rows make 90 + 2 + 6 = 98. For no rows it gives just borders
    // and grip, which GetPageRows takes off.
    return rows * GetRowHeight() + 2 * kBorder + kGripHeight;
}

int CKYSymbolEditComboBoxList::GetWantedHeight() const
{
    const int recent = static_cast<int>(GetRecentSymbols().GetSymbols().size());
    const int atFirst = GetHeightOfRows(std::clamp(recent, kFewestRowsAtFirst, kMostRowsAtFirst));
    const int saved = GetProfileInt({}, kSavedHeight, -1);
    // Until a height has been saved, the number of recent symbols decides: 3 give 10 rows, 15 give
    // 15, and 40 give 20. A saved height is raised to five rows if need be, as after a change to a
    // larger font.
    return saved < 0 ? atFirst : std::max(saved, GetHeightOfRows(kFewestRows));
}

CRect CKYSymbolEditComboBoxList::GetGripRect() const
{
    CRect grip = GetClientRect().Inflate(-kBorder, -kBorder);
    grip.top = grip.bottom - kGripHeight;
    return grip;
}

CRect CKYSymbolEditComboBoxList::GetRowsRect() const
{
    CRect rows = GetClientRect().Inflate(-kBorder, -kBorder);
    rows.bottom -= kGripHeight;
    // The scroll bar takes its width from the rows only when there are more entries than fit.
    // GetPageRows looks at the height alone, so the two do not depend on each other in a circle.
    if (std::ssize(entries_) > GetPageRows()) rows.right -= GetSystemMetrics(SM_CXVSCROLL);
    return rows;
}

int CKYSymbolEditComboBoxList::GetPageRows() const
{
    // Counts whole rows only. It is at least 1, which keeps the limits of the clamp in Select in
    // order.
    return std::max((GetClientRect().Height() - GetHeightOfRows(0)) / GetRowHeight(), 1);
}

CRect CKYSymbolEditComboBoxList::GetEntryRect(int index) const
{
    const CRect rows = GetRowsRect();
    // Counted from the first entry in view: with first_ 4 and rows 18 high, entry 6 begins 36
    // below the top. An entry out of view gets a rectangle outside the rows.
    const int top = rows.top + (index - first_) * GetRowHeight();
    return {rows.left, top, rows.right, top + GetRowHeight()};
}

// None on the separator.
int CKYSymbolEditComboBoxList::FindEntryAt(CPoint at) const
{
    const CRect rows = GetRowsRect();
    if (!rows.Contains(at)) return kNone;
    const int index = first_ + (at.y - rows.top) / GetRowHeight();
    return index < std::ssize(entries_) && entries_[index].kind != Kind::Separator ? index : kNone;
}

// --- Entries and selection

void CKYSymbolEditComboBoxList::SetEntries(std::vector<SymbolCandidate> entries, const CString& typed)
{
    // Copied before the entries are replaced, since the index means nothing in the new ones. The
    // search below compares kind and id, and takes the first of equal entries; if nothing was
    // selected, it finds nothing.
    const std::optional<SymbolCandidate> selected = GetSelected();
    entries_ = std::move(entries);
    typed_ = typed;
    first_ = 0;
    const auto kept = std::ranges::find(entries_, selected);
    Select(kept == entries_.end() ? kNone : static_cast<int>(kept - entries_.begin()));
    UpdateScrollBar();
}

std::optional<SymbolCandidate> CKYSymbolEditComboBoxList::GetSelected() const
{
    return selected_ == kNone ? std::nullopt : std::optional(entries_[selected_]);
}

// A separator stands only between two other entries.
void CKYSymbolEditComboBoxList::MoveSelection(int rows)
{
    if (entries_.empty()) return;
    // With nothing selected the index is -1, so a step in either direction leads to the first
    // entry. A page beyond the end stops at the last one.
    int index = std::clamp(selected_ + rows, 0, static_cast<int>(entries_.size()) - 1);
    // Goes on in the direction of the move: with the separator at 3, down from 2 leads to 4, and
    // up from 4 to 2.
    if (entries_[index].kind == Kind::Separator) index += rows < 0 ? -1 : 1;
    Select(index);
}

void CKYSymbolEditComboBoxList::Select(int index)
{
    selected_ = index;
    // Scrolls no further than needed. With 10 rows in view from 0, entry 12 moves first_ to 3 and
    // becomes the last row; with first_ 5, entry 2 becomes the top row.
    ScrollTo(index == kNone ? first_ : std::clamp(first_, index - GetPageRows() + 1, index));
}

void CKYSymbolEditComboBoxList::ScrollTo(int first)
{
    // The last page stays full. With fewer entries than rows the difference is negative, so the
    // lower limit of 0 is applied last.
    first_ = std::max(std::min(first, static_cast<int>(entries_.size()) - GetPageRows()), 0);
    scrollBar_.SetScrollPos(first_);
    Invalidate();
}

void CKYSymbolEditComboBoxList::UpdateScrollBar()
{
    const int count = static_cast<int>(entries_.size());
    const CRect rows = GetRowsRect();
    scrollBar_.MoveWindow({rows.right, rows.top, rows.right + GetSystemMetrics(SM_CXVSCROLL), rows.bottom});
    scrollBar_.SetScrollInfo({.most = std::max(count - 1, 0), .page = GetPageRows(), .position = first_});
    scrollBar_.ShowWindow(count > GetPageRows());
    // A taller window holds more rows, so first_ may now lie too far down and must be limited
    // again.
    ScrollTo(first_);
}

// --- The mouse. The list holds it only while its lower edge is dragged.

bool CKYSymbolEditComboBoxList::OnSetCursor(CPoint at)
{
    SetCursor(at.y >= GetGripRect().top ? Cursor::SizeHeight : Cursor::Arrow);
    return true;
}

void CKYSymbolEditComboBoxList::OnLButtonDown(Keys, CPoint at)
{
    if (at.y >= GetGripRect().top) SetCapture();
    else Select(FindEntryAt(at));
}

// A mouse that merely lies over the list selects nothing: Enter would take that symbol in place of the typed one.
void CKYSymbolEditComboBoxList::OnMouseMove(Keys keys, CPoint at)
{
    if (HasCapture()) {
        CRect rect = GetWindowRect();
        // The upper edge stays, and the pointer is kept at the middle of the grip: at 200 the list
        // becomes 203 high. It cannot be dragged below five rows.
        rect.bottom = rect.top + std::max(at.y + kGripHeight / 2, GetHeightOfRows(kFewestRows));
        MoveWindow(rect);
    } else if (keys.leftButton) {
        // With the button held, the selection follows the pointer, and is cleared where there is
        // no entry.
        Select(FindEntryAt(at));
    }
}

void CKYSymbolEditComboBoxList::OnLButtonUp(Keys, CPoint at)
{
    // The end of a drag is no click. Releasing the capture leads to OnCaptureLost, which saves the
    // height.
    if (HasCapture()) return ReleaseCapture();
    // Both sides are kNone when the button goes up beside the entries, hence the first test.
    if (selected_ != kNone && selected_ == FindEntryAt(at)) NotifyParent(SLN_CLICKED());
}

bool CKYSymbolEditComboBoxList::OnMouseWheel(Keys, int steps, CPoint)
{
    ScrollTo(first_ - steps * kWheelRows);
    return true;
}

void CKYSymbolEditComboBoxList::OnCaptureLost() { WriteProfileInt({}, kSavedHeight, GetClientRect().Height()); }

void CKYSymbolEditComboBoxList::OnCancelMode()
{
    CWnd::OnCancelMode();
    NotifyParent(SLN_CANCELLED());
}

// --- Drawing

void CKYSymbolEditComboBoxList::OnPaint()
{
    CPaintDC dc(*this);
    dc.SelectObject(GetFont());
    dc.FillSolidRect(GetClientRect(), GetSysColor(COLOR_WINDOW));
    dc.FrameRect(GetClientRect(), {GetSysColor(COLOR_BTNSHADOW)});
    DrawGrip(dc);
    dc.SetBkMode(TRANSPARENT);
    const CDCClipSelector clip(dc, GetRowsRect());
    // One row more than fits is drawn, so that a part of it fills the space left at the bottom;
    // the clipping keeps it off the grip.
    for (int index = first_; index < std::ssize(entries_) && index <= first_ + GetPageRows(); ++index)
        DrawEntry(dc, index);
}

void CKYSymbolEditComboBoxList::DrawEntry(CDC& dc, int index) const
{
    if (index == selected_) dc.FillSolidRect(GetEntryRect(index), kSelection);
    const CRect rect = GetEntryRect(index).Inflate(-kIndent, 0);
    switch (entries_[index].kind) {
    case Kind::Symbol: return DrawSymbol(dc, entries_[index].id, rect);
    case Kind::Separator: {
        const int middle = rect.CenterPoint().y;
        return dc.FillSolidRect({rect.left, middle, rect.right, middle + 1}, GetSysColor(COLOR_BTNSHADOW));
    }
    case Kind::More: {
        const CDCFontSelector link(dc, MakeBold(GetFont(), true));
        const CColorText color(dc, kNameColor);
        dc.DrawText(CString(text::ShowMore), rect, kOneLine | DT_RIGHT);
    }
    }
}

void CKYSymbolEditComboBoxList::DrawSymbol(CDC& dc, const CString& id, CRect rect) const
{
    const int nameLeft = rect.left + dc.GetTextExtent(kLongestID).cx;
    dc.SetTextColor(GetSysColor(COLOR_WINDOWTEXT));
    // The typed text is marked in the name only if the id does not hold it. MatchesSymbol ignores
    // the point, so "2330TW" fits "2330.TW" and yet nothing is marked.
    const bool isInID = DrawMarked(dc, id, typed_, {rect.left, rect.top, nameLeft, rect.bottom});
    rect.left = nameLeft;
    dc.SetTextColor(kNameColor);
    DrawMarked(dc, GetSymbolName(id), isInID ? CString() : typed_, rect);
}

void CKYSymbolEditComboBoxList::DrawGrip(CDC& dc) const
{
    constexpr int kReach = 32; // of the dots, from the middle
    constexpr int kStep = 4;
    const CRect grip = GetGripRect();
    const CPoint middle = grip.CenterPoint();
    dc.FillSolidRect(grip, GetSysColor(COLOR_BTNFACE));
    for (int x = middle.x - kReach; x < middle.x + kReach; x += kStep)
        dc.FillSolidRect({x, middle.y - 1, x + 2, middle.y + 1}, GetSysColor(COLOR_BTNSHADOW));
}
