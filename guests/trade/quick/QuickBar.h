// The strip above a ladder: what is traded, for whom, how much and on which terms. It has an order form for each kind
// of deal; the ladder gives side and price.
#pragma once

#include "kyTrade/OrderForm.h"
#include "kyUI/Buttons.h"

class CQTModeData;

// To its parent. The first also after he has chosen another account.
inline constexpr Message<void(const COrder& order)> QBN_PRODUCT{1484};
inline constexpr Message<void()> QBN_TOGGLESIDE{1485};
inline constexpr Message<void()> QBN_FOCUSLADDER{1486};
inline constexpr Message<bool(Key pressed)> QBN_KEY{1531}; // in its form. True: it is none for that

class CQuickBarWnd : public CWnd
{
public:
    static constexpr int kDeals = 3; // stocks, futures, options
    static constexpr int kVolumes = 8;
    enum Control { FirstPage = 30350, SidePanel = 660, FirstVolume = 30360 };

    CQuickBarWnd();
    ~CQuickBarWnd() override;

    bool Create(CWnd& parent, int id);
    int GetHeight(int width) const;

    void SelectPageForDeal(Lm_DEAL deal, const CString& symbol); // a new symbol shows; an empty one clears the page
    CMiniTradeBase* GetForm() const { return forms_[static_cast<int>(deal_)].get(); }
    std::optional<AccInfo> GetAccount() const;
    void SelectAccount(const COrder& order); // that of the order
    bool FollowCode();                       // to the page of its market. False: no other one has it

    // All of the order but its side and price. None: what is wrong stands in the form.
    std::optional<COrder> FillOrder() { return GetForm()->ReadOrder(); }

    void SetVolList(const std::vector<int>& volumes);
    int GetVolume() const; // as he counts it; 0: none
    int GetOwnVolume() const { return ownVolume_.value_or(GetVolume()); }
    void SetVolume(int volume);
    // What closes his position, for one order for this product and account. Below zero: he has sold first.
    void TakeHolding(int closable);
    void FollowHolding(int closable); // which is another one now; a number of his own stays
    void TakeOwnVolume();             // his own number again
    void ChooseVolume(int place);
    void SetSideShown(bool isShown) { side_.SetCheck(isShown); }

    void RestoreLastOrder(const CQTModeData& settings);
    void SaveLastOrder(CQTModeData& settings) const;
    // Of all that stands here for the customer before him only the shown product stays.
    void TurnToCustomer(const CQTModeData& settings, const CString& symbol);

protected:
    bool OnCreate() override;
    void OnSize(CSize size) override;
    void OnPaint() override;

    // What a version has beside these, in a line of its own.
    virtual int GetExtraHeight() const { return 0; }
    virtual void PlaceExtra(const CRect&) {}

    void FocusLadder() { NotifyParent(QBN_FOCUSLADDER()); } // where his keys trade

private:
    void ShowPage(Lm_DEAL deal);
    void ForgetOwnVolume() { ownVolume_.reset(); } // what stands there is his now
    void OnPage(int place);
    bool TakeCodeTo(Lm_DEAL deal);
    bool OnOrderWish(OrderWish wish, COrder order);

    std::array<std::unique_ptr<CMiniTradeBase>, kDeals> forms_;
    std::array<CKYModeIcon, kDeals> pages_;
    std::array<CKYIconButton, kVolumes> volumeButtons_;
    CKYTwoStateTextBtn side_;
    std::vector<int> volumes_;
    std::optional<int> ownVolume_; // while the one that closes what he holds stands there
    int closable_ = 0;             // that one
    Lm_DEAL deal_ = Lm_DEAL::Stock;
    bool isFilling_ = false;
};

class CQuickBarWnd5 : public CQuickBarWnd
{
};
