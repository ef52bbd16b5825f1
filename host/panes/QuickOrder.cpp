/*
 * Turns a price on the screen into the offer of an order. Whether the price comes from a cell,
 * from an earlier press or from the caller, it ends in OfferPrice. That fills a missing price from
 * the market, then sends WM_QUICKORDER to the pane and on through its parents until one of them
 * takes it.
 */
#include "panes/QuickOrder.h"

#include "draw/QuoteFields.h"
#include "kyStock/StockKey.h"
#include "kyStock/ValidValues.h"
#include "panes/PaneHost.h"
#include "panes/PaneWnd.h"
#include "panes/SymbolCause.h"
#include "program/FrameMgr.h"

namespace
{
constexpr int kLastPrice = 48, kReferencePrice = 6;

// As it is of a spread.
bool IsZeroAPrice(const CStockKey& key) { return IsValidPrice(0, key.GetSymbolType(), key.GetSubType()); }

std::optional<double> ReadPrice(const CStockKey& key, int field)
{
    CString text;
    key.GetFieldString(field, text);
    return GetOrderPrice(key, text, key.GetField(field));
}

// As tables show it.
std::optional<double> ReadOrderPrice(const CStockKey& key, int field)
{
    return GetOrderPrice(key, CalcFieldValue(key, field).text, key.GetField(field));
}

// The prices of a line that is down are of no use.
bool OfferPrice(CWnd& pane, const CStockKey& key, std::optional<double> price, QuickOrder use, int field)
{
    if (!key.IsKnown() || !GetFrameMgr() || GetFrameMgr()->GetConnectionState() != ConnectState::DataConnected)
        return false;
    if (!price) price = ReadOrderPrice(key, kLastPrice); // in an auction that of the trial match, if there is one
    for (const int other : {kLastPrice, kReferencePrice})
        if (!price) price = ReadPrice(key, other);
    // A 0 in the offer stands for no price. Where 0 is itself a price the two could not be told
    // apart, so nothing is offered.
    if (!price && IsZeroAPrice(key)) return false;
    const QuoteOffer offer{key.GetReadID(), field, price.value_or(0), use};
    // Whoever takes the offer may ask something, and the list loses the key meanwhile.
    const CString symbol = key.GetID();
    WndPtr<CPaneWnd> source; // its page follows the order's symbol
    // The first CPaneWnd that does not take the offer becomes the source. If that pane takes it
    // itself, there is no source and nothing is linked.
    for (WndPtr<CWnd> each(&pane); each; each = each ? each->GetParent() : nullptr) {
        if (SendMessage(each->GetSafeHwnd(), WM_QUICKORDER(offer))) {
            const CSymbolChange change(SymbolCause::Ordered);
            if (source && use == QuickOrder::Fill) source->LinkSymbol({.symbol = symbol});
            return true;
        }
        if (!source) source = dynamic_cast<CPaneWnd*>(each.get());
    }
    return false;
}
} // namespace

std::optional<double> GetOrderPrice(const CStockKey& key, const CString& text, int value)
{
    // "1,250.5" gives 1250.5. What reads as 0 counts only if 0 is valid for the symbol and the raw
    // value is 0 too.
    const double price = ToDouble(Replace(text, ",", ""));
    return price != 0 || (IsZeroAPrice(key) && value == 0) ? std::optional(price) : std::nullopt;
}

bool QuickOrderFromQuote(CWnd& pane, const CStockKey& key, int field, QuickOrder use)
{
    return IsOrderField(field) && OfferPrice(pane, key, ReadOrderPrice(key, field), use, field);
}

std::function<void()> MakeQuickOrder(CWnd& pane, const CStockKey& key, int field)
{
    // The price is read now, but the key is set up again from its symbol at the call. The pane is
    // held by reference and must outlive the function.
    return [&pane, symbol = CString(key.GetID()), field, price = ReadOrderPrice(key, field)] {
        CStockKey now;
        if (IsOrderField(field) && now.Setup(symbol)) QuickOrderFromQuoteKey(pane, now, price, QuickOrder::Fill, field);
    };
}

bool QuickOrderFromQuoteKey(CWnd& pane, const CStockKey& key, std::optional<double> price, QuickOrder use,
                            std::optional<int> field)
{
    if (price == 0 && !IsZeroAPrice(key)) price.reset();
    return OfferPrice(pane, key, price, use, field.value_or(kLastPrice));
}
