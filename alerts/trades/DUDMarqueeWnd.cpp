#include "alerts/trades/DUDMarqueeWnd.h"

#include "alerts/pane/DUDPaneWnd.h"
#include "draw/ColorSet.h"
#include "resources/texts/Alerts.h"
#include "services/KywMgr.h"
#include "program/FrameMgr.h"
#include "ui/DC.h"

namespace
{
constexpr int kWindowId = 9031;
constexpr int kFirstPart = 20, kGap = 5;
enum Part { Name = 1, Price = 2, Change = 3 };

bool HasMarket()
{
    return GetFrameMgr()->GetServices().GetMgrRv().GetState() == ConnectState::DataConnected;
}
} // namespace

// --- An item

DUDMarqueeItem::DUDMarqueeItem(std::optional<CTradeRow> row) : row_(std::move(row))
{
    if (!row_) {
        const bool hasMarket = HasMarket();
        text_ = hasMarket ? text::NoTradesYet : text::NotConnectedYet;
        if (hasMarket) time_ = GetFrameMgr()->GetServices().GetMgrKys().GetServerTime().Format("%Y/%m/%d %H:%M:%S");
        return;
    }
    text_ = row_->GetFieldText(field::Name);
    time_ = row_->GetFieldText(field::Time);
    priceText_ = row_->GetFieldText(field::Price);
    changeText_ = row_->GetFieldText(field::Change);
}

void DUDMarqueeItem::Measure(const Fonts& fonts)
{
    const CSize name = fonts.text.GetTextExtent(text_);
    const int height = std::max(name.cy, fonts.digits.GetHeight());
    rect_ = {kFirstPart, 0, kFirstPart + name.cx, height};
    int x = rect_.right;
    const auto place = [&](const CString& text, int more) {
        if (text.empty()) return CRect{x, 0, x, height};
        const int left = x + kGap;
        x = left + fonts.digits.GetTextExtent(text).cx + more;
        return CRect{left, 0, x, height};
    };
    timeRect_ = place(time_, 0);
    price_ = place(priceText_, 0);
    change_ = place(changeText_, height + 2);
}

CRect DUDMarqueeItem::GetPartRect(int part) const
{
    return part == Name ? rect_ : part == Price ? price_ : part == Change ? change_ : CRect{};
}

void DUDMarqueeItem::Draw(CDC& dc, const CColorSet& colors, CPoint origin, int hoverPart, const Fonts& fonts) const
{
    constexpr unsigned kLine = DT_SINGLELINE | DT_VCENTER | DT_NOPREFIX;
    CMarqueeItem::Draw(dc, colors, origin, hoverPart, fonts);
    const CDCFontSelector font(dc, fonts.digits.GetFont());
    dc.DrawText(time_, timeRect_.Offset(origin), kLine);
    if (!row_) return;

    const NowLook look = row_->GetLook(colors, field::Price);
    const CRect price = price_.Offset(origin);
    if (look.ground) dc.FillSolidRect(price, *look.ground);
    dc.SetTextColor(look.ink);
    dc.DrawText(priceText_, price, kLine);

    const CRect change = change_.Offset(origin);
    const COLORREF ink = GetMoveColor(colors, static_cast<int>(row_->GetDirection()));
    dc.SetTextColor(ink);
    DrawTriangle(dc, {change.left, change.top, change.left + change.Height(), change.bottom}, row_->GetDirection(), ink);
    dc.DrawText(changeText_, {change.left + change.Height() + 2, change.top, change.right, change.bottom}, kLine);
}

CString DUDMarqueeItem::OnNeedText(int) const { return text_ + " " + priceText_; }

// --- What comes next

void DUDMarqueeFeed::Put(std::list<CTradeRow>& rows, const CTradeRow& row)
{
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
    inbox_.reset();
    CMarqueeWnd::OnDestroy();
}

void DUDMarqueeWnd::Setup()
{
    settings.SetSpeed(pane_->GetTSModeData().GetSpeed());
    settings.fontSize = pane_->GetTSModeData().fontSize;
    feed_.Clear();
    if (const std::shared_ptr<CStockList>& list = pane_->GetSymbolList()) {
        inbox_ = std::make_unique<CTradeInbox>(GetSafeHwnd(), list);
        for (const AlertTrade& trade : ListLastTrades(*list, CTradeInbox::kMost))
            feed_.Add(maker_.Make(trade));
    }
    Reset();
    SetMode(Mode::AutoStart);
}

void DUDMarqueeWnd::TakeTrades()
{
    if (!inbox_) return;
    for (const AlertTrade& trade : inbox_->Take())
        feed_.Add(maker_.Make(trade));
}

std::shared_ptr<DUDMarqueeItem> DUDMarqueeWnd::MakeItem() { return std::make_shared<DUDMarqueeItem>(feed_.Next()); }

bool DUDMarqueeWnd::LoadInitialItems(Items& items)
{
    items = {MakeItem()};
    return true;
}

void DUDMarqueeWnd::AppendItems(Items& items) { items.push_back(MakeItem()); }

void DUDMarqueeWnd::OnDataNotify(const RvNotify& notify)
{
    if (notify.code == RvCode::SpreadTableChange || notify.code == RvCode::ExchChange) maker_.Forget();
}

std::vector<CString> DUDMarqueeWnd::GetSymbols() const
{
    std::vector<CString> symbols;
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
    settings.fontSize = pane_->GetTSModeData().fontSize;
    MeasureSegment();
}

void DUDMarqueeWnd::OnItemClick(const Hit& hit)
{
    const CString symbol = static_cast<const DUDMarqueeItem&>(*hit.item).GetSymbol();
    if (!symbol.empty()) pane_->SelectSymbol(symbol, pane_->GetTSModeData().GetListID());
}

void DUDMarqueeWnd::OnItemContextMenu(const Hit& hit, CPoint onScreen)
{
    pane_->ShowSymbolMenu(static_cast<const DUDMarqueeItem&>(*hit.item).GetSymbol(), onScreen);
}

void DUDMarqueeWnd::OnEmptyContextMenu(CPoint onScreen) { pane_->ShowPaneMenu(onScreen); }
