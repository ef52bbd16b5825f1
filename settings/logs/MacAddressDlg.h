// The addresses of this computer's network adapters, as each login sends them.
#pragma once

#include "resources/dialogs/OrderEntry.h"
#include "ui/Dialog.h"
#include "ui/Timer.h"

class CMacAddressDlg : public CDialog
{
    using Item = dialog::MacAddresses;

public:
    explicit CMacAddressDlg(CWnd* owner);

protected:
    bool OnInitDialog() override;

private:
    void Fill();

    CTimer first_{this, &CMacAddressDlg::Fill}; // once the dialog can be seen
};
