// The menus that the active service brings, as far as their items lead somewhere.
#pragma once

#include "core/Xml.h"
#include "ui/Menu.h"

class CTradeMenus
{
public:
    // A view of the trade screen, a command of the program, or a page that a handler opens.
    struct Target {
        CPoint view;
        CString param; // the view's inner tab, "CMD", or the page
        int function = -1;
        CString handler;

        bool IsView() const { return view != CPoint{}; }
        bool IsCommand() const { return !IsView() && param == "CMD"; }
    };

    CMenu::Items BuildTradeMenu(const CXmlNode& layout); // its commands are those of cmd::TradeMenuEntries
    const Target* FindTarget(int place) const;

private:
    CMenu::Items AddTradeMenuItems(const CXmlNode& parent, const CXmlNode& layout);

    std::vector<Target> targets_;
};
