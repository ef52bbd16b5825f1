// The addresses of this computer's network adapters, as each login sends them.
#pragma once

#include "resources/dialogs/OrderEntry.h"
#include "ui/Dialog.h"

class CMacAddressDlg : public CDialog
{
    using Item = dialog::MacAddresses;

public:
    explicit CMacAddressDlg(CWnd* owner);

protected:
    bool OnInitDialog() override;

private:
    void Fill();
};
