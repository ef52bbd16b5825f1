// A menu as the toolkit shows it, with everything as it is at this moment.
#pragma once

#include "ui/Menu.h"
#include "ui/Wnd.h"

#include <QMenu>

class CFrameWnd;

class MenuView : public QMenu
{
public:
    MenuView(CMenu menu, CommandId opener, CWnd& owner);

    std::optional<CommandId> Choose(CPoint onScreen);

private:
    // The owner is asked what the menu holds and how each command looks. Menus inside are filled as they open.
    void Fill(QMenu& view, CMenu menu, CommandId opener);

    HWND owner_;
    WndPtr<CFrameWnd> frame_; // explains the commands and knows their keys
};
