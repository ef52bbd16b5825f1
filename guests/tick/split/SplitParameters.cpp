/*
 * Turns the parameters into the page's XML text and back, and does the arithmetic of places,
 * positions and pages. A place is a pane of the layout, a position is a symbol's rank within one
 * page, and adding baseSymbolIndex to a position gives the list index. The special page differs by
 * a fixed table and by two places that show no symbol of the list.
 */
#include "tick/split/SplitParameters.h"

#include "kyUtil/AttrSet.h"

#include <algorithm>

namespace
{
struct Grid {
    int symbols;
    const char* layout;
};
// Two and three symbols take layouts of four and six places, since each symbol appears in two
// rows.
constexpr Grid kGrids[] = {{2, "4.kys"}, {3, "6_1.kys"}, {4, "4.kys"}, {6, "6_1.kys"}, {9, "9.kys"}};
constexpr int kSpecialCount = 9;
// Indexed by place; -1 marks the two places without a position. The seven others hold each
// position from 0 to 6 once, which matches a page length of 9 - 2.
constexpr int kSpecialPositions[kSpecialCount] = {0, 1, 2, -1, -1, 3, 6, 5, 4};
} // namespace

std::optional<SplitParameters> SplitParameters::Load(const CString& text)
{
    const CXmlNode data = ParseXml(text);
    if (!data) return {};
    SplitParameters read;
    CAttrSet element(data, CAttrSet::Use::Read);
    element.GetAttr("FontSize", read.fontSize);
    element.GetAttr("TextFontFace", read.textFontFace);
    element.GetAttr("DigitFontFace", read.digitFontFace);
    element.GetAttr("SymbolCount", read.symbolCount);
    element.GetAttr("SubChart1", read.subChart1);
    element.GetAttr("SubChart2", read.subChart2);
    element.GetAttr("WatchListID", read.watchListID);
    element.GetAttr("BaseSymbolIndex", read.baseSymbolIndex);
    element.GetOptionalAttr("Extra", read.extra, {});
    // A missing attribute makes the whole text invalid; Extra alone may be absent.
    if (!element.IsComplete()) return {};
    // A negative index would point before the list.
    read.baseSymbolIndex = std::max(read.baseSymbolIndex, 0);
    return read;
}

CString SplitParameters::Save() const
{
    const CXmlNode data = MakeXml("data");
    CAttrSet element(data, CAttrSet::Use::Write);
    element.SetAttr("FontSize", fontSize);
    element.SetAttr("TextFontFace", textFontFace);
    element.SetAttr("DigitFontFace", digitFontFace);
    element.SetAttr("SymbolCount", symbolCount);
    element.SetAttr("SubChart1", subChart1);
    element.SetAttr("SubChart2", subChart2);
    element.SetAttr("WatchListID", watchListID);
    element.SetAttr("BaseSymbolIndex", baseSymbolIndex);
    element.SetAttr("Extra", extra);
    return data.ToText();
}

void SplitParameters::MakeSpecialCount()
{
    if (IsSpecial()) symbolCount = kSpecialCount;
}

const char* SplitParameters::GetLayoutName() const
{
    const auto grid = std::ranges::find(kGrids, symbolCount, &Grid::symbols);
    return grid == std::end(kGrids) ? "" : grid->layout;
}

std::optional<int> SplitParameters::GetPosition(int place) const
{
    const int length = GetPageLength();
    if (place < 0 || length <= 0) return {};
    // The remainder folds the second row onto the first: with three symbols, place 5 gives 5 % 3 =
    // 2.
    const int position = IsSpecial() && place < kSpecialCount ? kSpecialPositions[place] : place;
    return position < 0 ? std::nullopt : std::optional(position % length);
}

void SplitParameters::TurnPage(int step, int listLength)
{
    const int length = GetPageLength();
    if (length <= 0 || listLength <= 0) return;
    baseSymbolIndex += step * length;
    if (baseSymbolIndex >= listLength) baseSymbolIndex = 0;
    else if (baseSymbolIndex < 0) baseSymbolIndex = (listLength - 1) / length * length;
}

std::optional<int> SplitParameters::GetNextContent(int content, int step)
{
    const auto current = std::ranges::find(kContents, content);
    if (current == kContents.end()) return {};
    const int count = static_cast<int>(kContents.size());
    // Adding count keeps the sum from going negative: one step back from the first content gives
    // (0 - 1 + 9) % 9 = 8, the last one.
    return kContents[(static_cast<int>(current - kContents.begin()) + step + count) % count];
}
