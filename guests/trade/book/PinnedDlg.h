// A window of trading that holds one other window. It stands above all others until he takes its pin out, and only
// hides when it is closed.
#pragma once

#include "kyTrade/TradeMessages.h"
#include "kyUI/CaptionDlg.h"

class CPinnedDlg : public COwnerDrawCaptionDlg
{
public:
    explicit CPinnedDlg(DialogId id);

protected:
    virtual CWnd& GetContent() = 0;
    virtual bool CreateContent() = 0;
    virtual CRect GetContentPlace() const { return GetContentRect(); }
    bool HandOn(OrderWish wish, COrder order); // for those whose content takes orders

    bool OnInitDialog() override;
    bool PreTranslateMessage(const Msg& msg) override;
    void OnSize(CSize size) override;
    void OnSetFocus() override { GetContent().SetFocus(); }
    void OnOK() override {} // Enter is the content's
    void OnCancel() override { ShowWindow(false); }

private:
    void TogglePin();

    CKYIconButton* pin_ = nullptr;
    bool isPinned_ = false;
};
