#include "frame/UsableMenu.h"

#include "core/Resource.h"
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

std::vector<int> GetUsableButtons(ToolBarId id, CCmdTarget& target)
{
    std::vector<int> buttons;
    bool beginsGroup = false;
    const ToolBarTemplate* const bar = FindResource(id);
    for (const int command : bar ? bar->buttons : std::span<const int>()) {
        if (command == 0) beginsGroup = !buttons.empty();
        if (command == 0 || !target.GetCommandFace({command}).isHandled) continue;
        if (std::exchange(beginsGroup, false)) buttons.push_back(0);
        buttons.push_back(command);
    }
    return buttons;
}
