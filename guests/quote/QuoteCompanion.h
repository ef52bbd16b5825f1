// What stands around the grids of a table whose rows are found by more than a list: the analysis of an underlying's
// warrants, a search for warrants, or the filters of a web query. Its windows are the table's children, and what these
// tell the table reaches its own On lines.
#pragma once

#include "core/Color.h"
#include "core/Geometry.h"
#include "ui/CmdTarget.h"

class CFont;
class CListID;
class CMenu;
class CQuotePaneWnd;
class CWnd;
class RvNotify;

class CQuoteCompanion : public CCmdTarget
{
public:
    explicit CQuoteCompanion(CQuotePaneWnd& table) : table_(table) {}

    virtual bool Create() = 0;
    virtual void Start() = 0;             // the table shows its stored list by now
    virtual CRect Layout(CRect area) = 0; // takes its room; what is left is the grids'
    virtual void SetFonts(const CFont& font) = 0;
    virtual void ApplyColours() = 0;

    virtual void OnRowsShown() {}                  // others are in view, or they changed
    virtual void OnCursorMoved(const CString&) {}  // to this symbol
    virtual void OnDataNotify(const RvNotify&) {}  // only while the table is seen
    virtual void OnListsChanged() {}               // the customer's own
    virtual void OnListOffered(const CListID&) {}  // by the page. The table shows only what its companion finds
    virtual void AdaptContextMenu(CMenu&) const {} // of the table
    virtual std::optional<COLORREF> GetNameColor(const CString&) const
    {
        return {};
    } // of a symbol; none: the usual one

protected:
    void EditColumns();                                           // as the link of a strip asks
    static CRect PlaceAbove(CWnd& strip, int height, CRect area); // what it leaves

    CQuotePaneWnd& table_;
};

// Null for a plain table.
std::unique_ptr<CQuoteCompanion> MakeQuoteCompanion(CQuotePaneWnd& table);
