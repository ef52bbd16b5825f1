// The commands that may stand on the tool bars of a main window.
#pragma once

#include "ui/CommandBars.h"

class CMainFrame;
class CToolMgr;

std::span<const int> GetBarCommands(ToolBarId id);
// What the customer may put on his own bars, in the order in which it is offered. The first, 0, is a line.
std::span<const CommandId> GetCustomizableCommandIds();

// A button that opens a menu, or has one beside it.
struct ButtonMenu {
    CommandId button;
    BarItem::Kind kind;
    MenuId menu; // 0: it is made each time
};
const ButtonMenu* FindButtonMenu(CommandId button);               // null for a plain one
CMenu GetButtonMenu(const ButtonMenu& button, CMainFrame& frame); // as far as its items work now

CommandId GetPaneKindCommand(int kind);

// The buttons that stand for a group of chart tools, and the tool that one of them shows: that which was chosen last.
extern const CommandRange kToolGroups;
CommandId GetToolSplitIcon(const CToolMgr& tools, CommandId group);
