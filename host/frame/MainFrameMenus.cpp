#include "base/Placeholders.h"
#include "frame/FrameMgr.h"
#include "frame/LinkOpener.h"
#include "frame/MainFrame.h"
#include "frame/UsableMenu.h"
#include "resources/Commands.h"
#include "resources/Menus.h"

// After each login: the customer may have other rights.
void CMainFrame::RebuildMenus()
{
    CMenu menu(menu::MainFrame);
    topLinks_.Clear();
    if (IsLoggedIn()) AddTopMenus(menu);
    RemoveUseless(menu, *this);
    menu_.SetMenu(menu);
    toolBars_.Rebuild();
    toolBars_.Show(IsLoggedIn());
}

void CMainFrame::OnContextMenu(CPoint onScreen)
{
    if (GetMiddle().Contains(ScreenToClient(onScreen))) return CMDIFrameWnd::OnContextMenu(onScreen);
    const CMenu menu = GetUsableMenu(menu::BarsContext, *this);
    if (!menu.IsEmpty()) menu.TrackPopupMenu(onScreen, *this);
}

// The resources keep a place for each menu of the configuration.
void CMainFrame::AddTopMenus(CMenu& menu)
{
    int command = cmd::TopMenus.first;
    for (const CMenuConfigItem& top : manager_.GetMenuConfig().GetTopMenus()) {
        CMenu::Item* const place = command <= cmd::TopMenus.last ? menu.Find({command++}) : nullptr;
        if (!place) return;
        place->caption = EscapeMenuText(top.text);
        AppendItems(*place->popup, top.items);
    }
}

void CMainFrame::AppendItems(CMenu& menu, const std::vector<CMenuConfigItem>& items)
{
    for (const CMenuConfigItem& item : items) {
        const CString caption = EscapeMenuText(item.text);
        if (!item.items.empty()) {
            CMenu& popup = menu.AppendPopup(caption);
            AppendItems(popup, item.items);
            if (popup.IsEmpty()) menu.GetItems().pop_back();
        } else if (item.text.empty()) {
            menu.AppendSeparator();
        } else if (links_->CanOpenLink(item.link)) {
            const CommandId command = topLinks_.Add({item.link, item.explanation});
            if (command.value) menu.Append(caption, command);
        }
    }
}

void CMainFrame::OpenTopMenuLink(int place)
{
    const CMenuCommandTable::Entry* const entry = topLinks_.Lookup({cmd::OpenTopMenuLink.first + place});
    if (entry) OpenLink(ExpandPlaceholders(entry->link));
}

CString CMainFrame::GetMessageString(CommandId id) const
{
    const CMenuCommandTable::Entry* const entry = topLinks_.Lookup(id);
    return entry ? entry->explanation : CMDIFrameWnd::GetMessageString(id);
}
