// The menus that the program's configuration describes: the file beside the program, or else the one in the language
// library. A login may bring menus of the customer's own, and the right to more items.
#pragma once

#include "core/Ids.h"
#include "core/Text.h"

#include <optional>
#include <vector>

// A link, a sub-menu when it has items or, without a text, a line between groups.
struct CMenuConfigItem {
    CString text;
    CString link;
    CString explanation;
    std::vector<CMenuConfigItem> items;
};

class CMenuConfig
{
public:
    // For the customer who is logged in now. False, and the menus stay, when there is nothing that can be read.
    bool Load();
    const std::vector<CMenuConfigItem>& GetTopMenus() const { return topMenus_; }

private:
    std::vector<CMenuConfigItem> topMenus_;
};

// "command://sz_Map_Notice" is a command of the program.
std::optional<CommandId> LookupCommandLink(const CString& link);
