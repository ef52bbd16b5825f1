/*
 * Holds what the controls with rows share: the data and choice of a row, ticks, and the editing of
 * labels. Tick and label are kept twice, as the item shows them and as last settled under kChecked
 * and kLabel. TellOfChange compares with the settled tick and restores the settled label.
 */
#include "ui/inside/ListItems.h"

#include "ui/Lists.h"

#include <QTreeWidget>

std::int64_t CRowControl::GetItemData(int row) const
{
    const auto* const view = GetControl<QAbstractItemView>(*this);
    // A row that does not exist gives an invalid index, whose data reads as 0.
    return view ? view->model()->index(row, 0).data(kData).toLongLong() : 0;
}

// One that only has the focus, as the first row gets it with the keyboard, looks like all others.
int CRowControl::GetCurSel() const
{
    const auto* const view = GetControl<QAbstractItemView>(*this);
    if (!view) return -1;
    if (view->selectionModel()->isSelected(view->currentIndex())) return view->currentIndex().row();
    const QModelIndexList marked = view->selectionModel()->selectedRows();
    return marked.isEmpty() ? -1 : marked.front().row();
}

void CRowControl::SetCurSel(int row)
{
    auto* const view = GetControl<QAbstractItemView>(*this);
    if (!view) return;
    view->selectionModel()->setCurrentIndex(view->model()->index(row, 0),
                                            QItemSelectionModel::ClearAndSelect | QItemSelectionModel::Rows);
}

void CheckItem(QTreeWidgetItem* item, bool checked)
{
    if (!item) return;
    const QuietItems quiet(item->treeWidget());
    item->setCheckState(0, checked ? Qt::Checked : Qt::Unchecked);
    // Without this the next change of the item would look to TellOfChange like a tick by the user.
    item->setData(0, kChecked, checked);
}

bool IsItemChecked(const QTreeWidgetItem* item) { return item && item->checkState(0) == Qt::Checked; }

void EditItem(QTreeWidgetItem* item)
{
    if (item) item->treeWidget()->editItem(item);
}

void TellOfChange(QTreeWidgetItem& item, const ControlStyle& style, const std::function<void(bool isChecked)>& tellTick,
                  const std::function<bool(const CString& text)>& accepts)
{
    QTreeWidget* const view = item.treeWidget();
    const QuietItems quiet(view);
    const bool isChecked = IsItemChecked(&item);
    if (style.checkBoxes && isChecked != item.data(0, kChecked).toBool()) {
        // Settled before the owner is told; item is not touched after that.
        item.setData(0, kChecked, isChecked);
        tellTick(isChecked);
    } else if (style.labelEdit) {
        // Unlike a pointer, this index turns invalid when the row is removed, and itemFromIndex
        // then gives null.
        const QPersistentModelIndex place = view->indexFromItem(&item);
        const bool isAccepted = accepts(item.text(0).toStdString());
        QTreeWidgetItem* const left = view->itemFromIndex(place); // the owner may have taken it away
        // If "a" was changed to "b" and refused, "a" comes back from kLabel, and the next line
        // settles it again.
        if (left && !isAccepted) left->setText(0, left->data(0, kLabel).toString());
        if (left) left->setData(0, kLabel, left->text(0));
        // He types another one, once this edit has ended.
        const auto editAgain = [=] { EditItem(view->itemFromIndex(place)); };
        if (left && !isAccepted) QMetaObject::invokeMethod(view, editAgain, Qt::QueuedConnection);
    }
}
