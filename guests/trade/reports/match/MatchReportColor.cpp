#include "trade/reports/match/MatchReportColor.h"

namespace
{
struct Scheme {
    COLORREF bought, sold, buying, selling, event, soldPrice;
    bool hasPlainBoughtPrice = false; // in soldPrice, not in the color of events
};

constexpr Scheme kBlack{.bought = RGB(255, 0, 0),
                        .sold = RGB(0, 176, 52),
                        .buying = RGB(235, 107, 118),
                        .selling = RGB(199, 225, 157),
                        .event = RGB(248, 244, 0),
                        .soldPrice = RGB(255, 0, 255)};
constexpr Scheme kBlueOrWhite{.bought = RGB(255, 0, 0),
                              .sold = RGB(0, 159, 60),
                              .buying = RGB(175, 93, 156),
                              .selling = RGB(169, 131, 79),
                              .event = RGB(0, 168, 235),
                              .soldPrice = RGB(152, 0, 52)};
constexpr Scheme kProjectedBlack{.bought = RGB(238, 16, 90),
                                 .sold = RGB(0, 159, 60),
                                 .buying = RGB(80, 203, 253),
                                 .selling = RGB(172, 211, 114),
                                 .event = RGB(238, 16, 90),
                                 .soldPrice = RGB(255, 185, 106)};
constexpr Scheme kProjected{.bought = RGB(238, 16, 90),
                            .sold = RGB(2, 129, 65),
                            .buying = RGB(165, 39, 163),
                            .selling = RGB(0, 114, 188),
                            .event = RGB(255, 1, 255),
                            .soldPrice = RGB(98, 98, 98),
                            .hasPlainBoughtPrice = true};
constexpr const Scheme* kSchemes[] = {
    &kBlack, &kBlueOrWhite, &kBlueOrWhite, &kProjectedBlack, &kProjected, &kProjected};
} // namespace

COLORREF CMatchReportColor::GetCellColor(int column, int side) const
{
    if (kind_ < 0 || kind_ >= std::ssize(kSchemes) || column < Time || column > Quantity) return RGB(0, 0, 0);
    const Scheme& scheme = *kSchemes[kind_];
    using Rec = CMatchReportRec;
    if (column == Event) return scheme.event;
    if (column == Price) {
        const bool isEvent = side == Rec::Buying || (side == Rec::Bought && !scheme.hasPlainBoughtPrice);
        return isEvent ? scheme.event : scheme.soldPrice;
    }
    return side == Rec::Bought   ? scheme.bought
           : side == Rec::Sold   ? scheme.sold
           : side == Rec::Buying ? scheme.buying
                                 : scheme.selling;
}
