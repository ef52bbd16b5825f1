// What the panes share that list trades and signals as they come: their fonts, and the menus of the pane and of its
// symbols, under which nothing moves.
#pragma once

#include "core/Ids.h"
#include "draw/Fonts.h"
#include "panes/PaneWnd.h"

class CNowPaneWnd : public CPaneWnd
{
public:
    ~CNowPaneWnd() override;

    // --- For its views.
    const CFontRef& GetFontRef(FontKind kind, int steps = 0) const { return fonts_.GetFont(kind, steps); }
    const CFontRef& GetFontWithin(int height, FontKind kind) const; // a smaller one where it would be cut
    const CColorSet& GetColorSet() const { return GetColors(); }
    void ShowSymbolMenu(const CString& symbol, CPoint onScreen);
    void ShowPaneMenu(CPoint onScreen);

protected:
    explicit CNowPaneWnd(MenuId menu);

    void FollowFonts();                                 // those of its settings
    virtual bool SetFrozen(bool frozen) = 0;            // answers with what it was
    virtual void PickMenuSymbol(const CString& symbol); // the commands of its menu mean it

    void OnContextMenu(CPoint onScreen) override { ShowPaneMenu(onScreen); }

private:
    class CFreezer;

    const MenuId menu_;
    CModeFontSet fonts_;
    CString menuSymbol_;
};
