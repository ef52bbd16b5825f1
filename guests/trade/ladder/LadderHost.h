// The window around a ladder, as the ladder and the panels beside it know it. It has the account, the volume and the
// orders; every order and every cancellation leaves through it. Prices are those of the market data, kAtMarket for
// none.
#pragma once

#include "trade/ladder/LadderOrders.h"
#include "trade/ladder/QTModeData.h"

class IQuickTradeHost
{
public:
    virtual CQTModeData& GetModeData() = 0;
    virtual const CLadderOrders& GetOrders() const = 0;
    // Where something of his waits: he can see and cancel it however far the market is.
    virtual std::set<int> ListOwnPrices() const { return GetOrders().ListOpenPrices(); }

    // False: nothing has gone out.
    virtual bool DoTradePrice(Lm_BS side, Lm_PT type, int price) = 0;
    virtual bool DoTradePrices(Lm_BS side, const std::vector<int>& prices) = 0; // an order for each, all or none
    virtual bool CancelOne(int price, Lm_BS side) = 0;
    virtual bool CancelAll(std::optional<Lm_BS> side) = 0;

    // --- Orders that wait for a touch
    virtual bool ShowsMITOrders() const { return false; }
    virtual bool DoTradeMIT(Lm_BS, int /*price*/) { return false; }
    virtual bool CancelMITTasks(Lm_BS, std::optional<int> /*price*/) { return false; } // none: all of the side
    virtual int GetMITVolume(Lm_BS, std::optional<int> /*price*/) const { return 0; }
    virtual bool AwaitsMITRights(Lm_BS, int /*price*/) const { return false; } // some of these are not armed yet

    // --- What is taken off an order: the rest keeps its place in the queue
    virtual bool CanChangeVolume() const { return false; }
    virtual bool ChangeVolume(int /*price*/, Lm_BS) { return false; }
    virtual void SetHoldingVol2Edit() {}

    // --- For the panels beside the ladder
    virtual bool SetSymbol(const CString& symbol) = 0; // false: it cannot be traded here, and the old one stays
    virtual void RequeryOrders() = 0;
    virtual void RequeryPositions() = 0;
    virtual std::vector<CString> GetProductLists() const = 0; // what the account holds
    virtual void FocusLadder() = 0;

    // --- Keys that the ladder leaves to it
    virtual bool TakeFigures(const CString& typed) = 0; // of the number pad, so far; false: it is no number
    virtual bool OnSpecialKey(int key) = 0;             // Escape, Home, Insert

    // --- He has tried to order or to cancel
    virtual void OnPress() {}
    virtual void OnLockedPress() {} // nothing goes out
    virtual void OnEarlyPress() {}  // nor does it here: he had not seen yet what he has hit

protected:
    ~IQuickTradeHost() = default;
};
