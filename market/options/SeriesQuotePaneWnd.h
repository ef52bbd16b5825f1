// The quote of the chosen call or put, inside the pane of the chain: a symbol's page with one view and settings of its
// own, of which nothing is stored. Its menus are those of the chain.
#pragma once

#include "tick/pane/TickModeData.h"
#include "tick/pane/TickPaneWnd.h"

class CSeriesQuotePaneWnd : public CTickPaneWnd
{
public:
    bool Create(CWnd& parent, int id);
    void SetFonts(const CModeData& settings);
    void ShowSeries(const CString& symbol) { SetSymbol(symbol, Lock::Ignore); }

    CTickModeData* GetModeData() const override { return &settings_; }
    void MarkPageModified(PageChange) override {}
    bool IsUpdateSuspended() const override { return false; }
    bool PreTranslateMessage(const Msg&) override { return false; }

protected:
    std::vector<int> GetKindsToShow() const override;
    void OnContextMenu(CPoint onScreen) override { CWnd::OnContextMenu(onScreen); }

private:
    mutable CTickModeData settings_;
};

class CCallQuotePaneWnd : public CSeriesQuotePaneWnd
{
public:
    static constexpr int kId = 9140;

protected:
    std::string_view GetChildViewClass(int kind) const override;
};

class CPutQuotePaneWnd : public CSeriesQuotePaneWnd
{
public:
    static constexpr int kId = 9141;

protected:
    std::string_view GetChildViewClass(int kind) const override;
};
