// Asks how the place on the clipboard goes into the active one.
#pragma once

#include "ui/Dialog.h"

// All its tabs or only the current one; behind the current tab, or in place of all tabs or of the current one.
enum class PasteChoice { InsertAll, InsertOne, ReplaceAll, ReplaceOne };

class CPasteSpecialDlg : public CDialog
{
public:
    explicit CPasteSpecialDlg(CWnd* owner);

    PasteChoice GetChoice() const { return static_cast<PasteChoice>(choice_); }

protected:
    void DoDataExchange(CDataExchange& dx) override;

private:
    int choice_ = 0;
};
