/*
 * Gives a pane its fonts, its own menu and the menu of a symbol. Both menus hold the pane still
 * while they are open and put its earlier state back afterwards. For a symbol, the pane first
 * remembers and selects it, then lets the main frame build the menu, and at last runs the choice
 * itself or passes it to the frame.
 */
#include "alerts/pane/NowPaneWnd.h"

#include "frame/MainFrame.h"
#include "kyStock/StockAttr.h"
#include "kyUtil/DialogGuard.h"
#include "menus/SymbolMenu.h"
#include "model/ModeData.h"
#include "resources/commands/Symbols.h"
#include "resources/texts/Symbols.h"
#include "symbols/StockMgr.h"

// Whatever happens to the pane meanwhile, it moves again afterwards.
class CNowPaneWnd::CFreezer
{
public:
    explicit CFreezer(CNowPaneWnd& pane) : pane_(&pane), before_(pane.SetFrozen(true)) {}
    ~CFreezer()
    {
        // The pane can be destroyed while its menu is open, so both the object and its window are
        // tested. The earlier state is put back, which keeps a pane frozen if it was so before.
        if (pane_ && pane_->GetSafeHwnd()) pane_->SetFrozen(before_);
    }
    CFreezer(const CFreezer&) = delete;
    CFreezer& operator=(const CFreezer&) = delete;

private:
    const WndPtr<CNowPaneWnd> pane_;
    const bool before_;
};

CNowPaneWnd::CNowPaneWnd(MenuId menu) : menu_(menu) { On(cmd::AddMenuSymbolToList, &CNowPaneWnd::AddSymbolToList); }
CNowPaneWnd::~CNowPaneWnd() = default;

void CNowPaneWnd::FollowFonts()
{
    const CModeData& settings = *GetCurrentModeData();
    fonts_.SetFontSize(settings.fontSize);
    fonts_.SetFontFaces(settings.textFont, settings.digitFont);
}

void CNowPaneWnd::AddSymbolToList()
{
    CSingleDBChecker guard;
    if (menuSymbol_.empty() || !guard.Check(this)) return;
    // Not all settings have a list. Without one the dialog gets an empty ID.
    const CListID* const list = GetCurrentModeData()->GetListID();
    GetStockMgr()->GetSymbolListMgr()->DoSymbolAddUI(this, menuSymbol_, list ? list->GetID() : CString());
}

void CNowPaneWnd::ShowPaneMenu(CPoint onScreen)
{
    if (!IsReady()) return;
    const CFreezer freezer(*this);
    ShowContextMenu(CMenu(menu_), onScreen);
}

void CNowPaneWnd::PickMenuSymbol(const CString& symbol) { SelectSymbol(symbol, GetCurrentModeData()->GetListID()); }

// The pages about the symbol are the main window's, and so are their commands.
void CNowPaneWnd::ShowSymbolMenu(const CString& symbol, CPoint onScreen)
{
    CMainFrame* const frame = GetOwnerFrame(*this);
    if (!frame || symbol.empty() || !IsReady()) return;
    const WndPtr<CNowPaneWnd> self(this);
    ActivateFrame();
    menuSymbol_ = symbol;
    PickMenuSymbol(symbol);
    // The steps above can close the pane or put it out of use, and what follows needs both it and
    // its window.
    if (!self || !IsReady()) return;
    CMenu menu = frame->GetSymbolMenu().CreateSymbolMenuForStock(CStaticKey(symbol));
    menu.AppendSeparator();
    menu.Append(text::AddToList, cmd::AddMenuSymbolToList);
    AppendAlertMenu(menu);

    std::optional<CommandId> chosen;
    {
        // The freeze ends with this block, before a command is carried out.
        const CFreezer freezer(*this);
        chosen = menu.ChooseFromPopupMenu(onScreen, *frame);
    }
    if (!chosen || !self || !IsReady()) return;
    if (chosen->value == cmd::AddMenuSymbolToList.value) AddSymbolToList();
    else frame->ExecuteCommand(*chosen);
}
