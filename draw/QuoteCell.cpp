/*
 * Paints one cell of a quote table, and tells its colour and width beforehand.
 * ResolveQuoteFieldText takes text and number from CalcFieldValue and adds the colour;
 * MeasureQuoteCell and DrawQuoteCell work on such a text with the same allowances for margin,
 * marks and arrows, so a change to one needs the like in the other. Drawing goes through a
 * CellPainter made for a single cell: the look of a new value comes first, then either a figure
 * alone or the marks, and the text last, because the marks decide what room and what sign are left
 * to it.
 */
#include "draw/QuoteCell.h"

#include "draw/ColorSet.h"
#include "draw/FieldColors.h"
#include "draw/Fonts.h"
#include "draw/Formats.h"
#include "draw/Marks.h"
#include "kyStock/StockKey.h"
#include "kyUtil/ExchAuth.h"
#include "ui/DC.h"

#include <cmath>

namespace
{
// DT_NOPREFIX keeps an "&" in a name from underlining the next letter, and DT_VCENTER works only
// together with DT_SINGLELINE.
constexpr unsigned kLine = DT_SINGLELINE | DT_VCENTER | DT_NOPREFIX;

constexpr int kLongestTrend = 12;

bool MayHaveState(int field)
{
    return field == field::Price || field == field::UnderlyingPrice || field == field::OddPrice ||
           field == field::OddTrialPrice || field == field::Rate;
}
// A rate has a state only for forex symbols. MeasureQuoteCell has no key to ask, so it goes by
// MayHaveState and keeps the room for other rates too.
bool HasState(const CStockKey& key, int field)
{
    return MayHaveState(field) && (field != field::Rate || key.GetSymbolType() == kTypeForex);
}

// The letter is a view of a literal, so a mark can be copied and kept freely. The direction counts
// only while the letter is empty.
struct Mark {
    std::string_view letter; // empty: a direction
    color::Slot color = color::Text;
    Direction direction = Direction::Even;
};

// The directions serve as -1, 0 and 1, so that adding 1 gives the place in the table: falling
// first, rising last.
Mark MakeMark(Direction direction)
{
    constexpr color::Slot kColors[] = {color::Fall, color::Text, color::Rise};
    return {{}, kColors[static_cast<int>(direction) + 1], direction};
}

// The first test that holds wins, so the order ranks the rights: "e" goes before "d", and "d"
// before "c".
std::optional<Mark> FindRightMark(int authorisation)
{
    if (CExchAuthUtil::IsEOD(authorisation)) return Mark{"e", color::EndOfDayData};
    if (CExchAuthUtil::IsDelay(authorisation)) return Mark{"d", color::DelayedData};
    if (CExchAuthUtil::IsTWClose(authorisation)) return Mark{"c", color::ClosedMarketData};
    return {};
}

// The states are character codes, not small numbers. The colour TrialMatch is more than a look:
// FindMark picks out the marks of trial matches by it.
std::optional<Mark> FindStateMark(int state)
{
    switch (state) {
    case '1': return Mark{"s", color::Text};
    case '2': return Mark{"!", color::TradeDelayed};
    case '4':
    case '7':
    case '8': return Mark{"*", color::TrialMatch};
    case '5':
    case '9': return Mark{"#", color::TrialMatch};
    case '3':
    case '6': return GetSysParam().showsTrialQuotes ? std::optional(Mark{"*", color::TrialMatch}) : std::nullopt;
    default: return {};
    }
}

// The session of trial matches has begun, but the price that is shown is none of them.
bool AwaitsTrialPrice(const CStockKey& key)
{
    const int state = key.GetField(field::State);
    return (state == '3' || state == '6') && GetShownField(key, field::Price) == field::Price;
}

// What hinders a symbol's trading or the customer's view of it, or else where the last trade went.
std::optional<Mark> FindMark(const CStockKey& key, const QuoteCell& cell)
{
    const int field = cell.field;
    const bool isOdd = field == field::OddPrice || field == field::OddTrialPrice;
    // Without hasRightMarks the letter for late data shows only in trading time, except beside the
    // odd prices, where the state does not matter.
    const bool tellsRight = isOdd || cell.hasRightMarks || CExchAuthUtil::IsInTradingTime(key.GetField(field::State));
    const auto right = tellsRight ? FindRightMark(key.GetField(field::Authorisation)) : std::nullopt;
    auto state = FindStateMark(key.GetField(isOdd ? field::OddState : field::State));
    // This drops both "*" and "#", but leaves "s" and "!", which have other colours.
    if (state && state->color == color::TrialMatch && !cell.hasTrialMarks) state.reset();
    const int delayed = isOdd ? key.GetField(field::OddMatchDelayed) : kNoInt;
    if (field == field::OddTrialPrice) {
        // A right or a state silences this field altogether: neither the arrow nor the other mark
        // is drawn. Only with both absent does OddMatchDelayed give the way, '2' up and '1' down.
        if (right || state || (delayed != '1' && delayed != '2')) return {};
        return MakeMark(delayed == '2' ? Direction::Up : Direction::Down);
    }
    // The "*" of the state would mark an older price as one of a trial match, so nothing is drawn,
    // not even an arrow. Late data are still told.
    if (!right && field == field::Price && AwaitsTrialPrice(key)) return {};
    if (right || state) return right ? right : state;
    // For other fields than OddPrice delayed is kNoInt here, so this star stands beside that one
    // alone, and hasTrialMarks does not take it away.
    if (delayed == '1' || delayed == '2') return Mark{"*", color::TrialMatch};

    // UnderlyingPrice and Rate use the plain Price and PriceBefore as well, so for the former the
    // key must be the underlying's. A price of 101 after 100 gives an arrow up; without an earlier
    // price there is no arrow.
    const int price = key.GetField(isOdd ? field::OddPrice : field::Price);
    const int before = key.GetField(isOdd ? field::OddPriceBefore : field::PriceBefore);
    if (before < 1 || price == kNoInt) return {};
    return MakeMark(GetDirection(double(price) - before));
}

// It only refers to what it is given, save for room_ and text_, its own copies, which the steps of
// Draw change: DrawState cuts a strip off room_, DrawChangeTriangle takes the sign off text_, and
// DrawValue fits what remains.
class CellPainter
{
public:
    CellPainter(CDC& dc, const CColorSet& colors, const CFontRef& font, const CStockKey& key, const QuoteCell& cell)
        : dc_(dc), colors_(colors), font_(font), key_(key), cell_(cell), room_(cell.rect.Inflate(-kCellTextMargin, 0)),
          text_(cell.shown.text)
    {
    }

    void Draw()
    {
        if (cell_.rect.IsEmpty()) return;
        const bool hasValue = text_ != kNoText;
        // This may fill the whole cell, so it must come before everything else that is drawn.
        if (cell_.isNew && hasValue && cell_.shown.value != kAtMarket && HasRoomForValue()) DrawNewLook();
        // A figure replaces marks and text. Without a value these fields go on to DrawValue, which
        // writes kNoText.
        if (hasValue && DrawFigure()) return;
        if (cell_.hasMarks && HasState(key_, cell_.field)) DrawState();
        if (cell_.hasMarks && hasValue && IsChangeField(cell_.field)) DrawChangeTriangle();
        DrawValue();
    }

private:
    COLORREF Get(color::Slot slot) const { return colors_.GetColor(slot); }

    // FitTextInRect changes the text it is given and leaves it empty where it does not fit, hence
    // the copy.
    bool HasRoomForValue() const
    {
        CString fitting = text_;
        FitTextInRect(font_, fitting, room_.Width(), cell_.field);
        return !fitting.empty();
    }

    void DrawNewLook()
    {
        const CRect& rect = cell_.rect;
        if (cell_.newGround) return dc_.FillSolidRect(rect, *cell_.newGround);
        switch (cell_.newLook) {
        case ValueChange::Frame: return dc_.FrameRect(rect, CBrush{Get(color::NewValueLine)});
        case ValueChange::Background: return dc_.FillSolidRect(rect, Get(color::NewValueGround));
        case ValueChange::Line:
            // One pixel high and as wide as the text's room: with the cell's bottom at 20 it fills
            // row 18, above the last one.
            return dc_.FillSolidRect({room_.left, rect.bottom - 2, room_.right, rect.bottom - 1},
                                     Get(color::NewValueLine));
        case ValueChange::None: return;
        }
    }

    // Fields that are shown as a figure alone.
    bool DrawFigure()
    {
        switch (cell_.field) {
        case field::OuterShare: return DrawShares(), true;
        case field::Trend:
        case field::TrendOfDays: return DrawTrend(), true;
        // The comma yields true once the bar is drawn; without the trait nothing is drawn and the
        // answer is false.
        default: return HasTrait(cell_.field, trait::Bar) && (DrawBar(), true);
        }
    }

    // Trades at the bid against those at the ask. Before the first one the value is -1.
    void DrawShares()
    {
        constexpr double kWhole = 10000;
        RatioBar bar{.left = Get(color::LimitDownGround), .right = Get(color::Rise), .ground = Get(color::BarGround)};
        // The value counts ten-thousandths: 6000 leaves 1 - 0.6 = 0.4 to the left part. Below 0
        // leftShare stays as RatioBar sets it.
        if (cell_.shown.value >= 0) bar.leftShare = 1 - cell_.shown.value / kWhole;
        DrawRatioBar(dc_, cell_.rect, bar);
    }

    // "U", "E" and "D" for the last days.
    void DrawTrend()
    {
        const int width = font_.GetTextExtent("s").cx;
        CRect place = room_.Inflate(0, -2);
        // Twelve marks of width 5 in a room that ends at 100 begin at 40. Fewer days leave their
        // gap at the right; a narrow cell starts at its left edge and loses the last days.
        place.left = std::max(place.left, place.right - kLongestTrend * width);
        for (const char day : text_) {
            if (place.left + width > room_.right) return;
            const CRect mark{place.left, place.top, place.left + width, place.bottom};
            if (day == 'U') DrawArrow(dc_, mark, Direction::Up, Get(color::Rise));
            if (day == 'D') DrawArrow(dc_, mark, Direction::Down, Get(color::Fall));
            if (day == 'E') DrawArrow(dc_, mark, Direction::Even, Get(color::Text));
            place.left += width;
        }
    }

    // The value against the largest one of the table; what lies outside is told by a sign.
    void DrawBar()
    {
        const CRect bar{cell_.rect.left + 2, cell_.rect.top + 4, cell_.rect.right - 2, cell_.rect.bottom - 5};
        if (bar.IsEmpty() || cell_.shown.value == kNoInt) return;
        // With rows from -2 to 5 the scale is 5, and -1 fills a fifth of the bar in the colour of
        // falling.
        const double value = cell_.shown.value, scale = std::max(std::abs(cell_.lowest), std::abs(cell_.highest));
        if (cell_.field == field::ChangeBar) dc_.FillSolidRect(bar, Get(color::BarGround));
        const bool isBelow = value < cell_.lowest;
        const bool isAbove = value > scale;
        const bool isShare = cell_.field == field::TurnoverShareBar;
        // Outside the range the bool becomes 1 or 0: a full bar for the turnover share, none for
        // other fields. A scale of 0 is never divided by.
        const double part = isBelow || isAbove ? isShare : scale > 0 ? std::abs(value) / scale : 0;
        const int length = static_cast<int>(std::lround(bar.Width() * part));
        const color::Slot slot = value < 0 && !isShare ? color::Fall : color::Rise;
        if (length > 0) dc_.FillSolidRect({bar.left, bar.top, bar.left + length, bar.bottom}, Get(slot));
        if (isBelow || isAbove) Write(isBelow ? "-" : "+", bar, DT_RIGHT, Get(color::Text));
    }

    // Its room is kept also without one, so that prices stand below each other.
    void DrawState()
    {
        const int width = font_.GetDigitWidth();
        // Where both do not fit, the text keeps the whole room and the mark is left out.
        if (room_.Width() < font_.GetTextExtent(text_).cx + width) return;
        const CRect place{room_.right - width + 1, cell_.rect.top, room_.right + 1, cell_.rect.bottom};
        room_.right = place.left - 1;
        const std::optional<Mark> mark = FindMark(key_, cell_);
        if (!mark || text_ == kNoText) return;
        if (mark->letter.empty()) DrawArrow(dc_, place, mark->direction, Get(mark->color));
        else Write(mark->letter, place, DT_CENTER, Get(mark->color));
    }

    void DrawChangeTriangle()
    {
        const CString amount = text_.starts_with('+') || text_.starts_with('-') ? text_.substr(1) : text_;
        // With room_ ending at 100, an amount 40 wide and digits of 6, the triangle ends at 100 -
        // 40 - 2 = 58 and begins at 52.
        const int digit = font_.GetDigitWidth(), right = room_.right - font_.GetTextExtent(amount).cx - digit / 3;
        const CRect place{right - digit, cell_.rect.top, right, cell_.rect.bottom};
        // text_ is still untouched here, so a change that gets no triangle keeps its sign.
        if (cell_.shown.value == 0 || cell_.shown.value == kNoInt || place.left < room_.left) return;
        text_ = amount; // the triangle tells the sign
        DrawTriangle(dc_, place, GetDirection(cell_.shown.value), cell_.shown.color);
    }

    void DrawValue()
    {
        if (cell_.field == field::Rate || cell_.field == field::RateBefore)
            DrawTextEllipsis(font_, text_, room_.Width());
        const unsigned side = FitTextInRect(font_, text_, room_.Width(), cell_.field);
        if (text_.empty()) return;
        // The name was fitted without the blank; DT_END_ELLIPSIS cuts it if the blank makes it too
        // wide.
        if (cell_.field == field::Name) SpreadName();

        const PriceLimit limit =
            HasLimitGround(cell_.field) ? GetPriceLimit(key_, cell_.shown.value) : PriceLimit::None;
        if (limit == PriceLimit::None) return Write(text_, room_, side | DT_END_ELLIPSIS, cell_.shown.color);
        // Where the field's colours are exchanged, limit up takes the ground and text of limit
        // down, and the other way round.
        const bool isUp = (limit == PriceLimit::Up) != colors_.IsExchanged(cell_.field);
        // Only in opaque mode does DrawText fill the ground behind the letters; DrawQuoteCell has
        // set the transparent one.
        const CBkMode opaque(dc_, OPAQUE);
        const CColorBk ground(dc_, Get(isUp ? color::LimitUpGround : color::LimitDownGround));
        Write(text_, room_, side | DT_END_ELLIPSIS, Get(isUp ? color::LimitUpText : color::LimitDownText));
    }

    // Names of two characters are as wide as those of three.
    void SpreadName()
    {
        const int type = key_.GetSymbolType();
        const bool isLocal =
            (type >= kTypeStock && type <= kTypeSubIndex) || type == kTypeEmergingIndex || type == kTypeEmergingStock;
        constexpr std::size_t kCharacter = 3; // bytes of a Chinese one
        // Two Chinese characters have 6 bytes and an MbLength of 4, which tells them from six
        // Latin letters. The wide blank goes in between them, after byte 3.
        if (isLocal && text_.size() == 2 * kCharacter && MbLength(text_) == 4) text_.insert(kCharacter, "　");
    }

    void Write(std::string_view text, const CRect& place, unsigned flags, COLORREF color)
    {
        dc_.SetTextColor(color);
        dc_.DrawText(text, place, kLine | flags);
    }

    CDC& dc_;
    const CColorSet& colors_;
    const CFontRef& font_;
    const CStockKey& key_;
    const QuoteCell& cell_;
    CRect room_;
    CString text_;
};
} // namespace

// Names are settled first, by the symbol alone. For the rest a missing text gets the plain colour,
// and GetColorOfField is not asked about it.
COLORREF GetQuoteFieldColor(const CColorSet& colors, const CStockKey& key, const CQuoteFieldValue& value,
                            const CSymbolTableMgr* symbols)
{
    if (IsSymbolNameField(value.field))
        return symbols ? colors.GetSymbolTextColor(key.GetID(), *symbols) : colors.GetColor(color::SymbolName);
    if (value.text == kNoText) return colors.GetColor(color::Text);
    return GetColorOfField(colors, key, value.field, value.value, value.text);
}

QuoteValue ResolveQuoteFieldText(const CColorSet& colors, const CStockKey& key, int field,
                                 const CSymbolTableMgr* symbols)
{
    CQuoteFieldValue value = CalcFieldValue(key, field);
    // This must precede the move of the text below, because the colour may depend on the text.
    const COLORREF color = GetQuoteFieldColor(colors, key, value, symbols);
    return {.text = std::move(value.text), .value = value.value, .color = color};
}

// Figures have a width of their own, whatever the text. A change 40 wide with digits of 6 needs 40
// + 6 + 2 for the triangle and 6 for the margins, 54 in all.
int MeasureQuoteCell(const CFontRef& font, int field, const CString& text, bool hasMarks)
{
    constexpr int kBarDigits = 8;
    const int digit = font.GetDigitWidth();
    int width = font.GetTextExtent(text).cx;
    if (field == field::OuterShare || HasTrait(field, trait::Bar)) width = kBarDigits * digit;
    else if (field == field::Trend || field == field::TrendOfDays) width = kLongestTrend * font.GetTextExtent("s").cx;
    else if (field == field::Name) width = std::max(width, font.GetTextExtent("國國國").cx); // short ones are spread
    else if (hasMarks && MayHaveState(field)) width += digit;
    else if (hasMarks && IsChangeField(field)) width += digit + digit / 3;
    return width + 2 * kCellTextMargin;
}

// The font must be selected before anything is written, since CellPainter measures with the same
// one. Transparent text leaves the look of a new value visible behind it.
void DrawQuoteCell(CDC& dc, const CColorSet& colors, const CFontRef& font, const CStockKey& key, const QuoteCell& cell)
{
    const CBkMode transparent(dc, TRANSPARENT);
    const CDCFontSelector selected(dc, font.GetFont());
    CellPainter(dc, colors, font, key, cell).Draw();
}
