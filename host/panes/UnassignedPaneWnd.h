// The panes of tabs that have nothing to show.
#pragma once

#include "draw/Fonts.h"
#include "panes/PaneWnd.h"
#include "ui/Timer.h"

// Nothing was chosen yet. It asks for that, and leads to the wizard.
class CUnassignedPaneWnd : public CPaneWnd
{
public:
    void OnFontChanged() override { FitFontSize(); }

protected:
    bool OnCreate() override;
    void OnSize(CSize size) override;
    void DrawBody(CDC& dc) override;
    bool OnSetCursor(CPoint at) override;
    void OnLButtonDown(Keys keys, CPoint at) override;
    void OnLButtonDblClk(Keys, CPoint) override { OpenPaneWizard(); }
    void OnKeyDown(Key key) override;

private:
    void FitFontSize();
    CRect GetInvitationRect() const;
    void Blink();
    void OpenPaneWizard();

    CModeFontSet fonts_;
    bool isRaised_ = false;
    CTimer blink_{this, &CUnassignedPaneWnd::Blink};
};

// The page was made by a program with more kinds of panes. The tab keeps its settings.
class CMissingPaneWnd : public CPaneWnd
{
public:
    bool CanEditSettings() const override { return false; }

protected:
    void OnSize(CSize) override { Invalidate(); }
    void DrawBody(CDC& dc) override;

private:
    CModeFontSet fonts_;
};
