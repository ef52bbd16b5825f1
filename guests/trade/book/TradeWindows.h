// The trade windows that belong to no single main window. Each is a modeless dialog that is made by the name of its
// class when it is first wanted, gets orders as WM_ORDERWISH, and lives until it ends itself or the program does. None
// stays in sight without a login to trade: the next customer must not order with what the one before has set.
#pragma once

#include "kyTrade/TradeMessages.h"
#include "ui/Dialog.h"
#include "ui/Topmost.h"

class CMainFrame;

enum class TradeWindow {
    Book,
    MiniOrder,
    OddLotOrder,
    Basket,
    WarrantBasket,
    QuickTrade4,
    QuickTrade5,
    Quotas,
    StockPositions
};

// To a window before it is shown; of some there may be several. True: he does not want it after all.
inline constexpr Message<bool(int slot)> WM_OPENINGTRADEWINDOW{0x5D8};

class CTradeWindows : public CWnd
{
public:
    CTradeWindows();
    static CTradeWindows& Get(); // a child of the frame manager
    static bool Has(TradeWindow kind);

    // The first one that is not in sight, or the only one. It comes up with the order's product, if there is one. Null:
    // there are enough, and he is told so, or he has declined.
    CDialog* Open(TradeWindow kind, CMainFrame& frame, const COrder* order = nullptr);
    void Toggle(TradeWindow kind, CMainFrame& frame); // brings one forward that he does not see
    bool HandOrder(TradeWindow kind, CMainFrame& frame, OrderWish wish, const COrder& order); // false: not taken
    void OnColorsChanged();                              // of the first main window, which they share
    CDialog* Find(TradeWindow kind, int slot = 0) const; // null: it has no window

protected:
    bool OnCreate() override;
    void OnDestroy() override;

private:
    void FollowLogin();
    void CloseAll();
    void EndAll();

    std::map<std::pair<TradeWindow, int>, std::unique_ptr<CDialog>> windows_;
    std::map<TradeWindow, CWindowToggle> buttons_;
};
