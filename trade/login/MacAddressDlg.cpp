/*
 * Shows the network adapters' addresses in a modal dialog, one to a line, and reads them anew at
 * each refresh.
 */
#include "trade/login/MacAddressDlg.h"

#include "core/Machine.h"
#include "kyUtil/DialogGuard.h"
#include "resources/dialogs/OrderEntry.h"
#include "ui/Controls.h"
#include "ui/Dialog.h"

namespace
{
class CMacAddressDlg : public CDialog
{
public:
    explicit CMacAddressDlg(CWnd& owner) : CDialog(dialog::MacAddresses::Id, &owner)
    {
        On(dialog::MacAddresses::Refresh, &CMacAddressDlg::Fill);
    }

protected:
    bool OnInitDialog() override
    {
        Fill();
        return CDialog::OnInitDialog();
    }

private:
    void Fill()
    {
        CString lines;
        for (const NetworkAdapter& adapter : GetNetworkAdapters())
            lines += adapter.address + "\n";
        GetDlgItem(dialog::MacAddresses::Addresses)->SetWindowText(lines);
    }
};
} // namespace

void ShowMacAddresses(CWnd& owner)
{
    // The guard lives to the end of the if statement, so it is held while the dialog runs; if its
    // check fails, no dialog opens.
    if (CSingleDBChecker guard; guard.Check(&owner)) CMacAddressDlg(owner).DoModal();
}
