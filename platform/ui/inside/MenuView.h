// A menu as the toolkit shows it, with everything as it is at this moment.
#pragma once

#include "ui/Menu.h"
#include "ui/Wnd.h"

#include <QMenu>

class CFrameWnd;

class MenuView : public QMenu
{
public:
    // The owner is asked what the menu holds and how each command looks.
    MenuView(CMenu menu, CommandId opener, CWnd& owner);

    std::optional<CommandId> Choose(CPoint onScreen);

private:
    void Fill(QMenu& view, const CMenu& menu, CWnd& owner) const;

    WndPtr<CFrameWnd> frame_; // explains the commands and knows their keys
};
