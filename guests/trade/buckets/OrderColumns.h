// What the lists of prepared orders have in their columns, and how a row shows its order there.
#pragma once

#include "kyReport/Columns.h"
#include "kyReport/StockTradeRec.h"

#include <span>

enum class OrderCell {
    Tick,
    Actions,
    Account,
    Session,
    InShares,
    Condition,
    Credit,
    Side,
    Market,
    Product,
    OtherProduct,
    LivePrice,
    Volume,
    Price,
    Offset,
    Currency,
    Settlement,
    LongLasting,
    Broker,
    Exchange,
    Trigger,
    OrderType,
    EndDate,
    Send,
};

struct OrderColumn {
    OrderCell cell;
    TextId title;
    int width;
    bool isShown = true;
};

// A column's place is the index of its item in every row.
using OrderColumns = std::span<const OrderColumn>;
int FindColumn(OrderColumns columns, OrderCell cell); // -1: the list has none
std::shared_ptr<CZuzEravevOze> MakeColumn(const OrderColumn& column, int place);

extern const OrderColumns kStockColumns;
extern const OrderColumns kEmergingColumns;
extern const OrderColumns kContractColumns;
extern const OrderColumns kOverseasColumns;
extern const OrderColumns kBrokerageStockColumns;
extern const OrderColumns kBrokerageContractColumns;
extern const OrderColumns kBrokerageOverseasColumns;

// A row of the brokerage's own lists.
class CBruxStockTradeRec : public CStockTradeRec
{
public:
    CBruxStockTradeRec() = default;
    CBruxStockTradeRec(bool checked, const CActionArgs& deleting, std::shared_ptr<COrder> order,
                       const CActionArgs& sending = {});

private:
    void AddStock(const CActionArgs& deleting, const CActionArgs& sending);
    void AddOverseas(const CActionArgs& deleting, const CActionArgs& sending);
};

void ShowOrder(CStockTradeRec& row, OrderColumns columns); // after any change of its order
void ShowLivePrice(CStockTradeRec& row, OrderColumns columns);
