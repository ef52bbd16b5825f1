// The program's values as the toolkit's, and back.
#pragma once

#include "core/Color.h"
#include "core/Geometry.h"

#include <QRect>
#include <QRgb>
#include <cmath>

inline QPoint ToToolkit(CPoint point) { return {point.x, point.y}; }
inline QRect ToToolkit(const CRect& rect) { return {rect.left, rect.top, rect.Width(), rect.Height()}; }
inline CPoint FromToolkit(QPoint point) { return {point.x(), point.y()}; }
inline CRect FromToolkit(const QRect& rect)
{
    return {rect.left(), rect.top(), rect.left() + rect.width(), rect.top() + rect.height()};
}
inline QRgb ToToolkit(COLORREF color) { return qRgb(GetRValue(color), GetGValue(color), GetBValue(color)); }
inline COLORREF FromToolkit(QRgb color) { return RGB(qRed(color), qGreen(color), qBlue(color)); }

// On a fine screen the toolkit's points are several pixels each, and not always whole ones.
inline QRect ToPixels(const QRect& rect, double pixelsPerPoint)
{
    const auto convert = [pixelsPerPoint](int place) { return static_cast<int>(std::lround(place * pixelsPerPoint)); };
    const int left = convert(rect.left()), top = convert(rect.top());
    return {left, top, convert(rect.left() + rect.width()) - left, convert(rect.top() + rect.height()) - top};
}
