// The menu that panes show for a symbol: the pages that there are about it. Its items act on the main window's menu
// symbol, and its commands go to the main window.
#pragma once

#include "menus/MenuCommands.h"
#include "ui/CmdTarget.h"
#include "ui/Menu.h"

class CMainFrame;
class CPaneWnd;
class CStockAttr;
enum class SymbolPage;

// "Alerts", to a menu for the main window's menu symbol.
void AppendAlertMenu(CMenu& menu);

// Asks to which of his lists the customer adds it; the pane's own one is suggested.
void AddToSymbolList(CPaneWnd& pane, const CString& symbol);
// The menu of a symbol in a pane that has made it the menu symbol: its pages, his lists, and alerts. Carries out what
// he chooses, and the pane may end by that.
void TrackSymbolMenu(CPaneWnd& pane, const CString& symbol, CPoint onScreen);

class CSymbolMenu : public CCmdTarget
{
public:
    explicit CSymbolMenu(CMainFrame& frame);

    // Empty when there is nothing to offer. Only the commands of the newest menu work.
    CMenu CreateSymbolMenuForStock(const CStockAttr& stock);
    CMenu CreateSymbolMenu(int type, int subType, const CString& symbol);

    std::optional<CString> GetExplanation(CommandId command) const;

private:
    struct Related;
    static const Related kWarrants;
    static const Related kFutures;

    void OpenItem(int place);
    void OpenOwnPage(SymbolPage page);
    CString GetRelatedLink(const Related& related, const CString& symbol) const;
    void OpenRelated(const Related& related);

    CMainFrame& frame_;
    CMenuCommandTable links_;
};
