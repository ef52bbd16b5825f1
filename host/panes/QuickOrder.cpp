#include "panes/QuickOrder.h"

#include "kyStock/StockKey.h"
#include "panes/PaneHost.h"
#include "panes/PaneWnd.h"
#include "program/FrameMgr.h"

namespace
{
constexpr int kLastPrice = 48, kReferencePrice = 6;

double ReadPrice(const CStockKey& key, int field)
{
    CString text;
    key.GetFieldString(field, text);
    return ToDouble(Replace(text, ",", ""));
}
} // namespace

bool IsTradePaneQuickBar(CWnd& pane) { return SendMessage(pane.GetTopLevel()->GetSafeHwnd(), WM_HASQUICKBAR()); }

bool IsOrderField(int field)
{
    constexpr std::pair<int, int> kRanges[] = {{6, 11},
                                               {17, 21},
                                               {27, 31},
                                               {44, 44},
                                               {48, 50},
                                               {82, 85},
                                               {143, 143},
                                               {170, 171},
                                               {226, 228},
                                               {827, 831},
                                               {837, 841},
                                               {1001, 1001},
                                               {1003, 1003}};
    return std::ranges::any_of(kRanges, [field](auto range) { return field >= range.first && field <= range.second; });
}

bool QuickOrderFromQuote(CWnd& pane, const CStockKey& key, int field, QuickOrder use)
{
    return IsOrderField(field) && QuickOrderFromQuoteKey(pane, key, ReadPrice(key, field), use, field);
}

// The prices of a line that is down are of no use.
bool QuickOrderFromQuoteKey(CWnd& pane, const CStockKey& key, double price, QuickOrder use, std::optional<int> field)
{
    if (!key.IsKnown() || !GetFrameMgr() || GetFrameMgr()->GetConnectionState() != ConnectState::DataConnected)
        return false;
    for (const int other : {kLastPrice, kReferencePrice})
        if (price == 0) price = ReadPrice(key, other);
    const QuoteOffer offer{key.GetReadID(), field.value_or(kLastPrice), price, use};
    const SymbolLink link{.symbol = key.GetID()};
    WndPtr<CPaneWnd> source; // its page follows the order's symbol
    for (CWnd* each = &pane; each; each = each->GetParent()) {
        if (SendMessage(each->GetSafeHwnd(), WM_QUICKORDER(offer))) {
            if (source && use == QuickOrder::Fill) source->LinkSymbol(link);
            return true;
        }
        if (!source) source = dynamic_cast<CPaneWnd*>(each);
    }
    return false;
}
