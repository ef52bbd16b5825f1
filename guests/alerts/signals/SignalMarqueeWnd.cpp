/*
 * Runs the pane's signals past as a ticker. The base window gets its items through
 * LoadInitialItems and AppendItems, and both take one from MakeItem, which asks the data manager
 * for the next signal and, without one, makes a line that says so. saysNone_ remembers which it
 * was, so that ShowSignals can start afresh once there are signals.
 */
#include "alerts/signals/SignalMarqueeWnd.h"

#include "alerts/signals/SignalPaneWnd.h"
#include "draw/ColorSet.h"
#include "resources/texts/Signals.h"
#include "ui/DC.h"

namespace
{
constexpr int kWindowId = 9181;

struct Item final : CTradeMarqueeItem {
    Item(const CTradeRow& row, SignalPtr shown)
        : CTradeMarqueeItem(row, {Time, Name, Price, Change}), signal(std::move(shown))
    {
    }
    explicit Item(CString reason) : CTradeMarqueeItem(std::move(reason), {Time, Message}) {}

    // Null for the line that stands in while there are no signals.
    const SignalPtr signal;
};
} // namespace

bool CSignalMarqueeWnd::Create() { return CMarqueeWnd::Create(pane_, kWindowId); }

void CSignalMarqueeWnd::ApplySpeed()
{
    constexpr int kSpeeds[] = {CMarqueeData::kFast, CMarqueeData::kMedium, CMarqueeData::kSlow};
    const CSignalModeData& chosen = pane_.GetSignalModeData();
    const int place = chosen.speed - CSignalModeData::kFast;
    // Speed 2 gives place 1, the medium one; a stored number outside 1 to 3 leaves the speed as it
    // was.
    if (place >= 0 && place < std::ssize(kSpeeds)) settings.SetSpeed(kSpeeds[place]);
    settings.fontSize = chosen.fontSize;
}

std::shared_ptr<CTradeMarqueeItem> CSignalMarqueeWnd::MakeItem()
{
    CSignalUIDataManager& signals = pane_.GetDataManager();
    const SignalPtr signal = signals.NextTickerItem();
    saysNone_ = !signal;
    if (!signal) return std::make_shared<Item>(text::NoSignalsYet);
    auto item = std::make_shared<Item>(maker_.Make(*signal), signal);
    maker_.LoadQuotes();
    item->UseSymbolColor();
    item->SetMessage(signals.GetCaption(*signal), GetSignalColor(signal->list));
    return item;
}

void CSignalMarqueeWnd::RefreshSymbols()
{
    maker_.Forget();
    for (const std::shared_ptr<CMarqueeItem>& each : GetItems()) {
        // The items of this window come from MakeItem, so the cast holds.
        auto& item = static_cast<Item&>(*each);
        if (!item.signal) continue;
        const CTradeRow row = maker_.Make(*item.signal);
        item.SetLimits(row.trade.limitUp, row.trade.limitDown);
    }
}

void CSignalMarqueeWnd::ShowSignals()
{
    // Without the check on saysNone_, new signals would restart a ticker that is already running.
    if (saysNone_ && pane_.GetDataManager().HasTickerItems()) Reset();
}

bool CSignalMarqueeWnd::LoadInitialItems(Items& items)
{
    items = {MakeItem()};
    return true;
}

void CSignalMarqueeWnd::AppendItems(Items& items) { items.push_back(MakeItem()); }

const CFontRef& CSignalMarqueeWnd::GetFontRef(FontKind kind) const
{
    return pane_.GetFontWithin(GetClientRect().Height(), kind);
}

void CSignalMarqueeWnd::DrawBackground(CDC& dc)
{
    dc.FillSolidRect(GetClientRect(), pane_.GetColorSet().GetColor(color::Ground));
}

// --- The mouse

void CSignalMarqueeWnd::OnItemClick(const Hit& hit)
{
    const CString symbol = GetSymbol(hit);
    if (!symbol.empty()) pane_.SelectSymbol(symbol, pane_.GetSignalModeData().GetListID());
}

void CSignalMarqueeWnd::OnLButtonDblClk(Keys keys, CPoint at)
{
    const CString symbol = GetSymbol(HitTest(at));
    // A double click beside a symbol counts as a further press, so quick clicks are not lost.
    if (symbol.empty()) OnLButtonDown(keys, at);
    else pane_.LinkSymbol({.symbol = symbol, .opens = true});
}

void CSignalMarqueeWnd::OnItemContextMenu(const Hit& hit, CPoint onScreen)
{
    pane_.ShowSymbolMenu(GetSymbol(hit), onScreen);
}

void CSignalMarqueeWnd::OnEmptyContextMenu(CPoint onScreen) { pane_.ShowPaneMenu(onScreen); }
