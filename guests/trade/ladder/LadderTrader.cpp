#include "trade/ladder/LadderTrader.h"

#include "KYLog/KYLog.h"
#include "RvProxy/Fields.h"
#include "core/Thread.h"
#include "ui/Seen.h"

namespace
{
// In the order in which the settings number them.
constexpr int kKeys[] = {VK_LEFT,
                         VK_RIGHT,
                         VK_UP,
                         VK_DOWN,
                         VK_SPACE,
                         VK_DIVIDE,
                         VK_MULTIPLY,
                         '5',  // with Shift and the left arrow
                         '7'}; // with Shift and the right one
constexpr int kTenth = 9;
constexpr int kRoom = 3; // on both sides of a price that comes into sight: the next trade may move it
} // namespace

// --- The mouse

CLadderTrader::Act CLadderTrader::GetAct(LadderGesture gesture) const
{
    const CQTModeData& settings = host_->GetModeData();
    switch (gesture) {
    case LadderGesture::Click: return settings.dblClk ? Act::None : Act::Trade;
    case LadderGesture::DoubleClick: return settings.dblClk ? Act::Trade : Act::None; // its first half has ordered
    case LadderGesture::RightClick: return settings.rBtnDel && !settings.dblClk ? Act::Cancel : Act::None;
    case LadderGesture::RightDoubleClick: return settings.rBtnDel && settings.dblClk ? Act::Cancel : Act::None;
    default: return Act::None;
    }
}

// What rests at market can always be cancelled.
bool CLadderTrader::Takes(Act act, int column, int price) const
{
    if (!host_ || column < 0 || column >= std::ssize(layout_.columns) || price <= 0) return false;
    const LadderColumn& place = layout_.columns[column];
    if (place.IsButton() || place.cell == LadderCell::Price) return false;
    if (act == Act::Trade && place.cell == LadderCell::Touched && !host_->GetModeData().mitEnable) return false;
    if (price != kAtMarket) return true;
    return place.cell != LadderCell::Touched &&
           (act == Act::Cancel || !layout_.asksForMarketOrders || host_->GetModeData().marketPriceOrder);
}

std::vector<int> CLadderTrader::GetOrderPrices(int column, int price) const
{
    if (!IsClickable(column, price)) return {};
    const CQTModeData& settings = host_->GetModeData();
    const LadderColumn& place = layout_.columns[column];
    if (place.cell == LadderCell::Touched || price == kAtMarket || !settings.GetSpreadOrder()) return {price};
    return rows_.GetSpread(price, place.side, settings.GetSpreadCount(), settings.GetSpreadStep());
}

bool CLadderTrader::DoTrade(int column, int price, LadderGesture gesture)
{
    typed_.clear();
    if (!host_ || column < 0 || column >= std::ssize(layout_.columns) || price <= 0) return false;
    const bool isButton = gesture == LadderGesture::Button;
    const Act act = GetAct(gesture);
    if (!isButton && (act == Act::None || !Takes(act, column, price))) return false;
    if (!MayAct()) return false;
    OrderWindowLog.Info("DoTrade Info Col=[%d] Price=[%d] ActiveClick=[%d] Trade=[%d] SpreadStatus=[%d]",
                        column,
                        price,
                        isButton,
                        act == Act::Trade,
                        host_->GetModeData().GetSpreadOrder());
    const LadderColumn& place = layout_.columns[column];
    if (isButton) return PressButton(place, price);
    const bool isTouch = place.cell == LadderCell::Touched;
    if (act == Act::Cancel)
        return isTouch ? host_->CancelMITTasks(place.side, price) : host_->CancelOne(price, place.side);
    if (isTouch) return host_->DoTradeMIT(place.side, price);
    const std::vector<int> prices = GetOrderPrices(column, price);
    if (prices.size() == 1)
        return host_->DoTradePrice(place.side, price == kAtMarket ? Lm_PT::Market : Lm_PT::Limit, price);
    return !prices.empty() && host_->DoTradePrices(place.side, prices);
}

bool CLadderTrader::MayAct() const
{
    if (!host_) return false;
    if (isLocked_) {
        OrderWindowLog.Info("DoTrade Lock (0)");
        host_->OnLockedPress();
    } else host_->OnPress();
    return !isLocked_;
}

bool CLadderTrader::RefuseEarly() const
{
    if (MayAct()) host_->OnEarlyPress();
    return false;
}

bool CLadderTrader::PressButton(const LadderColumn& place, int price)
{
    switch (place.cell) {
    case LadderCell::CancelTouched: return host_->CancelMITTasks(place.side, price);
    case LadderCell::Cancel: return host_->CancelOne(price, place.side);
    case LadderCell::ChangeVolume: return host_->ChangeVolume(price, place.side);
    default: return false;
    }
}

bool CLadderTrader::TradeAt(Lm_BS side, int price)
{
    return MayAct() && price > 0 && price != kAtMarket && host_->DoTradePrice(side, Lm_PT::Limit, price);
}

void CLadderTrader::OnPricesShown() { shown_ = GetTickCount(); }

bool CLadderTrader::HasSeenPrices() const { return HasBeenSeen(shown_); }

void CLadderTrader::OnLastPriceMoved(int before)
{
    constexpr int kRemembered = 10'000; // milliseconds: a press may have waited for the program
    const std::int64_t now = GetTickCount();
    std::erase_if(former_, [now](const LastPrice& each) { return each.until + kRemembered < now; });
    former_.push_back({before, now});
}

std::optional<bool> CLadderTrader::AwaitsFall(Lm_BS side, int price) const
{
    const auto isBelow = [&](int last) { return price < last || (price == last && side == Lm_BS::Sell); };
    const bool falls = isBelow(rows_.GetPrice(rows_.GetCentre()));
    const auto wasPassed = [&](const LastPrice& each) {
        return isBelow(each.price) != falls && !HasBeenSeen(each.until);
    };
    return std::ranges::any_of(former_, wasPassed) ? std::nullopt : std::optional(falls);
}

bool CLadderTrader::TradeAtMarket(Lm_BS side, Lm_PT type)
{
    return MayAct() && host_->DoTradePrice(side, type, kAtMarket);
}

// --- The keyboard

bool CLadderTrader::HasKey(int code) const
{
    const std::vector<int>& enabled = host_->GetModeData().keyCheck;
    const int tenth = layout_.hasHoldingKey ? 'M' : VK_HOME;
    const int key = code == VK_SLASH ? VK_DIVIDE : code; // the same sign on the main keys
    return std::ranges::any_of(enabled, [&](int place) {
        if (place == kTenth) return key == tenth;
        return place >= 0 && place < std::ssize(kKeys) && kKeys[place] == key;
    });
}

int CLadderTrader::GetCursor(Lm_BS side) const
{
    const int row = side == Lm_BS::Buy ? cursors_.buy : cursors_.sell;
    return row < 0 ? rows_.GetCentre() : row;
}

// The price is that of the row that he sees. While a press waits for the program, the market may have moved on.
bool CLadderTrader::TradeByKey(Lm_BS side, bool atMarket)
{
    const bool isBuy = side == Lm_BS::Buy;
    if (atMarket) return HasKey(isBuy ? '5' : '7') && TradeAtMarket(side);
    const int row = GetCursor(side);
    if (!HasKey(isBuy ? VK_LEFT : VK_RIGHT) || !MayAct()) return false;
    if (!rows_.IsPrice(row)) return false;
    if (!WasPressedAfter(moved_)) return RefuseEarly();
    if (showRow(row))
        return (HasSeenPrices() || RefuseEarly()) && host_->DoTradePrice(side, Lm_PT::Limit, rows_.GetPrice(row));
    for (const int beside : {row - kRoom, row + kRoom, row})
        showRow(rows_.Clamp(beside));
    OnPricesShown();
    return RefuseEarly();
}

bool CLadderTrader::DoKey(Key key)
{
    if (!host_ || key.held.alt || key.held.control) return false;
    if (const std::optional<int> figure = GetPadFigure(key); figure && host_->GetModeData().hotKeys) {
        TypeFigure(*figure);
        return true;
    }
    const bool isSpecial = key.code == VK_ESCAPE || key.code == VK_HOME || key.code == VK_INSERT;
    // An Escape key that is still held down has left a question, and does not also mean this window.
    if (isSpecial && (key.isRepeated || host_->OnSpecialKey(key.code))) return true;
    if (!host_->GetModeData().hotKeys) return false;
    if (key.code == VK_SHIFT) return false; // belongs to the next key
    typed_.clear();                         // any other key ends the number
    const bool isTrade = key.code == VK_LEFT || key.code == VK_RIGHT;
    if (!isTrade && !HasKey(key.code)) return false;
    const bool isEntry = key.code == VK_UP || key.code == VK_DOWN || key.code == 'M'; // he sees what it does
    if (!isEntry && key.isRepeated) return true; // a key that is held down orders once
    if (!isEntry && !IsKeyForThisWindow()) return !RefuseEarly();
    switch (key.code) {
    case VK_LEFT: TradeByKey(Lm_BS::Buy, key.held.shift); break;
    case VK_RIGHT: TradeByKey(Lm_BS::Sell, key.held.shift); break;
    case VK_UP: StepCursors(1); break;
    case VK_DOWN: StepCursors(-1); break;
    case VK_SPACE: CancelAll(std::nullopt); break;
    case VK_SLASH:
    case VK_DIVIDE: CancelAll(Lm_BS::Buy); break;
    case VK_MULTIPLY: CancelAll(Lm_BS::Sell); break;
    case 'M': host_->SetHoldingVol2Edit(); break;
    default: return false;
    }
    return true;
}

// Those that follow each other quickly are one number.
void CLadderTrader::TypeFigure(int figure)
{
    constexpr int kPause = 1'000;
    const std::int64_t now = GetTickCount();
    if (now - std::exchange(typedAt_, now) >= kPause) typed_.clear();
    typed_ += std::to_string(figure);
    if (!host_->TakeFigures(typed_)) typed_.clear();
}

// Forward the buyer offers more and the seller takes less; both stay as far from the last price.
void CLadderTrader::StepCursors(int way)
{
    const int centre = rows_.GetCentre();
    if (!rows_.IsPrice(centre)) return;
    int buy = GetCursor(Lm_BS::Buy) - way;
    int sell = GetCursor(Lm_BS::Sell) + way;
    if (buy == sell) { // they met beyond the last price, at an end of the ladder: the one that left it goes back
        if (centre == rows_.GetHighest()) (way > 0 ? sell : buy) = centre;
        else if (centre == rows_.GetLowest()) (way > 0 ? buy : sell) = centre;
    }
    const int buyWay = std::abs(buy - centre), sellWay = std::abs(sell - centre);
    if (buyWay > sellWay && sell != centre) sell -= way;
    else if (buyWay < sellWay && buy != centre) buy += way;
    buy = rows_.Clamp(buy);
    sell = rows_.Clamp(sell);
    const auto isSeen = [this] { return showRow(GetCursor(Lm_BS::Sell)) & showRow(GetCursor(Lm_BS::Buy)); };
    const auto show = [&] { return isSeen() || isSeen(); }; // the rows follow the cursors as far as they can
    const auto before = std::exchange(cursors_, {buy, sell});
    if (show() || !host_->GetModeData().fiveCenter) return;
    cursors_ = before;
    if (show()) return;
    cursors_ = {}; // the window has become smaller
    OnPricesShown();
}

void CLadderTrader::ResetCursors()
{
    cursors_ = {};
    typed_.clear();
    former_.clear();
    moved_ = GetTickCount();
}

void CLadderTrader::MoveCursors(int rows)
{
    moved_ = GetTickCount();
    if (cursors_.buy >= 0) cursors_.buy = rows_.Clamp(cursors_.buy + rows);
    if (cursors_.sell >= 0) cursors_.sell = rows_.Clamp(cursors_.sell + rows);
}
