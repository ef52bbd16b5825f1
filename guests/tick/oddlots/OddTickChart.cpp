/*
 * Draws the intraday chart of a symbol's odd lots on top of CTickChartWnd, and adds a header, an
 * option button and inspector rows of its own. CreateSource gives the base a COddLotSource, so the
 * day's ordinary trades and minutes are the odd lots, and its odd minutes are the whole lots. The
 * options live in the pane's mode data: the menu's commands change them there, and GetOptions
 * reads them afresh for subscribing, scaling and inspecting. Header, button and chart room all
 * follow from GetHeaderRect, which is empty for a symbol without odd lots.
 */
#include "tick/oddlots/OddTickChart.h"

#include "chart/TimeAxis.h"
#include "draw/ColorSet.h"
#include "draw/Formats.h"
#include "draw/SymbolStates.h"
#include "kyStock/ValidValues.h"
#include "resources/commands/Tick.h"
#include "resources/menus/Tick.h"
#include "resources/pictures/Strips.h"
#include "resources/texts/Intraday.h"
#include "resources/texts/Quotes.h"
#include "symbols/SymbolResolution.h"
#include "tick/oddlots/OddLotCells.h"
#include "tick/oddlots/OddLotSource.h"
#include "tick/views/Cells.h"
#include "ui/DC.h"
#include "ui/Menu.h"

namespace
{
const RuntimeClass<COddTickChart> record;

constexpr int kGearImage = 7;
constexpr int kGap = 8; // between the parts of the header
constexpr int kFullStrokes = 6;
// The value of chartCoordTypeForOdd that asks for a scale up to the limits; any other means the
// automatic one.
constexpr int kLimits = 1;

// The order on the screen, from left to right.
constexpr int kHeaderFields[] = {
    field::OddTime, field::OddPrice, field::OddChange, field::OddChangeRatio, field::OddTotalVolume};
// The order in which the fields get room. Both arrays need the same fields: one that stood only in
// the first would be neither measured nor dropped.
constexpr int kByImportance[] = {
    field::OddPrice, field::OddChange, field::OddTotalVolume, field::OddChangeRatio, field::OddTime};

// Anything below zero is written as 0.
CString WriteShares(double shares) { return GroupDigits(Format("%.0f", std::max(shares, 0.0))); }
} // namespace

COddTickChart::COddTickChart()
{
    using Me = COddTickChart;
    // Gives back a function, so the tick follows the option as it is when the menu asks. Without
    // mode data nothing is ticked.
    const auto isOn = [this](bool TickViewOptions::*option) {
        return [this, option] { return GetPaneModeData() && GetPaneModeData()->*option; };
    };
    const auto flip = [this](bool TickViewOptions::*option) { return [this, option] { Flip(option); }; };
    const auto hasScale = [this](bool limits) {
        return [this, limits] {
            // Exactly one of the two scales is ticked, since every value but kLimits counts as the
            // first.
            return GetPaneModeData() && (GetPaneModeData()->chartCoordTypeForOdd == kLimits) == limits;
        };
    };
    On(cmd::OddChartOptions, &Me::OnOptionButton);
    On(cmd::ShowWholeLotLine, flip(&TickViewOptions::showTickChartForOdd))
        .Checked(isOn(&TickViewOptions::showTickChartForOdd));
    On(cmd::ShowOddDifference, flip(&TickViewOptions::showOddPriceDifForOdd))
        .Checked(isOn(&TickViewOptions::showOddPriceDifForOdd));
    On(cmd::ShowOddExtremes, flip(&TickViewOptions::showHighLowPriceForOdd))
        .Checked(isOn(&TickViewOptions::showHighLowPriceForOdd));
    On(cmd::ScaleOddToPrices, &Me::FlipScale).Checked(hasScale(false));
    On(cmd::ScaleOddToLimits, &Me::FlipScale).Checked(hasScale(true));
}

bool COddTickChart::OnCreate()
{
    // The button is a child of this window, so the base has to create that first.
    if (!CTickChartWnd::OnCreate() || !optionButton_.Create(*this, cmd::OddChartOptions.value)) return false;
    optionButton_.SetBitmap(bitmap::ViewButtons, kGearImage);
    optionButton_.SetToolTip(text::OddChartOptionsTip);
    optionButton_.ColorSetChange(GetColorSet().GetKind());
    return true;
}

// --- What the chart is made of

TickChartOptions COddTickChart::GetOptions() const
{
    TickChartOptions options{.chart = kFullStrokes, .yScale = TickChartOptions::Automatic, .showBenchmark = false};
    const CTickModeData* const settings = GetPaneModeData();
    if (!settings) return options;
    const CStockKey* const key = GetCurrentStockAttr();
    // Both limits are needed to span the scale. If either is missing, it stays automatic, though
    // the option remains set.
    const bool hasLimits = key && key->GetField(field::LimitUp) > 0 && key->GetField(field::LimitDown) > 0;
    if (settings->chartCoordTypeForOdd == kLimits && hasLimits) options.yScale = TickChartOptions::Limits;
    options.lineWidth = settings->lineWidth;
    options.showMaxMinPrice = settings->showHighLowPriceForOdd;
    options.oddPrice = settings->showTickChartForOdd;
    options.oddPriceDif = settings->showOddPriceDifForOdd;
    return options;
}

std::shared_ptr<CTickSource> COddTickChart::CreateSource(const CString& symbol) const
{
    auto key = std::make_shared<CStockKey>();
    // A symbol without odd lots gets no source at all.
    if (!key->Setup(symbol) || !key->HasOddLotTradeTime()) return nullptr;
    key->UpdateQuote();
    return std::make_shared<COddLotSource>(std::move(key));
}

void COddTickChart::SubscribeStreams(CStockKey& key) const
{
    const TickChartOptions options = GetOptions();
    // The flag says whether the stream is wanted: the odd lots are always read, the other series
    // only while an option draws them.
    const std::pair<int, bool> streams[] = {{tick::OddTrades, true},
                                            {tick::OddMinutes, true},
                                            {tick::Trades, options.oddPrice},
                                            {tick::Minutes, options.oddPrice},
                                            {tick::OddPriceDifference, options.oddPriceDif}};
    Subscribe(key, streams);
}

std::vector<SessionHours> COddTickChart::InitSessions() const
{
    std::vector<SessionHours> sessions = CTickChartWnd::InitSessions();
    AddOddTradeSessions(sessions, GetKey(), GetSessionTailMinutes());
    return sessions;
}

PriceRange COddTickChart::GetShownPriceRange(const SlotAxis& slots) const
{
    PriceRange range = CTickChartWnd::GetShownPriceRange(slots);
    if (!GetOptions().oddPrice) return range;
    // The line of the whole lots has to fit into the scale as well. All its minutes count,
    // whatever part of the day slots covers.
    for (const Bucket& whole : GetDay()->GetOddMinutes()) {
        range.Widen(whole.high);
        range.Widen(whole.low);
    }
    return range;
}

// The whole lots.
void COddTickChart::DoDrawOddPriceData(CSketchLayer& layer) const
{
    DrawStrokes(layer, GetDay()->GetOddMinutes(), 1, {Joint::Step, color::OddLotPrice});
}

CString COddTickChart::WriteVolume(int, double volume) const { return WriteShares(volume); }

CString COddTickChart::FormatValue(int subChart, double value) const
{
    // Halves are rounded away from zero before the text is made, so 2.5 becomes 3, where %.0f by
    // itself can give 2. A missing value is left to the base.
    return subChart == kVolumes && value != kNoReal ? WriteShares(std::round(value))
                                                    : CTickChartWnd::FormatValue(subChart, value);
}

// --- The header

bool COddTickChart::HasOddLots() const
{
    const CStockKey* const key = GetCurrentStockAttr();
    return key && key->HasOddLotTradeTime() && IsSubchartShown();
}

CRect COddTickChart::GetHeaderRect() const
{
    constexpr int kPadding = 6;
    const CRect all = GetClientRect();
    // With a text height of 16 the header is 22 high, and the chart starts at 28. Without odd lots
    // the bottom is 0, and the chart starts at 6.
    return HasOddLots() ? CRect{all.left, all.top, all.right, all.top + GetFontHeight(FontKind::Text) + kPadding}
                        : CRect{};
}

CRect COddTickChart::GetChartRoom() const
{
    constexpr int kGapBelow = 6;
    const CRect all = GetClientRect();
    return {all.left, GetHeaderRect().bottom + kGapBelow, all.right, all.bottom};
}

// About three quarters of the smaller font's height, in whole pixels: 18 gives 60 / 4 = 15, and 16
// gives 54 / 4 = 13.
int COddTickChart::GetButtonSize() const { return (3 * GetFontHeight(FontKind::Text, -1) + 6) / 4; }

void COddTickChart::PlaceOptionButton()
{
    const CRect header = GetHeaderRect();
    const int size = GetButtonSize();
    // An empty header has no width, so this also hides the button for a symbol without odd lots.
    const bool hasRoom = header.Width() >= size;
    if (hasRoom)
        optionButton_.MoveWindow(
            CRect{0, 0, size, size}.Offset({header.left, header.top + (header.Height() - size) / 2}));
    optionButton_.ShowWindow(hasRoom);
}

QuoteValue COddTickChart::GetHeaderValue(int field) const
{
    const CStockKey& key = GetKey();
    QuoteValue shown{.color = GetSignColor(GetColorSet(), 0)};
    shown.value = key.GetFieldString(field, shown.text, field == field::OddChange ? TextMode::Sign : TextMode::Usual);
    // Returns before any sign is worked out, so a missing value keeps the colour of no change.
    if (shown.value == kNoInt || (field == field::OddPrice && !GetSource().IsPrice(shown.value))) {
        shown.text = kNoText;
        return shown;
    }
    const int reference = key.GetField(field::ReferencePrice);
    // Serves the colour alone: a price is set against the reference, a change has its own sign,
    // and time and volume stay at 0.
    double sign = 0;
    if (field == field::OddPrice && reference != kNoInt) sign = double(shown.value) - reference;
    if (field == field::OddChange || field == field::OddChangeRatio) sign = shown.value;
    if (field == field::OddTotalVolume) shown.text = WriteShares(shown.value) + CString(text::SharesUnit);
    shown.color = GetSignColor(GetColorSet(), sign);
    return shown;
}

int COddTickChart::GetHeaderWidth(int field) const
{
    const CString text = GetHeaderValue(field).text;
    // Has to measure with the same font that DrawHeader uses for the field, words for the volume
    // and digits for the others, or the texts would not fit their cells.
    return field == field::OddTotalVolume
               ? GetTextWidth(FontKind::Text, text)
               : MeasureQuoteCell(GetModeFont(FontKind::Digits), field, text, true) - 2 * kCellTextMargin;
}

std::vector<int> COddTickChart::FitHeaderFields(int room) const
{
    std::vector<int> fields(std::begin(kHeaderFields), std::end(kHeaderFields));
    std::size_t fitting = 0;
    // Stops at the first field that doesn't fit, even if a later one is narrower. With a room of
    // 200 and widths of 50, 40, 70 and 45, each plus 8, what is left is 142, 94, 16 and then -37,
    // so price, change and volume stay, while ratio and time go.
    while (fitting < std::size(kByImportance) && (room -= GetHeaderWidth(kByImportance[fitting]) + kGap) >= 0)
        ++fitting;
    for (const int field : std::span(kByImportance).subspan(fitting))
        std::erase(fields, field);
    return fields;
}

void COddTickChart::DrawHeader(CDC& dc) const
{
    const CFontRef &words = GetModeFont(FontKind::Text), &digits = GetModeFont(FontKind::Digits);
    const bool hasCode = GetPaneModeData()->showSymbolID;
    const CString title = ConvertSymbolID(GetKey().GetID(), hasCode ? SymbolNaming::NameAndCode : SymbolNaming::Name) +
                          "  " + GetViewName(tickview::OddLotChart);
    CRect room = GetHeaderRect().Inflate(0, -1);
    // The button is a window of its own at the left of the header, so the title starts beyond it.
    room.left += GetButtonSize() + 4;
    if (room.IsEmpty()) return;
    DrawCellText(dc, words, title, room, GetColor(color::ListTitle));
    room.left += words.GetTextExtent(title).cx;
    {
        const CDCFontSelector selected(dc, words.GetFont());
        // The mark takes its share of the room before the fields are fitted, so a halted symbol
        // may show fewer of them.
        room = DrawHaltMark(dc, room, GetKey(), GetColorSet());
    }
    // The fields are chosen once, with the room as it is before the loop. Moving room.left below
    // doesn't drop any more of them, and each step takes the same width and gap that the fitting
    // counted.
    for (const int field : FitHeaderFields(room.Width())) {
        const QuoteValue shown = GetHeaderValue(field);
        const CRect cell{room.left + kGap, room.top, room.left + kGap + GetHeaderWidth(field), room.bottom};
        room.left = cell.right;
        if (field == field::OddTotalVolume) {
            DrawCellText(dc, words, shown.text, cell, shown.color);
        } else if (field == field::OddPrice && shown.text != kNoText) {
            // The cell is first drawn with its value but no text. DrawOddPrice then writes the
            // price into it, because it goes by the odd lots' own limits.
            DrawValueCell(dc, GetColorSet(), digits, GetKey(), field, cell, {.text = "", .value = shown.value});
            const CRect price{cell.left, cell.top, cell.right - digits.GetDigitWidth(), cell.bottom};
            DrawOddPrice(dc, GetColorSet(), digits, GetKey(), price, shown);
        } else {
            DrawValueCell(dc, GetColorSet(), digits, GetKey(), field, cell, shown);
        }
    }
}

bool COddTickChart::DrawUnsupportedNotice(CDC& dc)
{
    // The base's notice goes first, and true means that one has been drawn, so there are never two
    // on top of each other.
    if (CTickChartWnd::DrawUnsupportedNotice(dc)) return true;
    const CStockKey* const key = GetCurrentStockAttr();
    const CString notice = key ? GetOddLotNotice(*key, tickview::OddLotChart) : CString();
    if (notice.empty()) return false;
    DrawNotice(dc, notice);
    return true;
}

// --- The inspector

// The last trade in whole lots until the end of the same minute; -1: there was none. Odd lots are traded for longer.
int COddTickChart::ToolIndexToTickIndex(int trade) const
{
    if (!GetDay()->IsDrawn(trade)) return -1;
    const Bucket* const minute = GetDay()->FindMinuteOfTick(trade);
    const std::vector<Bucket>& wholes = GetDay()->GetOddMinutes();
    // The end of the trade's minute, or the trade's own time if it belongs to none.
    const int end = minute ? minute->offset : GetDay()->GetOffset(trade);
    // Finds the first minute after end, so the one before it is the last that counts. With minutes
    // at 3, 4 and 7 and an end of 5 this is 7, and the trade comes from minute 4.
    const auto after = std::ranges::upper_bound(wholes, end, {}, &Bucket::offset);
    // endTick is one past the minute's last trade: 120 gives trade 119.
    return after != wholes.begin() ? after[-1].endTick - 1 : -1;
}

std::vector<InspectRow> COddTickChart::GetToolExtent(int subChart, const ChartPoint& point) const
{
    std::vector<InspectRow> rows;
    // Without a plan, or at a trade that isn't drawn, the inspector gets no rows at all.
    if (!GetPlan() || !GetDay()->IsDrawn(point.time)) return rows;
    FillCursorInfo(rows, subChart, point);
    if (GetOptions().oddPrice) FillBenchmarkCursorInfo(rows, ToolIndexToTickIndex(point.time));
    return rows;
}

void COddTickChart::FillCursorInfo(std::vector<InspectRow>& rows, int subChart, const ChartPoint& point) const
{
    const CStockKey& key = GetKey();
    const COLORREF plain = GetColor(color::Even);
    const CString unit(text::SharesUnit);
    // Read through the source, which turns the chart's trades into those of the odd lots.
    const auto read = [&](int field) { return GetSource().GetTradeField(point.time, field); };
    const int price = read(field::Price), reference = GetSource().GetRefPrice();

    rows.push_back({text::InspectName, key.GetName(), plain});
    rows.push_back({text::InspectTradeTime, FormatTime(read(field::Time)), plain});
    rows.push_back(MakePriceRow(text::InspectOddPrice, key.GetPriceString(price), price, reference));
    rows.push_back(MakePriceRow(text::InspectOddChange, key.GetPriceChangeString(price, reference), price, reference));
    rows.push_back(
        MakePriceRow(text::InspectOddChangeRatio, key.GetPriceChangeRatioString(price, reference), price, reference));
    rows.push_back({text::InspectOddVolume,
                    WriteShares(read(field::Volume)) + unit,
                    GetSideColor(GetColorSet(), read(field::Side))});
    rows.push_back({text::InspectOddTotal, WriteShares(read(field::TotalVolume)) + unit, plain});
    if (GetOptions().oddPriceDif) {
        // Differences are kept by the minute, not by the trade, so all trades of one minute show
        // the same. A minute without one shows the text for no value.
        const Bucket* const minute = GetDay()->FindMinuteOfTick(point.time);
        const TimedValue* const difference =
            minute ? FindAtMinute(GetDay()->GetOddDifferences(), minute->offset) : nullptr;
        rows.push_back(
            {text::InspectOddDifference, difference ? Format("%.2f", difference->value) : CString(kNoText), plain});
    }
    const CString cursor = FormatValue(subChart, point.price);
    // The cursor's own row depends on where it stands: a price is coloured against the reference,
    // a volume gets its unit, and any other part of the chart has none.
    if (subChart == kPrices)
        rows.push_back(MakePriceRow(
            text::InspectCursor, cursor, std::round(point.price), GetSource().GetField(field::ReferencePrice)));
    if (subChart == kVolumes) rows.push_back({text::InspectCursor, cursor + unit, plain});
}

void COddTickChart::FillBenchmarkCursorInfo(std::vector<InspectRow>& rows, int trade) const
{
    // Asks the key itself and not the source, which would map tick::Trades to the odd lots. Here
    // the real trades in whole lots are wanted, and trade is an index into those.
    const CStockKey& key = GetKey();
    const int time = key.GetTickField(tick::Trades, trade, field::Time);
    const int price = key.GetTickField(tick::Trades, trade, field::Price);
    const int reference = key.GetField(field::ReferencePrice);
    // The row is there even when the time isn't valid, with dashes in its place.
    rows.push_back(
        {text::TimeColumn, IsValidSeconds(time) ? FormatTime(time) : CString("--:--:--"), GetColor(color::Even)});
    rows.push_back(MakePriceRow(text::FillColumn, key.GetPriceString(price), price, reference));
    rows.push_back(
        MakePriceRow(text::ChangePercentColumn, key.GetPriceChangeRatioString(price, reference), price, reference));
}

// --- What changes

void COddTickChart::OnShowView(bool shown)
{
    if (shown) PlaceOptionButton();
    CTickChartWnd::OnShowView(shown);
}

void COddTickChart::OnSymbolChanged()
{
    // The symbol can change before the window exists, and then there is no button to place yet.
    // Afterwards it has to follow, as the new symbol may have no odd lots.
    if (GetSafeHwnd()) PlaceOptionButton();
    CTickChartWnd::OnSymbolChanged();
}

void COddTickChart::OnSettingsChanged()
{
    // New settings can bring another font, and with it another height for the header and size for
    // the button.
    PlaceOptionButton();
    CTickChartWnd::OnSettingsChanged();
}

void COddTickChart::OnColorSetChanged()
{
    optionButton_.ColorSetChange(GetColorSet().GetKind());
    CTickChartWnd::OnColorSetChanged();
}

void COddTickChart::OnSize(CSize size)
{
    PlaceOptionButton();
    CTickChartWnd::OnSize(size);
}

void COddTickChart::OnOptionButton()
{
    const CRect button = optionButton_.GetWindowRect();
    // The menu opens at the button's lower right corner, and its commands come back to this
    // window, to the handlers set in the constructor.
    CMenu(menu::OddChart).TrackPopupMenu({button.right, button.bottom}, *this);
}

void COddTickChart::Flip(bool TickViewOptions::*option)
{
    if (!GetPaneModeData()) return;
    // The option is a pointer to a member, so one method serves all three switches.
    GetPaneModeData()->*option = !(GetPaneModeData()->*option);
    OnOptionChanged();
}

// To the other one, whichever of the two he has chosen.
void COddTickChart::FlipScale()
{
    if (!GetPaneModeData()) return;
    int& scale = GetPaneModeData()->chartCoordTypeForOdd;
    // From kLimits to 0, and from anything else to kLimits, so a value that is neither also ends
    // up as one of the two.
    scale = scale == kLimits ? 0 : kLimits;
    OnOptionChanged();
}

void COddTickChart::OnOptionChanged()
{
    // Shared by every option that the menu changes, so that each change is marked in the owner and
    // reaches the chart at once.
    SetOwnerModified();
    OnChartOptionsChanged();
}
