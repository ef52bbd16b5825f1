// Pixels in memory with the few ways to change them that everything drawn comes down to. All colours here are as the
// toolkit holds them, and all figures are given in pixels.
#pragma once

#include "core/Geometry.h"

#include <QImage>
#include <QPainter>
#include <QRegion>
#include <memory>

// What becomes of a pixel: its kept bits, mixed with the flipped ones. That is enough to copy, invert and XOR.
struct Ink {
    QRgb keep;
    QRgb flip;
    QRgb On(QRgb pixel) const { return (pixel & keep) ^ flip; }
};

class Surface
{
public:
    explicit Surface(CSize size, QRgb color = 0xFF000000);
    ~Surface();
    Surface(const Surface&) = delete;
    Surface& operator=(const Surface&) = delete;

    QRect GetRect() const { return target_.rect(); }
    const QImage& GetPicture() const { return picture_; }
    QRgb* GetRow(int y) { return pixels_.data() + static_cast<std::size_t>(y) * width_; }
    const QRgb* GetRow(int y) const { return pixels_.data() + static_cast<std::size_t>(y) * width_; }

    void Fill(const QRect& rect, const Ink& ink, const QRegion& clip);

    // From the first point up to the last, which is left out. The dashes are lengths on and off in turn; the line
    // begins so many pixels after their start. Answers its length.
    int DrawLine(CPoint from, CPoint to, const Ink& ink, std::span<const int> dashes, int begun, const QRegion& clip);

    void Copy(const QRect& to, const Surface& source, QPoint from, const QRegion& clip);

    // For texts, curves and scaled pictures, which lie within the area. It stays open, which saves more time than it
    // takes to draw most things.
    QPainter& GetPainter(const QRect& area, const QRegion& clip);

    // Where something was drawn since the last call.
    std::vector<QRect> TakeChanges() { return std::exchange(changes_, {}); }

private:
    void Change(const QRect& area, const QRegion& clip);

    std::size_t width_;
    std::vector<QRgb> pixels_;
    QImage target_;
    QImage picture_; // the same pixels, to be read while the painter is at work on them
    QPainter painter_;
    QRegion painterClip_;
    std::vector<QRect> changes_;
};

// With room for a window's points on a screen where each is so many pixels.
std::shared_ptr<Surface> MakeSurface(QSize points, double pixelsPerPoint, QRgb color = 0xFF000000);
