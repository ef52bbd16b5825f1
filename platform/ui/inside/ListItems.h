// What lists, tables and trees share, and what they keep in the toolkit's items beside the texts.
#pragma once

#include "ui/inside/Control.h"

#include <QAbstractItemView>
#include <QSignalBlocker>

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
