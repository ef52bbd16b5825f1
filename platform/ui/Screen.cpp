/*
 * Asks Qt anew on each call and keeps nothing, so a monitor that is plugged in counts from the
 * next call on. The choice of a monitor and the size of the whole desktop both go by the list from
 * GetMonitors. Scroll bars are measured by the application's style, while borders and captions
 * have fixed sizes. The measures of the main monitor need a running QApplication that has a
 * screen.
 */
#include "ui/Screen.h"

#include "ui/inside/Convert.h"

#include <QApplication>
#include <QScreen>
#include <QStyle>

namespace
{
// Widened before it is multiplied: 70000 by 40000 no longer fits an int.
std::int64_t GetArea(const CRect& rect) { return std::int64_t{rect.Width()} * rect.Height(); }

// Squared, between the centres: to find the nearer one no root is needed.
std::int64_t GetDistance(const CRect& a, const CRect& b)
{
    const CPoint way = a.CenterPoint() - b.CenterPoint();
    return std::int64_t{way.x} * way.x + std::int64_t{way.y} * way.y;
}

CSize GetVirtualScreen()
{
    CRect all;
    for (const Monitor& monitor : GetMonitors())
        all = Unite(all, monitor.rect);
    return all.Size();
}
} // namespace

std::vector<Monitor> GetMonitors()
{
    std::vector<Monitor> monitors;
    for (const QScreen* const screen : QGuiApplication::screens())
        monitors.push_back({FromToolkit(screen->geometry()), FromToolkit(screen->availableGeometry())});
    return monitors;
}

Monitor MonitorFromRect(const CRect& rect)
{
    const std::vector<Monitor> monitors = GetMonitors();
    // Overlap decides first: 6000 shared pixels beat 4000, however near the other is. Distance
    // counts only if both share none. Equal overlaps make neither better, and min_element then
    // keeps the earlier monitor.
    const auto isBetter = [&rect](const Monitor& a, const Monitor& b) {
        const std::int64_t inA = GetArea(Intersect(a.rect, rect)), inB = GetArea(Intersect(b.rect, rect));
        return inA != inB ? inA > inB : inA == 0 && GetDistance(a.rect, rect) < GetDistance(b.rect, rect);
    };
    const auto best = std::ranges::min_element(monitors, isBetter);
    return best == monitors.end() ? Monitor{} : *best;
}

int GetSystemMetrics(int index)
{
    switch (index) {
    case SM_CXSCREEN: return QGuiApplication::primaryScreen()->size().width();
    case SM_CYSCREEN: return QGuiApplication::primaryScreen()->size().height();
    case SM_CXVIRTUALSCREEN: return GetVirtualScreen().cx;
    case SM_CYVIRTUALSCREEN: return GetVirtualScreen().cy;
    case SM_CMONITORS: return static_cast<int>(GetMonitors().size());
    case SM_CXVSCROLL:
    case SM_CYHSCROLL:
    case SM_CXHSCROLL:
    case SM_CXHTHUMB: return QApplication::style()->pixelMetric(QStyle::PM_ScrollBarExtent);
    case SM_CXBORDER:
    case SM_CYBORDER: return 1;
    case SM_CXEDGE:
    case SM_CYEDGE: return 2;
    case SM_CXDLGFRAME:
    case SM_CYDLGFRAME: return 3;
    case SM_CXFRAME:
    case SM_CYFRAME: return 4;
    case SM_CYCAPTION: return 23;
    case SM_CYMENUSIZE: return 19;
    case SM_CXSIZE:
    case SM_CYSIZE: return 22;
    default: return 0;
    }
}

int GetColorDepth() { return QGuiApplication::primaryScreen()->depth(); }
