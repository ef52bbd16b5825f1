// An edit of a dialog that holds a symbol, with a button that searches for one.
#pragma once

#include "ui/Controls.h"

class CSymbolField
{
public:
    CSymbolField(CEdit& edit, CButton& search) : edit_(edit), search_(search) {}

    void Show(const CString& symbol);
    void Search();
    // What he has typed; he is asked when that names no single symbol. None: he chose nothing. An empty edit keeps the
    // symbol that was shown.
    std::optional<CString> Read();
    // Enter reads what he has typed, and does not end the dialog with it.
    bool TakesKey(const Msg& msg);

private:
    bool HasTypedText() const;

    CEdit& edit_;
    CButton& search_;
    CString symbol_;
    CString text_; // as it was shown
};
