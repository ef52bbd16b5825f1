/*
 * Keeps a bar's items, asks its owner how their commands look, and turns mouse and keys into
 * commands or menus. Add and Remove change only the list, and Refresh then gives the items their
 * places. A press is remembered together with the capture and executed on release over the same
 * item, while pop-ups run in the loop of OpenMenu. Items are shared pointers, so that one still
 * hot, pressed or open outlives its removal. Handlers of the owner may end the bar, so handles are
 * fetched before they are called.
 */
#include "ui/CommandBars.h"

#include "ui/DC.h"
#include "ui/inside/BarMenuView.h"
#include "ui/inside/PlacedItem.h"
#include "ui/inside/WindowWidget.h"

namespace
{
bool TellExecute(HWND owner, int id)
{
    auto notice = NC_EXECUTE();
    // Begins as false, so that the command follows when nobody answers.
    bool isHandled = false;
    message::Deliver(owner, {notice.number, message::SignatureOf<bool()>(), &notice.arguments, &isHandled, {}, id});
    return isHandled;
}

char GetMenuLetter(const CString& caption)
{
    const int at = Find(caption, "&");
    // "E&xit" gives 'X'. The added space keeps front() valid when the mark is the last letter, and
    // a caption without a mark gives zero.
    return at < 0 ? '\0' : MakeUpper(Mid(caption, at + 1, 1) + " ").front();
}
} // namespace

// The second line of its text, or else all of it.
CString GetCommandName(CommandId command)
{
    const CString text = LoadString(command.value);
    // "Opens a file\nOpen" gives 13, where "Open" begins. Without a line break find returns npos,
    // and adding one wraps to 0, the whole text.
    const std::size_t second = text.find('\n') + 1;
    return text.substr(second, text.find('\n', second) - second);
}

CToolBar::CToolBar() : rest_(std::make_shared<Placed>())
{
    // As a pop-up it opens its menu on a press anywhere on it.
    rest_->kind = BarItem::Kind::Popup;
    On(WM_IDLEUPDATECMDUI, &CToolBar::UpdateCommands);
}

CToolBar::~CToolBar() = default;

bool CToolBar::Create(CWnd& parent, int id, const CString& title)
{
    return CWnd::Create({.parent = &parent, .id = id, .title = title, .style = WS_CHILD});
}

bool CToolBar::LoadToolBar(ToolBarId id)
{
    const ToolBarTemplate* const bar = FindResource(id);
    if (!bar) return false;
    SetWindowText(LoadString(id.value));
    SetButtons(bar->buttons);
    return true;
}

void CToolBar::SetButtons(std::span<const int> commands)
{
    RemoveAll();
    for (const int command : commands) {
        BarItem item{.command = {command}};
        // A line is never offered to OnCreateControl. For others the hook may change the item
        // before it is added.
        if (!command || !OnCreateControl(item)) Add(std::move(item));
    }
    Refresh();
}

void CToolBar::Add(BarItem item)
{
    if (item.window) {
        // The window's own id becomes its command, so Find, Remove and UpdateFace reach it like a
        // button.
        item.command.value = item.window->GetDlgCtrlID();
    } else {
        if (item.caption.empty()) item.caption = GetCommandName(item.command);
        if (item.picture.IsEmpty()) item.picture = CBitmap(item.command);
    }
    items_.push_back(std::make_shared<Placed>(std::move(item)));
    UpdateFace(*items_.back());
}

// Takes out each item with this command, so 0 would take all lines at once. The bar is not placed
// anew until Refresh.
void CToolBar::Remove(CommandId command)
{
    std::erase_if(items_, [command](const Place& item) {
        if (item->command.value != command.value) return false;
        if (item->window) item->window->DestroyWindow();
        return true;
    });
}

void CToolBar::RemoveAll()
{
    // The list is emptied before the windows are destroyed, so whatever their end sets off finds
    // no item with a dying window.
    for (const Place& item : std::exchange(items_, {})) {
        if (item->window) item->window->DestroyWindow();
    }
}

void CToolBar::OnDestroy() { items_.clear(); }

CToolBar::Place CToolBar::FindPlace(CommandId command) const
{
    const auto isIt = [command](const Place& item) { return item->command.value == command.value; };
    const auto found = std::ranges::find_if(items_, isIt);
    return found == items_.end() ? nullptr : *found;
}

// The pointer is borrowed from the bar and must not be kept beyond the item's removal.
BarItem* CToolBar::Find(CommandId command) { return FindPlace(command).get(); }

CRect CToolBar::GetItemRect(CommandId command) const
{
    const Place item = FindPlace(command);
    return item ? item->rect : CRect();
}

void CToolBar::SetTexts(Texts texts)
{
    texts_ = texts;
    Refresh();
}

void CToolBar::EnableDocking(std::vector<Side> sides)
{
    sides_ = std::move(sides);
    Refresh();
}

void CToolBar::UpdateCommands()
{
    // A hidden bar asks nothing; OnShowWindow brings the faces up to date when it appears.
    if (!IsWindowVisible()) return;
    bool hasOtherTexts = false;
    // Goes through a copy, because the owner is asked on the way and may change the bar's items.
    for (const Place& item : std::vector(items_))
        hasOtherTexts |= UpdateFace(*item);
    if (hasOtherTexts) Refresh();
}

// Answers whether its text has changed, and with it the room that it needs.
bool CToolBar::UpdateFace(Placed& item)
{
    if (item.IsLine() || !GetOwner()) return false;
    CommandFace face = GetOwner()->GetCommandFace(item.command);
    if (item.window && face.isTold) item.window->EnableWindow(face.mayRun);
    // After the swap the item holds the new face and the local one the old, which the two
    // comparisons below need.
    std::swap(item.face, face);
    if (item.face != face) InvalidateRect(item.rect);
    return item.face.text != face.text;
}

void CToolBar::OnShowWindow(bool show)
{
    for (const Place& item : show ? items_ : std::vector<Place>())
        UpdateFace(*item);
}

void CToolBar::Execute(const Placed& item)
{
    if (!GetOwner()) return;
    // Owner and command are copied first, since the handler of NC_EXECUTE may end the bar and the
    // item with it.
    const HWND owner = GetOwner()->GetSafeHwnd();
    const CommandId command = item.command;
    if (!TellExecute(owner, command.value)) SendMessage(owner, WM_COMMAND(command));
}

CToolBar::Place CToolBar::FindAt(CPoint at) const
{
    if (rest_->rect.Contains(at)) return rest_;
    const auto found = std::ranges::find_if(items_, [at](const Place& item) { return item->rect.Contains(at); });
    return found == items_.end() || (*found)->IsLine() ? nullptr : *found;
}

void CToolBar::SetHot(Place item)
{
    if (item && item->window) item = nullptr;
    // Without this each move of the mouse within a button would paint it again.
    if (item == hot_) return;
    const Place last = std::exchange(hot_, std::move(item));
    for (const Place& each : {last, hot_}) {
        if (each) InvalidateRect(each->rect);
    }
}

void CToolBar::OnMouseMove(Keys, CPoint at)
{
    if (!grabbed_) return SetHot(FindAt(at));
    const CPoint mouse = ClientToScreen(at);
    // The difference is where the bar's corner belongs for the held point to stay under the mouse:
    // held at (4, 10) with the mouse at (304, 210) it is (300, 200).
    if (at != *grabbed_ && GetFrame()) GetFrame()->DragBar(*this, mouse, mouse - *grabbed_);
}

void CToolBar::OnLButtonDown(Keys, CPoint at)
{
    const bool isAtGrip = (IsHorizontal() ? at.x : at.y) < GetGripLength();
    if (isAtGrip && GetFrame()) {
        grabbed_ = at;
        // The toolkit forgets who was pressed when the bar changes into another window.
        WindowWidget::Of(*GetFrame())->grabMouse();
        return SetCapture();
    }
    const Place item = FindAt(at);
    if (!item || item->window || !item->IsEnabled()) return;
    // A pop-up opens from anywhere on it, a split button only from its arrow; the rest of it is
    // pressed like a plain button.
    if (item->kind == BarItem::Kind::Popup || (item->HasMenu() && at.x >= item->rect.right - kArrowWidth))
        return OpenMenu(item);
    pressed_ = item;
    InvalidateRect(item->rect);
    SetCapture();
}

void CToolBar::OnLButtonUp(Keys, CPoint at)
{
    // Must be read before the capture is released, because OnCaptureLost clears pressed_.
    const Place item = pressed_;
    ReleaseCapture();
    if (item && item == FindAt(at) && item->IsEnabled()) Execute(*item);
}

void CToolBar::OnCaptureLost()
{
    if (std::exchange(grabbed_, std::nullopt) && GetFrame()) WindowWidget::Of(*GetFrame())->releaseMouse();
    if (const Place item = std::exchange(pressed_, nullptr)) InvalidateRect(item->rect);
}

std::optional<ToolTip> CToolBar::OnToolHitTest(CPoint at)
{
    const Place item = FindAt(at);
    if (!item || isMenuBar_) return {};
    const CString text = LoadString(item->command.value);
    // The tip is the first line of the command's text. The appended line break makes the search
    // succeed for a text of one line, too.
    return ToolTip{item->rect, text.empty() ? item->GetText() : Left(text, ::Find(text + "\n", "\n"))};
}

bool CToolBar::OnMenuKey(const Key& key)
{
    const auto isMeant = [&](const Place& item) {
        if (item->kind != BarItem::Kind::Popup || !CanOpen(*item)) return false;
        // F10 matches the first pop-up of the menu bar that can open; other keys are compared with
        // the marked letter.
        return key.code == VK_F10 ? isMenuBar_ : GetMenuLetter(item->GetText()) == key.code;
    };
    const auto found = std::ranges::find_if(items_, isMeant);
    if (found == items_.end()) return false;
    OpenMenu(*found);
    return true;
}

bool CToolBar::CanOpen(const Placed& item) const
{
    return item.HasMenu() && item.IsEnabled() && !IsGone(item, IsHorizontal());
}

CToolBar::Place CToolBar::FindNextMenu(const Place& from, int step) const
{
    const int count = static_cast<int>(items_.size());
    const int first = static_cast<int>(std::ranges::find(items_, from) - items_.begin());
    for (int i = 1; i < count; ++i) {
        // Adding i * count keeps the index from going below zero: of 5 items, one step back from 0
        // is (0 - 1 + 5) % 5 = 4.
        const Place& item = items_[static_cast<std::size_t>((first + i * step + i * count) % count)];
        if (CanOpen(*item)) return item;
    }
    return nullptr;
}

// While one menu of the bar is open, the mouse and the arrow keys lead to the others.
void CToolBar::OpenMenu(Place item)
{
    // The bar may be gone when Choose returns, so its members are touched only after the handle is
    // found to lead to it still.
    const HWND self = GetSafeHwnd();
    while (item && GetOwner()) {
        const HWND owner = GetOwner()->GetSafeHwnd();
        const Place button = item->rect.IsEmpty() ? rest_ : item; // by its key, what the bar has no room for opens too
        Place next;
        BarMenuView view(GetMenu(*item), item->command, *GetOwner());
        view.isOwnButton = [&](CPoint onScreen) { return button->rect.Contains(ScreenToClient(onScreen)); };
        view.leadsToOther = [&](CPoint onScreen) {
            next = FindAt(ScreenToClient(onScreen));
            if (next && (next == button || !CanOpen(*next))) next = nullptr;
            return next != nullptr;
        };
        // The callbacks leave their target in next, which the loop opens once this menu has closed
        // without a command.
        view.step = [&](int direction) { return (next = FindNextMenu(item, direction)) != nullptr; };

        open_ = button;
        InvalidateRect(button->rect);
        const auto command = view.Choose(ClientToScreen({button->rect.left, button->rect.bottom}));
        if (FromHandle(self) == this) {
            open_ = nullptr;
            InvalidateRect(button->rect);
        }
        // Sent to the handle taken before, so the command arrives even if the bar has ended
        // meanwhile.
        if (command) SendMessage(owner, WM_COMMAND(*command));
        if (command || FromHandle(self) != this) return;
        item = next;
    }
}

// The last button opens all that the bar has no room for.
CMenu CToolBar::GetMenu(const Placed& item) const
{
    if (&item != rest_.get()) return OnOpenMenu(item);
    CMenu rest;
    for (const Place& each : items_) {
        // What has a rectangle is already on the bar, and a window cannot stand in a menu.
        if (!each->rect.IsEmpty() || each->window || IsGone(*each, IsHorizontal())) continue;
        if (each->IsLine()) rest.AppendSeparator();
        else if (each->kind == BarItem::Kind::Popup)
            rest.AppendPopup(each->GetText(), each->command) = OnOpenMenu(*each);
        else rest.Append(each->GetText(), each->command);
    }
    return rest;
}

CMenuBar::CMenuBar()
{
    // Set before EnableDocking, which refreshes the bar and so measures by it.
    isMenuBar_ = true;
    EnableDocking({});
}

void CMenuBar::SetMenu(const CMenu& menu)
{
    RemoveAll();
    for (const CMenu::Item& item : menu.GetItems()) {
        const auto kind = item.popup ? BarItem::Kind::Popup : BarItem::Kind::Button;
        Add({.command = item.command,
             .kind = kind,
             .show = BarItem::Show::Caption,
             .caption = item.caption,
             .menu = item.popup.value_or(CMenu())});
    }
    Refresh();
}

void CRowLimitComboBox::OnSetFocus()
{
    saved_ = GetWindowText();
    CComboBox::OnSetFocus();
}

bool CRowLimitComboBox::PreTranslateMessage(const Msg& msg)
{
    const auto* const arguments = msg.Get(WM_KEYDOWN);
    const int key = arguments ? std::get<0>(*arguments).code : 0;
    if (key == VK_RETURN) {
        Execute();
        // True uses the key up, so it goes no further.
        return true;
    }
    if (key != VK_ESCAPE) return CComboBox::PreTranslateMessage(msg);
    SetWindowText(saved_);
    GetTopLevel()->SetFocus();
    return true;
}

void CRowLimitComboBox::OnSelEndOk()
{
    const HWND self = GetSafeHwnd();
    CComboBox::OnSelEndOk();
    if (FromHandle(self) == this) Execute();
}

void CRowLimitComboBox::Execute()
{
    // From here on Escape returns to the text that was executed, not to the one from when the box
    // was entered.
    saved_ = GetWindowText();
    const HWND parent = GetParent()->GetSafeHwnd();
    const CommandId command{GetDlgCtrlID()};
    if (!NotifyParent(NC_EXECUTE())) SendMessage(parent, WM_COMMAND(command));
}
