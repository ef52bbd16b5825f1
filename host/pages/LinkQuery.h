// What a link says behind its "?" about the pages that it opens:
//
//     2330.TW|1,A;PageTab,2;PaneTab,1;PG,2317.TW
//
// A symbol and a list for the panes, the page and the tab to show, and a symbol for pages that inherit one.
#pragma once

#include "kySymbol/ListID.h"

#include <optional>

class CkyDoc;
class PageData;
class PageModel;

// A link may end with the symbol and the list of the page that it was opened from. A kept one has those of its time,
// which give way to the new ones.
CString AddPageContext(const CString& link, const CString& symbol, const CString& list);
CString RemovePageContext(const CString& link);
std::optional<CString> FindPageContext(const CString& link); // "2317.TW|1,A"

void ApplyLinkQuery(PageModel& pages, const CString& query); // before they have windows

// The document's link, but about the symbol and the list that the customer has chosen on its page since.
CString GetPresentLink(const CkyDoc& document);

// Some pages show the members of the index that they are given. None: this is no such page, or no index.
std::optional<CListID> FindComponentList(const PageData& page, const CString& symbol);
