/*
 * Lists the address of each network adapter on a line of its own, when the dialog opens and on
 * Refresh, or says that there is none.
 */
#include "settings/logs/MacAddressDlg.h"

#include "core/Machine.h"
#include "resources/texts/Program.h"

CMacAddressDlg::CMacAddressDlg(CWnd* owner) : CDialog(Item::Id, owner) { On(Item::Refresh, &CMacAddressDlg::Fill); }

bool CMacAddressDlg::OnInitDialog()
{
    Fill();
    return CDialog::OnInitDialog();
}

void CMacAddressDlg::Fill()
{
    CString lines;
    for (const NetworkAdapter& adapter : GetNetworkAdapters())
        lines += adapter.address + "\r\n";
    GetDlgItem(Item::Addresses)->SetWindowText(lines.empty() ? CString(text::NoAdapter) : lines);
}
