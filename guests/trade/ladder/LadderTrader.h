// What a click or a key in a ladder means for the customer's money. It has no window.
#pragma once

#include "trade/ladder/LadderHost.h"
#include "trade/ladder/LadderLayout.h"
#include "ui/Input.h"

enum class LadderGesture { Button, Click, DoubleClick, RightClick, RightDoubleClick };

class CLadderTrader
{
public:
    CLadderTrader(const LadderLayout& layout, const CLadderRows& rows) : layout_(layout), rows_(rows) {}

    void SetHost(IQuickTradeHost* host) { host_ = host; }
    void ChangeLockTrade(bool locked) { isLocked_ = locked; } // while it is, nothing goes out, and he is told so
    bool IsLocked() const { return isLocked_; }

    // Which of the two acts is the customer's choice; the other one does nothing. False: neither does this.
    bool DoTrade(int column, int price, LadderGesture gesture);
    bool IsUsed(LadderGesture gesture) const { return host_ && !isLocked_ && GetAct(gesture) != Act::None; }
    bool HasHotKeys() const { return host_ && !isLocked_ && host_->GetModeData().hotKeys; } // keys trade now
    bool IsClickable(int column, int price) const { return !isLocked_ && Takes(Act::Trade, column, price); }
    std::vector<int> GetOrderPrices(int column, int price) const; // at which a click would order

    bool TradeAtMarket(Lm_BS side, Lm_PT type = Lm_PT::Market);
    bool TradeAt(Lm_BS side, int price);
    bool CancelAll(std::optional<Lm_BS> side) { return MayAct() && host_->CancelAll(side); }
    bool CancelTouched(Lm_BS side) { return MayAct() && host_->CancelMITTasks(side, std::nullopt); }
    bool RefuseEarly() const; // a press on what had only just come there: he is told. False

    // Prices that he had not seen come into sight. A key, or a button for the bid or the ask, orders at them only once
    // he can have read them.
    void OnPricesShown();
    bool HasSeenPrices() const;
    void OnLastPriceMoved(int before);
    // Whether the market touches this price by falling, from the last one that he has seen; none: that has only just
    // passed it. What he sells at the last price itself must not fall away from him.
    std::optional<bool> AwaitsFall(Lm_BS side, int price) const;

    // --- Keyboard trading: a price for each side, of which the customer sees the rows.
    int GetCursor(Lm_BS side) const; // the last price's row until he has chosen another one
    void ResetCursors();
    void MoveCursors(int rows); // with the last price
    bool HasKey(int code) const;
    bool DoKey(Key key); // false: it is none of the ladder's
    // Whether he sees it. Else it comes into sight, as far as the rows need not follow the last price.
    std::function<bool(int row)> showRow = [](int) { return true; };

private:
    enum class Act { None, Trade, Cancel };
    Act GetAct(LadderGesture gesture) const;
    bool Takes(Act act, int column, int price) const;
    bool PressButton(const LadderColumn& place, int price);
    bool MayAct() const; // else he has read why not
    bool TradeByKey(Lm_BS side, bool atMarket);
    void StepCursors(int way);
    void TypeFigure(int figure);

    const LadderLayout& layout_;
    const CLadderRows& rows_;
    IQuickTradeHost* host_ = nullptr;
    bool isLocked_ = false;
    struct {
        int buy = -1; // not chosen yet
        int sell = -1;
    } cursors_;
    std::int64_t moved_ = 0; // when these prices became others without him
    std::int64_t shown_ = 0; // when prices that he had not seen came into sight
    struct LastPrice {
        int price;
        std::int64_t until;
    };
    std::vector<LastPrice> former_; // as he may still have them before his eyes
    CString typed_;                 // a number, figure by figure
    std::int64_t typedAt_ = 0;
};
