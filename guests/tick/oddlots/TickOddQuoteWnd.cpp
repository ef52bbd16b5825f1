/*
 * Paints a stock's odd-lot quote (day fields, trial match, bar of inner and outer volume, order
 * book) and a smaller table of the last odd-lot trade with the after-hours volume. Each DrawAll
 * works down one rectangle: DrawName and DrawBar move its top below what they drew, so the order
 * of the calls is the order on the screen. The text, colour and drawing of a value are separate
 * overrides that meet in the field number and the raw value. Text and colour of the whole-lot
 * Price are left to CTickQuoteWnd, while odd-lot prices go through the shared odd-lot helpers.
 */
#include "tick/oddlots/TickOddQuoteWnd.h"

#include "draw/ColorSet.h"
#include "draw/SymbolStates.h"
#include "kyStock/StockKey.h"
#include "resources/texts/Dayviews.h"
#include "resources/texts/Tick.h"
#include "symbols/SymbolResolution.h"
#include "tick/oddlots/OddLotCells.h"
#include "tick/pane/ViewKinds.h"
#include "tick/views/Cells.h"
#include "tick/views/DetailFields.h"
#include "ui/DC.h"

namespace
{
using namespace field;

const RuntimeClass<CTickOddQuoteWnd> quoteRecord;
const RuntimeClass<CTickOddLotTradeWnd> tradeRecord;

struct Label {
    int field;
    TextId text;
};

constexpr Label kLabels[] = {
    {TradingDate, text::OddDateLabel},
    {OddPrice, text::OddPriceLabel},
    {OddShares, text::OddSharesLabel},
    {OddTotalVolume, text::OddTotalLabel},
    {OddGap, text::OddGapLabel},
    {Price, text::WholeLotLabel},
    {OddTime, text::OddTimeLabel},
    {OddChange, text::OddChangeLabel},
    {OddChangeRatio, text::OddChangeRatioLabel},
    {OddHigh, text::OddHighLabel},
    {OddLow, text::OddLowLabel},
    {OddReferencePrice, text::OddReferenceLabel},
    {OddTrialPrice, text::OddTrialPriceLabel},
    {OddTrialVolume, text::OddTrialVolumeLabel},
    {OddTrialTime, text::OddTrialTimeLabel},
    {OddBidPrice, text::BidLabel},
    {OddAskPrice, text::AskLabel},
};
// The trade window needs names of its own for fields that the quote labels differently. Value
// texts, colours and price drawing it inherits from CTickOddQuoteWnd unchanged.
constexpr Label kTradeLabels[] = {
    {OddPrice, text::OddLotPrice},
    {OddBid, text::OddLotBid},
    {OddAsk, text::OddLotAsk},
    {OddShares, text::OddLotShares},
    {OddChange, text::OddLotChange},
    {OddChangeRatio, text::OddLotChangeRatio},
    {AfterHoursVolume, text::AfterHoursVolume},
};

// A field that is not in the table gets an empty label. If a field were listed twice, the first
// entry would win.
CString FindLabel(std::span<const Label> labels, int field)
{
    const auto label = std::ranges::find(labels, field, &Label::field);
    return label == labels.end() ? CString() : CString(label->text);
}

// The left and the right field of each row. FindRoomBeside counts these rows, so a row added here
// also raises the height below which the view splits in two.
const std::vector<FieldRow> kDayRows = {{TradingDate, OddTime},
                                        {OddPrice, OddChange},
                                        {OddShares, OddChangeRatio},
                                        {OddTotalVolume, OddHigh},
                                        {OddGap, OddLow},
                                        {Price, OddReferencePrice}};
// Three fields fill two rows, so the last pair holds 0 in place of a second field.
const std::vector<FieldRow> kTrialRows = {{OddTrialPrice, OddTrialTime}, {OddTrialVolume, 0}};
const std::vector<FieldRow> kLastTradeRows = {{OddPrice, OddShares}, {OddBid, OddAsk}, {OddChange, OddChangeRatio}};
const std::vector<FieldRow> kAfterHoursRows = {{AfterHoursVolume, 0}};

bool IsSum(int field) { return field == OddBidSum || field == OddAskSum; }
bool IsShares(int field)
{
    // Relies on the levels of the book having consecutive field numbers from the best one on. The
    // range is half open: with 5 levels, best to best + 4 would match and best + 5 would not.
    const auto isOf = [field](IntField best) { return field >= best && field < best + kBookLevels; };
    return isOf(OddBidVolume) || isOf(OddAskVolume) || IsSum(field) || field == OddShares || field == OddTotalVolume ||
           field == OddTrialVolume;
}
} // namespace

QuoteLayout CTickOddQuoteWnd::GetLayout(const CStockKey&) const { return {.upper = kDayRows}; }
QuoteLayout CTickOddLotTradeWnd::GetLayout(const CStockKey&) const { return {.upper = kLastTradeRows}; }

CString CTickOddQuoteWnd::GetFieldLabel(int field) const { return FindLabel(kLabels, field); }
CString CTickOddLotTradeWnd::GetFieldLabel(int field) const { return FindLabel(kTradeLabels, field); }

// Returns the raw number and puts what is shown into text. The text is rewritten step by step, and
// the order matters: grouping replaces it whole, so brackets and plus sign have to come after.
int CTickOddQuoteWnd::GetFieldValueText(int field, CString& text) const
{
    text = kNoText;
    const CStockKey* const key = GetCurrentStockAttr();
    if (!key) return kNoInt;
    if (field == Price) return CTickQuoteWnd::GetFieldValueText(field, text);
    const int value = key->GetFieldString(field, text, field == OddChange ? TextMode::Sign : TextMode::Usual);
    // The next test can overwrite this word, so it relies on kAtMarket being above zero.
    if (IsOddPriceField(field) && value == kAtMarket) text = text::AtMarketPrice;
    if (IsOddPriceField(field) && value <= 0) text = kNoText; // nobody is there
    // Leaves before the grouping below, which would otherwise print the digits of the sentinel as
    // a number of shares. The text from the lookup stays.
    if (value == kNoInt) return value;
    if (IsShares(field)) text = GroupDigits(std::to_string(value));
    if (IsSum(field)) text = "(" + text + ")";
    // Sign mode is asked for OddChange alone, so the gap gets its plus here: 0.50 becomes +0.50,
    // while zero and negative gaps stay as they are.
    if (field == OddGap && value > 0) text = "+" + text;
    return value;
}

// Needs a current stock, since the key is dereferenced untested. A missing value gets the colour
// of sign 0, and so do fields without a direction. Share counts are coloured by the side of their
// trade or trial match, not by their size.
COLORREF CTickOddQuoteWnd::GetFieldColor(int field, int value) const
{
    const CColorSet& colors = GetColorSet();
    const CStockKey& key = *GetCurrentStockAttr();
    if (field == Price) return CTickQuoteWnd::GetFieldColor(field, value);
    if (value == kNoInt) return GetSignColor(colors, 0);
    if (IsOddPriceField(field)) return GetOddPriceColor(colors, key, value);
    if (field == OddShares) return GetSideColor(colors, key.GetField(OddSide));
    if (field == OddTrialVolume) return GetSideColor(colors, key.GetField(OddTrialSide));
    return GetSignColor(colors, field == OddChange || field == OddChangeRatio ? value : 0);
}

// Prices of trades and of trial matches stand beside their mark.
void CTickOddQuoteWnd::DrawShownValue(CDC& dc, const CRect& cell, int field, const QuoteValue& shown) const
{
    // An order at market shows a word and not a price, so it takes the ordinary path.
    if (!IsOddPriceField(field) || shown.value == kAtMarket)
        return CTickQuoteWnd::DrawShownValue(dc, cell, field, shown);
    const CFontRef& digits = GetModeFont(FontKind::Digits);
    const CStockKey& key = *GetCurrentStockAttr();
    CRect room = cell;
    if (field == OddPrice || field == OddTrialPrice) {
        // Keeps one digit's width free at the right for the mark. The call below gets the full
        // cell but an empty text, so the number itself is drawn once, by DrawOddPrice in the
        // narrower room.
        room.right -= digits.GetDigitWidth();
        if (shown.text != kNoText)
            DrawValueCell(dc, GetColorSet(), digits, key, field, cell, {.text = "", .value = shown.value});
    }
    DrawOddPrice(dc, GetColorSet(), digits, key, room, shown);
}

// --- Painting

void CTickOddQuoteWnd::DrawName(CDC& dc, CRect& area, const CStockKey& key) const
{
    const CFontRef& words = GetModeFont(FontKind::Text);
    const CString name =
        ConvertSymbolID(key.GetID(), SymbolNaming::NameAndCode) + " " + GetViewName(tickview::OddLotQuote);
    const CRect row{area.left, area.top, area.right, area.top + GetRowHeight()};
    DrawCellText(dc, words, name, row, GetColor(color::QuoteLabel));
    // Selected for DrawHaltMark, which is given no font. The mark begins where the name ends, at
    // the row's left plus the width of the text.
    const CDCFontSelector selected(dc, words.GetFont());
    DrawHaltMark(dc, {row.left + words.GetTextExtent(name).cx, row.top, row.right, row.bottom}, key, GetColorSet());
    area.top = row.bottom;
}

// Moves the area down even if the row does not fit and is not drawn. With a row height of 20 and a
// top of 100, the bar takes 101 to 121 and the book begins at 122. Negative volumes count as 0.
void CTickOddQuoteWnd::DrawBar(CDC& dc, CRect& area, const CStockKey& key)
{
    const CRect row{area.left, area.top + 1, area.right, area.top + 1 + GetRowHeight()};
    const InOut volumes{std::max(key.GetField(OddInnerVolume), 0), std::max(key.GetField(OddOuterVolume), 0)};
    if (row.bottom <= area.bottom) DrawInOutRow(dc, *this, row, {.total = volumes});
    area.top = row.bottom + 1;
}

// In a low and wide view the trial match and the book stand at the right of the day's fields, and not below them.
std::optional<CRect> CTickOddQuoteWnd::FindRoomBeside(const CRect& area) const
{
    // Were kBookLevels 5, the rows would be 6 + 2 + 1 + 7 = 16. At a row height of 20 the view
    // then splits below a height of 320, provided that its width holds the sample text twice. The
    // row of the name is not counted, as DrawAll has already taken it off.
    constexpr int kBarAndBook = 2 + kBookLevels;
    const int rows = static_cast<int>(kDayRows.size() + kTrialRows.size()) + 1 + kBarAndBook;
    const int least = GetTextWidth(FontKind::Digits, "0000/00/00 00:00:00 000,000");
    if (area.Height() >= rows * GetRowHeight() || area.Width() < 2 * least) return std::nullopt;
    // Starts half a row height right of the centre, and DrawAll ends the left part a full row
    // height before that. For a width of 400 and rows of 20, the left part ends at 190 and the
    // right one starts at 210.
    return CRect{area.CenterPoint().x + GetRowHeight() / 2, area.top, area.right, area.bottom};
}

void CTickOddQuoteWnd::DrawAll(CDC& dc, const CRect& whole, CStockKey& key)
{
    // The notice takes the place of the whole view, name included.
    if (const CString notice = GetOddLotNotice(key, tickview::OddLotQuote); !notice.empty())
        return DrawNotice(dc, notice);
    CRect area = whole;
    DrawName(dc, area, key);
    if (const std::optional<CRect> beside = FindRoomBeside(area)) {
        CRect left{area.left, area.top, beside->left - GetRowHeight(), area.bottom};
        DrawTable(dc, left, kDayRows);
        // The sections that follow now run down the right part, starting level with the day's
        // table.
        area = *beside;
    } else {
        DrawTable(dc, area, kDayRows);
    }
    DrawSectionTitle(dc, *this, area, text::OddTrialHeading);
    DrawTable(dc, area, kTrialRows);
    DrawBar(dc, area, key);
    DrawBook(dc,
             area,
             area,
             kBookLevels,
             kTightBook,
             {OddBidPrice, OddBidVolume, OddAskPrice, OddAskVolume, OddBidSum, OddAskSum, OddMatchDelayed});
}

void CTickOddLotTradeWnd::DrawAll(CDC& dc, const CRect& whole, CStockKey& key)
{
    constexpr int kGap = 5;
    // Other kinds of symbol leave the window without tables and without a notice.
    if (key.GetSymbolType() != kTypeStock) return;
    CRect area = whole;
    DrawSectionTitle(dc, *this, area, text::OddLotSection);
    area.top += kGap;
    DrawTable(dc, area, kLastTradeRows);
    area.top += kGap;
    DrawSectionTitle(dc, *this, area, text::AfterHoursSection);
    area.top += kGap;
    DrawTable(dc, area, kAfterHoursRows);
}
