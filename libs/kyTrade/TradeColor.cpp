/*
 * Keeps one table from color index to color. The constructor fills it with the built-in colors,
 * SetColor lays the entries of a color set over them, and GetColor looks one up. The free GetColor
 * asks the table that the deal manager holds. A later entry for an index replaces the earlier one,
 * so the order in which sets are applied decides what is seen.
 */
#include "kyTrade/TradeColor.h"

#include "kyTrade/DealMgr.h"

namespace
{
using enum ColorIndexVaz;

// Color sets end before these.
constexpr std::pair<ColorIndexVaz, COLORREF> kOwnColors[] = {
    {TrackingEvenRow, RGB(244, 246, 248)}, {LabelText, RGB(32, 38, 44)},         {OwnBuys, RGB(218, 32, 39)},
    {BidTotal, RGB(251, 227, 228)},        {AskTotal, RGB(224, 242, 230)},       {OwnSells, RGB(20, 138, 60)},
    {BuyColumn, RGB(248, 208, 210)},       {BidVolume, RGB(253, 238, 239)},      {PriceColumn, RGB(255, 255, 255)},
    {AskVolume, RGB(237, 248, 241)},       {SellColumn, RGB(200, 232, 211)},     {BuySide2, RGB(243, 190, 193)},
    {SellSide2, RGB(180, 222, 194)},       {PriceColumn2, RGB(241, 242, 242)},   {TradedAtBid, RGB(160, 220, 180)},
    {TradedAtAsk, RGB(250, 175, 178)},     {KeyboardBuyRow, RGB(255, 214, 153)}, {KeyboardSellRow, RGB(173, 216, 255)},
    {ReportBuy, RGB(218, 32, 39)},         {ReportBuyBk, RGB(251, 227, 228)},    {ReportSell, RGB(20, 138, 60)},
    {ReportSellBk, RGB(224, 242, 230)},    {ReportRows, RGB(255, 255, 255)},     {ReportFailure, RGB(150, 80, 0)},
    {ReportFailureBk, RGB(255, 243, 205)}, {ReportOther, RGB(32, 38, 44)},       {ReportOtherBk, RGB(241, 242, 242)},
};

// Decimal, or with "0x".
int ReadPart(const CString& text)
{
    // The base is chosen by hand so that a leading zero does not mean octal: "010" is 10 and
    // "0x10" is 16. Text without a number gives 0.
    return static_cast<int>(std::strtol(text.c_str(), nullptr, MakeLower(Trim(text)).starts_with("0x") ? 16 : 10));
}
} // namespace

CTradeColor::CTradeColor() : colors_(std::begin(kOwnColors), std::end(kOwnColors)) {}

void CTradeColor::SetColor(std::string_view xml)
{
    for (const CXmlNode& entry : ParseXml(xml).GetChildren()) {
        // "10,0x20,30" becomes RGB(10, 32, 30). With fewer than three parts the entry is skipped
        // and its color stays; parts after the third are ignored.
        const std::vector<CString> parts = Split(entry.GetAttribute("Value"), ",");
        if (parts.size() < 3) continue;
        // An entry without an ID lands under -1, which no enumerator has, so it changes none of
        // the named colors.
        colors_[static_cast<ColorIndexVaz>(entry.GetInt("ID", -1))] =
            RGB(ReadPart(parts[0]), ReadPart(parts[1]), ReadPart(parts[2]));
    }
}

COLORREF CTradeColor::GetColor(ColorIndexVaz index) const
{
    const auto found = colors_.find(index);
    return found != colors_.end() ? found->second : COLORREF();
}

// Black as long as there is no deal manager.
COLORREF GetColor(ColorIndexVaz index) { return DealMgr() ? DealMgr()->oColor.GetColor(index) : COLORREF(); }
