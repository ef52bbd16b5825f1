// The bar above trade views and in the order pane: a box of deal types, and beside it the form of the chosen one. Each
// form keeps what was entered while another is shown.
#pragma once

#include "kyTrade/OrderForm.h"

// To its parent: it wants another height at its width, or shows another deal type.
inline constexpr Message<void()> WM_TRADEBARCHANGED{0x534};

class CTradeBar : public CWnd
{
public:
    static constexpr ControlId<CComboBox> kDeals{1100};

    CTradeBar();
    ~CTradeBar() override;

    // --- Before or after it has its window
    void SetOwnerWnd(HWND owner);        // who gets WM_ORDERWISH; at first its parent
    void SetSupportTrade(unsigned mask); // narrows what the active service offers
    void SetMultiOrder(bool collects);
    void OfferBucket(bool offers);
    void KeepHeight();              // whichever form of one market it shows: what lies below is clicked, too
    bool ChangeTrade(Lm_DEAL deal); // false: it is not offered
    Lm_DEAL GetTrade() const { return deal_; }
    static std::vector<Lm_DEAL> GetOffered(unsigned mask = ~0U); // in the order of the active service
    static CString GetDealName(Lm_DEAL deal);

    bool TradeBarCreate(CWnd& parent);
    int GetHeight(int width) const;

    CMiniTradeBase* GetActiveTradeDlg() const; // null when nothing is offered
    bool SetOrder(const COrder& order);        // in the form of its deal type; false: that is not offered

    bool PreTranslateMessage(const Msg& msg) override;

protected:
    bool OnCreate() override;
    void OnDestroy() override;
    void OnSize(CSize size) override;
    void OnSetFocus() override;
    void OnPaint() override;

private:
    void FillDeals();
    void OnChoice();
    void ShowForm();
    bool SharesHeight(Lm_DEAL deal) const;

    CComboBox deals_;
    std::map<Lm_DEAL, std::unique_ptr<CMiniTradeBase>> forms_;
    Lm_DEAL deal_ = Lm_DEAL::Stock;
    unsigned mask_ = ~0U;
    HWND owner_;
    bool collects_ = false;
    bool offersBucket_ = false;
    bool keepsHeight_ = false;
};

// The bar for the keyboard: wherever that is within it, the keys choose a side in its form. He may want it without
// them.
class CKBTradeBar : public CTradeBar
{
public:
    void SetByKeys(bool isByKeys) { isByKeys_ = isByKeys; }
    bool IsByKeys() const { return isByKeys_; }
    bool TakeKey(const Key& pressed); // false: it is none for a side
    bool PreTranslateMessage(const Msg& msg) override;

private:
    bool isByKeys_ = true;
};
