/*
 * Lets the customer edit six flags of a pane in copies of its own. The constructor takes them from
 * the settings, DoDataExchange moves them to and from the controls, and the settings change only
 * when the caller uses WriteTo.
 */
#include "panes/SystemPageModeDlg.h"

#include "model/ModeData.h"
#include "resources/dialogs/Pages.h"

namespace
{
using Item = dialog::SystemPageMode;
}

CSystemPageModeDlg::CSystemPageModeDlg(CWnd* owner, const CModeData& settings)
    : CDialog(Item::Id, owner), kind_(settings.GetMode()), useUserFont_(settings.useUserFont),
      useUserSymbol_(settings.useUserSymbol), useUserList_(settings.useUserList), userSubMode_(settings.userSubMode),
      userDualSymbol_(settings.userDualSymbol), syncTradeBar_(settings.syncTradeBar)
{
}

// Writes all six, including those whose control was disabled for this kind of pane.
void CSystemPageModeDlg::WriteTo(CModeData& settings) const
{
    settings.useUserFont = useUserFont_;
    settings.useUserSymbol = useUserSymbol_;
    settings.useUserList = useUserList_;
    settings.userSubMode = userSubMode_;
    settings.userDualSymbol = userDualSymbol_;
    settings.syncTradeBar = syncTradeBar_;
}

void CSystemPageModeDlg::DoDataExchange(CDataExchange& dx)
{
    dx(Item::Font, useUserFont_);
    dx(Item::Symbol, useUserSymbol_);
    dx(Item::SymbolList, useUserList_);
    dx(Item::SubMode, userSubMode_);
    dx(Item::Comparison, userDualSymbol_);
    dx(Item::OrderSymbol, syncTradeBar_);
}

bool CSystemPageModeDlg::OnInitDialog()
{
    // A Tick pane can change this and the sub-mode, a KChart pane this and the comparison; for
    // other kinds all three are grey.
    GetDlgItem(Item::OrderSymbol)->EnableWindow(kind_ == pane::Tick || kind_ == pane::KChart);
    GetDlgItem(Item::SubMode)->EnableWindow(kind_ == pane::Tick);
    GetDlgItem(Item::Comparison)->EnableWindow(kind_ == pane::KChart);
    return true;
}
