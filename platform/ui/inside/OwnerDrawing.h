// Has controls with the style ownerDrawn draw their items, on a context like any other.
#pragma once

#include "ui/Controls.h"

#include <QAbstractItemView>
#include <QPainter>
#include <functional>

class OwnerDrawing
{
public:
    // The usual look is painted first, at its place on the painter.
    static void Draw(CControl& control, QPainter& painter, const QRect& rect, DrawnItem item,
                     const std::function<void(QPainter&)>& paintUsual);

    // Does so for all items of a list.
    static void Install(CControl& control, QAbstractItemView& view);

private:
    class Delegate;
};
