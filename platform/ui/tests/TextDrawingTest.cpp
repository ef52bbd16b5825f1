/*
 * Draws texts into small memory bitmaps and judges them by their pixels, by the bounds of their
 * ink or by the rectangle that the drawing returns. Where two ways of drawing must agree, each
 * fills a bitmap of its own and the two pixel lists are compared. The text is white on black
 * there, so that a pixel that is not black counts as ink.
 */
#include "testing/Steps.h"
#include "ui/DC.h"

namespace
{
constexpr CSize kSize{200, 60};
constexpr CPoint kStart{10, 5};

// Where a text leaves ink on a black ground.
CRect FindInk(const CDC& dc)
{
    // Starts empty and stays so when nothing is drawn. Right and bottom are exclusive: a single
    // lit pixel at 30, 7 gives 30, 7, 31, 8.
    CRect ink;
    for (int y = 0; y < kSize.cy; ++y) {
        for (int x = 0; x < kSize.cx; ++x) {
            if (dc.GetPixel({x, y}) != COLORREF{}) ink = Unite(ink, {x, y, x + 1, y + 1});
        }
    }
    return ink;
}

std::vector<std::uint32_t> GetPixels(const CDC& dc)
{
    std::vector<std::uint32_t> pixels;
    for (int y = 0; y < kSize.cy; ++y) {
        for (int x = 0; x < kSize.cx; ++x)
            pixels.push_back(dc.GetPixel({x, y}).value);
    }
    return pixels;
}

class Ground : public CMemDC
{
public:
    explicit Ground(const CFont& font = CFont()) : CMemDC(kSize)
    {
        SetTextColor(RGB(255, 255, 255));
        // A second text drawn beside a first must not wipe out ink of the first that reaches over
        // into its room.
        SetBkMode(TRANSPARENT);
        SelectObject(font);
    }
};

class Fonts : public testing::TestWithParam<LOGFONT>
{
};

// Columns, hit areas and labels are reckoned from measured widths.
TEST_P(Fonts, DrawAsWideAsTheyMeasure)
{
    const CFont font(GetParam());
    for (const char* text : {"AVAVTo.", "2330 晨曜電", "開高低收", "1,234.50%", "office ffi"}) {
        const int width = GetTextExtent(font, text).cx;
        Ground whole(font), parts(font);
        // The same text once in one go and once in two, the second part starting at the measured
        // width. A width reckoned otherwise than the drawing advances would shift the last two
        // characters.
        whole.TextOut(kStart, CString(text) + "國H");
        parts.TextOut(kStart, text);
        EXPECT_NEAR(FindInk(parts).right, kStart.x + width, 2) << text;
        parts.TextOut(kStart + CPoint{width, 0}, "國H");
        EXPECT_TRUE(GetPixels(whole) == GetPixels(parts)) << text;
    }
}

TEST_P(Fonts, HaveDigitsOfOneWidthAndInkWithinTheLine)
{
    const CFont font(GetParam());
    const int digit = GetTextExtent(font, "0").cx;
    for (const char* text : {"1", "4", "7", "9"})
        EXPECT_EQ(GetTextExtent(font, text).cx, digit) << text;

    Ground dc(font);
    dc.TextOut(kStart, "國龜臺gy()j");
    const CRect ink = FindInk(dc);
    EXPECT_GE(ink.top, kStart.y);
    EXPECT_LE(ink.bottom, kStart.y + GetTextMetrics(font).height);
}

INSTANTIATE_TEST_SUITE_P(Drawing, Fonts,
                         testing::Values(LOGFONT{}, LOGFONT{.face = "新細明體", .height = -16, .weight = FW_BOLD},
                                         LOGFONT{.face = "微軟正黑體", .height = -13},
                                         LOGFONT{.face = "Verdana", .height = -12, .weight = FW_BOLD},
                                         LOGFONT{.face = "no such face", .height = 18, .italic = true}));

TEST(Font, KeepsTheAskedFaceAndReckonsHeightsBothWays)
{
    EXPECT_EQ(CFont({.face = "微軟正黑體"}).GetLogFont().face, "微軟正黑體");
    const TEXTMETRIC characters = GetTextMetrics(CFont({.height = -20}));
    // A negative height counts the characters without the internal leading, a positive one the
    // whole line. So the height measured here, asked for as a positive one, has to come back
    // unchanged.
    EXPECT_EQ(characters.height - characters.internalLeading, 20);
    EXPECT_EQ(GetTextMetrics(CFont({.height = characters.height})).height, characters.height);
}

// The program writes simplified characters, whose punctuation stands at the lower left.
TEST(Font, HasThePunctuationOfSimplifiedTexts)
{
    for (const char* face : {"", "新细明体", "Arial", "Verdana"}) {
        const CFont font({.face = face, .height = -20});
        for (const char* sign : {"，", "。", "！"}) {
            Ground dc(font);
            dc.TextOut(kStart, sign);
            // At height 20 a full-width sign takes 20, so its left half ends at 10; a centred sign
            // would go beyond that.
            EXPECT_LE(FindInk(dc).right, kStart.x + 10) << face << sign;
        }
    }
}

struct Placed {
    const char* text;
    unsigned flags;
    CRect taken; // in lines and digits
};

// Each text in a room of ten digits and three lines.
TEST(DrawText, PlacesAndBreaksTexts)
{
    const CSize unit = GetTextExtent(CFont(), "0");
    // Four digits centred in ten leave (10 - 4) / 2 = 3 on the left, and one line in three leaves
    // one above: {3, 1, 7, 2}. "12345 678901" would need 12 and so breaks at the blank, while the
    // word of 14 digits has no blank and sticks out of the room. The & only marks the next
    // character and takes no width.
    const Placed cases[] = {
        {"12345", DT_SINGLELINE, {0, 0, 5, 1}},
        {"1234", DT_CENTER | DT_VCENTER | DT_SINGLELINE, {3, 1, 7, 2}},
        {"12345", DT_RIGHT | DT_BOTTOM | DT_SINGLELINE, {5, 2, 10, 3}},
        {"12\n345", DT_RIGHT, {7, 0, 10, 2}},
        {"12\r\n\r\n345", 0, {0, 0, 3, 3}},
        {"12345 678901 23456", DT_WORDBREAK, {0, 0, 6, 3}},
        {"12345678901234 5", DT_WORDBREAK, {0, 0, 14, 2}},
        {"1&23", DT_CALCRECT, {0, 0, 3, 1}},
    };
    for (const auto& [text, flags, taken] : cases) {
        CMemDC dc(kSize);
        // Begins at 8, 4, so that a result reckoned from the corner of the bitmap would not pass.
        const CRect room{8, 4, 8 + 10 * unit.cx, 4 + 3 * unit.cy};
        const CRect expected{room.left + taken.left * unit.cx,
                             room.top + taken.top * unit.cy,
                             room.left + taken.right * unit.cx,
                             room.top + taken.bottom * unit.cy};
        EXPECT_EQ(dc.DrawText(text, room, flags), expected) << text;
    }
}

TEST(DrawText, ShortensWhatIsTooLongAndStaysInItsRoom)
{
    const int room = GetTextExtent(CFont(), "晨曜...").cx;
    Ground dc, expected;
    dc.DrawText("晨曜電子", {10, 5, 10 + room, 25}, DT_SINGLELINE | DT_END_ELLIPSIS);
    expected.TextOut({10, 5}, "晨曜...");
    EXPECT_TRUE(GetPixels(dc) == GetPixels(expected));

    Ground clipped;
    clipped.DrawText("國國國", {10, 8, 31, 14}, DT_SINGLELINE);
    // The room is 21 wide and 6 high, too small for these characters. Ink right up to 31 shows
    // that a character is cut at the edge rather than left out whole.
    EXPECT_EQ(FindInk(clipped), Intersect(FindInk(clipped), {10, 8, 31, 14}));
    EXPECT_EQ(FindInk(clipped).right, 31);
}

// On a fine screen, on paper and in a preview.
TEST(DrawText, HasTheSameRoomHoweverLargeItIsShown)
{
    for (const CString text : {"551.50", "-1.02%", "2026/12/30", "晨曜電 開高低收"}) {
        const int width = GetTextExtent(CFont(), text).cx;
        for (const double scale : {0.4, 0.75, 1.25, 1.5, 2.0, 3.1}) {
            CMemDC dc(kSize, scale), whole(kSize, scale);
            // The room is exactly the width measured without a scale. Were the text wider at some
            // scale, an ellipsis would replace its end and the pixels would differ. DT_NOCLIP
            // keeps ink that hangs over the edge from making a difference.
            dc.DrawText(text, {10, 5, 10 + width, 25}, DT_SINGLELINE | DT_END_ELLIPSIS | DT_NOCLIP);
            whole.DrawText(text, {10, 5, 190, 25}, DT_SINGLELINE);
            EXPECT_TRUE(GetPixels(dc) == GetPixels(whole)) << text << " " << scale;
        }
    }
}

TEST(DrawText, UnderlinesTheMarkedCharacter)
{
    Ground marked, plain;
    marked.DrawText("存檔(&S)", {10, 5, 100, 25}, DT_SINGLELINE);
    plain.DrawText("存檔(S)", {10, 5, 100, 25}, DT_SINGLELINE | DT_NOPREFIX);
    const int from = 10 + GetTextExtent(CFont(), "存檔(").cx, width = GetTextExtent(CFont(), "S").cx;
    const int y = 5 + GetTextMetrics(CFont()).ascent + 1;
    plain.FillSolidRect({from, y, from + width, y + 1}, RGB(255, 255, 255));
    EXPECT_TRUE(GetPixels(marked) == GetPixels(plain));
}
} // namespace
