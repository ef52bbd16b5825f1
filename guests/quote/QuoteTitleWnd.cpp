/*
 * Shows which list a quote table displays and passes the customer's wishes to the parent. Show
 * stores the content and fills both boxes from it; a choice or a click only sends a message, and
 * the strip changes when the parent calls Show again. PlaceBoxes records in boxesEnd_ where the
 * boxes end, and links and caption keep clear of that. Painting, hovering and clicking all ask
 * GetLinkRect, so what is drawn and what can be hit agree.
 */
#include "quote/QuoteTitleWnd.h"

#include "draw/ColorSet.h"
#include "resources/texts/Quotes.h"
#include "resources/texts/Symbols.h"
#include "ui/ControlColors.h"
#include "ui/DC.h"

namespace
{
using Link = CQuoteTitleWnd::Link;

constexpr int kGap = 6;
constexpr int kMargin = 2; // above and below the boxes
constexpr int kNarrowestBox = 150;
constexpr int kBoxArrow = 32; // and the box's edges
constexpr unsigned kLine = DT_SINGLELINE | DT_VCENTER | DT_NOPREFIX;

CString GetLinkText(Link link) { return link == Link::List ? text::ChangeSymbols : text::Columns; }

// An open list stays open as long as its entries are the same.
template <class IsCurrent>
void Fill(CComboBox& box, const std::vector<ListChoice>& choices, IsCurrent isCurrent)
{
    // Both the number and the names must match; the lists behind them are not compared, since the
    // box holds names only.
    bool isSame = box.GetCount() == std::ssize(choices);
    for (int index = 0; isSame && index < box.GetCount(); ++index)
        isSame = box.GetLBText(index) == choices[index].name;
    if (!isSame) {
        box.ResetContent();
        for (const ListChoice& choice : choices)
            box.AddString(choice.name);
    }
    // The selection is set even when the entries stayed. If no choice fits, -1 leaves the box
    // without one.
    const auto current = std::ranges::find_if(choices, isCurrent, &ListChoice::list);
    box.SetCurSel(current == choices.end() ? -1 : static_cast<int>(current - choices.begin()));
}
} // namespace

CQuoteTitleWnd::CQuoteTitleWnd(const CColorSet& colors) : colors_(colors)
{
    // This comes when the customer confirms an entry, not when he leaves the open list with
    // Escape, and not from SetCurSel, so Show cannot set off a choice itself.
    On(kGroupBox, CBN_SELENDOK, &CQuoteTitleWnd::OnGroupSelected);
    On(kListBox, CBN_SELENDOK, &CQuoteTitleWnd::OnListSelected);
}

CQuoteTitleWnd::~CQuoteTitleWnd() = default;

bool CQuoteTitleWnd::Create(CWnd& parent)
{
    return CWnd::Create({.parent = &parent, .id = kId.value, .style = WS_CHILD});
}

bool CQuoteTitleWnd::OnCreate()
{
    return groupBox_.Create(*this, {.kind = ControlKind::DropDownList, .id = kGroupBox.value}) &&
           listBox_.Create(*this, {.kind = ControlKind::DropDownList, .id = kListBox.value});
}

// --- The boxes

void CQuoteTitleWnd::Show(Content content)
{
    content_ = std::move(content);
    // The box of groups has one list for each group, which need not be the current one, so it is
    // matched by group; the box of lists is matched by the list itself.
    const ListGroup group = ListGroup::Of(content_.current);
    Fill(groupBox_, content_.groups, [&](const CListID& list) { return group.Holds(list); });
    Fill(listBox_, content_.lists, [&](const CListID& list) { return list == content_.current; });
    groupBox_.EnableWindow(content_.mayChooseGroup);
    listBox_.EnableWindow(content_.mayChooseList);
    // Needed after each filling, since a box without entries is hidden and the other moves into
    // its place.
    PlaceBoxes();
}

void CQuoteTitleWnd::ApplyComboColours()
{
    const ControlColors colors{.ground = colors_.GetColor(color::ComboGround),
                               .text = colors_.GetColor(color::ComboText),
                               .border = colors_.GetColor(color::ComboBorder)};
    SetControlColors(groupBox_, colors);
    SetControlColors(listBox_, colors);
    Invalidate();
}

void CQuoteTitleWnd::ApplyComboFonts(const CFont& font)
{
    SetFont(font);
    groupBox_.SetFont(font);
    listBox_.SetFont(font);
    PlaceBoxes();
}

int CQuoteTitleWnd::GetTitleAreaHeight() const
{
    constexpr int kAroundText = 8;
    // A font 16 high gives 16 + 8 + 4 = 28, of which the boxes get 24 between their margins.
    return GetTextMetrics(GetFont()).height + kAroundText + 2 * kMargin;
}

// Both boxes get the same width, wide enough for the caption of the customer's own lists. At 150
// they lie at 0 to 150 and 156 to 306, and boxesEnd_ is 312, the gap included. With the box of
// groups empty, the lists start at 0 and boxesEnd_ is 156.
void CQuoteTitleWnd::PlaceBoxes()
{
    const int bottom = GetClientRect().bottom - kMargin;
    const int width = std::max(kNarrowestBox, GetTextExtent(GetFont(), CString(text::MyLists)).cx + kBoxArrow);
    boxesEnd_ = 0;
    for (CComboBox* const box : {&groupBox_, &listBox_}) {
        box->ShowWindow(box->GetCount() > 0);
        if (box->GetCount() == 0) continue;
        box->MoveWindow({boxesEnd_, kMargin, boxesEnd_ + width, bottom});
        boxesEnd_ += width + kGap;
    }
    Invalidate();
}

// The group that is shown already keeps its list.
void CQuoteTitleWnd::OnGroupSelected()
{
    const int index = groupBox_.GetCurSel();
    if (index < 0) return;
    // Copies, because the parent may call Show while it handles the message, and that replaces
    // content_.
    const CListID first = content_.groups[index].list;
    const CListID chosen = ListGroup::Of(first).Holds(content_.current) ? content_.current : first;
    NotifyParent(QTN_LISTCHOSEN(chosen));
}

void CQuoteTitleWnd::OnListSelected()
{
    const int index = listBox_.GetCurSel();
    if (index < 0) return;
    const CListID chosen = content_.lists[index].list; // the parent fills the boxes anew
    NotifyParent(QTN_LISTCHOSEN(chosen));
}

// --- The links

CRect CQuoteTitleWnd::GetLinkRect(Link link) const
{
    if (colors_.IsMainFrameStyle2()) return {};
    if (link == Link::None || (link == Link::List && !content_.mayEditList)) return {};
    const auto getWidth = [this](Link each) { return GetTextExtent(GetFont(), GetLinkText(each)).cx; };
    CRect rect = GetClientRect();
    rect.right -= kGap;
    if (link == Link::List) rect.right -= getWidth(Link::Columns) + 2 * kGap;
    rect.left = rect.right - getWidth(link);
    return rect.left >= boxesEnd_ ? rect : CRect();
}

Link CQuoteTitleWnd::HitTest(CPoint at) const
{
    // A link that is not shown has an empty rectangle and cannot be hit.
    for (const Link link : {Link::List, Link::Columns}) {
        if (GetLinkRect(link).Contains(at)) return link;
    }
    return Link::None;
}

void CQuoteTitleWnd::Hover(Link link)
{
    // Mouse moves come in numbers, so the strip is redrawn only when another link, or none, is
    // under the mouse.
    if (std::exchange(hovered_, link) != link) Invalidate();
}

bool CQuoteTitleWnd::OnSetCursor(CPoint at)
{
    if (HitTest(at) == Link::None) return false;
    SetCursor(colors_.GetPaneCursorID());
    return true;
}

void CQuoteTitleWnd::OnLButtonDown(Keys, CPoint at)
{
    const Link link = HitTest(at);
    if (link != Link::None) NotifyParent(link == Link::List ? QTN_EDITLIST() : QTN_EDITCOLUMNS());
}

void CQuoteTitleWnd::OnPaint()
{
    CPaintDC dc(*this);
    CRect room = GetClientRect();
    // The only place where the ground is filled, since OnEraseBkgnd does nothing.
    dc.FillSolidRect(room, colors_.GetColor(color::Ground));
    dc.SelectObject(GetFont());
    dc.SetTextColor(colors_.GetColor(color::Text));
    dc.SetBkMode(TRANSPARENT);
    DrawLink(dc, Link::List);
    DrawLink(dc, Link::Columns);

    const CRect links = Unite(GetLinkRect(Link::List), GetLinkRect(Link::Columns));
    // The caption gets what is left between boxes and links, or up to the right edge when there is
    // no link, and ends in dots if it is too long. Without boxes it starts one gap from the left.
    room.left = std::max(boxesEnd_, kGap);
    if (!links.IsEmpty()) room.right = links.left - kGap;
    if (!room.IsEmpty()) dc.DrawText(content_.caption, room, kLine | DT_END_ELLIPSIS);
}

void CQuoteTitleWnd::DrawLink(CDC& dc, Link link) const
{
    const CRect rect = GetLinkRect(link);
    if (rect.IsEmpty()) return;
    const COLORREF ink = colors_.GetColor(color::Text);
    const CRect text = dc.DrawText(GetLinkText(link), rect, kLine);
    if (link == hovered_) dc.FillSolidRect({rect.left, text.bottom, rect.right, text.bottom + 1}, ink);
    // The line between the two links, in the middle of the double gap that GetLinkRect leaves:
    // with the list ending at 532 and the columns starting at 544, it stands at 538.
    if (link == Link::List) dc.FillSolidRect({rect.right + kGap, text.top, rect.right + kGap + 1, text.bottom}, ink);
}
