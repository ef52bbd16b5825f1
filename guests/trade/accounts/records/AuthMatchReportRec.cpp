/*
 * Builds the rows of the account reports and picks their colors. A record for an order adds a
 * child record for each fill, if its kind lists fills, and both make their cells by index from the
 * kind's table of columns. For painting, the column's look is turned into a color number, first
 * for the ground and then for the text, and Color looks that number up for the scheme in force.
 * Since the scheme is shared and read at each lookup, changing it recolors existing rows without
 * rebuilding them.
 */
#include "trade/accounts/records/AuthMatchReportRec.h"

#include "RvProxy/RvProxy.h"
#include "kyStock/StockKey.h"
#include "trade/accounts/records/ReportValues.h"

namespace
{
struct SchemeColor {
    int id;
    COLORREF dark;
    COLORREF light;
};

// Takes red from the high byte, while a COLORREF keeps it in the low one: 0xF78E1C is split into
// F7, 8E and 1C and becomes 0x001C8EF7.
constexpr COLORREF Rgb(int value) { return RGB(value >> 16, value >> 8 & 0xFF, value & 0xFF); }
constexpr COLORREF kRed = Rgb(0xFF0000), kGreen = Rgb(0x00C400), kDeepGreen = Rgb(0x008C00), kSky = Rgb(0x3EBCEF),
                   kBlue = Rgb(0x0090D5), kOrange = Rgb(0xF78E1C), kMagenta = Rgb(0xFF00FF), kPink = Rgb(0xFFA2FC),
                   kWhite = Rgb(0xFFFFFF), kNight = Rgb(0x242424), kSilver = Rgb(0xF1F2F2);

// clang-format off
constexpr SchemeColor kColors[] = {
    {1, kWhite, Rgb(0)},
    {3, kRed, kRed}, {4, Rgb(0x00C000), Rgb(0x00C000)}, // the grounds of prices at their limits
    // Rows.
    {19, kNight, kWhite}, {56, kNight, kWhite}, {77, kNight, kWhite}, {142, kNight, kWhite}, {163, kNight, kWhite}, {176, kNight, kWhite},
    {20, kNight, kSilver}, {57, kNight, kSilver}, {78, kNight, kSilver}, {143, kNight, kSilver}, {164, kNight, kSilver}, {177, kNight, kSilver},
    // Orders by time.
    {21, kGreen, kDeepGreen}, {22, kGreen, kDeepGreen}, {23, kGreen, kDeepGreen}, {33, kGreen, kDeepGreen}, {28, kRed, kRed},
    {29, kOrange, kMagenta}, {30, kGreen, kDeepGreen}, {31, kRed, kRed}, {32, kSky, kBlue},
    {34, kPink, Rgb(0x3DB7B4)}, {35, kRed, kRed}, {36, kRed, kRed}, {37, kGreen, kDeepGreen}, {38, kSky, kBlue},
    // Prices up, flat and down.
    {39, kRed, kRed}, {40, kWhite, kNight}, {41, kGreen, kDeepGreen},
    {60, kRed, kRed}, {61, kWhite, kNight}, {62, kGreen, kDeepGreen},
    {145, kRed, kRed}, {146, kWhite, kNight}, {147, kGreen, kDeepGreen},
    // Fills, and orders with their fills.
    {58, kRed, kRed}, {59, kSky, kBlue}, {94, kRed, kRed}, {95, kGreen, kDeepGreen},
    {79, kGreen, kDeepGreen}, {80, kGreen, kDeepGreen}, {85, kGreen, kDeepGreen}, {90, kGreen, kDeepGreen}, {98, kGreen, kDeepGreen},
    {86, kOrange, kMagenta}, {87, kGreen, kDeepGreen}, {88, kRed, kRed}, {89, kSky, kBlue}, {91, kSky, kBlue},
    // Holdings and loans.
    {144, Rgb(0x00FFFF), kBlue}, {165, kRed, kRed}, {166, kPink, Rgb(0x3366FF)},
    // Futures and options.
    {178, kGreen, kDeepGreen}, {179, kGreen, kDeepGreen}, {180, kGreen, kDeepGreen}, {194, kGreen, kDeepGreen},
    {181, kOrange, kMagenta}, {182, kGreen, kDeepGreen}, {183, kRed, kRed}, {189, kRed, kRed}, {184, kSky, kBlue}, {199, kSky, kBlue},
};
// clang-format on
constexpr int kPlainText = 1, kLimitUp = 3, kLimitDown = 4;
} // namespace

CAuthMatchReportRec::CAuthMatchReportRec(const AuthReportKind& kind, RowPtr row, const CStockKey* key,
                                         std::shared_ptr<const ReportScheme> scheme, const COrder* fill)
    : kind_(kind), row_(std::move(row)), fill_(fill), key_(key), scheme_(std::move(scheme))
{
    isExpanded = true;
    if (fill_ || !kind.listsFills) return;
    // Each child points at a fill inside the row's SubOrders and shares the row, which keeps that
    // pointer valid. A child has fill_ set, so the test above ends the nesting at one level.
    for (const COrder& each : row_->SubOrders)
        GetChilds().Add(std::make_shared<CAuthMatchReportRec>(kind, row_, key, scheme_, &each));
}

// The account follows the columns.
bool CAuthMatchReportRec::MakeItem(CXTPReportRecord& record, int index)
{
    const int columns = static_cast<int>(kind_.columns.size());
    // An order has one cell more than there are columns, a fill does not. With the 13 columns of
    // kByTime an order has the indices 0 to 13, the last for the account, and a fill 0 to 12.
    if (index >= columns + (fill_ ? 0 : 1)) return false;
    // A fill still gets an empty cell where a column is not for fills, so that cell index and
    // column index stay the same. The row made from a fill is a temporary that ends with the call,
    // so an adder used for fills must not keep a reference to it.
    if (index == columns) record.AddItem<CAuthMatchReportRecordItemText>(row_->DealAcc);
    else if (!fill_) kind_.columns[index].add(record, *row_, key_);
    else if (kind_.columns[index].isOfFills) kind_.columns[index].add(record, {*fill_}, key_);
    else record.AddItem<CAuthMatchReportRecordItemText>();
    return true;
}

void CAuthMatchReportRec::FollowMarket()
{
    // Does not go down to the fills, and need not: none of the columns marked for fills holds a
    // quote.
    for (int place = 0; place < GetItemCount(); ++place)
        if (auto* const quote = GetItem<CAuthMatchReportRecordItemQuote>(place)) quote->Follow();
}

COLORREF CAuthMatchReportRec::Color(int id) const
{
    // An unknown number falls back to the first entry, plain text, which therefore has to stay
    // first.
    const auto found = std::ranges::find(kColors, id, &SchemeColor::id);
    const SchemeColor& color = found != std::end(kColors) ? *found : kColors[0];
    return *scheme_ == ReportScheme::Dark ? color.dark : color.light;
}

int CAuthMatchReportRec::FindTextColor(const AuthColors& colors) const
{
    const COrder& shown = fill_ ? *fill_ : *row_;
    const bool isBuy = shown.BS == Lm_BS::Buy, hasFills = shown.MatchVol > 0;
    if (colors.rule == AuthColors::Always) return colors.first;
    if (colors.rule == AuthColors::Status) return hasFills ? colors.second : colors.first;
    if (colors.rule == AuthColors::Change) {
        // Change colors by the day's change of the product, whatever the cell itself shows.
        // Without a key or a change the text is plain.
        const int change = key_ ? key_->GetField(field::Change) : kNoInt;
        if (change == kNoInt) return kPlainText;
        return change > 0 ? colors.first : change == 0 ? colors.second : colors.third;
    }
    // Stands below the rules that need no side; from here on the color depends on buy or sell.
    if (shown.BS == Lm_BS::None) return kPlainText;
    if (colors.rule == AuthColors::Side || !hasFills) return isBuy ? colors.first : colors.second;
    return isBuy ? colors.third : colors.fourth;
}

std::optional<int> CAuthMatchReportRec::FindLimitColor(const ReportCell& cell, AuthLook::Limit limit) const
{
    if (limit == AuthLook::None) return {};
    // Value tests the cell's own number, Tick the last price of the product. Tick thus also suits
    // a cell that shows a change instead of a price.
    const double value = cell.item->GetNumber().value_or(0);
    const bool isTick = limit == AuthLook::Tick;
    if (isTick ? IsAtLimitUp(key_) : IsLimitUpPrice(key_, value)) return kLimitUp;
    if (isTick ? IsAtLimitDown(key_) : IsLimitDownPrice(key_, value)) return kLimitDown;
    return {};
}

// On a colored ground the text is plain.
void CAuthMatchReportRec::GetItemMetrics(const ReportCell& cell, ReportMetrics& metrics)
{
    // The account's cell lies past the columns and has no look, so it keeps the metrics it came
    // with.
    if (!cell.item || cell.GetItemIndex() >= std::ssize(kind_.columns)) return;
    const AuthLook& look = kind_.columns[cell.GetItemIndex()].look;
    const std::optional<int> ground = FindLimitColor(cell, look.limit);
    if (ground) metrics.background = Color(*ground);
    metrics.color = Color(ground ? kPlainText : FindTextColor(look.colors));
}
