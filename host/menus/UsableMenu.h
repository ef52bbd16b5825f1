// Menus of the resources as far as the program goes: an item appears once somebody carries its command out.
#pragma once

#include "ui/Menu.h"

class CCmdTarget;

CMenu GetUsableMenu(MenuId id, CCmdTarget& target);
std::vector<CommandId> FindUseless(const CMenu& menu, CCmdTarget& target);
void RemoveUseless(CMenu& menu, CCmdTarget& target);
