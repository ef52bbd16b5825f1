#include "panes/SystemPageModeDlg.h"

#include "model/ModeData.h"
#include "resources/dialogs/Pages.h"

namespace
{
using Item = dialog::SystemPageMode;
}

CSystemPageModeDlg::CSystemPageModeDlg(CWnd* owner, const CModeData& settings)
    : CDialog(Item::Id, owner), kind_(settings.GetMode()), useUserFont_(settings.useUserFont),
      useUserSymbol_(settings.useUserSymbol), useUserList_(settings.useUserList), syncTradeBar_(settings.syncTradeBar)
{
}

void CSystemPageModeDlg::WriteTo(CModeData& settings) const
{
    settings.useUserFont = useUserFont_;
    settings.useUserSymbol = useUserSymbol_;
    settings.useUserList = useUserList_;
    settings.syncTradeBar = syncTradeBar_;
}

void CSystemPageModeDlg::DoDataExchange(CDataExchange& dx)
{
    dx(Item::Font, useUserFont_);
    dx(Item::Symbol, useUserSymbol_);
    dx(Item::SymbolList, useUserList_);
    dx(Item::OrderSymbol, syncTradeBar_);
}

bool CSystemPageModeDlg::OnInitDialog()
{
    GetDlgItem(Item::OrderSymbol)->EnableWindow(kind_ == pane::Tick || kind_ == pane::KChart);
    // No settings class of the program has these two.
    GetDlgItem(Item::SubMode)->EnableWindow(false);
    GetDlgItem(Item::Comparison)->EnableWindow(false);
    return true;
}
