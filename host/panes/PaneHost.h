// What places and panes need of the window that shows their page. They find it among their parents.
#pragma once

#include "core/Text.h"

class CListID;
class CPaneFrame;
class CPaneWnd;
class PageModel;

enum class PageChange {
    View = 1,    // what the customer looks at: a symbol, the active place
    Content = 2, // what he has built: tabs, kinds, settings
};

// A symbol that a pane hands to the page.
struct SymbolLink {
    CString symbol;
    CString alias;      // if not empty, this is shown and passed on in its place
    bool opens = false; // on the symbol's own page, instead of in the panes that follow
};

class IPaneHost
{
public:
    virtual PageModel* GetPageModel() const = 0;
    virtual void SetPageModified(PageChange change) = 0;

    virtual CPaneFrame* GetActivePaneFrame() const = 0;
    virtual bool ActivatePaneFrameOf(CPaneFrame& frame) = 0; // false: it is not on the current page
    virtual bool IsSplitterTracking() const = 0;             // a bar between places is being dragged
    virtual bool SharesLists() const { return true; }        // tabs that follow each other's symbol also have one list

    // Shows it in the symbol box, and gives it to the active pane and those that follow that one.
    virtual void LinkSymbol(CPaneWnd& sender, const SymbolLink& link) = 0;
    // These two go to the panes that follow the sender.
    virtual void PublishSymbol(CPaneWnd& sender, const CString& symbol) = 0;
    virtual void LinkSymbolList(CPaneWnd& sender, const CListID& list) = 0;

protected:
    ~IPaneHost() = default;
};
