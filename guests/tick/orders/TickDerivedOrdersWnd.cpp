/*
 * Paints four figures of the current future side by side, each a right-aligned title above its
 * value. A paint takes two passes: the first reads the values and measures their texts, because
 * the gap between columns depends on all the widths together, and the second draws them from left
 * to right. Nothing is kept between paints, and a symbol that is not a future leaves the view
 * without content.
 */
#include "tick/orders/TickDerivedOrdersWnd.h"

#include "draw/ColorSet.h"
#include "draw/Formats.h"
#include "kyStock/StockKey.h"
#include "resources/texts/Dayviews.h"
#include "tick/views/Cells.h"
#include "ui/DC.h"

#include <algorithm>
#include <numeric>

namespace
{
const RuntimeClass<CTickDerivedOrdersWnd> record;

struct Column {
    IntField field;
    TextId title;
    bool isPrice;
};
// The order here is the order on screen: the two prices meet in the middle with their volumes
// outside.
constexpr Column kColumns[] = {{field::DerivedBidVolume, text::DerivedBidVolumeColumn, false},
                               {field::DerivedBidPrice, text::DerivedBidPriceColumn, true},
                               {field::DerivedAskPrice, text::DerivedAskPriceColumn, true},
                               {field::DerivedAskVolume, text::DerivedAskVolumeColumn, false}};
} // namespace

void CTickDerivedOrdersWnd::OnPaintDraw(CDC& dc)
{
    constexpr int kLeastGap = 10, kMostGap = 70, kSmaller = -1;
    const CStockKey* const key = GetCurrentStockAttr();
    if (!key || key->GetSymbolType() != kTypeFuture) return;

    std::vector<QuoteValue> values;
    std::vector<int> widths;
    for (const auto& [field, title, isPrice] : kColumns) {
        QuoteValue& shown =
            values.emplace_back(QuoteValue{.value = key->GetField(field), .color = GetColor(color::Even)});
        // Zero and kNoInt both leave the text empty, so the width of such a column comes from its
        // title.
        if (shown.value != 0 && shown.value != kNoInt) {
            shown.text = isPrice ? key->GetPriceString(shown.value) : FormatFieldValue(*key, field, shown.value);
            if (isPrice) shown.color = GetTradeColor(GetColorSet(), *key, shown.value);
        }
        widths.push_back(std::max(GetTextWidth(FontKind::Text, CString(title)),
                                  GetTextWidth(FontKind::Digits, shown.text, kSmaller)));
    }
    const CRect room = GetClientRect().Inflate(-2, -1);
    const int count = static_cast<int>(widths.size());
    const int spare = room.Width() - std::accumulate(widths.begin(), widths.end(), 0);
    // With 160 spare pixels the three gaps are 53 each; with 300 they stop at 70, and the 90 left
    // over put the first column 45 further right. Where the columns need more than the room, spare
    // is negative and the gap stays at 10.
    const int gap = std::clamp(spare / (count - 1), kLeastGap, kMostGap);
    int left = room.left + std::max(spare - (count - 1) * gap, 0) / 2;
    for (int column = 0; column < count; left += widths[column++] + gap) {
        const CRect title{left, room.top, std::min(left + widths[column], room.right), room.top + GetRowHeight()};
        const CRect cell = title.Offset({0, title.Height()});
        const auto& [field, name, isPrice] = kColumns[column];
        DrawCellText(dc, GetModeFont(FontKind::Text), CString(name), title, GetColor(color::ListTitle), DT_RIGHT);
        DrawValueCell(dc,
                      GetColorSet(),
                      GetModeFont(FontKind::Digits, kSmaller),
                      *key,
                      isPrice ? field::Price : field,
                      cell,
                      values[column],
                      Marks::None);
    }
}
