// What main windows, pages and panes tell each other.
#pragma once

#include "core/Text.h"
#include "ui/Message.h"

class CListID;

// Show this symbol, or this list. False: the receiver has no use for it.
inline constexpr Message<bool(const CString& symbol)> WM_SETSYMBOL{0x601};
inline constexpr Message<bool(const CListID& list)> WM_SETSYMBOLLIST{0x602};

// To a page, for its panes whatever their groups: they are to show the symbol, or it is only passed on to them in this
// message, for those that deal with whichever symbol the customer looks at.
enum class PageSymbol { Show, Offer };
inline constexpr Message<void(const CString& symbol, PageSymbol use)> WM_PAGESYMBOL{0x60D};
// To a pane that has become the only one of its page.
inline constexpr Message<void()> WM_RELAYOUT{0x60C};

// To all windows below a main window, or below a page.
inline constexpr Message<void()> WM_COLORSCHANGED{0x604};
inline constexpr Message<void()> WM_RELOAD{0x605};
inline constexpr Message<void()> WM_FONTCHANGED{0x609}; // those of the system parameters
