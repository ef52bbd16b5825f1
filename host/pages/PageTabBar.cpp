/*
 * Lays out and paints a strip of tabs along one axis and turns clicks into selections. A change of
 * labels, current tab, prefix, font or size runs RecalcLayout, which measures, scrolls, shares out
 * the room and sets the starts; painting and hit testing read that result. A length of 0 marks a
 * tab that is not shown. Row and column share the code: GetSpan turns positions along the strip
 * into rectangles. The owner hears of choices through SendMessage and may destroy the strip
 * meanwhile.
 */
#include "pages/PageTabBar.h"

#include "draw/ColorSet.h"
#include "draw/TextBlocks.h"
#include "resources/pictures/Tabs.h"
#include "ui/DC.h"
#include "ui/SystemColors.h"
#include "ui/ToolTip.h"

// Where the pieces lie in the picture of a skin. Each tab is an edge and a body; an end follows the last one.
struct CPageTabBar::Skin {
    struct Piece {
        int start;
        int length;
    };

    BitmapId buttons; // of the first scheme; the others follow
    BitmapId pieces;
    int thickness;
    int edge; // the length of edges and ends
    // The offsets from here to betweenOthers are edges, chosen by the tabs on either side. In the
    // row's numbers 331 + 10 = 341 is where the body of the current tab starts, and 341 + 42 = 383
    // is where its end starts.
    int firstCurrent;
    int firstOther;
    int beforeCurrent;
    int afterCurrent;
    int betweenOthers;
    Piece currentBody;
    Piece otherBody;
    int currentEnd;
    int otherEnd;
    color::Slot currentTextColor;
    color::Slot otherTextColor;
};

namespace
{
constexpr int kLabelMargin = 5;
constexpr int kLabelShift = 2;      // away from the mark that the current tab has on its outer side
constexpr int kShortestCutTab = 20; // less would show nothing but the ellipsis
constexpr int kLongestTip = 80;

const CBitmap& LoadSkinPicture(BitmapId first, int scheme)
{
    // All strips share these. A map leaves its elements in place when others are added, so the
    // returned references stay valid.
    static std::map<int, CBitmap> pictures;
    const BitmapId id{first.value + scheme};
    return pictures.try_emplace(id.value, id).first->second;
}
} // namespace

CPageTabBar::CPageTabBar(Orientation orientation)
    : orientation_(orientation), currentText_(GetSysColor(COLOR_WINDOWTEXT)), otherText_(currentText_)
{
}

// The window goes while the object still is a CPageTabBar; from the base destructor its messages
// would no longer reach the overrides here.
CPageTabBar::~CPageTabBar() { DestroyWindow(); }

const CPageTabBar::Skin& CPageTabBar::GetSkin() const
{
    static constexpr Skin kRow{.buttons = bitmap::TabRowButtons,
                               .pieces = bitmap::TabRowPieces,
                               .thickness = 16,
                               .edge = 10,
                               .firstCurrent = 331,
                               .firstOther = 9,
                               .beforeCurrent = 141,
                               .afterCurrent = 193,
                               .betweenOthers = 75,
                               .currentBody = {341, 42},
                               .otherBody = {19, 56},
                               .currentEnd = 383,
                               .otherEnd = 311,
                               .currentTextColor = color::ChosenTabText,
                               .otherTextColor = color::OtherTabText};
    static constexpr Skin kColumn{.buttons = bitmap::TabColumnButtons,
                                  .pieces = bitmap::TabColumnPieces,
                                  .thickness = 25,
                                  .edge = 16,
                                  .firstCurrent = 9,
                                  .firstOther = 107,
                                  .beforeCurrent = 239,
                                  .afterCurrent = 307,
                                  .betweenOthers = 173,
                                  .currentBody = {25, 52},
                                  .otherBody = {123, 50},
                                  .currentEnd = 77,
                                  .otherEnd = 438,
                                  .currentTextColor = color::ChosenPageTabText,
                                  .otherTextColor = color::OtherPageTabText};
    return orientation_ == Orientation::Horizontal ? kRow : kColumn;
}

void CPageTabBar::SetTabs(const std::vector<CString>& labels)
{
    if (std::ranges::equal(tabs_, labels, {}, &Tab::label)) return;
    tabs_.clear();
    for (const CString& label : labels)
        tabs_.push_back({.label = label});
    RecalcLayout();
}

CString CPageTabBar::GetTabText(int index) const { return IsTab(index) ? tabs_[index].label : CString(); }

CString CPageTabBar::GetShownText(int index) const
{
    const CString label = GetTabText(index);
    // With the prefix "Sales", the tab "Sales North" reads "North" until it is current. A label
    // that equals the prefix stays whole, or nothing would be left of it.
    if (prefix_.empty() || index == current_ || label == prefix_) return label;
    return TrimLeft(Replace(label, prefix_, ""));
}

bool CPageTabBar::SelectTab(int index, Notify notify)
{
    // Callers rely on this check: the arrows pass current_ - 1 or + 1 and a click beside the tabs
    // passes -1. An index without a tab changes and reports nothing.
    if (!IsTab(index)) return false;
    // The current tab shows its whole label and has to be in view, so another choice alters widths
    // and scrolling.
    if (std::exchange(current_, index) != index) RecalcLayout();
    if (notify == Notify::Yes && GetParent()) {
        const auto& selected = orientation_ == Orientation::Horizontal ? WM_PANETABSELECTED : WM_PAGETABSELECTED;
        // Nothing after this call may touch a member, as the strip can be gone by then.
        SendMessage(GetParent()->GetSafeHwnd(), selected(index));
    }
    return true;
}

void CPageTabBar::SetCommonPrefix(const CString& prefix)
{
    if (std::exchange(prefix_, prefix) != prefix) RecalcLayout();
}

void CPageTabBar::SetTabFont(const CFont& font)
{
    font_ = font;
    RecalcLayout();
}

void CPageTabBar::SetColors(const CColorSet& colors)
{
    scheme_ = colors.GetKind() % kSchemeCount;
    ground_ = colors.GetColor(color::Ground);
    currentText_ = colors.GetColor(GetSkin().currentTextColor);
    otherText_ = colors.GetColor(GetSkin().otherTextColor);
    Invalidate();
}

int CPageTabBar::GetLength() const
{
    return orientation_ == Orientation::Horizontal ? GetClientRect().Width() : GetClientRect().Height();
}

int CPageTabBar::GetThickness() const
{
    return orientation_ == Orientation::Horizontal ? GetClientRect().Height() : GetClientRect().Width();
}

CRect CPageTabBar::GetSpan(int start, int length) const
{
    if (orientation_ == Orientation::Horizontal) return {start, 0, start + length, GetThickness()};
    return {0, start, GetThickness(), start + length};
}

CRect CPageTabBar::GetTabRect(int index) const
{
    return IsTab(index) && tabs_[index].length > 0 ? GetSpan(tabs_[index].start, tabs_[index].length) : CRect();
}

CRect CPageTabBar::GetButtonRect(Button button) const
{
    // Buttons are squares of the strip's thickness. In a row of 300 by 16 they take 0 to 16, 16 to
    // 32 and 284 to 300. OnPaint skips an empty rectangle.
    const int side = GetThickness();
    if (button == Button::Menu) return GetSpan(0, side);
    if (!hasArrows_ || GetLength() < 3 * side) return {};
    return GetSpan(button == Button::Previous ? side : GetLength() - side, side);
}

int CPageTabBar::Measure(const CString& label) const
{
    if (orientation_ == Orientation::Horizontal) return GetTextExtent(font_, label).cx + kLabelMargin;
    // A column writes one character per line: four characters at a height of 12 need 4 * 12 + 5 =
    // 53.
    return GetTextMetrics(font_).height * static_cast<int>(SplitIntoCharacters(label).size()) + kLabelMargin;
}

void CPageTabBar::RecalcLayout()
{
    // The index survives new labels if it still exists, or else moves to the last tab. The -1 of
    // an empty strip becomes 0 once there are tabs.
    current_ = tabs_.empty() ? -1 : std::clamp(current_, 0, GetTabCount() - 1);
    const int edge = GetSkin().edge;
    int needed = 0;
    for (int index = 0; index < GetTabCount(); ++index) {
        Tab& tab = tabs_[index];
        tab.wanted = Measure(GetShownText(index));
        tab.length = 0;
        needed += edge + tab.wanted;
    }

    const int button = GetThickness();
    // The menu button and the end piece are taken off at once. A row of 300 by 16 leaves 300 - 16
    // - 10 = 274. Tabs that want 100, 80 and 90 need 110 + 90 + 100 = 300, so the arrows come and
    // leave 242.
    int room = GetLength() - button - edge;
    hasArrows_ = GetTabCount() > 1 && needed > room;
    if (hasArrows_) {
        room -= 2 * button;
        ScrollToCurrent(room);
    } else {
        firstVisible_ = 0;
    }
    ShareRoom(room);

    int at = hasArrows_ ? 2 * button : button;
    // Shown tabs are neighbours, so skipping the others leaves no gap. In the example, with the
    // last tab current, the starts are 42, 94 and 184, and the end piece stops at 284, where the
    // next arrow begins.
    for (Tab& tab : tabs_) {
        if (tab.length == 0) continue;
        tab.start = at + edge;
        at = tab.start + tab.length;
    }
    Invalidate();
}

// As little as it takes to show all of the current tab.
void CPageTabBar::ScrollToCurrent(int room)
{
    const int edge = GetSkin().edge;
    // A current tab before firstVisible_ becomes the first one itself. Otherwise the walk goes
    // back while whole tabs fit: with 242 and the third tab current, 142 remain, the second takes
    // 90 of them, and 52 are too few for the first, which needs 110.
    int first = current_;
    room -= edge + tabs_[first].wanted;
    while (first > firstVisible_ && room >= edge + tabs_[first - 1].wanted)
        room -= edge + tabs_[--first].wanted;
    firstVisible_ = first;
}

// To the tabs from the first visible one on, then to those before it.
void CPageTabBar::ShareRoom(int room)
{
    const int edge = GetSkin().edge;
    const bool isRow = orientation_ == Orientation::Horizontal;
    int shown = 0;
    const auto give = [&](Tab& tab) {
        // Called only with more room than an edge, so the length is above 0. A cut tab uses up all
        // the room.
        tab.length = std::min(tab.wanted, room - edge);
        room -= edge + tab.length;
        ++shown;
    };

    for (int index = firstVisible_; index < GetTabCount() && room > edge; ++index) {
        const bool fits = room >= edge + tabs_[index].wanted;
        // The current tab is shown as soon as there is more room than an edge; another one is cut
        // only if more than kShortestCutTab remains for it.
        if (!fits && index != current_ && room <= edge + kShortestCutTab) break;
        give(tabs_[index]);
    }
    while (firstVisible_ > 0) {
        Tab& before = tabs_[firstVisible_ - 1];
        const bool fits = room >= edge + before.wanted;
        // Only a row cuts a tab before the first one. In the example 52 are left, so the first tab
        // gets 42 of its 100.
        if (!fits && !(isRow && room > edge + kShortestCutTab)) break;
        give(before);
        if (!fits) break; // it stays before the first one, so that the next layout does not begin with all of it
        --firstVisible_;
    }

    if (!hasArrows_ || !isRow || room <= 0) return;
    for (Tab& tab : tabs_) {
        // The count is not 0 here, since only a tab that was given room has a length. The
        // remainder of the division, less than one pixel per tab, stays empty.
        if (tab.length > 0) tab.length += room / shown;
    }
}

void CPageTabBar::OnPaint()
{
    CPaintDC dc(*this);
    dc.FillSolidRect(GetClientRect(), ground_);
    DrawTabs(dc);

    const Skin& skin = GetSkin();
    const CBitmap& buttons = LoadSkinPicture(skin.buttons, scheme_);
    for (const Button button : {Button::Menu, Button::Previous, Button::Next}) {
        const CRect place = GetButtonRect(button);
        if (place.IsEmpty()) continue;
        const int start = static_cast<int>(button) * skin.thickness;
        const CPoint corner = orientation_ == Orientation::Horizontal ? CPoint{start, 0} : CPoint{0, start};
        dc.StretchBitmap(place, buttons.Cut(CRect{0, 0, skin.thickness, skin.thickness}.Offset(corner)));
    }
}

void CPageTabBar::DrawTabs(CDC& dc) const
{
    const Skin& skin = GetSkin();
    const CBitmap& pieces = LoadSkinPicture(skin.pieces, scheme_);
    const auto draw = [&](const CRect& place, Skin::Piece piece) {
        const int end = piece.start + piece.length;
        const bool isRow = orientation_ == Orientation::Horizontal;
        const CRect source =
            isRow ? CRect{piece.start, 0, end, skin.thickness} : CRect{0, piece.start, skin.thickness, end};
        dc.StretchBitmap(place, pieces.Cut(source));
    };
    const auto isShown = [this](int index) { return IsTab(index) && tabs_[index].length > 0; };
    const auto getEdgeBefore = [&](int index) {
        // With three tabs shown and the middle one current, the edges are firstOther,
        // beforeCurrent and afterCurrent, and otherEnd closes the strip.
        if (!isShown(index - 1)) return index == current_ ? skin.firstCurrent : skin.firstOther;
        if (index == current_) return skin.beforeCurrent;
        return index - 1 == current_ ? skin.afterCurrent : skin.betweenOthers;
    };

    for (int index = 0; index < GetTabCount(); ++index) {
        if (!isShown(index)) continue;
        const Tab& tab = tabs_[index];
        const bool isCurrent = index == current_;
        draw(GetSpan(tab.start - skin.edge, skin.edge), {getEdgeBefore(index), skin.edge});
        draw(GetTabRect(index), isCurrent ? skin.currentBody : skin.otherBody);
        if (!isShown(index + 1))
            draw(GetSpan(tab.start + tab.length, skin.edge), {isCurrent ? skin.currentEnd : skin.otherEnd, skin.edge});
        DrawLabel(dc, index);
    }
}

void CPageTabBar::DrawLabel(CDC& dc, int index) const
{
    const CDCFontSelector font(dc, font_);
    const CBkMode mode(dc, TRANSPARENT);
    const CColorText color(dc, index == current_ ? currentText_ : otherText_);
    CRect place = GetTabRect(index);
    if (orientation_ == Orientation::Horizontal) {
        place.top += kLabelShift;
        dc.DrawText(GetShownText(index), place, DT_CENTER | DT_VCENTER | DT_SINGLELINE | DT_NOPREFIX | DT_END_ELLIPSIS);
        return;
    }
    place.left += kLabelShift;
    place.top += kLabelMargin / 2;
    dc.DrawText(Join(SplitIntoCharacters(GetShownText(index)), "\n"), place, DT_CENTER | DT_NOPREFIX);
}

// Neighbours share the edge between them as the skins show it: half and half.
int CPageTabBar::HitTest(CPoint at) const
{
    const int edge = GetSkin().edge;
    for (int index = 0; index < GetTabCount(); ++index) {
        const Tab& tab = tabs_[index];
        // In a row, the tab from 94 to 174 answers from 89 to 179, where the one that starts at
        // 184 takes over.
        if (tab.length > 0 && GetSpan(tab.start - edge / 2, tab.length + edge).Contains(at)) return index;
    }
    return -1;
}

void CPageTabBar::OnLButtonDown(Keys, CPoint at)
{
    if (GetButtonRect(Button::Menu).Contains(at)) ShowMenu();
    else if (GetButtonRect(Button::Previous).Contains(at)) SelectTab(current_ - 1, Notify::Yes);
    else if (GetButtonRect(Button::Next).Contains(at)) SelectTab(current_ + 1, Notify::Yes);
    else SelectTab(HitTest(at), Notify::Yes);
}

std::optional<ToolTip> CPageTabBar::OnToolHitTest(CPoint at)
{
    const int index = HitTest(at);
    if (index < 0) return {};
    // The tip takes the label itself, since the strip may leave out the prefix or cut the text.
    return ToolTip{GetTabRect(index), MbCut(tabs_[index].label, kLongestTip)};
}

// In the menu the tabs have the numbers from 1 on.
CommandFace CPageTabBar::GetCommandFace(CommandId id)
{
    const int index = id.value - 1;
    // Tabs are looked up first, so a command of the owner must not have a number from 1 to the tab
    // count; it would be taken for a tab.
    if (IsTab(index)) return {.isHandled = true, .isTold = true, .mayRun = mayChooseTab_, .checked = index == current_};
    return GetParent() ? GetParent()->GetCommandFace(id) : CommandFace();
}

void CPageTabBar::ShowMenu()
{
    const WndPtr<CPageTabBar> self(this); // the page may be closed while the menu is open
    const HWND owner = GetParent()->GetSafeHwnd();
    TabMenu added;
    SendMessage(owner, WM_TABMENUOPENING(added));
    // The message runs the owner's code, so this test has to come before a member is written.
    if (!self) return;
    mayChooseTab_ = added.mayChooseTab;

    CMenu menu;
    for (int index = 0; index < GetTabCount(); ++index) {
        const CString& label = tabs_[index].label;
        menu.Append(label.empty() ? " " : EscapeMenuText(label), CommandId{index + 1});
    }
    if (!added.commands.IsEmpty()) menu.AppendSeparator();
    std::ranges::copy(added.commands.GetItems(), std::back_inserter(menu.GetItems()));

    const int side = GetThickness();
    const CPoint corner = orientation_ == Orientation::Horizontal ? CPoint{0, side} : CPoint{side, 0};
    const auto chosen = menu.ChooseFromPopupMenu(ClientToScreen(corner), *this);
    if (!chosen || !self) return;
    const int index = chosen->value - 1;
    // Unlike a click, choosing the current tab in the menu tells the owner nothing.
    if (!IsTab(index)) SendMessage(owner, WM_COMMAND(*chosen));
    else if (index != current_) SelectTab(index, Notify::Yes);
}
