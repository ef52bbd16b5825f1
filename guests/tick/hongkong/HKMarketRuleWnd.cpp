/*
 * Lists the figures of three special sessions in blocks of two columns. One table, kItems, gives
 * each field its label and its kind, and the kind decides how a value is written, in which font
 * and in which colour. GetBlocks holds the arrangement alone. DrawAll first measures the labels
 * and values of the whole table, then places the blocks from the top down until the height is used
 * up; the text, font and colour of each value come from the overrides above it.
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

enum class Kind { Price, Volume, Time, Side };
struct Item {
    int field;
    TextId label;
    Kind kind;
};
// A field that stands in a block needs an entry here too; without one its label is empty and its
// value is kNoText.
constexpr Item kItems[] = {
    {field::ClosingReference, text::ClosingReference, Kind::Price},
    {field::ClosingLowest, text::ClosingLowest, Kind::Price},
    {field::ClosingHighest, text::ClosingHighest, Kind::Price},
    {field::ClosingPrice, text::ClosingEquilibrium, Kind::Price},
    {field::ClosingVolume, text::ClosingVolume, Kind::Volume},
    {field::ClosingDifference, text::ClosingDifference, Kind::Volume},
    {field::ClosingSide, text::ClosingSide, Kind::Side},
    {field::CoolingStart, text::CoolingStart, Kind::Time},
    {field::CoolingEnd, text::CoolingEnd, Kind::Time},
    {field::CoolingReference, text::CoolingReference, Kind::Price},
    {field::CoolingLowest, text::CoolingLowest, Kind::Price},
    {field::CoolingHighest, text::CoolingHighest, Kind::Price},
    {field::OpeningReference, text::AuctionLimitsReference, Kind::Price},
    {field::OpeningLowest, text::AuctionLowest, Kind::Price},
    {field::OpeningHighest, text::AuctionHighest, Kind::Price},
    {field::OpeningPrice, text::AuctionPrice, Kind::Price},
    {field::OpeningVolume, text::AuctionVolume, Kind::Volume},
    {field::OpeningDifference, text::AuctionDifference, Kind::Volume},
    {field::OpeningSide, text::AuctionSide, Kind::Side},
};

// Null for a field outside the table. The pointer stays valid, as the table is constant.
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
    // A 0 on the right marks a row with only a left half; DrawAll skips it.
    static const std::vector<Block> blocks = {
        {text::PreOpeningSession,
         {{field::OpeningReference, field::OpeningPrice},
          {field::OpeningHighest, field::OpeningVolume},
          {field::OpeningLowest, 0},
          {field::OpeningDifference, 0},
          {field::OpeningSide, 0}}},
        {text::CoolingPeriod,
         {{field::CoolingReference, field::CoolingStart},
          {field::CoolingHighest, field::CoolingEnd},
          {field::CoolingLowest, 0}}},
        {text::ClosingSession,
         {{field::ClosingReference, field::ClosingPrice},
          {field::ClosingHighest, field::ClosingVolume},
          {field::ClosingLowest, 0},
          {field::ClosingDifference, 0},
          {field::ClosingSide, 0}}},
    };
    return blocks;
}

CString WriteSide(int side)
{
    switch (side) {
    case 'B': return text::BuyersPrevail;
    case 'N': return text::SidesAreEven;
    case 'S': return text::SellersPrevail;
    // Other codes, 0 among them, are shown as no value.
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
    // Set before the early return, so that the caller's text never keeps the value of another
    // field.
    text = kNoText;
    const int value = item ? key->GetField(field) : kNoInt;
    // Without a symbol or an entry the value is kNoInt, so past this line both key and item are
    // there.
    if (value == kNoInt) return kNoInt;
    switch (item->kind) {
    // A price of 0 is written as no value, though 0 is still what the method returns.
    case Kind::Price: text = value == 0 ? CString(kNoText) : key->GetPriceString(value); break;
    // The differences too are written in the manner of the volume field.
    case Kind::Volume: text = FormatFieldValue(*key, field::Volume, value); break;
    case Kind::Time: text = FormatTime(value); break;
    case Kind::Side: text = WriteSide(value); break;
    }
    return value;
}

COLORREF CHKMarketRuleWnd::GetFieldColor(int field, int value) const
{
    const Item* const item = FindItem(field);
    // Only a price above 0 is coloured by trade; volumes, times, sides and a price of 0 keep the
    // even colour.
    const bool isPrice = item && item->kind == Kind::Price && value > 0;
    return isPrice ? GetTradeColor(GetColorSet(), *GetCurrentStockAttr(), value) : GetColor(color::Even);
}

void CHKMarketRuleWnd::DrawShownValue(CDC& dc, const CRect& cell, int field, const QuoteValue& shown) const
{
    const Item* const item = FindItem(field);
    // The side is the one value written in words, so it takes the text font instead of the digits.
    const bool isWords = item && item->kind == Kind::Side;
    DrawCellText(dc, GetModeFont(isWords ? FontKind::Text : FontKind::Digits), shown.text, cell, shown.color, DT_RIGHT);
}

// A block has a boxed title above its rows; the right half of a row is left out where it has no room.
void CHKMarketRuleWnd::DrawAll(CDC& dc, const CRect& area, CStockKey& key)
{
    constexpr int kGap = 5;
    // Any other market or symbol type gets a notice instead of empty blocks.
    if (key.GetExchID() != kExchHK || key.GetSymbolType() != kTypeOtherStock)
        return DrawNotice(dc, text::NoMarketRules);

    // The loop below measures values in the digits font, but a side is drawn in the text font;
    // starting from one of its wordings keeps room for it.
    int label = 0, value = GetTextWidth(FontKind::Text, CString(text::SidesAreEven));
    CString text;
    for (const Item& item : kItems) {
        GetFieldValueText(item.field, text);
        label = std::max(label, GetTextWidth(FontKind::Text, GetFieldLabel(item.field)));
        value = std::max(value, GetTextWidth(FontKind::Digits, text));
    }
    // A full row is label, value, label, value with three gaps between them. At a width of 400,
    // labels of 90 and values of 60 leave 100, so each gap is 33; at 300 nothing is left and kGap
    // holds.
    const int gap = std::max((area.Width() - 2 * (label + value)) / 3, kGap), height = GetRowHeight();
    int top = area.top;
    for (const Block& block : GetBlocks()) {
        const CString title(block.title);
        const CRect box{
            area.left, top + kGap, area.left + GetTextWidth(FontKind::Text, title) + 3 * kGap, top + 2 * kGap + height};
        // Everything further down lies lower still, so the drawing ends here.
        if (box.bottom > area.bottom) return;
        DrawCellText(dc, GetModeFont(FontKind::Text), title, box, GetColor(color::Text), DT_CENTER);
        CDrawFunc::DrawChartBorder(dc, box, GetColor(color::SectionFrame));
        top = box.bottom + kGap;
        for (const FieldRow& row : block.rows) {
            if (top + height > area.bottom) return;
            int left = area.left;
            for (const int field : {row.left, row.right}) {
                const CRect name{left, top, left + label, top + height};
                const CRect figure{name.right + gap, top, name.right + gap + value, top + height};
                // Moved on before the check, so that the right half has its place even if the left
                // is skipped.
                left = figure.right + gap;
                // In the case with 300 pixels the right figure would end at 315, past the edge,
                // and its half is left out. One pixel beyond the edge is allowed.
                if (field == 0 || figure.right > area.right + 1) continue;
                DrawFieldLabel(dc, name, field, 0);
                DrawFieldValue(dc, figure, field);
            }
            top += height;
        }
        top += kGap;
    }
}
