// What the customer can do with a place and its tabs, and when. A command comes here before it comes to the current
// pane, so the rules for the settings of a pane hold for all kinds.
#pragma once

#include "panes/PaneFrame.h"
#include "panes/ToolCommands.h"

class CDialog;

class CPaneFrameCommands : public CToolCommands
{
public:
    explicit CPaneFrameCommands(CPaneFrame& frame);

    // Those for a kind of pane that the program lacks are not there.
    CommandFace GetCommandFace(CommandId id) override;

protected:
    CPaneWnd* GetToolPane() const override { return frame_.GetCurrentPaneWnd(); }

private:
    // --- When the place may be changed.
    bool IsOwnPage() const;  // the customer's, and not locked
    bool MayArrange() const; // and the pages stand still
    bool MayEdit() const;    // and the tabs too
    bool MayEditSettings() const;
    bool HasSeveralTabs() const { return frame_.GetTabCount() > 1; }
    const CModeData* GetSettings() const;
    // False also when the place has ended meanwhile, and with it this object.
    bool Ask(CDialog& dialog) const;
    bool Confirm(const CString& question, const CString& title) const;

    // --- Kinds.
    void HandleKinds();
    void SelectKind(int place);
    bool ShowsKind(int place) const;
    CString GetKindName(int place) const;
    void RunWizard();
    void SetUp(const CModeData& settings);
    void RunWizardOfKind(int place);
    void HandToPage() const;

    // --- Settings.
    void HandleSettings();
    bool TakesList() const;
    bool HasColumns() const;
    bool HasColumnCount(int place) const;
    void SetColumnCount(int place);

    // --- Tabs.
    void HandleTabs();
    void AddTab();
    void DeleteTab();
    void RenameTab();
    void OrderTabs();
    void ToggleMultiSync();
    void ToggleTabStrip();
    void SetUpRotation();
    void Zoom();

    void ToggleCrossLine();

    CPaneFrame& frame_;
};
