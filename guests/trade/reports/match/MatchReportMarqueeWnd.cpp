/*
 * Turns a trade report into a row of coloured text pieces for a running ticker and hands such rows
 * to the marquee window. Measure lays the pieces out from x = 0 and stores their rectangles, so it
 * has to run before Draw, HitTest or GetPartRect find anything. Draw then shifts the same
 * rectangles by the current origin. Messages go into the feed first, and AppendItems takes them
 * out again as items.
 */
#include "trade/reports/match/MatchReportMarqueeWnd.h"

#include "draw/ColorSet.h"
#include "trade/reports/match/MatchReportColor.h"
#include "ui/DC.h"

namespace
{
constexpr int kGap = 5;
constexpr int kProductPart = 1;
} // namespace

void CMatchReportMarqueeItem::Measure(const Fonts& fonts)
{
    using Column = CMatchReportColor;
    const CMatchReportRec& report = report_;
    parts_ = {{report.timeText, Column::Time, true},
              {report.account, Column::Account, true},
              {report.name, Column::Product, false},
              {report.sideText, Column::Kind, false},
              {report.GetEventText(), Column::Event, false},
              {report.priceText + (report.quantityText.empty() ? "" : " *"), Column::Price, true},
              {report.quantityText, Column::Quantity, true},
              {report.message, Column::Query, false}};
    // Empty pieces go before the widths are added up, so a report without a message or account
    // leaves no double gap.
    std::erase_if(parts_, [](const Part& part) { return part.text.empty(); });
    width_ = 0;
    const int height = std::max(fonts.text.GetHeight(), fonts.digits.GetHeight());
    for (Part& part : parts_) {
        const int width = (part.isInDigits ? fonts.digits : fonts.text).GetTextExtent(part.text).cx;
        part.rect = {width_, 0, width_ + width, height};
        // The gap also follows the last piece: widths of 30 and 20 give the spans 0 to 30 and 35
        // to 55, and a total of 60.
        width_ += width + kGap;
    }
}

void CMatchReportMarqueeItem::Draw(CDC& dc, const CColorSet& colors, CPoint origin, int, const Fonts& fonts) const
{
    CMatchReportColor scheme;
    scheme.SetColorSetKind(colors.GetKind());
    for (const Part& part : parts_) {
        const CRect rect = part.rect.Offset(origin);
        const CDCFontSelector font(dc, (part.isInDigits ? fonts.digits : fonts.text).GetFont());
        const bool isLimit =
            part.column == CMatchReportColor::Price && (report_.IsAtLimit(true) || report_.IsAtLimit(false));
        // The fill has to come before the text, which is drawn over it in the colour for limit
        // prices.
        if (isLimit) dc.FillSolidRect(rect, colors.GetColor(report_.IsAtLimit(true) ? color::Rise : color::Fall));
        dc.SetTextColor(isLimit            ? colors.GetColor(color::LimitUpText)
                        : part.column == 0 ? colors.GetColor(color::Text)
                                           : scheme.GetCellColor(part.column, report_.side));
        dc.DrawText(part.text, rect, DT_SINGLELINE | DT_CENTER | DT_VCENTER | DT_NOPREFIX);
    }
}

CRect CMatchReportMarqueeItem::GetPartRect(int part) const
{
    // The piece is looked up by its column because its index shifts when Measure drops empty
    // pieces before it. Without a product name, or for another part number, the rectangle is empty
    // and HitTest gives 0.
    const auto found = std::ranges::find(parts_, static_cast<int>(CMatchReportColor::Product), &Part::column);
    return part == kProductPart && found != parts_.end() ? found->rect : CRect{};
}

int CMatchReportMarqueeItem::HitTest(CPoint at) const
{
    return GetPartRect(kProductPart).Contains(at) ? kProductPart : 0;
}

CMatchReportMarqueeWnd::~CMatchReportMarqueeWnd() = default;

void CMatchReportMarqueeWnd::ClearReports()
{
    feed_.Clear();
    Reset();
    Invalidate();
}

void CMatchReportMarqueeWnd::AppendItems(Items& items)
{
    items.push_back(std::make_shared<CMatchReportMarqueeItem>(feed_.Next()));
}
