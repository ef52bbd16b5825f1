// What the help pane lists: symbols by the market's groups, the customer's own lists, indicators, favorites, and the
// menu that a web page offers. Folders are listed when they are opened.
#pragma once

#include "core/Text.h"

struct HelpNode {
    enum class Kind {
        Folder,
        Symbol,
        List,      // a folder too; the value names the list
        Indicator, // the value is its command
        Favorite,  // a path
        MenuItem,  // what the page wants opened
    };

    CString text;
    Kind kind = Kind::Folder;
    CString value;
    std::vector<HelpNode> below{}; // as far as it is known before it is opened
    CString code{};                // by which a web page names its item

    bool IsFolder() const { return kind == Kind::Folder || kind == Kind::List; }
    friend bool operator==(const HelpNode&, const HelpNode&) = default;
};
using HelpNodes = std::vector<HelpNode>;

// Of a folder, or the first ones for a node without a value.
HelpNodes ListProducts(const HelpNode& parent);
HelpNodes ListOwnLists(const HelpNode& parent);
HelpNodes ListIndicators(const HelpNode& parent);
HelpNodes ListFavorites(const HelpNode& parent);

// "<Menu><PopupMenu Text='A'><MenuItem Text='B' Url='/b' Code='12'/></PopupMenu></Menu>", without what lacks a text or
// an address. Empty for anything else.
HelpNodes ReadPageMenu(const CString& xml);
