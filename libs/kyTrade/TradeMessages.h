// What trading windows tell each other.
#pragma once

#include "kyTrade/Order.h"
#include "ui/Message.h"

// What is done with orders.
enum class AUTH_OPTION {
    New = 0,
    Cancel = 1,
    ChangeVolume = 2, // takes ChangeVol off
    Subscribe = 3,    // to the new shares of ProdID, on the terms of their issue
    Unsubscribe = 4,
    KeepAfterAll = 6, // calls a pending deletion off
    ChangePrice = 13, // to PT and Price
    Replace = 14,     // cancels, then orders what was open at PT and Price
    OrderAgain = 16,  // as new ones, whatever came of them before
};

constexpr bool IsSubscription(AUTH_OPTION option)
{
    return option == AUTH_OPTION::Subscribe || option == AUTH_OPTION::Unsubscribe;
}

struct OrderResults {
    AUTH_OPTION option = AUTH_OPTION::New;
    std::vector<COrder> orders; // ReportFlags and StateWord tell how each has fared
    CString trouble;            // as he is told it; empty when all went well
    bool isTold = false;        // he has seen it
    bool isOfFormer = false;    // somebody else has taken the program over since
    int run = 0;                // of the gate
};
// After each SendOrder that got as far as its orders: to its view, to the form of a new one, and to the program.
inline constexpr Message<void(const OrderResults& results)> WM_ORDERRESULTS{0x536};

// What has had no answer for a second has changed.
inline constexpr Message<void()> WM_ORDERSOVERDUE{0x53A};
// To the view of a cancellation, after that second: some of its orders have no answer of their own yet, and are
// cancelled as soon as that comes.
inline constexpr Message<void()> WM_CANCELSSOON{0x53B};

// From bars and forms to their owner.
enum class OrderWish {
    Send = -1,
    ToBucket = -2,
    ChosenSymbol = -3,
    FillIn = -11,
    TakeSymbol = -18,
    OrderWindow = -22,
    QuotaDetail = -24,
    QuickTrade = -25,
    OrderDialog = -28,
};
// True: it has left, or is in a list now.
inline constexpr Message<bool(OrderWish wish, COrder order)> WM_ORDERWISH{0x537};

// To the windows of CStockMgr2.
inline constexpr Message<void()> WM_SERIESRELOADED{0x537};
// Ask again for what you show of this market, or of any. Posted to CStockMgr2, which sends it on; only after a query
// that the customer began.
inline constexpr Message<void(HWND sender, AccountKind market)> WM_REFRESHQUERY{0x563};

// To the windows of the deal manager: the trade settings, the active service or its accounts have changed.
inline constexpr Message<void()> WM_DEALCHANGED{0x539};
// To them too, posted: he has changed his safety limits, in whichever program.
inline constexpr Message<void()> WM_LIMITSCHANGED{0x545};
// To them too, a moment after a login, a logout or another active service. With another password, or another of his
// accounts, the login ends only in between, and nothing that waits for him may end with it.
inline constexpr Message<void()> WM_DEALSETTLED{0x53F};
// To them too: in some market orders go out for another day from now on, and the contracts of the last one have ended.
inline constexpr Message<void()> WM_ORDERDAY{0x543};
// To them too: he orders, in any window.
inline constexpr Message<void()> WM_ORDERING{0x540};
// To them too, before orders leave: of which he would have to be told if the program ended now, in place of those that
// this run of the gate has named before.
inline constexpr Message<void(int run, std::vector<COrder> reports)> WM_ORDERSUNTOLD{0x541};
// To them too: the box that says what went wrong has gone. Unread: with his login, and he has yet to be told.
inline constexpr Message<void(int run, bool isRead)> WM_UNTOLDENDED{0x542};
