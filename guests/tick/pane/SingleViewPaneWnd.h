// A symbol's page with one view, inside another window. It has settings of its own, of which nothing is stored, and no
// tabs; its menus are those of that window.
#pragma once

#include "tick/pane/TickModeData.h"
#include "tick/pane/TickPaneWnd.h"

class CSingleViewPaneWnd : public CTickPaneWnd
{
public:
    void SetFonts(const CModeData& settings);

    CTickModeData* GetModeData() const override { return &settings_; }
    void MarkPageModified(PageChange) override {}
    bool IsUpdateSuspended() const override { return false; }
    bool PreTranslateMessage(const Msg&) override { return false; }

protected:
    struct Shown {
        int view = tickview::Chart;
        unsigned style = 0; // beside that of a child
    };
    bool Create(CWnd& parent, int id, Shown shown);
    std::vector<int> GetKindsToShow() const override;
    void OnContextMenu(CPoint onScreen) override { CWnd::OnContextMenu(onScreen); }

private:
    mutable CTickModeData settings_;
};
