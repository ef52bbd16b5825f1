// A small window above all others that is filled with one of the program's pages. A click on a price there fills the
// order window, which comes above it, and F5 reads the data anew.
#pragma once

#include "kyUI/CaptionDlg.h"
#include "trade/frame/QuoteTradeLink.h"
#include "trade/mini/MiniPage.h"

class CMiniWindow : public COwnerDrawCaptionDlg, private IQuoteTradeTarget
{
public:
    CMiniWindow(DialogId id, const char* systemPage, const char* quoteClass);
    ~CMiniWindow() override { DestroyWindow(); }

    CMiniPage& GetPage() { return page_; }

protected:
    bool OnInitDialog() override;
    void OnSize(CSize size) override;
    void OnShowWindow(bool show) override;
    bool PreTranslateMessage(const Msg& msg) override;
    void OnOK() override {} // Enter is the page's

private:
    bool OnQuickOrder(const QuoteOffer& offer) { return CQuoteTradeLink::OnQuoteField(*this, offer); }
    bool TakeOrder(COrder order) override;

    CMiniPage page_;
};
