/*
 * Gives the panes their fonts and holds a pane still while one of its menus is open. Both menus
 * run within the scope of a CFreezer, which freezes the pane and afterwards restores the state it
 * found. The symbol menu first stores and picks its symbol, so that the commands of the menu have
 * something to act on.
 */
#include "alerts/pane/NowPaneWnd.h"

#include "frame/MainFrame.h"
#include "menus/SymbolMenu.h"
#include "model/ModeData.h"
#include "resources/commands/Symbols.h"

// Whatever happens to the pane meanwhile, it moves again afterwards.
class CNowPaneWnd::CFreezer
{
public:
    // Keeps the former state, so that a freeze inside another one leaves the pane frozen.
    explicit CFreezer(CNowPaneWnd& pane) : pane_(&pane), before_(pane.SetFrozen(true)) {}
    ~CFreezer()
    {
        // The window can be gone by the time the menu closes, and then there is nothing to
        // restore.
        if (pane_ && pane_->GetSafeHwnd()) pane_->SetFrozen(before_);
    }
    CFreezer(const CFreezer&) = delete;
    CFreezer& operator=(const CFreezer&) = delete;

private:
    const WndPtr<CNowPaneWnd> pane_;
    const bool before_;
};

CNowPaneWnd::CNowPaneWnd(MenuId menu) : menu_(menu)
{
    On(cmd::AddMenuSymbolToList, [this] { AddToSymbolList(*this, menuSymbol_); });
}
CNowPaneWnd::~CNowPaneWnd() = default;

void CNowPaneWnd::FollowFonts()
{
    const CModeData& settings = *GetCurrentModeData();
    fonts_.SetFontSize(settings.fontSize);
    fonts_.SetFontFaces(settings.textFont, settings.digitFont);
}

const CFontRef& CNowPaneWnd::GetFontWithin(int height, FontKind kind) const
{
    int steps = 0;
    // Goes down until the font fits or the next smaller one is no lower, which ends the loop at
    // the smallest size. Heights of 20, 18 and 16 with 17 allowed end at two steps down.
    while (GetFontRef(kind, steps).GetHeight() > std::max(height, GetFontRef(kind, steps - 1).GetHeight()))
        --steps;
    return GetFontRef(kind, steps);
}

void CNowPaneWnd::ShowPaneMenu(CPoint onScreen)
{
    if (!IsReady()) return;
    const CFreezer freezer(*this);
    ShowContextMenu(CMenu(menu_), onScreen);
}

void CNowPaneWnd::PickMenuSymbol(const CString& symbol) { SelectSymbol(symbol, GetCurrentModeData()->GetListID()); }

void CNowPaneWnd::ShowSymbolMenu(const CString& symbol, CPoint onScreen)
{
    CMainFrame* const frame = GetOwnerFrame(*this);
    if (!frame || symbol.empty() || !IsReady()) return;
    const WndPtr<CNowPaneWnd> self(this);
    ActivateFrame();
    menuSymbol_ = symbol;
    PickMenuSymbol(symbol);
    // Picking the symbol can end this window, so no member may be used before this check.
    if (!self || !IsReady()) return;
    const CFreezer freezer(*this);
    TrackSymbolMenu(*this, symbol, onScreen);
}
