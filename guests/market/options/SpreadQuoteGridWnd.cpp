/*
 * Gives the spread table its titles and column widths, and finds the area that a run of its
 * headers covers.
 */
#include "market/options/SpreadQuoteGridWnd.h"

#include "draw/Fonts.h"
#include "resources/texts/Options.h"

void CSpreadQuoteGridWnd::DefineColumns(const CModeFontSet& fonts, const std::vector<int>& widths)
{
    struct Column {
        TextId title;
        int width; // in Chinese characters
    };
    // In the order of spread::Column, whose numbers are the places of the columns.
    const std::array<Column, spread::kColumnCount> columns = {{
        {text::MostLoss, 6},
        {text::MostProfit, 6},
        {text::RewardByRisk, 7},
        {text::BreakEven, 7},
        {text::ClosingPrice, 5},
        {text::SpreadPrice, 5},
        {text::LegAsk, 5},
        {text::LegVolume, 5},
        {text::LegStrike, 5},
        {text::LegStrike, 5},
        {text::LegBid, 5},
        {text::LegVolume, 5},
    }};
    const CFontRef& font = fonts.GetFont(FontKind::Text);
    const int character = 2 * font.GetChineseWidth();
    std::vector<CString> titles;
    std::vector<int> natural;
    for (const auto& [title, width] : columns) {
        titles.push_back(title);
        natural.push_back(std::max(MeasureHeaderCell(font.GetTextExtent(titles.back()).cx), width * character));
    }
    // Given widths count only if there is one for each column; eleven of them for twelve columns
    // are dropped as a whole.
    SetGridColumns(titles, widths.size() == natural.size() ? widths : natural);
}

CRect CSpreadQuoteGridWnd::GetGroupRect(int first, int last) const
{
    CRect all;
    for (int column = first; column <= last; ++column) {
        const CRect cell = GetHeaderCellRect(column);
        // A column out of view has no rectangle; taking its right edge would spoil the area.
        if (cell.IsEmpty()) continue;
        // The first visible cell sets left, top and bottom. Later ones only move the right edge,
        // which relies on columns running from left to right.
        if (all.IsEmpty()) all = cell;
        all.right = cell.right;
    }
    return all;
}
