// Order lists outside the program: as XML with all that an order has, and as lines of values for a spreadsheet.
#pragma once

#include "kyTrade/Order.h"

struct AccInfo;

struct OrderList {
    OrderArray orders;
    int lost = 0; // that are of another market, or have no product or account here
};

// The orders below an element "Orders" of this one.
void SaveOrderList(CXmlNode parent, const OrderArray& orders);
OrderList LoadOrderList(const CXmlNode& parent, Lm_DEAL list);

CString WriteOrderFile(const OrderArray& orders);
std::optional<OrderList> ReadOrderFile(const CString& bytes, Lm_DEAL list); // none: it is no such file

CString WriteOrderTable(const OrderArray& orders);
OrderList ReadOrderTable(const CString& bytes, Lm_DEAL list, const AccInfo& account);
