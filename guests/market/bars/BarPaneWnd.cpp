/*
 * Shows the chosen ratio bars of several markets and repaints them as news comes in. Subscribe
 * builds the list of bars from the settings, asks the pool for the data of their markets, takes a
 * first reading and ends with Layout. News goes through the pool first, then the bars it concerns
 * are read again, and those that changed are repainted. Layout fills the rectangles that both
 * drawing and the tooltip test rely on, so it has to follow a change of the list. The menu works
 * on places in barIDs, changes the settings and subscribes anew.
 */
#include "market/bars/BarPaneWnd.h"

#include "draw/ColorSet.h"
#include "resources/commands/Market.h"
#include "resources/menus/Statistics.h"
#include "resources/texts/Market.h"
#include "ui/DC.h"
#include "ui/Menu.h"
#include "ui/ToolTip.h"

#include <set>

namespace
{
const RuntimeClass<CBarPaneWnd> record;

constexpr int kGap = 2;
} // namespace

CBarPaneWnd::CBarPaneWnd() : COverviewPaneWnd(menu::RatioBarPane)
{
    // The number a command carries is a place in barIDs, not a kind; CompleteMenu numbers its
    // items the same way.
    On(cmd::ToggleRatioBar, &CBarPaneWnd::ToggleBar).Checked(&CBarPaneWnd::HasBar);
}

// The cast is unchecked: the mode data of this pane must be a CBarModeData. The reference is to
// the settings themselves, so ToggleBar writes straight into them.
CBarModeData& CBarPaneWnd::GetBarModeData() const { return static_cast<CBarModeData&>(*GetCurrentModeData()); }

// --- What it shows

// In the order in which the customer has them to choose from.
void CBarPaneWnd::Subscribe()
{
    const CBarModeData& settings = GetBarModeData();
    bars_.clear();
    for (const unsigned id : settings.barIDs) {
        const int kind = static_cast<int>(id);
        // Kinds that are not in the table must be dropped here, because GetRatioMeasure uses the
        // result of FindRatioBarKind without a test for null. Layout, drawing and tips all count
        // on bars_ holding known kinds.
        if (std::ranges::count(settings.selectIDs, id) && FindRatioBarKind(kind)) bars_.push_back({.kind = kind});
    }
    for (Bar& bar : bars_) {
        const char* const market = GetRatioMarket(bar.kind).symbol;
        // Bars of one market share one key, so it is added for the first of them and found for the
        // others. If it can't be added, the bar keeps its zero reading and still gets its place in
        // the layout.
        if (!pool_.GetPoolStockKey(market) && !pool_.AddPoolStockKey(market)) continue;
        pool_.GetPoolStockKey(market)->UpdateQuote();
        pool_.GetPoolStockKey(market)->UpdateTick(GetRatioSeries(bar.kind));
        // Read at once, so that data the key already has shows without waiting for news.
        ReadBar(bar);
    }
    Layout();
}

void CBarPaneWnd::Unsubscribe() { pool_.ClearPoolStockKey(); }

void CBarPaneWnd::ReadBar(Bar& bar) const
{
    bar.reading = ReadRatioBar(pool_.GetPoolStockKey(GetRatioMarket(bar.kind).symbol), bar.kind);
}

void CBarPaneWnd::OnNews(const RvNotify& notify)
{
    // The pool has to take the news in first, since ReadBar reads from its keys.
    if (!pool_.DoRvSDataNotify(notify)) return;
    if (notify.code == RvCode::ExchSymbolChange) return Resubscribe();
    for (Bar& bar : bars_) {
        const CStockKey* const key = pool_.GetPoolStockKey(GetRatioMarket(bar.kind).symbol);
        // News must be of the bar's own market. Sunrise then concerns a bar whatever its series;
        // other news counts only if it is of the series the bar is made of.
        const bool isConcerned = key && key->IsMyID(notify.GetSymbol()) &&
                                 (notify.code == RvCode::Sunrise || notify.ConcernsKind(GetRatioSeries(bar.kind)));
        if (!isConcerned) continue;
        const RatioReading before = std::exchange(bar.reading, {});
        ReadBar(bar);
        // The comparison includes the time, so a new time with the same figures repaints too. The
        // title and the marks at the sides do not depend on the reading, hence the bar's own
        // rectangle is enough.
        if (bar.reading != before) InvalidateOrDefer(bar.bar);
    }
}

// The last one stays.
void CBarPaneWnd::ToggleBar(int place)
{
    CBarModeData& settings = GetBarModeData();
    if (place >= std::ssize(settings.barIDs)) return;
    const unsigned kind = settings.barIDs[place];
    // With kinds 1 and 2 chosen, toggling 1 leaves 2; toggling 2 after that returns before the
    // page is marked as modified. A kind added at the end of selectIDs still appears where barIDs
    // has it.
    if (!HasBar(place)) settings.selectIDs.push_back(kind);
    else if (settings.selectIDs.size() > 1) std::erase(settings.selectIDs, kind);
    else return;
    SetPageModified(PageChange::Content);
    Resubscribe();
}

bool CBarPaneWnd::HasBar(int place) const
{
    const CBarModeData& settings = GetBarModeData();
    // The test of the place comes first and keeps the index from running past the end when a
    // command has no bar behind it.
    return place < std::ssize(settings.barIDs) && std::ranges::count(settings.selectIDs, settings.barIDs[place]) > 0;
}

void CBarPaneWnd::CompleteMenu(CMenu& menu)
{
    CMenu bars;
    const std::vector<unsigned>& offered = GetBarModeData().barIDs;
    for (int place = 0; place < std::ssize(offered); ++place) {
        // Unknown kinds get no item but still use up their place. With barIDs {1, 999, 3} the
        // items carry places 0 and 2, which ToggleBar can use as indexes directly.
        if (const int kind = static_cast<int>(offered[place]); FindRatioBarKind(kind))
            bars.Append(GetRatioBarTitle(kind), CommandId{cmd::ToggleRatioBar.first + place});
    }
    if (bars.IsEmpty()) return;
    // The submenu becomes the second item, so the menu must already hold at least one.
    menu.GetItems().insert(menu.GetItems().begin() + 1,
                           CMenu::Item{.caption = text::RatioBars, .popup = std::move(bars)});
}

// --- How it looks

// Titles stand beside the bars, or above them where the room is narrow.
void CBarPaneWnd::Layout()
{
    constexpr int kLettersOfBar = 22;
    const CFontRef& font = GetFontRef(FontKind::Text);
    const int height = font.GetHeight(), letter = font.GetTextExtent("國").cx, width = GetClientRect().right;
    // The widest title counts for all bars, so that they start at the same left edge and can be
    // compared by eye.
    int titleWidth = 0;
    for (const Bar& bar : bars_)
        titleWidth = std::max(titleWidth, MbLength(GetRatioBarTitle(bar.kind)) * font.GetChineseWidth());
    // With letters 16 wide and a widest title of 128, the limit is 22 * 16 + 128 = 480: at a width
    // of 480 titles stand beside the bars, at 479 above them.
    const bool isAbove = kLettersOfBar * font.GetChineseWidth() + titleWidth > width;

    int top = kGap;
    for (Bar& bar : bars_) {
        // DrawRatioBar writes the marks of the two sides outside the bar, so a letter and a gap
        // stay free at the right, and likewise at the left.
        const int right = width - letter - kGap;
        if (!GetBarModeData().showTitle) {
            // The empty rectangle is what tells DrawBody to draw no title.
            bar.title = {};
            bar.bar = {letter + kGap, top, right, top + height};
            top += height + 2 * kGap;
        } else if (isAbove) {
            bar.title = {0, top, width, top + height};
            // With a height of 16 and top at 2, the title takes 2 to 18, the bar 20 to 34, and the
            // next title starts at 38.
            bar.bar = {letter + kGap, top + height + kGap, right, top + 2 * height};
            top += 2 * (height + kGap);
        } else {
            bar.title = {kGap, top, kGap + titleWidth, top + height};
            // The left mark starts a letter and a gap before the bar. With letters 16 wide that is
            // titleWidth + 8, which leaves 6 pixels after the title's end at titleWidth + 2.
            bar.bar = {titleWidth + 3 * letter / 2 + kGap, top, right, top + height};
            top += height + 2 * kGap;
        }
    }
    Invalidate();
}

void CBarPaneWnd::DrawBody(CDC& dc)
{
    const CFontRef& font = GetFontRef(FontKind::Text);
    for (const Bar& bar : bars_) {
        // The full width of the pane is tested, as the marks lie outside bar.bar and would be
        // missed if only their strip needed painting.
        if (!dc.RectVisible(Unite(bar.title, {0, bar.bar.top, GetClientRect().right, bar.bar.bottom}))) continue;
        if (!bar.title.IsEmpty()) {
            const CDCFontSelector selected(dc, font.GetFont());
            const CBkMode transparent(dc, TRANSPARENT);
            const CColorText ink(dc, GetRightsColor(GetRatioMarket(bar.kind).symbol));
            // A title that starts higher than its bar is the one above it and is centred; beside
            // the bar both tops are equal.
            const unsigned place = bar.title.top < bar.bar.top ? DT_CENTER : DT_LEFT;
            dc.DrawText(GetRatioBarTitle(bar.kind), bar.title, place | DT_SINGLELINE | DT_VCENTER | DT_NOPREFIX);
        }
        DrawRatioBar(dc, GetColors(), font, bar.bar, bar.kind, bar.reading);
    }
}

std::optional<ToolTip> CBarPaneWnd::OnToolHitTest(CPoint at)
{
    // Only the bar itself answers, not its title or marks.
    const auto bar = std::ranges::find_if(bars_, [at](const Bar& each) { return each.bar.Contains(at); });
    if (bar == bars_.end()) return {};
    return ToolTip{bar->bar, FormatRatioTip(bar->kind, bar->reading)};
}
