/*
 * Shows a numbered page either as a grid of characters that it paints itself, or, where the page
 * has a template, as HTML through CFixViewWnd. The number comes from the link or from the box, is
 * normalized, and goes to SetSymbol, which leads to Refresh while the view is shown. Refresh
 * settles the mode, the size of the grid and its rows; Layout then computes the rectangles from
 * that size, the font and the positions of the bars. OnPaint only reads these results, so a change
 * of any of them has to pass through Layout.
 */
#include "web/fixed/TeleViewWnd.h"

#include "RvProxy/RvProxy.h"
#include "draw/ColorSet.h"
#include "frame/LinkTexts.h"
#include "pages/Doc.h"
#include "resources/texts/Frame.h"
#include "resources/texts/Web.h"
#include "ui/DC.h"
#include "ui/MessageBox.h"

static const RuntimeClass<CTeleViewWnd> record;

namespace
{
constexpr ControlId<CEdit> kNumber{6503};
constexpr ControlId<CScrollBar> kAcross{6505}, kDown{6506};
constexpr const char* kIndexPage = "9999.HK";
constexpr int kPageGroups = 7;
constexpr int kMargin = 4, kBarWidth = 16;
constexpr CSize kNumberSize{80, 24};
constexpr int kMostCells = 500; // in each direction, whatever a definition says

bool IsListed(const CString& symbol, const CString& group = {})
{
    for (const GroupInfo& each : RvGetSubGroup(kPageGroups, group)) {
        if (each.hasSubGroups) {
            // Only the call without a group goes down, so the search covers two levels and ends
            // there.
            if (group.empty() && IsListed(symbol, each.key)) return true;
        } else if (std::ranges::count(RvGetGroupSymbol(kPageGroups, each.key), symbol, &SymbolInfo::id) > 0) {
            return true;
        }
    }
    return false;
}

// A Chinese character takes two columns.
std::vector<CString> CutIntoRows(std::string_view text, CSize cells)
{
    std::vector<CString> rows;
    // The size of each row in bytes moves the text on to the next one. Text beyond the last row of
    // the grid is dropped, and a short text gives fewer rows.
    while (!text.empty() && std::ssize(rows) < cells.cy)
        text.remove_prefix(rows.emplace_back(MbCutAtLeast(text, cells.cx)).size());
    return rows;
}
} // namespace

CString NormalizePageNumber(const CString& typed)
{
    constexpr std::size_t kDigits = 4;
    const CString text = MakeUpper(Trim(typed));
    // " 5.hk " becomes "5.HK", then "5", and in the end "0005.HK". "12345" is too long and gives
    // an empty text.
    const CString number = text.ends_with(".HK") ? text.substr(0, text.rfind('.')) : text;
    if (text.empty() || number.size() > kDigits || (!number.empty() && !ReadDigits(number))) return {};
    return Format("%04d.HK", ToInt(number));
}

CTeleViewWnd::CTeleViewWnd()
{
    On(kAcross, WM_HSCROLL, &CTeleViewWnd::OnHScroll);
    On(kDown, WM_VSCROLL, &CTeleViewWnd::OnVScroll);
}

CTeleViewWnd::~CTeleViewWnd() = default;

bool CTeleViewWnd::OnCreate()
{
    constexpr int kLongestNumber = 8;
    if (!CFixViewWnd::OnCreate() || !number_.Create(*this, {.kind = ControlKind::Figures, .id = kNumber.value}))
        return false;
    number_.SetLimitText(kLongestNumber);
    return across_.Create(*this, kAcross.value) && down_.Create(*this, kDown.value);
}

// --- Which page

void CTeleViewWnd::InitialUpdate()
{
    const CString page = NormalizePageNumber(GetDocument()->GetLink().GetQuery());
    // A link without a usable number opens the index page.
    SetSymbol(page.empty() ? kIndexPage : page);
}

bool CTeleViewWnd::PreTranslateMessage(const Msg& msg)
{
    const auto* const pressed = msg.Get(WM_KEYDOWN);
    // Return is used up here for the number; other messages go on to the base class.
    if (!pressed || std::get<Key>(*pressed).code != VK_RETURN) return CFixViewWnd::PreTranslateMessage(msg);
    ApplyEnteredPage();
    return true;
}

void CTeleViewWnd::ApplyEnteredPage()
{
    const CString typed = Trim(number_.GetWindowText()), page = NormalizePageNumber(typed);
    number_.SelectAll();
    if (typed.empty() || page == GetSymbol()) return;
    // The index page is accepted without a look into the groups.
    if (page != kIndexPage && !IsListed(page)) return void(ShowMessage(this, text::BadPageNumber, MB_ICONEXCLAMATION));
    GetDocument()->FollowLink(Format("module://%s?%s", GetDocument()->GetLinkPath(), page), CkyDoc::History::Replace);
    // The bars go back before SetSymbol, because the Layout that it leads to takes its offsets
    // from them.
    across_.SetScrollPos(0);
    down_.SetScrollPos(0);
    SetSymbol(page);
}

void CTeleViewWnd::Refresh()
{
    const CStockKey* const key = GetStockKey();
    const std::optional<FixPageDefinition> definition = key ? ParsePageDefinition(*key) : std::nullopt;
    // A missing definition counts as text too, so the notices below are drawn in the grid.
    isText_ = !definition || definition->templateSet <= 0;
    // Without a usable size the former one stays, at first 80 by 23. A definition of 1000 columns
    // is cut to 500.
    if (definition && definition->columns > 0 && definition->rows > 0)
        cells_ = {std::min(definition->columns, kMostCells), std::min(definition->rows, kMostCells)};
    const CString text =
        definition ? key->GetFixPage(definition->page)->text : CString(key ? text::NoFixPage : text::ReadingFixPage);
    // A page with a template empties the rows, or OnPaint would still draw those of the page
    // before.
    rows_ = CutIntoRows(isText_ ? text : CString(), cells_);
    if (!isText_) CFixViewWnd::Refresh();
    Layout();
}

void CTeleViewWnd::ApplyStyle()
{
    // An earlier page may have left a body in the base class, which must not be loaded again while
    // text is shown. Text needs only the Layout and the repainting that Restyle does anyway.
    if (!isText_) CFixViewWnd::ApplyStyle();
}

// --- The screen

CFont CTeleViewWnd::GetGridFont() const { return CFont({.face = "Courier New", .height = -GetFontSize()}); }
CSize CTeleViewWnd::GetCell() const { return GetTextExtent(GetGridFont(), "0"); }

// In the middle, or with the bars that it needs.
void CTeleViewWnd::Layout()
{
    const CSize cell = GetCell(), client = GetClientRect().Size(), size{cells_.cx * cell.cx, cells_.cy * cell.cy};
    // Three margins in height: above the box, between box and grid, and below the grid.
    const CSize needed{size.cx + 2 * kMargin, size.cy + kNumberSize.cy + 3 * kMargin};
    // Each bar takes room from the other direction. If 600 by 500 is needed in a client area of
    // 610 by 400, the height calls for the bar at the side, which leaves 594 in width, and so the
    // lower bar is needed as well.
    const bool scrollsDown = needed.cy > client.cy - (needed.cx > client.cx ? kBarWidth : 0);
    const bool scrollsAcross = needed.cx > client.cx - (scrollsDown ? kBarWidth : 0);
    const CSize room{client.cx - (scrollsDown ? kBarWidth : 0), client.cy - (scrollsAcross ? kBarWidth : 0)};
    // Sets up one bar and returns where the content starts. With 300 needed and 400 seen it is
    // centered: 100 / 2 - 0 + 4 = 54. With 600 needed, 400 seen and position 50 it is shifted: 0 -
    // 50 + 4 = -46. The position is clamped to 0..200 in that case, also after the window has
    // grown.
    const auto place = [](CScrollBar& bar, const CRect& rect, int whole, int seen) {
        const int position = std::clamp(bar.GetScrollPos(), 0, std::max(whole - seen, 0));
        bar.SetScrollInfo({.most = whole - 1, .page = std::max(seen, 1), .position = position});
        bar.MoveWindow(rect);
        bar.ShowWindow(whole > seen);
        return std::max(seen - whole, 0) / 2 - position + kMargin;
    };
    const int left = place(across_, {0, room.cy, room.cx, client.cy}, needed.cx, room.cx);
    const int top = place(down_, {room.cx, 0, client.cx, room.cy}, needed.cy, room.cy);
    // The box ends at the right edge of the grid and scrolls along with it.
    numberRect_ = CRect{0, 0, kNumberSize.cx, kNumberSize.cy}.Offset({left + size.cx - kNumberSize.cx, top});
    grid_ = CRect{0, 0, size.cx, size.cy}.Offset({left, numberRect_.bottom + kMargin});
    number_.MoveWindow(numberRect_);
    GetHtmlCtrl().MoveWindow(grid_);
    GetHtmlCtrl().ShowWindow(!isText_);
    Invalidate();
}

void CTeleViewWnd::Scroll(CScrollBar& bar, int position)
{
    // The position may lie beyond either end, as after a turn of the wheel; Layout clamps it.
    bar.SetScrollPos(position);
    Layout();
}

bool CTeleViewWnd::OnMouseWheel(Keys, int steps, CPoint)
{
    // One step of the wheel moves by the height of one row, and a positive step goes up.
    Scroll(down_, down_.GetScrollPos() - steps * GetCell().cy);
    return true;
}

// Each character in its own column, whatever its width in the font.
void CTeleViewWnd::OnPaint()
{
    CPaintDC dc(*this);
    const CBkMode transparent(dc, TRANSPARENT);
    const CDCFontSelector font(dc, GetGridFont());
    dc.SetTextColor(GetColors().GetColor(color::Text));
    const CRect label{grid_.left, numberRect_.top, numberRect_.left - 2 * kMargin, numberRect_.bottom};
    dc.DrawText(CString(text::TextPages), label, DT_RIGHT | DT_VCENTER | DT_SINGLELINE);
    const CSize cell = GetCell();
    int top = grid_.top;
    for (std::string_view row : rows_) {
        for (int left = grid_.left; !row.empty();) {
            const CString character = MbCutAtLeast(row, 1);
            // A blank is not drawn but still takes its column. The place moves on by columns and
            // the text by bytes, which differ for Chinese characters.
            if (character != " ") dc.TextOut({left, top}, character);
            left += MbLength(character) * cell.cx;
            row.remove_prefix(character.size());
        }
        top += cell.cy;
    }
}
