#include "kyReport/Items.h"
#include "ui/DC.h"

#include <gtest/gtest.h>

namespace
{
constexpr CRect kCell{0, 0, 54, 21};

std::vector<unsigned> Draw(const CString& text)
{
    CXTPReportControl report;
    report.GetPaintManager().SetTextFont(CFont({.height = -15}));
    CMemDC dc(kCell.Size());
    dc.FillSolidRect(kCell, RGB(255, 255, 255));
    CQTReportItemText({}, {}, {}, text)
        .Draw(dc, {.control = &report, .rect = kCell}, {.text = text, .color = {}, .alignment = DT_CENTER});
    std::vector<unsigned> pixels;
    for (int y = 0; y < kCell.bottom; ++y)
        for (int x = 0; x < kCell.right; ++x)
            pixels.push_back(dc.GetPixel({x, y}).value);
    return pixels;
}

TEST(LadderCell, ShowsALargeVolumeToItsEnd)
{
    for (const int ordered : {119, 1'190, 11'900})
        EXPECT_NE(Draw(Format("%d(0)", ordered)), Draw(Format("%d(8)", ordered))) << ordered;
}
} // namespace
