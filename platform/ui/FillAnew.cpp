/*
 * Records the open branches, the selected row and the scroll position of a tree widget, lets the
 * caller fill it, and then puts them back on the rows with the same texts. Without a widget it
 * only calls the filler.
 */
#include "ui/FillAnew.h"

#include "ui/inside/Control.h"

#include <QScrollBar>
#include <QTreeWidget>

#include <set>

namespace
{
using Path = QStringList; // the row's texts, then those of the rows above it

// Row "b" below "a" gives {"b", "a"}, which keeps it apart from a "b" elsewhere. Null gives an
// empty path.
Path GetPath(const QTreeWidgetItem* row)
{
    Path path;
    for (; row; row = row->parent())
        for (int column = 0; column < row->columnCount(); ++column)
            path.push_back(row->text(column));
    return path;
}

bool IsInSight(const QTreeWidget& view)
{
    return view.currentItem() && view.viewport()->rect().intersects(view.visualItemRect(view.currentItem()));
}

void FillView(QTreeWidget* view, const std::function<void()>& fill)
{
    if (!view) return fill();
    std::set<Path> open;
    for (QTreeWidgetItemIterator row(view); *row; ++row)
        if ((*row)->isExpanded()) open.insert(GetPath(*row));
    const Path chosen = GetPath(view->selectedItems().value(0));
    const int top = view->verticalScrollBar()->value();
    const bool sawChosen = IsInSight(*view);

    fill();
    for (QTreeWidgetItemIterator row(view); *row; ++row) {
        const Path path = GetPath(*row);
        if (open.contains(path)) (*row)->setExpanded(true);
        // The first match wins, and a row that the filler made current stays so.
        if (path != chosen || view->currentItem()) continue;
        const QSignalBlocker quiet(view);
        view->setCurrentItem(*row);
    }
    view->doItemsLayout(); // before it there is nowhere to scroll to
    view->verticalScrollBar()->setValue(top);
    // Comes last because rows added above may have pushed the chosen one out of the restored
    // position.
    if (sawChosen && view->currentItem()) view->scrollToItem(view->currentItem());
}
} // namespace

void FillAnew(CTreeCtrl& tree, const std::function<void()>& fill) { FillView(GetControl<QTreeWidget>(tree), fill); }
void FillAnew(CListCtrl& list, const std::function<void()>& fill) { FillView(GetControl<QTreeWidget>(list), fill); }
