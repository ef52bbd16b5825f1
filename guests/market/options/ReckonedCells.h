// Values that the chain reckons itself, row by row, and when each of them last changed.
#pragma once

#include "core/Missing.h"
#include "core/Text.h"

class CReckonedCells
{
public:
    enum class Track { Quietly, WithLight }; // whether a change lights the cell up

    struct Cell {
        double value = kNoReal;
        CString text = kNoText;
        std::int64_t changedAt = 0; // by GetTickCount; 0 never
        bool isChanged = false;     // since it was last drawn
    };

    void Reset(int rows, int columns);
    void Set(int row, int column, double value, const char* format, Track track);
    const Cell& Get(int row, int column) const { return cells_[row * columns_ + column]; }
    void SetDrawn();

private:
    int columns_ = 0;
    std::vector<Cell> cells_;
};
