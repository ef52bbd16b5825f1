// Points, sizes and rectangles in whole pixels. A rectangle's right and bottom edge lie outside it.
#pragma once

#include <algorithm>

struct CPoint {
    int x = 0;
    int y = 0;
    friend bool operator==(CPoint, CPoint) = default;
    friend CPoint operator+(CPoint a, CPoint b) { return {a.x + b.x, a.y + b.y}; }
    friend CPoint operator-(CPoint a, CPoint b) { return {a.x - b.x, a.y - b.y}; }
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
    CPoint CenterPoint() const { return {left + Width() / 2, top + Height() / 2}; }
    bool IsEmpty() const { return Width() <= 0 || Height() <= 0; }
    bool Contains(CPoint at) const { return at.x >= left && at.x < right && at.y >= top && at.y < bottom; }

    [[nodiscard]] CRect Offset(CPoint by) const { return {left + by.x, top + by.y, right + by.x, bottom + by.y}; }
    // Outwards on every side; negative measures go inwards.
    [[nodiscard]] CRect Inflate(int dx, int dy) const { return {left - dx, top - dy, right + dx, bottom + dy}; }

    friend bool operator==(const CRect&, const CRect&) = default;
};

// What lies in both; empty when they do not meet.
inline CRect Intersect(const CRect& a, const CRect& b)
{
    const CRect common{
        std::max(a.left, b.left), std::max(a.top, b.top), std::min(a.right, b.right), std::min(a.bottom, b.bottom)};
    return common.IsEmpty() ? CRect{} : common;
}

// The smallest rectangle around both; an empty one does not count.
inline CRect Unite(const CRect& a, const CRect& b)
{
    if (a.IsEmpty()) return b;
    if (b.IsEmpty()) return a;
    return {std::min(a.left, b.left), std::min(a.top, b.top), std::max(a.right, b.right), std::max(a.bottom, b.bottom)};
}
