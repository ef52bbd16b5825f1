/*
 * Checks that bitmaps survive being written and read, and that image lists cut a strip into
 * pictures of equal width. Small bitmaps of known colours make each expected pixel easy to count.
 */
#include "ui/Bitmap.h"
#include "core/Resource.h"
#include "ui/DC.h"

#include <gtest/gtest.h>

namespace
{
constexpr COLORREF kMask = RGB(192, 192, 192), kRed = RGB(255, 0, 0), kBlue = RGB(0, 0, 255);

TEST(Bitmap, ComesBackFromTheBytesOfItsFile)
{
    // Pixels come row by row, so {0, 1} is the fourth: 1 * 3 + 0 = index 3, blue.
    const CBitmap bitmap({3, 2}, {kRed, kBlue, kMask, kBlue, kRed, kBlue});
    for (const char* format : {"BMP", "PNG"}) {
        const CBitmap read(bitmap.ToFile(format));
        ASSERT_EQ(read.GetSize(), bitmap.GetSize()) << format;
        EXPECT_EQ(read.GetPixel({2, 0}), kMask);
        EXPECT_EQ(read.GetPixel({0, 1}), kBlue);
    }
    EXPECT_TRUE(CBitmap("no picture").IsEmpty());
    EXPECT_TRUE(CBitmap("").IsEmpty());
}

TEST(ImageList, ComesOutOfTheResources)
{
    static const CString strip = CBitmap({4, 1}, {kRed, kRed, kBlue, kBlue}).ToFile("PNG");
    // A strip 4 wide holds two pictures of 2; picture 1 begins at the third pixel, which is blue.
    static const PictureResource pictures[] = {{.id = 7, .imageSize = {2, 1}, .file = strip}};
    static const Resources resources{.bitmaps = pictures};
    static const LinkResources link(resources);

    const CImageList images(BitmapId{7});
    ASSERT_EQ(images.GetImageCount(), 2);
    EXPECT_EQ(images.GetImage(1).GetPixel({0, 0}), kBlue);
    EXPECT_EQ(CImageList(BitmapId{8}).GetImageCount(), 0);
    EXPECT_TRUE(CBitmap(IconId{7}).IsEmpty());
}

TEST(ImageList, DrawsOnePictureOfTheStrip)
{
    CImageList images({2, 1});
    images.Add(CBitmap({5, 1}, {kRed, kRed, kMask, kBlue, kRed}));
    ASSERT_EQ(images.GetImageCount(), 2); // what is left of the strip is no picture
    CMemDC dc({4, 1});
    images.Draw(dc, 1, {1, 0});
    // Index 2 is one past the last picture and must draw nothing.
    images.Draw(dc, 2, {1, 0});
    // Grey is drawn like any other colour, not left out as transparent.
    EXPECT_EQ(dc.GetPixel({1, 0}), kMask);
    EXPECT_EQ(dc.GetPixel({2, 0}), kBlue);
    EXPECT_EQ(dc.GetPixel({3, 0}), COLORREF{});
}
} // namespace
