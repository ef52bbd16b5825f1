// The quote of the chosen call or put, inside the pane of the chain. Its menus are those of the chain.
#pragma once

#include "tick/pane/SingleViewPaneWnd.h"

class CSeriesQuotePaneWnd : public CSingleViewPaneWnd
{
public:
    bool Create(CWnd& parent, int id);
    void ShowSeries(const CString& symbol) { SetSymbol(symbol, Lock::Ignore); }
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
