#include "draw/TextBlocks.h"

#include "core/Resource.h"
#include "ui/DC.h"

#include <numeric>

namespace
{
constexpr COLORREF kBlue = RGB(0, 0, 255);
constexpr unsigned kOneLine = DT_SINGLELINE | DT_VCENTER | DT_END_ELLIPSIS | DT_NOPREFIX;

int GetCharacterWidth(const CFont& font) { return GetTextExtent(font, "國").cx; }
} // namespace

std::vector<CString> SplitIntoCharacters(const CString& text)
{
    std::vector<CString> characters;
    for (const char byte : text) {
        if ((byte & 0xC0) != 0x80 || characters.empty()) characters.emplace_back();
        characters.back() += byte;
    }
    return characters;
}

CTextCellGrid::CTextCellGrid(int rows, int columns)
    : rows_(rows), columns_(columns), textFont_({.face = "新細明體", .height = 15, .weight = FW_BOLD}),
      digitFont_(textFont_)
{
}

void CTextCellGrid::SetSize(int rows, int columns)
{
    rows_ = rows;
    columns_ = columns;
}

void CTextCellGrid::SetFonts(const CFont& text, const CFont& digits)
{
    textFont_ = text;
    digitFont_ = digits;
}

template <class T>
T CTextCellGrid::Get(const Looks<T>& looks, int row, int column, T missing) const
{
    const int index = looks.per == Per::Column ? column : column * rows_ + row;
    return index < std::ssize(looks.values) ? looks.values[index] : missing;
}

CString CTextCellGrid::GetText(int row, int column) const
{
    const int index = column * rows_ + row;
    return index < std::ssize(texts_) ? texts_[index] : CString();
}

std::vector<int> CTextCellGrid::MeasureColumns() const
{
    std::vector<int> widths(std::max(columns_, 0));
    for (int column = 0; column < columns_; ++column) {
        int& width = widths[column];
        for (int row = 0; row < rows_; ++row)
            width = std::max(width, GetTextExtent(Get(fonts_, row, column, textFont_), GetText(row, column)).cx);
        if (width > 0) width += GetCharacterWidth(textFont_);
    }
    return widths;
}

std::vector<int> CTextCellGrid::LayoutNaturalWidths(const CRect& rect) const
{
    std::vector<int> widths = MeasureColumns();
    const int filled = static_cast<int>(std::ssize(widths) - std::ranges::count(widths, 0));
    const int spare = std::max(0, rect.Width() - std::reduce(widths.begin(), widths.end()));
    for (int& width : widths) {
        if (width > 0) width += spare / filled;
    }
    return widths;
}

CString CTextCellGrid::FitText(const CString& text, const CFont& font, int width) const
{
    const int digit = GetTextExtent(digitFont_, "0").cx, character = GetCharacterWidth(textFont_);
    if (text.empty()) return {};
    if (GetTextExtent(font, text).cx <= digit) return width > digit ? text : width >= digit / 2 ? "." : "";
    if (width > character && 2 * width <= 3 * character) return "..";
    return width < digit ? "" : width > character ? text : ".";
}

bool CTextCellGrid::Draw(CDC& dc, const CRect& rect) const
{
    if (rect.IsEmpty() || texts_.empty()) return false;
    int height = GetTextMetrics(textFont_).height;
    for (const CFont& font : fonts_.values)
        height = std::max(height, GetTextMetrics(font).height);
    height += 4;

    const std::vector<int> widths = LayoutNaturalWidths(rect);
    for (int column = 0, left = rect.left; column < columns_ && left < rect.right; left += widths[column++]) {
        CRect cell{left, rect.top, std::min(left + widths[column], rect.right), rect.top + height};
        for (int row = 0; row < rows_ && cell.bottom <= rect.bottom; ++row, cell = cell.Offset({0, height})) {
            const CDCFontSelector font(dc, Get(fonts_, row, column, textFont_));
            const CColorText ink(dc, Get(colors_, row, column, kBlue));
            const CString text = FitText(GetText(row, column), dc.GetCurrentFont(), cell.Width());
            dc.DrawText(text, cell, DT_CENTER | kOneLine);
        }
    }
    return true;
}
