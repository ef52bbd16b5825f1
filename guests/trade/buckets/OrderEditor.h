// An order that is being prepared. Whoever changes one of its values here changes with it what depends on that; what
// lists show, they take from the order afterwards.
#pragma once

#include "kyTrade/Order.h"

class COrderEditor
{
public:
    explicit COrderEditor(COrder& order) : order_(order) {}

    void SetSession(Lm_TT type);     // where it counts in another unit, he has to enter the volume anew
    void SetInShares(bool isOddLot); // the same for an emerging stock
    void SetCredit(Lm_OT credit);    // what may only be sold is
    void SetSide(Lm_BS side);
    void SetVolume(double shown);  // as the order counts it
    void SetPrice(double price);   // makes it a limit
    void SetPriceType(Lm_PT type); // a limit has his own price again, or gets one that trades at once
    void SetCondition(Lm_COND condition) { order_.Cond = condition; }
    void SetLongLasting(bool lasts);
    void SetEndDate(int date); // the order lasts until then; 0: he is still to say

    // What a new order is to have that came with its symbol alone.
    void FillIn();

private:
    void ForgetVolumeOf(int unit);
    void OfferPrice();
    void SettleCondition();

    COrder& order_;
};

namespace preparedorder
{
bool HasKnownProducts(const COrder& order); // both, where it has two legs
bool SellsOnly(const COrder& order);
bool HasCondition(const COrder& order); // that can be chosen
bool HasCredit(const COrder& order);
bool MaySettleInOwnCurrency(const COrder& order); // of its market; not every one overseas lets him

int GetUnit(const COrder& order); // by which its volume is shown
// An order that came from a quote gets the first price of now, where it has none yet. False: it stays as it is.
bool TakeOffer(COrder& order);

// --- Before it is sent. What a list can say better than the gate, which judges all orders at once.
struct Fault {
    const char* check;
    CString reason;
};
std::optional<Fault> FindFault(COrder& order); // it gets its trading date too

// --- After it was sent
bool IsOnItsWay(const COrder& order);
bool MayStand(const COrder& order);         // at the server: it must not go out again by itself
bool IsAccepted(const COrder& order);       // the server has said so
bool WasForEarlierDay(const COrder& order); // and the server had taken it: nothing of it stands today
CString DescribeOutcome(const COrder& order);

// --- What he is asked
CString AskToSendAgain(const OrderArray& orders); // empty: none of them may stand at the server
CString AskToDelete(const OrderArray& orders);

// --- Contracts and warrants end, and one day others have their ids.
void NameProduct(COrder& order); // not the near month, but its contract; and its last day
bool HasEnded(const COrder& order);
} // namespace preparedorder
