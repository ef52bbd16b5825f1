#include "menus/UsableMenu.h"

#include "ui/CmdTarget.h"

namespace
{
// The items that lead nowhere; a sub-menu counts only when nothing is in it.
void Collect(const CMenu& menu, CCmdTarget& target, std::vector<CommandId>& useless)
{
    for (const CMenu::Item& item : menu.GetItems()) {
        if (item.popup && !item.popup->IsEmpty()) Collect(*item.popup, target, useless);
        else if (!item.IsSeparator() && !target.GetCommandFace(item.command).isHandled) useless.push_back(item.command);
    }
}
} // namespace

CMenu GetUsableMenu(MenuId id, CCmdTarget& target)
{
    CMenu menu(id);
    RemoveUseless(menu, target);
    return menu;
}

std::vector<CommandId> FindUseless(const CMenu& menu, CCmdTarget& target)
{
    std::vector<CommandId> useless;
    Collect(menu, target, useless);
    return useless;
}

void RemoveUseless(CMenu& menu, CCmdTarget& target)
{
    for (const CommandId command : FindUseless(menu, target))
        menu.Remove(command);
}
