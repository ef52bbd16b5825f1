// What lists, tables and trees share, and what they keep in the toolkit's items beside the texts.
#pragma once

#include "core/Resource.h"
#include "ui/inside/Control.h"

#include <QAbstractItemView>
#include <QSignalBlocker>

#include <functional>

class QTreeWidgetItem;

enum ItemRole : int {
    kData = Qt::UserRole, // the owner's number
    kHandle,              // of a tree's item
    kLabel,               // comes back when a changed one is refused
    kChecked,             // as the owner knows it
};

inline QAbstractItemView::SelectionMode GetSelectionMode(const ControlStyle& style)
{
    return style.multiple ? QAbstractItemView::ExtendedSelection : QAbstractItemView::SingleSelection;
}

// What the user does to labels goes through the owner; what the program does, does not.
class QuietItems
{
public:
    explicit QuietItems(QWidget* view) : blocker_(view) {}

private:
    QSignalBlocker blocker_;
};

// --- A table's row or a tree's item
void CheckItem(QTreeWidgetItem* item, bool checked);
bool IsItemChecked(const QTreeWidgetItem* item);
void EditItem(QTreeWidgetItem* item);
// He has changed its tick, or its label, which the owner may refuse.
void TellOfChange(QTreeWidgetItem& item, const ControlStyle& style, const std::function<void(bool isChecked)>& tellTick,
                  const std::function<bool(const CString& text)>& accepts);
