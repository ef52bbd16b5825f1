// How an area is divided into cells with bars between them: where they lie at any size, and how bars are moved and
// cells are split and taken away.
#pragma once

#include "core/Geometry.h"

#include <optional>
#include <vector>

// Side by side with upright bars between them, or one above the other.
enum class Division { Columns, Rows };

struct SplitBar {
    Division division = Division::Columns;
    int position = 0; // of its middle
    int least = 0;    // how far it can be moved
    int most = 0;
    int from = 0; // where it begins and ends
    int to = 0;
    std::vector<int> before; // the cells that end at it
    std::vector<int> after;

    CRect GetRect(int at) const; // as if it stood there
};

class CArea
{
public:
    static constexpr int kBorder = 1;   // around each cell, so a bar is twice as wide
    static constexpr int kMinCell = 24; // the customer can make none smaller, so that none gets lost

    CArea() = default;
    CArea(CSize size, const std::vector<CRect>& cells); // their bars may be a little wider or narrower than ours

    CSize GetSize() const { return size_; }
    int GetCount() const { return static_cast<int>(tiles_.size()); }
    CRect GetRect(int cell) const { return tiles_[cell].Inflate(-kBorder, -kBorder); }
    // Larger than asked for where a cell would vanish.
    [[nodiscard]] CArea Scale(CSize size) const;

    // A bar runs on where others cross it. Its shortest piece is the least that can be moved without leaving a hole.
    enum class Reach { Whole, ShortestPiece };
    std::optional<SplitBar> FindBar(CPoint at, Reach reach = Reach::Whole) const;
    void MoveBar(const SplitBar& bar, int position);

    // Into equal parts. The cell keeps the first one, and the others are appended.
    bool CanSplit(int cell, Division division, int parts) const;
    void Split(int cell, Division division, int parts);

    // Its neighbours take its room: the first that fit it exactly of those to the left, above, to the right, below.
    bool CanMerge(int cell) const { return FindHeirs(cell).has_value(); }
    int Merge(int cell); // answers with one who took it, by its new index

    friend bool operator==(const CArea&, const CArea&) = default;

private:
    struct Heirs {
        std::vector<int> cells;
        int CRect::*edge; // that moves
    };

    void CloseGaps(Division division);
    SplitBar GrowBar(Division division, int position, int along, Reach reach) const;
    std::optional<Heirs> FindHeirs(int cell) const;

    CSize size_;
    std::vector<CRect> tiles_; // the cells with their borders: neighbours share an edge, which scaling cannot part
};
