// The tool bars of a main window. Beside plain buttons they hold buttons with menus, and groups of controls that stand
// under one command: the symbol box with its buttons, the boxes that choose a symbol list, the kinds of panes.
//
// Pages bring commands of their own, so a button appears when its command is first carried out by somebody; from then
// on it stays, and is grey where it does not apply. Those of panes and charts have their places from the start.
#pragma once

#include "bars/ListSelector.h"
#include "symbols/SymbolComboBox.h"
#include "ui/CommandBars.h"

class CMainFrame;

class CKYToolBar : public CToolBar
{
public:
    explicit CKYToolBar(CMainFrame& frame);
    ~CKYToolBar() override;

    void SetCommands(std::span<const int> commands); // 0 is a line between groups
    void SetCommands(ToolBarId id);
    bool HasCommands() const { return hasItems_ || !waiting_.empty(); }

    CSymbolComboBox* GetSymbolEditWindow(); // null when it has none
    CListSelector& GetGroupChooser() { return lists_; }

    CSize CalcFixedLayout(bool horizontal) const override;
    void UpdateCommands() override;
    bool PreTranslateMessage(const Msg& msg) override;

protected:
    bool OnCreateControl(BarItem& item) override;
    CMenu OnOpenMenu(const BarItem& item) const override;
    void OnShowWindow(bool show) override;
    virtual void OnControlsLoaded() {}
    void AddWaiting(BarItem item);

private:
    void AddGroupButton(CommandId command);
    void AddSymbolEntry();
    void AddListSelector();
    void FillDisplayModeCombo();
    void AddTopMenus();
    void ShowUsableItems();
    void UpdateToolSplitButtons();

    bool OnExecuteSymbol();
    void OnSymbolBoxLeft();
    void OnCategoryChosen();
    void OnListChosen();
    void ShowActivePaneKind();
    bool OnExecutePaneKind();

    CMainFrame& frame_;
    std::vector<CommandId> waiting_; // hidden until they can be used
    bool hasItems_ = false;          // that are seen; without any it takes no room
    CTSAPSymbolComboBox symbol_;
    CListSelector lists_;
    CRowLimitComboBox paneKinds_;
};

// At the top of a window that fills the screen, with the buttons that its caption would have.
class CFullScreenToolBar : public CKYToolBar
{
public:
    using CKYToolBar::CKYToolBar;

protected:
    void OnControlsLoaded() override;
    void OnContextMenu(CPoint) override {}
};
