// A menu of a bar, from which the mouse and the arrow keys lead to the bar's other menus.
#pragma once

#include "ui/inside/MenuView.h"

#include <functional>

class BarMenuView : public MenuView
{
public:
    using MenuView::MenuView;

    std::function<bool(CPoint onScreen)> isOwnButton;
    // True: another menu takes this one's place.
    std::function<bool(CPoint onScreen)> leadsToOther;
    std::function<bool(int direction)> step;

protected:
    bool eventFilter(QObject* object, QEvent* event) override;

private:
    bool IsOnOwnButton(const QEvent& press) const;
    bool LeadsAway(const QMenu& menu, const QEvent& event);

    std::int64_t shown_ = 0; // it has been there
};
