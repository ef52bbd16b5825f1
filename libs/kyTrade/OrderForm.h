// The form in which orders of one deal type are entered, for bars, the mini trade window and the tool bars of ladders.
// It follows the deal manager's accounts and its symbol's quote by itself. It sends nothing: a finished order goes to
// its owner as WM_ORDERWISH.
#pragma once

#include "kyTrade/DoublePress.h"
#include "kyTrade/TradeMessages.h"
#include "ui/Controls.h"
#include "ui/DialogKeys.h"
#include "ui/OnlyChooses.h"
#include "ui/Timer.h"

class RvNotify;

// To its parent: he has done with one of its lists, or in a ladder with the buttons beside its volume.
inline constexpr Message<void()> OFN_DONE{1489};
// He has entered another volume.
inline constexpr Message<void()> OFN_VOLUME{1530};

// A ladder's form also tells with OrderWish::TakeSymbol that he has chosen another account.
class CMiniTradeBase : public CWnd, public IPressesByEnter, public IOnlyChooses
{
public:
    enum class Shape {
        Bar,    // its fields flow in lines
        Column, // one below the other
        Ladder, // a bar without side, price and buttons, which a click on the ladder gives
    };
    enum Control {
        Account = 1101,
        TradeType,
        Symbol,
        Search,
        LegSide,
        Symbol2,
        Search2,
        LegSide2,
        Buy,
        Sell,
        Credit,
        Offset,
        Condition,
        PriceType,
        Price,
        PriceDown,
        PriceUp,
        Volume,
        VolumeDown,
        VolumeUp,
        InShares,
        EndDate,
        Broker,
        Send,
        ToBucket,
        Quota,
        Allocate,
    };

    CMiniTradeBase(Lm_DEAL deal, Shape shape);
    ~CMiniTradeBase() override;

    bool Create(CWnd& parent); // which is its owner too, at first
    void SetOwnerWnd(HWND owner) { owner_ = owner; }
    void SetMultiOrder(bool collects); // its owner collects the orders in a list, and its button says so
    void OfferBucket(bool offers);     // its owner takes OrderWish::ToBucket
    // How he shares an order out among his accounts, for all forms. True: its AllocText says how.
    using Allocator = bool (*)(CWnd& form, COrder& order);
    static void SetAllocator(Allocator allocator) { allocator_ = allocator; }
    int GetHeight(int width) const;
    static constexpr int kColumnWidth = 270;

    Lm_DEAL GetDealType() const { return deal_; }
    bool Takes(const COrder& order) const;
    // All that it says; what it leaves open gets the customer's defaults. An account that is not his empties the box.
    // Another price for the product that stands there is a price and no more, unless it is one for the other side.
    void SetOrder(const COrder& order);
    void Empty(); // his own terms stay
    // He opens its window, or turns to it there: it stands on the account that he has chosen last in any form, unless
    // he has chosen one here or ordered for it. One that was only out of his sight for a moment keeps its account.
    void OpenOnLastAccount();
    void SetPlace(const CString& place); // in a page: see CDealMgr::GetAccountOf
    void SetSide(Lm_BS side);
    void SetPresetSide(Lm_BS side); // to which it comes back after sending, and for orders that have none
    void SetCredit(Lm_OT credit);
    void KeepSellFirst(); // he buys: if he sells first, that comes back for the product and the account that stand here
    void SetOffset(Lm_OFFSET offset); // None: his usual one
    Lm_OFFSET GetOwnOffset() const { return own_.Offset; }
    const CString& GetOwnAccount() const { return ownBooking_.account; } // also while the login has just ended
    // F1 to F3 buy and F5 to F7 sell: in cash, on margin and short, or with his usual offset, to open and to close. F4
    // takes all that back. He goes on as behind a click on a side. False: it is none of these.
    bool TakeSideKey(const Key& pressed);

    COrder GetOrder() const;                                    // as it stands, finished or not
    bool IsUntouched() const { return version_ == untouched_; } // he has begun nothing with what stands here
    // None when it is not valid: the reason then stands in the form, and its field has the focus.
    std::optional<COrder> ReadOrder();
    const CString& GetTrouble() const { return trouble_; }
    const CString& GetQuoteText() const { return quote_; }
    void GoTo(Control field);                       // what he types there replaces what stands in it
    void LeadTo(Control field);                     // the same from wherever he is: it comes into his sight
    void Type(Control field, const CString& typed); // what he has typed elsewhere begins there
    bool RefuseCode();                              // where he is. False: nothing is wrong there
    // What he has entered as the number of that order, which counts in this unit, begins his next one here if it is a
    // code. False: it is none.
    bool TakeCode(const CString& typed, COrder order, int unit);

    bool PreTranslateMessage(const Msg& msg) override;
    bool PressesByEnter(const CWnd& button) const override;

protected:
    bool OnCreate() override;
    void OnDestroy() override;
    void OnSize(CSize size) override;
    void OnShowWindow(bool show) override;
    void OnEraseBkgnd(CDC&) override {}
    void OnPaint() override;
    void OnLButtonDown(Keys keys, CPoint at) override;

private:
    struct Controls;
    struct Cell;
    struct Places;
    // His next order: he has begun none since the last one left, or mends that one, or has named a product or a volume.
    enum class Next { None, Refused, Named };
    // Where the side that stands here comes from. That of an order came or was refused with it, or he has yet to choose
    // one. Once an order has left, it is that of his next one.
    enum class SideOf { Preset, Customer, Order };
    struct Booking { // where an order goes, whoever is logged in
        CString service, account;
        CString allocation; // empty: all of it is for that account
    };
    struct Departed {
        CString order;
        Lm_OT credit; // that he had chosen by then: it is his again if the order is refused
    };
    struct Begun { // as the form keeps it
        COrder order;
        bool isOrder; // or else only his terms count
        int version;
        Lm_BS side;
        COrder own;
        std::optional<COrder> handed;
        std::optional<CString> ownPrice;
        CString price, volume;
    };

    // OrderFormLayout.cpp
    std::vector<Cell> ListCells() const;
    Places Arrange(int width) const;

    // OrderFormTerms.cpp
    template <Control box>
    void OnBox()
    {
        OnChoice(box);
    }
    void OnChoice(Control box);
    void FitToLots();
    void OnOrdering();
    template <Control field>
    void OnField()
    {
        OnLeft(field);
    }
    void OnLeft(Control field);
    Lm_COND GetConditionOfLimit() const;
    void FitCondition();
    const COrder& GetTerms() const;
    Lm_OT GetCredit() const;
    void ShowTerms();
    void TakeOwnTerms();
    void TakeLimit();
    bool HasSide() const { return deal_ != Lm_DEAL::OptionM && shape_ != Shape::Ladder; } // of its own
    Lm_BS GetPresetSide() const;
    void TakeSide(Lm_BS side, SideOf origin);
    void TakePresetSide() { TakeSide(GetPresetSide(), SideOf::Preset); }
    void TurnSide(bool isTyped);
    void TurnToCustomer(const CString& customer);
    void PutAway(const CString& customer);
    void TakeBegun(Begun begun);
    bool HasBegun() const;

    bool IsHidden(Control control) const;
    COrder Complete(COrder clicked);
    void ShowAccount();
    void TakeLastAccount();
    void Settle(const CString& account); // he has chosen it here, or ordered for it
    bool TakeTradeType(Lm_TT type);
    void TakeProducts(const COrder& order);
    void TakeTerms(const COrder& order);
    void TakeDetails(const COrder& order);
    void TakeEndDate(const COrder& order);
    void TakeNumbers(const COrder& order, bool keepsUnit);
    CString GetUsualVolume() const;
    void ShowOffset(Lm_OFFSET offset); // none: his usual one
    void FillAccounts();
    void FillChoices();
    void ShowState();
    void ShowQuote();
    void ShowPrice();
    void GoOn();
    void Refuse(Control control, const CString& reason);
    void Hand(OrderWish wish);
    void EndHanding(int press, bool isTaken);
    bool IsWorkedIn();
    bool IsOnItsWay(const COrder& order) const;
    bool ClearsAfterSending() const;
    void ClearAfterSending();
    CString FindSymbol(const CString& typed) const;
    void Hold(CString& held, const CString& symbol);
    Lm_TT GetTradeType() const;
    int GetUnit() const;

    void OnDealChanged();
    void RenewPresets();
    void OnDealSettled();
    void OnOrderResults(const OrderResults& results);
    int OnRvNotify(const RvNotify& notify);
    void OnRefreshQuery(HWND, AccountKind) { ShowQuote(); } // orders may be for another day now
    void OnAccount();
    void OnAllocate();
    void OnQuota();
    void OnLegSide();
    void OfferPrice();
    void OnSymbol();
    void OnLateSymbol();
    void OnPrice();
    void OnChange();
    void OnVolume();
    void OnDone();
    void OnClicked(const CWnd& clicked);
    bool TakeBack();
    bool TakeCodeFromPrice();
    void OnStepper(Control field, int steps);
    void SearchFor(CEdit& edit);
    void Step(Control field, int steps);
    void StepPrice(int steps);
    void StepVolume(int steps);

    static inline Allocator allocator_ = nullptr;

    const Lm_DEAL deal_;
    const Shape shape_;
    const std::unique_ptr<Controls> controls_;
    HWND owner_;
    std::vector<AccInfo> accounts_;
    CString service_; // whose they are
    CString place_;
    CString customer_; // for whom all stands here; empty: for nobody yet
    CString symbol_;   // what the edits name, held in the pool of keys
    CString symbol2_;
    Lm_BS side_ = Lm_BS::None;
    Lm_BS presetSide_ = Lm_BS::None; // none: that of his settings
    SideOf sideOf_ = SideOf::Preset;
    Booking booking_;                        // of the order that stands here
    Booking ownBooking_;                     // of his next ones: as he has chosen, here or in another window before
    std::map<CString, Booking> ownBookings_; // of customers who may come back
    std::set<CString> settled_;              // who of them has chosen his account here, or ordered for it
    CString quote_;
    CString trouble_;
    int shownUnit_ = 1;               // in which he has entered the volume
    std::optional<CString> ownPrice_; // as he has entered it: the market's does not replace it
    std::optional<bool> isPriceSum_;  // of two legs, or their difference; none: their sides were open
    COrder own_;                      // his terms: session, credit, offset if he has one, the condition of his limit
    // The product and the account for which alone he goes on selling first, once he has turned to a purchase there.
    std::optional<std::pair<CString, CString>> sellsFirst_;
    std::optional<COrder> handed_;   // one that came with its own terms, which count for its side
    std::map<CString, Begun> begun_; // by customers who may come back
    Next next_ = Next::None;
    std::set<Control> ahead_; // in which he has chosen before he names a product: they stay for that one
    Control left_ = Symbol;   // where he has typed last
    bool isFilling_ = false;  // the form changes its own fields
    int handing_ = 0;         // the press whose order its owner may still ask him about
    bool collects_ = false;
    bool offersBucket_ = false;
    int version_ = 0;                    // of what stands here: a change begins one, and so does handing it over
    int untouched_ = 0;                  // the one in which a product came alone, or that an order has left behind
    std::map<int, Departed> onTheirWay_; // what each press has handed over, while its outcome is unknown
    CDoublePress press_;                 // of the same order
    std::int64_t answered_ = 0;          // when the order that stands here was; 0: he has changed it since
    std::int64_t offered_ = 0;           // when a price came for which his order had waited
    std::int64_t refused_ = 0;           // when something that he has entered was
    // When he last entered something since his login and his last order. If that has gone or been answered since, or he
    // has come from another window or a dialog, Enter may go on for it until he pauses.
    std::int64_t entered_ = 0;
    // When what stands here had left and was answered, or came into a list: what he did not know yet, he does not do
    // once more. A question that he has declined is none of it.
    std::map<OrderWish, std::int64_t> done_;
};

struct CCreateMiniDialog {
    // Null for a deal type without a form.
    static std::unique_ptr<CMiniTradeBase> CreateMiniDlg(CWnd& parent, Lm_DEAL deal,
                                                         CMiniTradeBase::Shape shape = CMiniTradeBase::Shape::Column);
};
