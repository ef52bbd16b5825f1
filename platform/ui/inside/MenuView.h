// Menus as the toolkit shows them.
#pragma once

#include "ui/Menu.h"

class QMenu;

// Adds the items as they look now; a chosen action's data is its command.
void ShowMenu(QMenu& view, const CMenu& menu, CWnd& owner);
