#include "ui/Menu.h"

#include "core/Resource.h"
#include "ui/Wnd.h"
#include "ui/inside/MenuView.h"

namespace
{
CMenu::Items Load(std::span<const MenuItemTemplate> templates)
{
    CMenu::Items items;
    for (const MenuItemTemplate& each : templates) {
        CMenu::Item item{CString(each.caption), CommandId{each.command}, {}, {}};
        if (each.isPopup) item.popup.emplace().GetItems() = Load(each.items);
        items.push_back(std::move(item));
    }
    return items;
}
} // namespace

CMenu::CMenu(MenuId id)
{
    if (const MenuTemplate* const menu = FindResource(id)) items_ = Load(menu->items);
}

void CMenu::Append(CString caption, CommandId command) { items_.push_back({std::move(caption), command, {}, {}}); }

void CMenu::AppendSeparator()
{
    if (!items_.empty() && !items_.back().IsSeparator()) items_.emplace_back();
}

CMenu& CMenu::AppendPopup(CString caption, CommandId command)
{
    items_.push_back({std::move(caption), command, CMenu(), {}});
    return *items_.back().popup;
}

CMenu::Item* CMenu::Find(CommandId command)
{
    for (Item& item : items_) {
        if (item.command.value == command.value && !item.IsSeparator()) return &item;
        if (!item.popup) continue;
        if (Item* const found = item.popup->Find(command)) return found;
    }
    return nullptr;
}

void CMenu::Remove(CommandId command)
{
    if (command.value == 0) return; // pop-ups without a command
    std::erase_if(items_, [command](Item& item) {
        const bool hadItems = item.popup && !item.popup->IsEmpty(); // others are filled when they open
        if (hadItems) item.popup->Remove(command);
        const bool isEmptied = hadItems && item.popup->IsEmpty();
        return isEmptied || (item.command.value == command.value && !item.IsSeparator());
    });
    Tidy();
}

void CMenu::Tidy()
{
    const auto isDouble = [](const Item& a, const Item& b) { return a.IsSeparator() && b.IsSeparator(); };
    items_.erase(std::unique(items_.begin(), items_.end(), isDouble), items_.end());
    if (!items_.empty() && items_.front().IsSeparator()) items_.erase(items_.begin());
    if (!items_.empty() && items_.back().IsSeparator()) items_.pop_back();
}

std::optional<CommandId> CMenu::ChooseFromPopupMenu(CPoint onScreen, CWnd& owner) const
{
    MenuView view(*this, {0}, owner);
    return view.Choose(onScreen);
}

void CMenu::TrackPopupMenu(CPoint onScreen, CWnd& owner) const
{
    const HWND window = owner.GetSafeHwnd();
    if (const auto command = ChooseFromPopupMenu(onScreen, owner)) SendMessage(window, WM_COMMAND(*command));
}

CString EscapeMenuText(CString text)
{
    for (std::size_t at = 0; (at = text.find('&', at)) != CString::npos; at += 2)
        text.insert(at, 1, '&');
    return text;
}

CString RemoveMenuMarks(CString text)
{
    for (std::size_t at = 0; (at = text.find('&', at)) != CString::npos; ++at)
        text.erase(at, 1);
    return text;
}
