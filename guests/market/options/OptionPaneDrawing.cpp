// What an option chain draws itself: the quotes above it, the titles of both sides, and the strikes between them.
#include "market/options/OptionPaneWnd.h"

#include "draw/ColorSet.h"
#include "draw/Marks.h"
#include "resources/texts/Options.h"
#include "resources/texts/Quotes.h"
#include "services/Standstill.h"
#include "symbols/MarketTables.h"
#include "ui/DC.h"

namespace
{
// DT_VCENTER works only together with DT_SINGLELINE, and DT_NOPREFIX keeps an ampersand in a name
// from turning into an underline.
constexpr unsigned kLine = DT_SINGLELINE | DT_VCENTER | DT_NOPREFIX | DT_END_ELLIPSIS;
constexpr unsigned kCentred = kLine | DT_CENTER;

void DrawIn(CDC& dc, COLORREF ink, const CString& text, const CRect& rect, unsigned flags)
{
    const CColorText color(dc, ink);
    dc.DrawText(text, rect, flags);
}
} // namespace

// Paints from the general to the special: the strip in any case, then either a notice, the titles
// of the spreads, or the titles with the strikes between them.
void COptionPaneWnd::DrawBody(CDC& dc)
{
    if (!IsReady()) return;
    const CBkMode transparent(dc, TRANSPARENT);
    const CDCFontSelector font(dc, fonts_.GetFont(FontKind::Text).GetFont());
    const COLORREF ink = GetColors().GetColor(color::Text);
    strip_->Draw(dc, GetColors());
    if (chain_.IsEmpty()) { // also as long as the market has not told its products
        // A product that is known but has no series gets a plain statement; one that cannot be
        // found yet gets the text for waiting.
        const bool isKnown = FindOptionProductByName(product_).has_value();
        const CString notice = isKnown ? CString(text::NoOptionSeries) : GetWaitingText(text::Loading);
        return DrawIn(dc, ink, notice, GetClientRect(), kCentred);
    }
    // Set only once there is a chain to draw; a notice in its place does not count as seen.
    isSeen_ = true;
    if (GetOptionModeData().GetView() == View::Spreads) return DrawSpreadHeader(dc);
    DrawHeader(dc);
    DrawStrikes(dc);
    if (!places_.separator.IsEmpty()) dc.FillSolidRect(places_.separator, GetColors().GetColor(color::InactiveBorder));
}

// The titles of both sides. Their rows go on beside grids that are narrower than their room.
void COptionPaneWnd::DrawHeader(CDC& dc) const
{
    const CColorSet& colors = GetColors();
    const CRect& header = places_.header;
    const COLORREF ink = colors.GetColor(color::HeaderText);
    for (const bool isCall : {true, false}) {
        const CRect& side = isCall ? places_.calls : places_.puts;
        // A side that the view does not show has an empty rectangle.
        if (side.IsEmpty()) continue;
        const CRect title{side.left, header.top, side.right, header.bottom};
        dc.FillSolidRect(title, colors.GetColor(color::OptionTitleGround));
        const CString name = isCall ? CString(text::CallOption) + CString(text::CallWord)
                                    : CString(text::PutOption) + CString(text::PutWord);
        // The ground is filled in each view, but the name is written only where both sides stand
        // next to each other.
        if (GetOptionModeData().GetView() == View::TForm) DrawIn(dc, ink, name, title, kCentred);

        const COptionGridWnd& grid = GetGrid(isCall);
        dc.FillSolidRect({side.left, side.top, side.right, side.top + grid.GetHeaderHeight()},
                         colors.GetColor(color::HeaderGround));
        for (int line = 0; HasOptionLine(line); ++line) {
            // The grid counts from its own top, so its rows are moved down by the top of the side.
            // Left and right come from the side instead, which lets the stripes reach past a
            // narrow grid.
            const CRect row = grid.GetRowRect(line).Offset({0, side.top});
            if (grid.GetRowRect(line).IsEmpty()) break;
            dc.FillSolidRect({side.left, row.top, side.right, row.bottom}, GetOptionRowGround(colors, line));
        }
    }
    // The days left belong to one month, so they have no place in a chain by strike, whose rows
    // are of different months.
    if (GetOptionModeData().IsByStrike() || daysLeft_ <= 0) return;
    const CRect days{places_.strikes.left,
                     places_.strikes.top,
                     places_.strikes.right,
                     places_.strikes.top + GetLeadingGrid().GetHeaderHeight()};
    dc.FillSolidRect(days, colors.GetColor(color::OptionTitleGround));
    DrawIn(dc, ink, Format(text::DaysLeft, daysLeft_), days, kCentred);
}

void COptionPaneWnd::DrawSpreadHeader(CDC& dc) const
{
    const CColorSet& colors = GetColors();
    dc.FillSolidRect(places_.header, colors.GetColor(color::HeaderGround));
    const COLORREF ink = colors.GetColor(color::HeaderText);
    const auto draw = [&](int first, int last, TextId title) {
        // The spread grid gives the rectangle in its own coordinates, and the left edge of the
        // header shifts it into those of the pane. Where no column of the leg is in view, its
        // title is left out.
        const CRect columns = spreadGrid_->GetGroupRect(first, last).Offset({places_.header.left, 0});
        if (!columns.IsEmpty())
            DrawIn(dc, ink, title, {columns.left, places_.header.top, columns.right, places_.header.bottom}, kCentred);
    };
    draw(spread::BoughtAsk, spread::BoughtVolume, text::BoughtLeg);
    draw(spread::SoldBid, spread::SoldVolume, text::SoldLeg);
}

// --- Between both sides: the strikes, the months, or the names of the fields

void COptionPaneWnd::DrawStrikes(CDC& dc) const
{
    const CColorSet& colors = GetColors();
    const COptionModeData& settings = GetOptionModeData();
    // Replaces the text font that DrawBody selected, as strikes are set in the font for digits;
    // names of fields keep the one for text.
    const CDCFontSelector font(dc,
                               fonts_.GetFont(settings.IsOnItsSide() ? FontKind::Text : FontKind::Digits).GetFont());
    for (int line = 0; HasOptionLine(line); ++line) {
        const CRect cell = GetStrikeRect(line);
        if (cell.IsEmpty()) return;
        // Goes on rather than stops, since a later cell may lie in the part that needs painting.
        if (!dc.RectVisible(cell)) continue;
        const int row = view_.GetTop() + line;
        dc.FillSolidRect(cell, colors.GetColor(line % 2 == 0 ? color::EvenStrike : color::OddStrike));
        if (settings.IsOnItsSide()) {
            // Here the row counts fields, so it must not be used as an index into GetRows().
            DrawIn(dc, colors.GetColor(color::Text), GetColumnTitle(table_->GetFields(false)[row]), cell, kCentred);
            continue;
        }
        const CString& text = settings.IsByStrike() ? GetRows()[row].label : GetRows()[row].strike;
        const color::Slot ink = row == GetAtTheMoneyRow() ? color::AtTheMoneyStrike : color::Text;
        DrawIn(dc, colors.GetColor(ink), text, cell, kCentred);
        DrawRowMarks(dc, cell, GetRows()[row]);
    }
    // Drawn after the cells, whose ground would otherwise cover the frame. It lies one pixel
    // inside the button.
    if (!hotButton_.IsEmpty())
        dc.Draw3dRect(
            hotButton_.Inflate(-1, -1), colors.GetColor(color::HeaderLight), colors.GetColor(color::HeaderShadow));
}

// They point at the side whose series they stand for.
void COptionPaneWnd::DrawRowMarks(CDC& dc, const CRect& strike, const OptionRow& row) const
{
    const COLORREF ink = GetColors().GetColor(color::Text);
    for (const bool isCall : {true, false}) {
        const CRect mark = GetMarkRect(strike, isCall);
        // A strike may lack its call or its put, and then has no mark on that side.
        if (mark.IsEmpty() || row.GetSymbol(isCall).empty()) continue;
        const CPoint middle = mark.CenterPoint();
        const int reach = std::max(mark.Height() / 5, 2);
        const int way = isCall && GetOptionModeData().GetView() == View::TForm ? -1 : 1;
        // The triangle is built from upright lines that get shorter towards the tip. A mark 20
        // high has a reach of 4: step 0 stands 2 pixels behind the middle and is 9 high, step 4 is
        // 2 pixels ahead of it and 1 high.
        for (int step = 0; step <= reach; ++step) {
            const int x = middle.x + way * (step - reach / 2);
            dc.FillSolidRect({x, middle.y - (reach - step), x + 1, middle.y + (reach - step) + 1}, ink);
        }
    }
}

CRect COptionPaneWnd::GetMarkRect(const CRect& strike, bool isCall) const
{
    const View view = GetOptionModeData().GetView();
    // Square as long as there is room, but never more than a quarter of the cell: 120 by 18 gives
    // 18, and 60 by 18 gives 15, which leaves the strike legible.
    const int width = std::min(strike.Height(), strike.Width() / 4);
    if (strike.IsEmpty() || view == (isCall ? View::Puts : View::Calls)) return {};
    // Only the T form has calls to the left of the strikes. A single side has its mark at the
    // right end, whichever side it is.
    if (isCall && view == View::TForm) return {strike.left, strike.top, strike.left + width, strike.bottom};
    return {strike.right - width, strike.top, strike.right, strike.bottom};
}
