#include "frame/UsableMenu.h"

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
    std::vector<CommandId> useless;
    Collect(menu, target, useless);
    for (const CommandId command : useless)
        menu.Remove(command);
    return menu;
}
