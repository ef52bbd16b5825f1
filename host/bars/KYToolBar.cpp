/*
 * Builds a tool bar from a row of commands and lets its items appear as they turn usable.
 * SetCommands starts afresh; OnCreateControl then makes a single button or a whole group of an
 * item, and AddWaiting notes in waiting_ what has yet to prove usable. UpdateCommands does the
 * rest while the bar is shown: it uncovers items, lets the boxes follow the active pane and renews
 * the tool buttons. Choices made in the boxes go the other way, through the handlers bound in the
 * constructor, to the frame, its symbol input or its tool bars.
 */
#include "bars/KYToolBar.h"

#include "bars/BarCommands.h"
#include "frame/ActivePane.h"
#include "frame/MainFrame.h"
#include "menus/MainMenus.h"
#include "model/PaneDescriptor.h"
#include "pages/Doc.h"
#include "panes/PaneKinds.h"
#include "resources/commands/Frame.h"
#include "resources/commands/Pages.h"
#include "resources/commands/Panes.h"
#include "resources/commands/Symbols.h"
#include "resources/commands/Tools.h"

namespace
{
constexpr ControlId<CTSAPSymbolComboBox> kSymbolBox{cmd::SymbolBox.value};
constexpr ControlId<CComboBox> kCategories{cmd::SymbolCategory.value};
constexpr ControlId<CComboBox> kLists{cmd::SymbolList.value};
constexpr ControlId<CRowLimitComboBox> kPaneKinds{cmd::PaneContent.value};

constexpr const char* kRoomForSymbol = "國國國國國國";

CMenu MakeHistoryMenu(const std::vector<CString>& titles, CommandRange commands)
{
    CMenu menu;
    // Commands count up with the titles: if the range begins at 100, the third title gets 102. The
    // command alone thus tells which entry was picked.
    for (int command = commands.first; const CString& title : titles)
        menu.Append(EscapeMenuText(title), {command++});
    return menu;
}
} // namespace

CKYToolBar::CKYToolBar(CMainFrame& frame) : frame_(frame)
{
    using Me = CKYToolBar;
    On(kSymbolBox, NC_EXECUTE, &Me::OnExecuteSymbol);
    On(kSymbolBox, SBN_LEFT, &Me::OnSymbolBoxLeft);
    On(kCategories, CBN_SELENDOK, &Me::OnCategoryChosen);
    On(kLists, CBN_SELENDOK, &Me::OnListChosen);
    On(kPaneKinds, NC_EXECUTE, &Me::OnExecutePaneKind);
}

CKYToolBar::~CKYToolBar() = default;

// --- What stands on it

void CKYToolBar::SetCommands(ToolBarId id) { SetCommands(GetBarCommands(id)); }

void CKYToolBar::SetCommands(std::span<const int> commands)
{
    const CFrameWnd::LayoutPause pause(frame_);
    // Both are reset before SetButtons, since OnCreateControl and OnControlsLoaded fill them
    // again. Reset any later, the new items would be forgotten and stay hidden.
    waiting_.clear();
    hasItems_ = false;
    SetButtons(commands);
    OnControlsLoaded();
    UpdateCommands();
}

bool CKYToolBar::OnCreateControl(BarItem& item)
{
    switch (item.command.value) {
    case cmd::SymbolEntryGroup.value: AddSymbolEntry(); break;
    case cmd::SymbolListGroup.value: AddListSelector(); break;
    case cmd::PaneContentGroup.value: FillDisplayModeCombo(); break;
    case cmd::TopMenuButton1.value: AddTopMenus(); break;
    default:
        // A button that has a menu of its own takes its kind from there, before the item is moved
        // away.
        if (const ButtonMenu* const menu = FindButtonMenu(item.command)) item.kind = menu->kind;
        AddWaiting(std::move(item));
    }
    return true;
}

// What only some panes have keeps its place, and is grey: no button may move under the mouse, and no bar into another
// row.
void CKYToolBar::AddWaiting(BarItem item)
{
    const auto holds = [id = item.command.value](CommandRange range) { return id >= range.first && id <= range.last; };
    // A box comes with a window and no command, so its control ID is noted instead, and IsUsable
    // is asked about that.
    waiting_.push_back(item.window ? CommandId{item.window->GetDlgCtrlID()} : item.command);
    // Drawing tools and pane buttons are not hidden, yet they wait like the others: they do not
    // set hasItems_ until one of them is usable.
    item.isHidden = !holds(cmd::DrawingTools) && !holds(cmd::PaneButtons);
    Add(std::move(item));
}

// It is of no use without the boxes beside it, and these are gone while the bar stands upright.
void CKYToolBar::AddGroupButton(CommandId command) { AddWaiting({.command = command, .isOnlyHorizontal = true}); }

void CKYToolBar::AddSymbolEntry()
{
    if (symbol_.GetSafeHwnd() || !symbol_.Create(*this, kSymbolBox.value, symbol_.GetWidthFor(kRoomForSymbol))) return;
    symbol_.SetWindowText(frame_.GetSymbolInput().GetSymbolText());
    AddWaiting({.caption = LoadString(cmd::SymbolCaption.value), .window = &symbol_});
    for (const CommandId button : {cmd::ChangeSymbol, cmd::SearchSymbol, cmd::OpenSymbolTrend, cmd::OpenSymbolAnalysis})
        AddGroupButton(button);
}

void CKYToolBar::AddListSelector()
{
    if (lists_.Exists() || !lists_.Create(*this, symbol_.GetBestHeight())) return;
    AddWaiting({.caption = LoadString(cmd::SymbolListCaption.value), .window = &lists_.GetCategoryBox()});
    AddWaiting({.window = &lists_.GetListBox()});
    AddGroupButton(cmd::ApplySymbolList);
}

void CKYToolBar::FillDisplayModeCombo()
{
    if (paneKinds_.GetSafeHwnd()) return;
    if (!paneKinds_.Create(*this, {.kind = ControlKind::DropDownList, .id = kPaneKinds.value})) return;
    // The kind goes along as item data. ShowActivePaneKind finds the entry by it, and
    // OnExecutePaneKind reads it back; the index would not do, as it only counts the kinds on
    // offer.
    for (const int kind : GetOfferedPaneKinds())
        paneKinds_.AddString(GetPaneKindName(kind), kind);
    paneKinds_.MoveWindow({0, 0, paneKinds_.GetBestSize().cx, symbol_.GetBestHeight()});
    AddWaiting({.caption = LoadString(cmd::PaneContentCaption.value), .window = &paneKinds_});
}

// The same menus as in the menu bar.
void CKYToolBar::AddTopMenus()
{
    for (const CMenu::Item& menu : frame_.GetMenus().GetTopMenus()) {
        // Menus do not wait, so the bar must count as filled here, or CalcFixedLayout would give
        // it no room.
        hasItems_ = true;
        Add({.command = menu.command,
             .kind = BarItem::Kind::Popup,
             .show = BarItem::Show::Caption,
             .caption = menu.caption});
    }
}

void CKYToolBar::ShowUsableItems()
{
    // Uncovers the item and says whether its command may leave waiting_. As erase_if then drops
    // it, an item once shown is not hidden again when its command stops being usable.
    const auto show = [this](CommandId command) {
        if (!frame_.GetToolBars().IsUsable(command)) return false;
        if (BarItem* const item = Find(command)) item->isHidden = false;
        return true;
    };
    if (std::erase_if(waiting_, show) == 0) return;
    hasItems_ = true;
    Refresh();
}

CSize CKYToolBar::CalcFixedLayout(bool horizontal) const
{
    return hasItems_ ? CToolBar::CalcFixedLayout(horizontal) : CSize{};
}

void CKYToolBar::UpdateCommands()
{
    if (!IsShown()) return;
    ShowUsableItems();
    frame_.GetSymbolInput().Follow();
    lists_.Follow(GetActiveTab(frame_));
    ShowActivePaneKind();
    UpdateToolSplitButtons();
    CToolBar::UpdateCommands();
}

void CKYToolBar::UpdateToolSplitButtons()
{
    for (int group = kToolGroups.first; group <= kToolGroups.last; ++group) {
        BarItem* const button = Find({group});
        const CommandId tool = button ? GetToolSplitIcon(frame_.GetToolMgr(), {group}) : CommandId{0};
        // The caption doubles as a note of the tool shown last, so an unchanged tool costs neither
        // a new picture nor a refresh.
        if (!button || button->caption == GetCommandName(tool)) continue;
        button->caption = GetCommandName(tool);
        button->picture = CBitmap(tool);
        Refresh();
    }
}

// Goes from the most special source to the most general: the history of the active document, the
// menu bar, the menu that belongs to the button, and last the one the item carries. Without a
// document, Back and Forward fall through to the later ones.
CMenu CKYToolBar::OnOpenMenu(const BarItem& item) const
{
    if (const CkyDoc* const document = frame_.GetActiveChildDocument()) {
        const CNavHistory& history = document->GetHistory();
        if (item.command.value == cmd::GoBack.value) return MakeHistoryMenu(history.GetBackList(), cmd::GoBackTo);
        if (item.command.value == cmd::GoForward.value)
            return MakeHistoryMenu(history.GetForwardList(), cmd::GoForwardTo);
    }
    if (const BarItem* const top = frame_.GetMenus().GetBar().Find(item.command)) return top->menu;
    const ButtonMenu* const button = FindButtonMenu(item.command);
    return button ? GetButtonMenu(*button, frame_) : item.menu;
}

// --- Its boxes

CSymbolComboBox* CKYToolBar::GetSymbolEditWindow() { return symbol_.GetSafeHwnd() ? &symbol_ : nullptr; }

// In a comparison, Delete takes away the symbol that he has typed.
bool CKYToolBar::PreTranslateMessage(const Msg& msg)
{
    const auto* const pressed = msg.Get(WM_KEYDOWN);
    const Key key = pressed ? std::get<0>(*pressed) : Key{};
    const bool isDelete = key.code == VK_DELETE && !key.held.control && !key.held.shift && !key.held.alt;
    // The pane matters only for a bare Delete while the symbol is being edited. Other keys, and
    // Delete with Ctrl, Shift or Alt, go the usual way.
    const CPaneDescriptor* const tab = isDelete && symbol_.IsEditing() ? GetActiveTab(frame_) : nullptr;
    if (!tab || tab->mode != pane::Effect) return CToolBar::PreTranslateMessage(msg);
    // The box is left first, because GetFocus must name the window that has the focus afterwards:
    // that one gets the key.
    symbol_.Leave();
    if (CWnd* const page = GetFocus()) PostMessage(page->GetSafeHwnd(), WM_KEYDOWN(key));
    return true;
}

void CKYToolBar::OnShowWindow(bool show)
{
    if (!show && symbol_.IsEditing()) symbol_.Leave();
    CToolBar::OnShowWindow(show);
}

bool CKYToolBar::OnExecuteSymbol()
{
    frame_.GetSymbolInput().TakeText(symbol_);
    return true;
}

void CKYToolBar::OnSymbolBoxLeft() { frame_.GetSymbolInput().OnBoxLeft(symbol_); }

void CKYToolBar::OnCategoryChosen()
{
    // The picker takes in the new category first, so that the choice shared next already belongs
    // to it.
    lists_.GetPicker().OnCategoryChanged();
    OnListChosen();
}

// What he types next is meant for the page.
void CKYToolBar::OnListChosen()
{
    frame_.GetToolBars().ShareListChoice(lists_);
    frame_.SetFocus();
}

void CKYToolBar::ShowActivePaneKind()
{
    // An open list is left alone, or the next update would move the selection while he is
    // choosing.
    if (!paneKinds_.GetSafeHwnd() || paneKinds_.IsDropped()) return;
    const CPaneDescriptor* const tab = GetActiveTab(frame_);
    paneKinds_.SetCurSel(tab ? paneKinds_.FindItemData(tab->mode) : -1);
}

bool CKYToolBar::OnExecutePaneKind()
{
    // Read before the focus moves, so that no update on the way can put the kind of the active
    // pane back into the box.
    const int chosen = paneKinds_.GetCurSel();
    frame_.SetFocus();
    if (chosen >= 0) frame_.ExecuteCommand(GetPaneKindCommand(static_cast<int>(paneKinds_.GetItemData(chosen))));
    return true;
}

void CFullScreenToolBar::OnControlsLoaded()
{
    // These wait like other buttons and are seen once their commands are usable.
    for (const CommandId button : {cmd::MinimizeFullScreen, cmd::LeaveFullScreen, cmd::CloseFullScreen})
        AddWaiting({.command = button, .isAtEnd = true});
}
