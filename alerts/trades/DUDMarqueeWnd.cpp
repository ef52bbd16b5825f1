/*
 * Runs the trades of a list past as a ticker. Setup fills the feed with the last trades and opens
 * an inbox, whose message later makes TakeTrades add the new ones. Whenever the ticker wants
 * another item, MakeItem takes the next row of the feed, or a notice if there has been no trade.
 * The feed keeps a queue of what is still to be shown and a history from which the queue is filled
 * again.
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

void DUDMarqueeFeed::Put(std::list<CTradeRow>& rows, const CTradeRow& row)
{
    // A symbol stands in a list once, with its latest trade. The old row goes before the size is
    // tested, so a new trade of a known symbol pushes no other out of a full list.
    rows.remove_if([&row](const CTradeRow& other) { return other.trade.symbol == row.trade.symbol; });
    if (rows.size() >= CTradeInbox::kMost) rows.pop_back();
    rows.push_front(row);
}

void DUDMarqueeFeed::Add(CTradeRow row)
{
    Put(queue_, row);
    Put(history_, row);
}

void DUDMarqueeFeed::Clear()
{
    queue_.clear();
    history_.clear();
}

std::optional<CTradeRow> DUDMarqueeFeed::Next()
{
    // When all has been shown, the history starts over. If A and then B were added, the feed gives
    // B, A, B, A; a trade of C after the first B comes next, ahead of A.
    if (queue_.empty()) queue_ = history_;
    if (queue_.empty()) return std::nullopt;
    std::optional<CTradeRow> row = std::move(queue_.front());
    queue_.pop_front();
    return row;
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
    // The inbox was given this window's handle, so it goes before the window does.
    inbox_.reset();
    CMarqueeWnd::OnDestroy();
}

void DUDMarqueeWnd::Setup()
{
    settings.SetSpeed(pane_->GetTSModeData().GetSpeed());
    settings.fontSize = pane_->GetTSModeData().fontSize;
    // Rows of the former list must not run on under the new settings.
    feed_.Clear();
    if (const std::shared_ptr<CStockList>& list = pane_->GetSymbolList()) {
        inbox_ = std::make_unique<CTradeInbox>(GetSafeHwnd(), list);
        // Each trade is put in front of those before it, so the last one listed is the first one
        // shown.
        for (const AlertTrade& trade : ListLastTrades(*list, CTradeInbox::kMost))
            feed_.Add(maker_.Make(trade));
    }
    Reset();
    SetMode(Mode::AutoStart);
}

void DUDMarqueeWnd::TakeTrades()
{
    // The message can still arrive when there is no inbox.
    if (!inbox_) return;
    for (const AlertTrade& trade : inbox_->Take())
        feed_.Add(maker_.Make(trade));
}

std::shared_ptr<CTradeMarqueeItem> DUDMarqueeWnd::MakeItem()
{
    using Item = CTradeMarqueeItem;
    const std::optional<CTradeRow> row = feed_.Next();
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
    // Only rows made from now on are affected. Those in the feed stay as they are.
    if (notify.code == RvCode::SpreadTableChange || notify.code == RvCode::ExchChange) maker_.Forget();
}

std::vector<CString> DUDMarqueeWnd::GetSymbols() const
{
    std::vector<CString> symbols;
    // The history is asked because the queue shrinks as its rows are shown.
    for (const CTradeRow& row : feed_.GetHistory())
        symbols.push_back(row.trade.symbol);
    return symbols;
}

const CFontRef& DUDMarqueeWnd::GetFontRef(FontKind kind) const { return pane_->GetFontRef(kind); }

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
    // The size must be set before measuring, which would otherwise use the old one.
    settings.fontSize = pane_->GetTSModeData().fontSize;
    MeasureSegment();
}

void DUDMarqueeWnd::OnItemClick(const Hit& hit)
{
    const CString symbol = static_cast<const CTradeMarqueeItem&>(*hit.item).GetSymbol();
    // The notice shown without trades belongs to no symbol, so an empty one selects nothing.
    if (!symbol.empty()) pane_->SelectSymbol(symbol, pane_->GetTSModeData().GetListID());
}

void DUDMarqueeWnd::OnItemContextMenu(const Hit& hit, CPoint onScreen)
{
    pane_->ShowSymbolMenu(static_cast<const CTradeMarqueeItem&>(*hit.item).GetSymbol(), onScreen);
}

void DUDMarqueeWnd::OnEmptyContextMenu(CPoint onScreen) { pane_->ShowPaneMenu(onScreen); }
