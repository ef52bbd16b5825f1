// Menus are trees of items: loaded from the resources or built, searched, changed and shown. How an item looks is
// asked of the window that it is shown for; what nobody there carries out is grey.
#pragma once

#include "core/Geometry.h"
#include "core/Ids.h"
#include "ui/Bitmap.h"
#include "ui/Message.h"

#include <optional>
#include <vector>

class CMenu;
class CWnd;

// To the window that a menu is shown for, each time before the menu or one inside it opens: what it shall hold now. The
// opener is the command of the button or the item that it belongs to, 0 when that has none.
inline constexpr Message<void(CMenu& menu, CommandId opener)> WM_INITCOMMANDSPOPUP{10331};

// For ChooseFromPopupMenu: items that only the asker carries out. No other window knows them, and they are never grey.
inline constexpr CommandRange kMenuChoices{15000, 15999};

class CMenu
{
public:
    struct Item;
    using Items = std::vector<Item>;

    CMenu() = default;
    explicit CMenu(MenuId id);

    Items& GetItems() { return items_; }
    const Items& GetItems() const { return items_; }
    bool IsEmpty() const { return items_.empty(); }

    void Append(CString caption, CommandId command);
    void AppendSeparator(); // none at the beginning, and never two
    CMenu& AppendPopup(CString caption, CommandId command = {0});

    // On all levels.
    Item* Find(CommandId command);
    // A separator that would stand alone goes with the item, and so does a pop-up that becomes empty.
    void Remove(CommandId command);

    // Shows it at a point of the screen and sends the command to the owner.
    void TrackPopupMenu(CPoint onScreen, CWnd& owner) const;
    // Only answers with the command; none when the user chose nothing.
    std::optional<CommandId> ChooseFromPopupMenu(CPoint onScreen, CWnd& owner) const;

private:
    void Tidy();

    Items items_;
};

// "&" underlines the letter that chooses the item; double it in texts that come from data.
struct CMenu::Item {
    CString caption;
    CommandId command{0};
    std::optional<CMenu> popup;
    CBitmap picture; // none: the command's own

    bool IsSeparator() const { return caption.empty() && !popup; }
};

CString EscapeMenuText(CString text);
CString RemoveMenuMarks(CString text); // as it is read, without the "&" of its letter
