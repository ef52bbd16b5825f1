// The symbols of the quote table in front become orders in a bucket of their market.
#include "frame/ActivePane.h"
#include "frame/FramePart.h"
#include "frame/MainFrame.h"
#include "kyTrade/DealMgr.h"
#include "panes/PaneWnd.h"
#include "resources/commands/OrderLists.h"
#include "resources/commands/Symbols.h"
#include "resources/texts/OrderLists.h"
#include "symbols/StockList.h"
#include "trade/book/TradeWindows.h"
#include "trade/buckets/BucketFloatDlg.h"
#include "trade/frame/QuoteTradeLink.h"
#include "ui/MessageBox.h"

namespace
{
struct Target {
    CommandId command;
    unsigned markets;
};
constexpr Target kTargets[] = {{cmd::SendToStockBasket, support::Securities},
                               {cmd::SendToContractBasket, support::Contracts},
                               {cmd::SendToEmergingBasket, support::Emerging},
                               {cmd::SendToSubBrokerageBasket, support::Overseas}};

class CBucketCommands : public CFramePart
{
public:
    explicit CBucketCommands(CMainFrame& frame) : frame_(frame)
    {
        for (const Target& target : kTargets)
            On(target.command, [this, markets = target.markets] {
                SendTable(markets);
            }).When([markets = target.markets] {
                return DealMgr() && DealMgr()->IsLoggedIn() && DealMgr()->GetAccountSupportTrade() & markets;
            });
    }

private:
    void SendTable(unsigned markets);

    CMainFrame& frame_;
};

const FramePart<CBucketCommands> record;

void CBucketCommands::SendTable(unsigned markets)
{
    const CPaneWnd* const pane = GetActivePaneWnd(frame_);
    const CStockList* const list = pane ? pane->GetStockList() : nullptr;
    OrderArray orders;
    for (int place = 0; list && place < list->GetCount(); ++place) {
        std::optional<COrder> order = CQuoteTradeLink::MakeOrder(list->GetSymbolID(place));
        if (!order || !(DealKindToMarketMask(order->DealType) & markets)) continue;
        order->FromQuote = true;
        orders.push_back(std::make_shared<COrder>(std::move(*order)));
    }
    if (orders.empty() || std::ssize(orders) > CBucketTab::kMostOrders) {
        ShowMessage(&frame_, orders.empty() ? text::BucketNothingToSend : text::ListIsFull, MB_ICONEXCLAMATION);
        return;
    }
    auto* const window = dynamic_cast<CBucketFloatDlg*>(CTradeWindows::Get().Open(TradeWindow::Basket, frame_));
    if (window) window->GetBuckets().TakeOrders(orders);
}
} // namespace
