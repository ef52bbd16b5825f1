// A price that the customer double-clicks becomes an order for him to finish. The pane only says what he points at;
// the nearest window above it that takes orders does the rest. Nothing is sent by this.
#pragma once

#include "core/Text.h"
#include "kyStock/FieldTraits.h"
#include "ui/Message.h"

#include <functional>
#include <optional>

class CMenu;
class CStockKey;
class CWnd;

enum class QuickOrder {
    Test, // for OnSetCursor: sets the cursor of orders where one can begin
    Fill,
};

struct QuoteOffer {
    CString symbol;
    int field = 0;    // tells the side, and whether it is of odd lots
    double price = 0; // 0: none
    QuickOrder use = QuickOrder::Fill;
};
inline constexpr Message<bool(const QuoteOffer& offer)> WM_QUICKORDER{0x6B0};

// To the main window.
inline constexpr Message<void(const CString& symbol)> WM_OFFERSYMBOL{0x6B1}; // he has entered or clicked it
inline constexpr Message<void(const CString& symbol, CMenu& menu)> WM_ADDORDERITEMS{0x6B2};

inline bool IsOrderField(int field) { return HasTrait(field, trait::Orderable); }
// The price that stands in a cell; none: "--", or at the market.
std::optional<double> GetOrderPrice(const CStockKey& key, const CString& text, int value);

// False: the field is no price, the symbol cannot be traded, or he is not logged in to trade.
bool QuickOrderFromQuote(CWnd& pane, const CStockKey& key, int field, QuickOrder use);
// What a double click there does: an order at the price that its first press hits, wherever the market is by the
// second.
std::function<void()> MakeQuickOrder(CWnd& pane, const CStockKey& key, int field);
// For a price that no field of the quote holds: that of a trade, or of a place in a chart. None: the market's.
bool QuickOrderFromQuoteKey(CWnd& pane, const CStockKey& key, std::optional<double> price, QuickOrder use,
                            std::optional<int> field = {});
