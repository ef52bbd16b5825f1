// A page of quotes in which every number is new, drawn as often as the market moves.
#include "benchmarks/Comparison.h"
#include "draw/ColorSet.h"
#include "draw/Fonts.h"
#include "draw/QuoteCell.h"
#include "kyStock/StockKey.h"
#include "ui/DC.h"

#include <QImage>
#include <QPainter>

namespace
{
// 600 cells on a page of 1,080 by 720 pixels. All three grids take their places from GetCell, so a
// change here moves them alike.
constexpr int kRows = 40, kColumns = 15, kRowHeight = 18, kColumnWidth = 72, kMargin = 3;
constexpr CSize kSize{kColumns * kColumnWidth, kRows* kRowHeight};
constexpr std::size_t kPages = 32;
constexpr COLORREF kColors[] = {RGB(255, 80, 80), RGB(80, 255, 80), RGB(255, 255, 255)};
constexpr COLORREF kBackground = RGB(10, 10, 30), kLine = RGB(60, 60, 60);

// Pages of texts that are all different, each kind of text made before the clock runs.
template <class Text>
const std::vector<Text>& GetPage(std::size_t number)
{
    // One set for each type of text, made at the first call. That call comes from IsAsPlain,
    // before any measured loop.
    static const auto pages = [] {
        std::vector<std::vector<Text>> made(kPages);
        // The value only rises, by 37 a cell, so no two of the 19,200 texts are equal: "100.07",
        // "100.44" and so on up to "7203.70".
        int value = 10007;
        for (auto& page : made) {
            for (int cell = 0; cell < kRows * kColumns; ++cell, value += 37) {
                page.push_back(Text(Format("%d.%02d", value / 100, value % 100).c_str()));
            }
        }
        return made;
    }();
    // Callers may count on without end: page 33 is page 1 again.
    return pages[number % kPages];
}

// Each cell leaves out its last column and row of pixels, where the line colour of the ground
// stays visible. Cell 16 is the second of the second row and gets {72, 18, 143, 35}.
CRect GetCell(int cell)
{
    const int left = cell % kColumns * kColumnWidth, top = cell / kColumns * kRowHeight;
    return {left, top, left + kColumnWidth - 1, top + kRowHeight - 1};
}

class OurGrid
{
public:
    OurGrid()
    {
        dc_.SelectObject(CFont{{.face = "Verdana", .height = -12}});
        dc_.SetBkMode(TRANSPARENT);
    }

    void Draw(std::size_t page)
    {
        dc_.FillSolidRect({0, 0, kSize.cx, kSize.cy}, kLine);
        for (int cell = 0; const CString& text : GetPage<CString>(page)) {
            const CRect rect = GetCell(cell);
            dc_.FillSolidRect(rect, kBackground);
            // The count moves on only here, after GetCell has used it for the same cell.
            dc_.SetTextColor(kColors[cell++ % 3]);
            dc_.DrawText(text, rect.Inflate(-kMargin, 0), DT_RIGHT | DT_VCENTER | DT_SINGLELINE);
        }
    }
    COLORREF GetPixel(CPoint at) const { return dc_.GetPixel(at); }

private:
    CMemDC dc_{kSize};
};

// The same page by the painter of quote tables, which looks for limits, marks and whatever else a price may have.
class CellGrid
{
public:
    void Draw(std::size_t page)
    {
        dc_.FillSolidRect({0, 0, kSize.cx, kSize.cy}, kLine);
        for (int cell = 0; const CString& text : GetPage<CString>(page)) {
            const CRect rect = GetCell(cell);
            dc_.FillSolidRect(rect, kBackground);
            // The value has nothing to do with the text; counting from one keeps it from being
            // zero.
            const QuoteValue shown{.text = text, .value = cell + 1, .color = kColors[cell % 3]};
            DrawQuoteCell(dc_, colors_, font_, key_, {.field = field::BidPrice, .rect = rect, .shown = shown});
            ++cell;
        }
    }
    COLORREF GetPixel(CPoint at) const { return dc_.GetPixel(at); }

private:
    CMemDC dc_{kSize};
    CColorSet colors_;
    CFontRef font_{CFont({.face = "Verdana", .height = -12})};
    CStockKey key_;
};

class PlainGrid
{
public:
    PlainGrid()
    {
        // IsAsPlain wants equal pixels, so font, size and hinting here have to match what OurGrid
        // gets for Verdana with a height of -12.
        QFont font("DejaVu Sans");
        font.setPixelSize(12);
        font.setHintingPreference(QFont::PreferFullHinting);
        painter_.setFont(font);
    }

    void Draw(std::size_t page)
    {
        painter_.fillRect(picture_.rect(), ToColor(kLine));
        for (int cell = 0; const QString& text : GetPage<QString>(page)) {
            const CRect rect = GetCell(cell);
            // QRect takes a width and a height where CRect holds edges.
            const QRect room(rect.left, rect.top, rect.Width(), rect.Height());
            painter_.fillRect(room, ToColor(kBackground));
            painter_.setPen(ToColor(kColors[cell++ % 3]));
            painter_.drawText(room.adjusted(kMargin, 0, -kMargin, 0), Qt::AlignRight | Qt::AlignVCenter, text);
        }
    }
    // The two colour types keep red and blue in opposite places, so the pixel is taken apart and
    // put together again before it can be compared.
    COLORREF GetPixel(CPoint at) const
    {
        const QRgb pixel = picture_.pixel(at.x, at.y);
        return RGB(qRed(pixel), qGreen(pixel), qBlue(pixel));
    }

private:
    static QColor ToColor(COLORREF color) { return {GetRValue(color), GetGValue(color), GetBValue(color)}; }

    QImage picture_{kSize.cx, kSize.cy, QImage::Format_RGB32};
    // Declared after the picture that it paints on, so it is built later and destroyed earlier.
    QPainter painter_{&picture_};
};

// Draws page 0 with both grids and compares all 777,600 pixels; the first difference ends it.
template <class Grid>
bool IsAsPlain()
{
    Grid ours;
    PlainGrid plain;
    ours.Draw(0);
    plain.Draw(0);
    for (int y = 0; y < kSize.cy; ++y) {
        for (int x = 0; x < kSize.cx; ++x) {
            if (ours.GetPixel({x, y}) != plain.GetPixel({x, y})) return false;
        }
    }
    return true;
}

template <class Grid>
void DrawGrid(benchmark::State& state)
{
    // Compared once for each kind of grid, however often the benchmark is called, and outside the
    // measured loop. A grid that draws something else gets no time at all, since its speed would
    // say nothing.
    static const bool isAsPlain = IsAsPlain<Grid>();
    if (!isAsPlain) return state.SkipWithError("the two pictures differ");
    Grid grid;
    // Raised before each drawing, so every turn shows other texts than the turn before.
    std::size_t page = 0;
    for (auto _ : state)
        grid.Draw(++page);
}

const Comparison quoteGrid{"Quote grid with new numbers", 0.65, DrawGrid<OurGrid>, DrawGrid<PlainGrid>};
const Comparison quoteCells{"Quote cells with new numbers", 0.8, DrawGrid<CellGrid>, DrawGrid<PlainGrid>};
} // namespace
