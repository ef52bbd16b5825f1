/*
 * Shows the last trades of a list as a moving strip. The inbox wakes the window by message; the
 * window takes the trades, makes rows of them and puts them into the feed, from which the strip
 * draws one item whenever it needs more. Create must come before Setup, since nearly everything is
 * asked of the pane. The feed decides the order, so a busy symbol cannot crowd out the others.
 */
#include "alerts/trades/DUDMarqueeWnd.h"

#include "alerts/pane/DUDPaneWnd.h"
#include "draw/ColorSet.h"
#include "resources/texts/Alerts.h"
#include "ui/DC.h"

namespace
{
constexpr int kWindowId = 9031;
} // namespace

// --- What comes next

void DUDMarqueeFeed::Add(CTradeRow row)
{
    // The old row goes first, also when the new one has no volume: yesterday's trade must not run
    // on into a new day.
    rows_.remove_if([&row](const CTradeRow& other) { return other.trade.symbol == row.trade.symbol; });
    if (row.trade.totalVolume <= 0) return; // its new day has only begun
    // Only after the symbol's old row is gone, so that an update in a full list pushes nobody out.
    // The last row is the oldest.
    if (rows_.size() >= CTradeInbox::kMost) rows_.pop_back();
    // At equal moments the later arrival stands in front. The row is moved only inside insert,
    // when the search that still reads it is over.
    const auto isOlder = [&row](const CTradeRow& other) { return other.moment <= row.moment; };
    rows_.insert(std::ranges::find_if(rows_, isOlder), std::move(row));
}

std::list<CTradeRow>::const_iterator DUDMarqueeFeed::FindWaiting() const
{
    return std::ranges::find_if(rows_, [this](const CTradeRow& row) {
        return row.trade.symbol != last_ && !passed_.contains(row.trade.symbol);
    });
}

std::optional<CTradeRow> DUDMarqueeFeed::Next()
{
    if (rows_.empty()) return std::nullopt;
    auto next = FindWaiting();
    // A new round begins. With A and B the order is A, B, A, B: after clearing, B is still the
    // last one shown, so A comes next. Clearing alone would let a symbol follow itself.
    if (next == rows_.end()) {
        passed_.clear();
        next = FindWaiting();
    }
    if (next == rows_.end()) next = rows_.begin(); // it is alone
    last_ = next->trade.symbol;
    passed_.insert(last_);
    return *next;
}

// --- The window

DUDMarqueeWnd::DUDMarqueeWnd() { On(WM_TRADESWAIT, &DUDMarqueeWnd::TakeTrades); }
DUDMarqueeWnd::~DUDMarqueeWnd() = default;

bool DUDMarqueeWnd::Create(DUDPaneWnd& pane)
{
    pane_ = &pane;
    return CMarqueeWnd::Create(pane, kWindowId);
}

void DUDMarqueeWnd::OnDestroy()
{
    // The inbox holds this window's handle, so it goes before the base class ends its work.
    inbox_.reset();
    CMarqueeWnd::OnDestroy();
}

void DUDMarqueeWnd::Setup()
{
    settings.SetSpeed(pane_->GetTSModeData().GetSpeed());
    settings.fontSize = pane_->GetTSModeData().fontSize;
    // Rows of the former list must not run on under the new one.
    feed_ = {};
    if (const std::shared_ptr<CStockList>& list = pane_->GetSymbolList())
        inbox_ = std::make_unique<CTradeInbox>(GetSafeHwnd(), list);
    Reset();
    SetMode(Mode::AutoStart);
}

// Nobody has told the trades that were made while it was hidden.
void DUDMarqueeWnd::SetActive(bool active)
{
    // The state is stored in any case; trades are fetched only on the change from hidden to shown.
    // An inbox is made only with a list, so the list can be read below.
    if (std::exchange(isActive_, active) || !active || !inbox_) return;
    Add(ListLastTrades(*pane_->GetSymbolList(), CTradeInbox::kMost));
}

void DUDMarqueeWnd::TakeTrades()
{
    // The message may be handled when there is no inbox.
    if (inbox_) Add(inbox_->Take());
}

void DUDMarqueeWnd::Add(const auto& trades)
{
    // Remembered before adding: the strip starts afresh only when its first trade arrives. Doing
    // so at each trade would keep throwing it back.
    const bool hadNone = feed_.GetRows().empty();
    for (const AlertTrade& trade : trades)
        feed_.Add(maker_.Make(trade));
    if (hadNone && !feed_.GetRows().empty()) Reset(); // the strip says that there are none
}

std::shared_ptr<CTradeMarqueeItem> DUDMarqueeWnd::MakeItem()
{
    using Item = CTradeMarqueeItem;
    const std::optional<CTradeRow> row = feed_.Next();
    // The strip must always get an item, so an empty feed gives a message in place of a trade.
    if (!row) return std::make_shared<Item>(text::NoTradesYet, Item::Parts{Item::Message, Item::Time});
    return std::make_shared<Item>(*row, Item::Parts{Item::Name, Item::Time, Item::Price, Item::Change});
}

bool DUDMarqueeWnd::LoadInitialItems(Items& items)
{
    items = {MakeItem()};
    return true;
}

void DUDMarqueeWnd::AppendItems(Items& items) { items.push_back(MakeItem()); }

void DUDMarqueeWnd::OnDataNotify(const RvNotify& notify)
{
    // Rows made later are built anew from the changed tables; those already in the feed stay as
    // they are.
    if (notify.code == RvCode::SpreadTableChange || notify.code == RvCode::ExchChange) maker_.Forget();
}

std::vector<CString> DUDMarqueeWnd::GetSymbols() const
{
    std::vector<CString> symbols;
    for (const CTradeRow& row : feed_.GetRows())
        symbols.push_back(row.trade.symbol);
    return symbols;
}

const CFontRef& DUDMarqueeWnd::GetFontRef(FontKind kind) const
{
    return pane_->GetFontWithin(GetClientRect().Height(), kind);
}

void DUDMarqueeWnd::DrawBackground(CDC& dc)
{
    dc.FillSolidRect(GetClientRect(), pane_->GetColorSet().GetColor(color::Ground));
}

void DUDMarqueeWnd::Move(const CRect& client, int titleHeight)
{
    MoveWindow({client.left, client.top + titleHeight, client.right, client.bottom});
}

void DUDMarqueeWnd::DrawHeader(CDC& dc, const CRect& title)
{
    dc.DrawText(pane_->GetListTitle(), title, DT_SINGLELINE | DT_VCENTER | DT_NOPREFIX | DT_END_ELLIPSIS);
}

void DUDMarqueeWnd::OnFontChanged()
{
    // The size must be set before the measuring, which would otherwise go by the old one.
    settings.fontSize = pane_->GetTSModeData().fontSize;
    MeasureSegment();
}

void DUDMarqueeWnd::OnItemClick(const Hit& hit)
{
    const CString symbol = GetSymbol(hit);
    if (!symbol.empty()) pane_->SelectSymbol(symbol, pane_->GetTSModeData().GetListID());
}

void DUDMarqueeWnd::OnLButtonDblClk(Keys keys, CPoint at)
{
    const CString symbol = GetSymbol(HitTest(at));
    // Windows sends the second press of a double click as this message alone. Where there is no
    // symbol it is handed on as an ordinary press, so that it is not lost.
    if (symbol.empty()) OnLButtonDown(keys, at);
    else pane_->LinkSymbol({.symbol = symbol, .opens = true});
}

void DUDMarqueeWnd::OnItemContextMenu(const Hit& hit, CPoint onScreen)
{
    pane_->ShowSymbolMenu(GetSymbol(hit), onScreen);
}

void DUDMarqueeWnd::OnEmptyContextMenu(CPoint onScreen) { pane_->ShowPaneMenu(onScreen); }
