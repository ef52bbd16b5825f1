// Which program and version this is, and what its data may be used for.
#pragma once

#include "resources/dialogs/Program.h"
#include "ui/Dialog.h"

class CAboutDlg : public CDialog
{
    using Item = dialog::About;

public:
    explicit CAboutDlg(CWnd* owner) : CDialog(Item::Id, owner) {}

protected:
    bool OnInitDialog() override;

private:
    void FillIn(ControlId<CStatic> label, std::string_view first, std::string_view second);
};
