/*
 * Draws the auction and cooling-off figures of a Hong Kong stock as titled blocks of labels and
 * values. kItems ties each field number to its label and its kind, and GetBlocks says where the
 * fields stand. The methods for label, text, colour and font each look their field up in kItems,
 * so they agree on how it is treated. DrawAll measures all the texts first and then lays out the
 * blocks from top to bottom until the area is full.
 */
#include "tick/hongkong/HKMarketRuleWnd.h"

#include "draw/ColorSet.h"
#include "draw/Formats.h"
#include "kyGraphic/DrawFunc.h"
#include "kyStock/StockKey.h"
#include "resources/texts/Hongkong.h"
#include "tick/views/Cells.h"
#include "tick/views/QuoteLayouts.h"
#include "ui/DC.h"

#include <algorithm>

namespace
{
const RuntimeClass<CHKMarketRuleWnd> record;

// The kind decides how a number is written, in which font, and whether it is coloured as a price.
enum class Kind { Price, Volume, Time, Side };
struct Item {
    int field;
    TextId label;
    Kind kind;
};
// A field used in GetBlocks needs an entry here, or it has neither label nor value.
constexpr Item kItems[] = {
    {520, text::ClosingReference, Kind::Price},
    {521, text::ClosingLowest, Kind::Price},
    {522, text::ClosingHighest, Kind::Price},
    {523, text::ClosingEquilibrium, Kind::Price},
    {524, text::ClosingVolume, Kind::Volume},
    {525, text::ClosingDifference, Kind::Volume},
    {526, text::ClosingSide, Kind::Side},
    {527, text::CoolingStart, Kind::Time},
    {528, text::CoolingEnd, Kind::Time},
    {529, text::CoolingReference, Kind::Price},
    {530, text::CoolingLowest, Kind::Price},
    {531, text::CoolingHighest, Kind::Price},
    {935, text::AuctionLimitsReference, Kind::Price},
    {936, text::AuctionLowest, Kind::Price},
    {937, text::AuctionHighest, Kind::Price},
    {938, text::AuctionPrice, Kind::Price},
    {939, text::AuctionVolume, Kind::Volume},
    {940, text::AuctionDifference, Kind::Volume},
    {941, text::AuctionSide, Kind::Side},
};

// Gives null for a field that isn't listed, so the callers test the result before using it.
const Item* FindItem(int field)
{
    const Item* const item = std::ranges::find(kItems, field, &Item::field);
    return item == std::end(kItems) ? nullptr : item;
}

struct Block {
    TextId title;
    std::vector<FieldRow> rows;
};
const std::vector<Block>& GetBlocks()
{
    // A row names its left and right field; 0 leaves the right half empty.
    static const std::vector<Block> blocks = {
        {text::PreOpeningSession, {{935, 938}, {937, 939}, {936, 0}, {940, 0}, {941, 0}}},
        {text::CoolingPeriod, {{529, 527}, {531, 528}, {530, 0}}},
        {text::ClosingSession, {{520, 523}, {522, 524}, {521, 0}, {525, 0}, {526, 0}}},
    };
    return blocks;
}

CString WriteSide(int side)
{
    // The side arrives as a character code in an int; any other code is shown as no text.
    switch (side) {
    case 'B': return text::BuyersPrevail;
    case 'N': return text::SidesAreEven;
    case 'S': return text::SellersPrevail;
    default: return kNoText;
    }
}
} // namespace

CString CHKMarketRuleWnd::GetFieldLabel(int field) const
{
    const Item* const item = GetCurrentStockAttr() ? FindItem(field) : nullptr;
    return item ? CString(item->label) : CString();
}

int CHKMarketRuleWnd::GetFieldValueText(int field, CString& text) const
{
    const CStockKey* const key = GetCurrentStockAttr();
    const Item* const item = key ? FindItem(field) : nullptr;
    // Set first, so that the early return below leaves a proper text behind too.
    text = kNoText;
    // item is null whenever key is, so a value other than kNoInt proves that both can be used
    // below.
    const int value = item ? key->GetField(field) : kNoInt;
    if (value == kNoInt) return kNoInt;
    switch (item->kind) {
    // A price of 0 means that there is none. The text says so, but 0 is still returned, and
    // GetFieldColor then leaves it uncoloured.
    case Kind::Price: text = value == 0 ? CString(kNoText) : key->GetPriceString(value); break;
    case Kind::Volume: text = FormatFieldValue(*key, field::Volume, value); break;
    case Kind::Time: text = FormatTime(value); break;
    case Kind::Side: text = WriteSide(value); break;
    }
    return value;
}

COLORREF CHKMarketRuleWnd::GetFieldColor(int field, int value) const
{
    const Item* const item = FindItem(field);
    const bool isPrice = item && item->kind == Kind::Price && value > 0;
    // A positive price needs a current symbol, which is dereferenced here without a test.
    return isPrice ? GetTradeColor(GetColorSet(), *GetCurrentStockAttr(), value) : GetColor(tickcolor::Flat);
}

void CHKMarketRuleWnd::DrawShownValue(CDC& dc, const CRect& cell, int field, const QuoteValue& shown) const
{
    const Item* const item = FindItem(field);
    const bool isWords = item && item->kind == Kind::Side;
    // Sides are words, so they take the text font instead of the one for digits.
    DrawCellText(dc, GetModeFont(isWords ? FontKind::Text : FontKind::Digits), shown.text, cell, shown.color, DT_RIGHT);
}

// A block has a boxed title above its rows; the right half of a row is left out where it has no room.
void CHKMarketRuleWnd::DrawAll(CDC& dc, const CRect& area, CStockKey& key)
{
    constexpr int kGap = 5;
    constexpr int kBorder = 395;
    if (key.GetExchID() != kExchHK || key.GetSymbolType() != kTypeOtherStock)
        return DrawNotice(dc, text::NoMarketRules);

    // Starts with the words for a side in the text font, because the loop below measures values in
    // the digits font.
    int label = 0, value = GetTextWidth(FontKind::Text, CString(text::SidesAreEven));
    CString text;
    // Measures the fields of all blocks, so that the columns line up from one block to the next.
    for (const Item& item : kItems) {
        GetFieldValueText(item.field, text);
        label = std::max(label, GetTextWidth(FontKind::Text, GetFieldLabel(item.field)));
        value = std::max(value, GetTextWidth(FontKind::Digits, text));
    }
    // A full row has three gaps: inside each half and between the halves. With a width of 500,
    // labels of 100 and values of 70, each is (500 - 340) / 3 = 53. At a width of 300 the result
    // would be negative and kGap is used.
    const int gap = std::max((area.Width() - 2 * (label + value)) / 3, kGap), height = GetRowHeight();
    int top = area.top;
    for (const Block& block : GetBlocks()) {
        const CString title(block.title);
        const CRect box{
            area.left, top + kGap, area.left + GetTextWidth(FontKind::Text, title) + 3 * kGap, top + 2 * kGap + height};
        // Everything further lies lower still, so drawing ends here instead of going on to the
        // next block.
        if (box.bottom > area.bottom) return;
        DrawCellText(dc, GetModeFont(FontKind::Text), title, box, GetColor(color::Text), DT_CENTER);
        CDrawFunc::DrawChartBorder(dc, box, GetColor(kBorder));
        top = box.bottom + kGap;
        for (const FieldRow& row : block.rows) {
            if (top + height > area.bottom) return;
            int left = area.left;
            for (const int field : {row.left, row.right}) {
                const CRect name{left, top, left + label, top + height};
                const CRect figure{name.right + gap, top, name.right + gap + value, top + height};
                // Moves on to the right half, which has the same widths as the left one.
                left = figure.right + gap;
                // At a width of 300 in the example above, the right half would end at 355 and is
                // left out, while the left one ends at 175 and is drawn.
                if (field == 0 || figure.right > area.right + 1) continue;
                DrawFieldLabel(dc, name, field, 0);
                DrawFieldValue(dc, figure, field);
            }
            top += height;
        }
        top += kGap;
    }
}
