// A small window that is enough to trade with: order forms at the left, and at the right quotes, lists, orders and
// fills. Forms and quotes follow each other's symbol. The one for odd lots differs by its form and its page.
#pragma once

#include "core/Settings.h"
#include "kyUI/CaptionDlg.h"
#include "trade/book/LineDownNotice.h"
#include "trade/frame/QuoteTradeLink.h"
#include "trade/mini/MiniPage.h"
#include "trade/mini/OrderTabs.h"

class CMiniTradeDlg : public COwnerDrawCaptionDlg, private IQuoteTradeTarget
{
public:
    CMiniTradeDlg();
    ~CMiniTradeDlg() override;

    // The customer's own one takes the order, above a window that is above all others itself.
    static bool FillInFront(CWnd& above, const COrder& order);

    COrderTabs& GetForms() { return forms_; }
    CMiniPage& GetQuotes() { return quotes_; }
    bool ShowsForms() const { return showsForms_; }
    bool IsPinned() const { return isPinned_; }
    void Pin() // above all other windows
    {
        if (!isPinned_) TogglePin();
    }

protected:
    struct Kind {
        DialogId dialog;
        const char* page;    // of the quotes
        const char* quotes;  // the class of its pane for a single symbol
        const char* section; // of its settings
        std::optional<Lm_DEAL> only;
    };
    explicit CMiniTradeDlg(const Kind& kind);

    bool OnInitDialog() override;
    void OnDestroy() override;
    void OnSize(CSize size) override;
    void OnShowWindow(bool show) override;
    void OnSetFocus() override { forms_.SetFocus(); }
    bool PreTranslateMessage(const Msg& msg) override;
    void OnOK() override {} // Enter is the forms'
    void OnCancel() override { ShowWindow(false); }

private:
    void LoadSettings();
    void SaveSettings();
    void StoreMeanwhile(bool& /*isStored*/) { SaveSettings(); }
    int GetFormsWidth() const { return showsForms_ ? forms_.GetLeastSize().cx : 0; }
    void FitWindow(int height); // around its content
    void Layout();
    void ToggleForms() { ToggleArea(showsForms_, showsQuotes_); }
    void ToggleQuotes() { ToggleArea(showsQuotes_, showsForms_); }
    void ToggleArea(bool& area, bool other); // one of the two always stays
    void StepFont(int place);
    void ToggleSync();
    void FollowForm();
    void TogglePin();
    void ShowButtons();

    bool OnOrderWish(OrderWish wish, COrder order);
    bool OnQuickOrder(const QuoteOffer& offer) { return CQuoteTradeLink::OnQuoteField(*this, offer); }
    bool OnSetSymbol(const CString& symbol);
    std::optional<COrder> GetCurrentOrder() const;
    bool TakeOrder(COrder order) override;

    const Kind kind_;
    CSettingsKey settings_;
    COrderTabs forms_;
    CMiniPage quotes_;
    CLineDownNotice lineDown_; // above them: a form shows no price of a dead line
    CKYIconButton* pin_ = nullptr;
    CKYIconButton* sync_ = nullptr;
    CKYIconButton* quotesButton_ = nullptr;
    CKYIconButton* formsButton_ = nullptr;
    bool isPinned_ = false;
    bool isSynced_ = true;
    bool showsQuotes_ = true;
    bool showsForms_ = true;
    int quotesWidth_ = 0; // while they are hidden
};

class CMiniTradeOddDlg : public CMiniTradeDlg
{
public:
    CMiniTradeOddDlg();
};
