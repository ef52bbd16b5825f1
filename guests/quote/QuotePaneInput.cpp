// Keyboard, mouse and menus of a quote table.
#include "quote/QuotePaneWnd.h"

#include "draw/ColorSet.h"
#include "frame/MainFrame.h"
#include "menus/SymbolMenu.h"
#include "model/Page.h"
#include "panes/PaneFrame.h"
#include "quote/QuoteCompanion.h"
#include "quote/QuoteScrollWnd.h"
#include "resources/commands/Panes.h"
#include "resources/commands/Symbols.h"
#include "resources/menus/Panes.h"
#include "resources/texts/Quotes.h"
#include "resources/texts/Symbols.h"
#include "ui/Menu.h"

void CQuotePaneWnd::HandleInput()
{
    using Me = CQuotePaneWnd;
    On(cmd::PreviousSymbol, [this] { OnPrevNextSymbol(VK_UP); }).When(&Me::HasSymbols);
    On(cmd::NextSymbol, [this] { OnPrevNextSymbol(VK_DOWN); }).When(&Me::HasSymbols);
    On(CQuoteScrollWnd::kId, WM_VSCROLL, &Me::OnVScroll);
}

// All grids tell the same; only a click on a row needs to know which one it was.
bool CQuotePaneWnd::WindowProc(const Msg& msg)
{
    const int grid = msg.control - kFirstGridId;
    if (grid < 0 || grid >= GetGridCount()) return CPaneWnd::WindowProc(msg) || (companion_ && companion_->Handle(msg));
    if (const auto* const click = msg.Get(LGN_CELLCLICK)) {
        OnCellClick(grid, std::get<int>(*click));
        return true;
    }
    Msg ofFirst = msg;
    ofFirst.control = kFirstGridId;
    return CPaneWnd::WindowProc(ofFirst);
}

// --- Keys

void CQuotePaneWnd::OnKeyDown(Key key)
{
    if (!IsReady() || !HasSymbols()) return CPaneWnd::OnKeyDown(key);
    if (ShiftColumnsByKey(*this, key)) return;
    switch (key.code) {
    case VK_SCROLL: return OnCommand(cmd::RotateSymbols);
    case VK_DELETE: return key.isRepeated ? void() : DeleteCursorSymbol();
    case VK_RETURN: return OpenSymbol(GetSymbolId());
    default:
        if (!MoveCursor(key.code)) CPaneWnd::OnKeyDown(key);
    }
}

// False: it is no such key.
bool CQuotePaneWnd::MoveCursor(int key)
{
    switch (key) {
    case VK_UP: paging_.StepCursor(RowStep::Up); break;
    case VK_DOWN: paging_.StepCursor(RowStep::Down); break;
    case VK_PRIOR: paging_.PageCursor(RowStep::Up); break;
    case VK_NEXT: paging_.PageCursor(RowStep::Down); break;
    case VK_LEFT: paging_.MoveToNeighbourGrid(CGridArrangement::Side::Left); break;
    case VK_RIGHT: paging_.MoveToNeighbourGrid(CGridArrangement::Side::Right); break;
    default: return false;
    }
    ShowView();
    const WndPtr<CQuotePaneWnd> self(this); // whoever is told may close this table
    AnnounceCursor();
    if (self && IsReady() && !GetColors().IsMainFrameStyle2()) SelectSymbol(GetSymbolId(), GetSettings().GetListID());
    return true;
}

void CQuotePaneWnd::OnPrevNextSymbol(int key)
{
    const WndPtr<CQuotePaneWnd> self(this);
    MoveCursor(key);
    if (self && IsReady()) SyncActiveFrame();
}

// --- The mouse

bool CQuotePaneWnd::OnMouseWheel(Keys, int steps, CPoint)
{
    if (steps < 0 && WrapsAround()) paging_.ScrollTo(0);
    else paging_.ScrollBy(-steps * paging_.GetVisibleRowTotal());
    ShowView();
    return true;
}

// Behind the last screen comes the first while the table turns its pages by itself.
bool CQuotePaneWnd::WrapsAround() const
{
    return GetSettings().cycleMode && paging_.GetFirstRow() + paging_.GetVisibleRowTotal() >= rows_.GetCount();
}

void CQuotePaneWnd::OnVScroll(ScrollCode code, int position)
{
    paging_.ScrollTo(code == SB_PAGEDOWN && WrapsAround() ? 0 : position);
    ShowView();
}

void CQuotePaneWnd::OnCellClick(int grid, int line)
{
    const int row = paging_.GetFirstRow(grid) + line;
    if (line >= 0 && rows_.IsSymbolRow(row)) ChooseRow(row);
}

void CQuotePaneWnd::ChooseSymbol(const CString& symbol)
{
    if (const int row = rows_.FindRowOfSymbol(symbol); row >= 0) ChooseRow(row);
}

void CQuotePaneWnd::ChooseRow(int row)
{
    paging_.SetCursor(row);
    ShowCursor();
    const WndPtr<CQuotePaneWnd> self(this);
    AnnounceCursor();
    if (self && IsReady()) SyncActiveFrame();
}

// The page's rules look at the row's own symbol, also when its underlying is passed on.
void CQuotePaneWnd::LinkRowSymbol(int row, const CString& symbol)
{
    const CString own = rows_.GetSymbol(row);
    SelectSymbol(own, GetSettings().GetListID(), symbol == own ? CString() : symbol);
}

// On its trend page, or with Ctrl its analysis page; where there is none, in the panes that follow this one. A window
// that is no page has its own place for it.
void CQuotePaneWnd::OpenSymbol(const CString& symbol)
{
    const SymbolPage page = GetHeldKeys().control ? SymbolPage::Analysis : SymbolPage::Trend;
    CMainFrame* const frame = GetOwnerFrame(*this);
    if (!frame || !frame->GetSymbolInput().HasSymbolPage(page, symbol))
        return LinkSymbol({.symbol = symbol, .opens = !frame});
    const bool namesList = GetSettings().GetListID()->GetType() != kListSymbols && list_->ContainsID(symbol);
    frame->GetSymbolInput().OpenSymbolPage(JoinSymbolText(symbol, namesList ? GetListText() : CString()), page);
}

// --- Menus

void CQuotePaneWnd::OnContextMenu(CPoint onScreen)
{
    if (!IsReady() || isResizing_) return;
    CMenu menu(menu::QuotePane);
    const PageData* const page = GetPaneFrame()->GetPageData();
    if (page && Find(page->content, "Warrant") >= 0) { // its tables show what was just searched for
        menu.AppendSeparator();
        menu.Append(text::AddAllToList, cmd::AddAllToList);
    }
    if (companion_) companion_->AdaptContextMenu(menu);
    ShowContextMenu(std::move(menu), onScreen);
}

// The pages about the symbol are the main window's, and so are their commands.
void CQuotePaneWnd::ShowRowMenu(int row, const CString& symbol, CPoint onScreen)
{
    paging_.SetCursor(row);
    ShowCursor();
    const WndPtr<CQuotePaneWnd> self(this);
    AnnounceCursor();
    if (self && IsReady()) SelectSymbol(symbol, GetSettings().GetListID());
    if (!self || !IsReady()) return;

    CMainFrame* const frame = GetOwnerFrame(*this);
    CMenu menu = frame ? frame->GetSymbolMenu().CreateSymbolMenuForStock(CStaticKey(symbol)) : CMenu();
    menu.AppendSeparator();
    menu.Append(text::AddToList, cmd::AddToList);
    AppendAlertMenu(menu);
    if (editor_.CanEdit()) menu.Append(text::EditSymbolsItem, cmd::EditSymbols);

    CWnd& owner = frame ? static_cast<CWnd&>(*frame) : *this;
    const std::optional<CommandId> chosen = menu.ChooseFromPopupMenu(onScreen, owner);
    if (!chosen || !self || !IsReady()) return;
    if (chosen->value == cmd::AddToList.value) AddToList(symbol); // which need not be the row's own
    else owner.ExecuteCommand(*chosen);
}
