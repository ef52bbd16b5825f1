/*
 * Keeps an area as tiles, which are cells grown by their border, so that neighbours share the same
 * edge value. Edges turns a division into member pointers, and one body of code then serves
 * columns and rows. The constructor closes the gaps of stored cells first, because bars and heirs
 * are found by comparing edges for equality. A SplitBar holds cell indexes, so it must be used
 * before a Merge shifts them.
 */
#include "draw/Area.h"

namespace
{
constexpr int kGrip = 3;    // to each side of a bar's middle
constexpr int kMaxGap = 4;  // between the tiles of a stored area
constexpr int kMinTile = 4; // when the window shrinks

// Lets one rule serve columns and rows. A bar divides between low and high, and runs from "from" to "to".
struct Edges {
    int CRect::*low;
    int CRect::*high;
    int CRect::*from;
    int CRect::*to;
    int CSize::*extent;
    int CPoint::*across;
    int CPoint::*along;

    int GetLength(const CRect& tile) const { return tile.*high - tile.*low; }
    // Strict on both sides: tiles from 0 to 10 and from 10 to 20 only meet at a corner and are not
    // level.
    bool AreLevel(const CRect& a, const CRect& b) const { return a.*from < b.*to && b.*from < a.*to; }
};

Edges GetEdges(Division division)
{
    if (division == Division::Columns)
        return {&CRect::left, &CRect::right, &CRect::top, &CRect::bottom, &CSize::cx, &CPoint::x, &CPoint::y};
    return {&CRect::top, &CRect::bottom, &CRect::left, &CRect::right, &CSize::cy, &CPoint::y, &CPoint::x};
}

constexpr std::array kDivisions = {Division::Columns, Division::Rows};
} // namespace

CRect SplitBar::GetRect(int at) const
{
    const Edges edges = GetEdges(division);
    CRect rect;
    rect.*edges.low = at - CArea::kBorder;
    rect.*edges.high = at + CArea::kBorder;
    rect.*edges.from = from;
    rect.*edges.to = to;
    return rect;
}

CArea::CArea(CSize size, const std::vector<CRect>& cells) : size_(size)
{
    for (const CRect& cell : cells)
        tiles_.push_back(cell.Inflate(kBorder, kBorder));
    for (const Division division : kDivisions)
        CloseGaps(division);
}

void CArea::CloseGaps(Division division)
{
    const Edges edges = GetEdges(division);
    const auto snap = [](int& edge, int line) {
        if (std::abs(edge - line) <= kMaxGap) edge = line;
    };
    for (CRect& tile : tiles_) {
        if (edges.GetLength(tile) <= 2 * kMaxGap) continue; // both its edges might go to the same line
        snap(tile.*edges.low, 0);
        snap(tile.*edges.high, size_.*edges.extent);
        for (const CRect& other : tiles_) {
            // Only the high edge gives way: with 101 here and 99 as the neighbour's low edge, both
            // become 99.
            if (edges.AreLevel(tile, other)) snap(tile.*edges.high, other.*edges.low);
        }
    }
}

CArea CArea::Scale(CSize size) const
{
    CArea scaled = *this;
    for (const Division division : kDivisions) {
        const Edges edges = GetEdges(division);
        const int from = size_.*edges.extent;
        int to = size.*edges.extent;
        // Raises the size until the narrowest tile keeps about kMinTile. If a tile of 20 in 1000
        // is asked to fit into 100, the size becomes 1000 * 4 / 20 + 1 = 201. The inner min keeps
        // a tile that is already narrower from asking for more than the present size.
        for (const CRect& tile : tiles_)
            to = std::max(to, std::min(from, from * kMinTile / edges.GetLength(tile) + 1));
        scaled.size_.*edges.extent = to;
        for (CRect& tile : scaled.tiles_) {
            // Each edge is scaled by its place and not by the tile's length, so equal edges stay
            // equal. Half of "from" rounds to the nearest: 333 of 1000 becomes 167 of 500.
            for (int CRect::*const edge : {edges.low, edges.high})
                tile.*edge = (tile.*edge * to + from / 2) / from;
        }
    }
    return scaled;
}

std::optional<SplitBar> CArea::FindBar(CPoint at, Reach reach) const
{
    for (const Division division : kDivisions) {
        const Edges edges = GetEdges(division);
        const int across = at.*edges.across;
        const int along = at.*edges.along;
        for (const CRect& tile : tiles_) {
            const int position = tile.*edges.high;
            const bool isNear = across >= position - kGrip && across < position + kGrip;
            if (!isNear || along < tile.*edges.from || along >= tile.*edges.to) continue;
            SplitBar bar = GrowBar(division, position, along, reach);
            // The area's far rim is a high edge too, but no cell begins there, so it is no bar.
            if (!bar.after.empty()) return bar;
        }
    }
    return {};
}

// From one point, until no further cell on either side touches it.
SplitBar CArea::GrowBar(Division division, int position, int along, Reach reach) const
{
    const Edges edges = GetEdges(division);
    // With 1, a cell that merely meets the stretch joins it: one that ends at 50 reaches a bar
    // that begins at 50. With 0 it has to overlap.
    const int slack = reach == Reach::Whole ? 1 : 0;
    SplitBar bar{
        .division = division, .position = position, .most = size_.*edges.extent, .from = along, .to = along + 1};
    // Runs again as long as the last pass added a cell, since a longer bar may now reach cells
    // that were passed over before.
    for (bool hasGrown = true; std::exchange(hasGrown, false);) {
        for (int cell = 0; cell < GetCount(); ++cell) {
            const CRect& tile = tiles_[cell];
            const bool isBefore = tile.*edges.high == position;
            if (!isBefore && tile.*edges.low != position) continue;
            if (tile.*edges.to + slack <= bar.from || tile.*edges.from - slack >= bar.to) continue;
            std::vector<int>& side = isBefore ? bar.before : bar.after;
            if (std::ranges::find(side, cell) != side.end()) continue;

            side.push_back(cell);
            bar.from = std::min(bar.from, tile.*edges.from);
            bar.to = std::max(bar.to, tile.*edges.to);
            // A cell already below kMinCell stops the bar where it is instead of pushing it: from
            // 100 to 110, the least is 110 and not 124. So least never exceeds most, which the
            // clamp in MoveBar needs.
            if (isBefore) bar.least = std::max(bar.least, std::min(position, tile.*edges.low + kMinCell));
            else bar.most = std::min(bar.most, std::max(position, tile.*edges.high - kMinCell));
            hasGrown = true;
        }
    }
    return bar;
}

void CArea::MoveBar(const SplitBar& bar, int position)
{
    const Edges edges = GetEdges(bar.division);
    position = std::clamp(position, bar.least, bar.most);
    for (const int cell : bar.before)
        tiles_[cell].*edges.high = position;
    for (const int cell : bar.after)
        tiles_[cell].*edges.low = position;
}

bool CArea::CanSplit(int cell, Division division, int parts) const
{
    return GetEdges(division).GetLength(tiles_[cell]) >= parts * kMinCell;
}

void CArea::Split(int cell, Division division, int parts)
{
    const Edges edges = GetEdges(division);
    // A copy, because the cell's own edge changes at once and emplace_back may move the tiles.
    const CRect whole = tiles_[cell];
    // Multiplies before it divides, and neighbours use the same cut, so rounding leaves no hole:
    // 100 in three parts is cut at 33, 66 and 100.
    const auto getCut = [&](int part) { return whole.*edges.low + edges.GetLength(whole) * part / parts; };
    tiles_[cell].*edges.high = getCut(1);
    for (int part = 1; part < parts; ++part) {
        CRect& tile = tiles_.emplace_back(whole);
        tile.*edges.low = getCut(part);
        tile.*edges.high = getCut(part + 1);
    }
}

std::optional<CArea::Heirs> CArea::FindHeirs(int cell) const
{
    const CRect& gone = tiles_[cell];
    for (const bool isBefore : {true, false}) {
        for (const Division division : kDivisions) {
            const Edges edges = GetEdges(division);
            Heirs heirs{.edge = isBefore ? edges.high : edges.low};
            const int line = gone.*(isBefore ? edges.low : edges.high);
            int covered = 0;
            for (int other = 0; other < GetCount(); ++other) {
                const CRect& tile = tiles_[other];
                const bool isWithin = tile.*edges.from >= gone.*edges.from && tile.*edges.to <= gone.*edges.to;
                if (tile.*heirs.edge != line || !isWithin) continue;
                heirs.cells.push_back(other);
                covered += tile.*edges.to - tile.*edges.from;
            }
            // Where tiles do not overlap, equal sums mean that the heirs fill the whole side. A
            // side of 100 fits tiles of 60 and 40, but not one of 120, which is not within it.
            if (covered == gone.*edges.to - gone.*edges.from) return heirs;
        }
    }
    return {};
}

int CArea::Merge(int cell)
{
    // Throws when there are no heirs, so ask CanMerge first.
    const Heirs heirs = FindHeirs(cell).value();
    for (const int heir : heirs.cells)
        tiles_[heir].*heirs.edge = tiles_[cell].*heirs.edge;
    tiles_.erase(tiles_.begin() + cell);
    const int first = heirs.cells.front();
    // Erasing moves the later tiles down by one: after cell 2 is gone, heir 5 is 4.
    return first > cell ? first - 1 : first;
}
