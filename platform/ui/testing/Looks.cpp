/*
 * Reads back what windows, menus and calendars show, as texts and numbers that a test can compare.
 * TakeLook settles first, so both looks that IsAsPainted compares are taken at rest. The readers
 * of menus and calendars ask whichever popup is active, and answer with an empty text, an empty
 * list or 0 when it is of another kind.
 */
#include "testing/Looks.h"

#include "testing/Steps.h"
#include "ui/Bitmap.h"
#include "ui/DC.h"
#include "ui/Wnd.h"
#include "ui/inside/WindowWidget.h"

#include <QApplication>
#include <QMenu>
#include <QTableView>
#include <QToolButton>

CString input::TakeLook(CWnd& window)
{
    Settle();
    const CClientDC dc(window);
    return CBitmap(dc, window.GetClientRect()).ToFile("BMP");
}

bool input::IsAsPainted(CWnd& window)
{
    const CString before = TakeLook(window);
    // Makes the whole window due, so that the second look comes from one full painting.
    window.Invalidate();
    return TakeLook(window) == before;
}

int input::CountSystemWindows(CWnd& window)
{
    return static_cast<int>(
        std::ranges::count_if(WindowWidget::Of(window)->findChildren<QWidget*>(), [](const QWidget* child) {
            return !child->isWindow() && child->testAttribute(Qt::WA_NativeWindow);
        }));
}

std::vector<CString> input::ReadMenu()
{
    std::vector<CString> items;
    auto* const menu = qobject_cast<QMenu*>(QApplication::activePopupWidget());
    if (!menu) return items;
    for (const QAction* const action : menu->actions()) {
        // Qt keeps a shortcut behind a tab: "Save\tCtrl+S" gives "Save".
        if (!action->isSeparator()) items.push_back(action->text().section('\t', 0, 0).toStdString());
    }
    menu->close();
    return items;
}

CString input::ReadMonth()
{
    const QWidget* const calendar = QApplication::activePopupWidget();
    const auto* const month = calendar ? calendar->findChild<QToolButton*>("qt_calendar_monthbutton") : nullptr;
    return month ? month->text().toStdString() : CString();
}

int input::ReadMarkedDay()
{
    const QWidget* const calendar = QApplication::activePopupWidget();
    const auto* const days = calendar ? calendar->findChild<QTableView*>("qt_calendar_calendarview") : nullptr;
    const QModelIndexList marked = days ? days->selectionModel()->selectedIndexes() : QModelIndexList();
    // Several selected cells count as no day, just as none does.
    return marked.size() == 1 ? marked[0].data().toInt() : 0;
}
