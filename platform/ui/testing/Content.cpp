#include "testing/Content.h"

#include "ui/Wnd.h"
#include "ui/inside/WindowWidget.h"

#include <QPixmap>

// Rulings run straight on, so each of their pixels is like the one above it or the one beside it. Letters and curves
// have many that are like neither.
int input::MeasureContent(const CWnd& window)
{
    constexpr int kStrip = 4;
    constexpr int kFewMarks = 5; // where rulings cross
    const QImage picture = WindowWidget::Of(window)->grab().toImage().convertToFormat(QImage::Format_RGB32);
    int filled = 0;
    for (int top = 1; top + kStrip <= picture.height(); top += kStrip) {
        int marks = 0;
        for (int y = top; y < top + kStrip; ++y) {
            const auto* const above = reinterpret_cast<const QRgb*>(picture.constScanLine(y - 1));
            const auto* const row = reinterpret_cast<const QRgb*>(picture.constScanLine(y));
            for (int x = 1; x < picture.width(); ++x)
                marks += row[x] != row[x - 1] && row[x] != above[x];
        }
        if (marks > kFewMarks) filled += kStrip;
    }
    return filled;
}
