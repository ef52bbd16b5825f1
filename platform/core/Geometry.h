// Points, sizes and rectangles in whole pixels. A rectangle's right and bottom edge lie outside it.
#pragma once

struct CPoint {
    int x = 0;
    int y = 0;
    friend bool operator==(CPoint, CPoint) = default;
};

struct CSize {
    int cx = 0;
    int cy = 0;
    friend bool operator==(CSize, CSize) = default;
};

struct CRect {
    int left = 0;
    int top = 0;
    int right = 0;
    int bottom = 0;

    int Width() const { return right - left; }
    int Height() const { return bottom - top; }
    CSize Size() const { return {Width(), Height()}; }
    CPoint TopLeft() const { return {left, top}; }
    bool IsEmpty() const { return Width() <= 0 || Height() <= 0; }
    friend bool operator==(const CRect&, const CRect&) = default;
};
