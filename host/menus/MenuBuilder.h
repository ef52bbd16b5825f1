// Makes a menu of the configuration's items. Each link that opens gets a command, and its page a title and a number.
#pragma once

#include "menus/MenuCommands.h"
#include "menus/MenuConfig.h"
#include "ui/Menu.h"

#include <set>

class CLinkOpener;
class CMainFrame;

class CMenuBuilder
{
public:
    CMenuBuilder(CMainFrame& frame, CMenuCommandTable& commands);

    CMenu Build(const std::vector<CMenuConfigItem>& items);
    // The keys of the symbol groups that the menus were to show, whether these exist yet or not.
    const std::set<CString>& GetSymbolGroups() const { return symbolGroups_; }

private:
    void AppendItem(CMenu& menu, const CMenuConfigItem& item);
    void AppendLink(CMenu& menu, const CMenuConfigItem& item);
    void BuildSymbolGroupMenu(CMenu& menu, const CMenuConfigItem& item);
    void BuildNewsMenu(CMenu& menu, const CString& link);
    void AppendMenuCommand(CMenu& menu, const CMenuCommandTable::Entry& entry);

    const CLinkOpener& links_;
    CMenuConfig& config_;
    CMenuCommandTable& commands_;
    std::set<CString> symbolGroups_;
};

// The kind of the market's groups that menus show.
inline constexpr int kMenuGroupType = 1;
