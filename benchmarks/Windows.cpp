/*
 * Builds the same tree of nested children twice, from CWnd and from plain QWidgets, and registers
 * the two bodies as one Comparison with a limit of 2.0. Each pass makes a page, fills it three
 * levels deep, lets queued events run and takes the page down, so destruction is timed along with
 * creation. Both bodies use GetPlace and kEach, which keeps their work alike.
 */
#include "benchmarks/Comparison.h"
#include "ui/Wnd.h"

#include <QCoreApplication>
#include <QWidget>

namespace
{
// A page of ten panes with ten parts and ten cells each: 1,110 windows. It is not shown, so nothing is painted.
constexpr int kEach = 10;

CRect GetPlace(int i) { return {i * 10, i, i * 10 + 100, i + 50}; }

class Tree : public CWnd
{
public:
    // The count of levels falls by one per call and stops at 1: Build(3) makes 10, then 100, then
    // 1,000 windows.
    void Build(int levels)
    {
        for (int i = 0; i < kEach; ++i) {
            auto& child = GiveToWindow([this] {
                auto made = std::make_unique<Tree>();
                made->Create({.parent = this, .style = WS_CHILD | WS_VISIBLE});
                return made;
            }());
            child.MoveWindow(GetPlace(i));
            if (levels > 1) child.Build(levels - 1);
        }
    }
};

void CreateWindows(benchmark::State& state)
{
    for (auto _ : state) {
        Tree page;
        page.Create({.rect = {0, 0, 1200, 800}});
        page.Build(3);
        QCoreApplication::processEvents();
        page.DestroyWindow();
        // Carries out pending deleteLater() requests within the pass, so they cannot pile up over
        // the passes.
        QCoreApplication::sendPostedEvents(nullptr, QEvent::DeferredDelete);
    }
}

void BuildWidgets(QWidget& parent, int levels)
{
    for (int i = 0; i < kEach; ++i) {
        auto* const child = new QWidget(&parent);
        child->show();
        const CRect place = GetPlace(i);
        child->setGeometry(place.left, place.top, place.Width(), place.Height());
        if (levels > 1) BuildWidgets(*child, levels - 1);
    }
}

void CreateWidgets(benchmark::State& state)
{
    for (auto _ : state) {
        QWidget page;
        page.setGeometry(0, 0, 1200, 800);
        BuildWidgets(page, 3);
        QCoreApplication::processEvents();
    }
}

const Comparison creating{"A page of 1,110 windows created", 2.0, CreateWindows, CreateWidgets};
} // namespace
