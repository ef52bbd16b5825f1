// The option products that the market lists, as the customer chooses among them.
#pragma once

#include "core/Text.h"

struct OptionProduct;
class CStockKey;

bool IsOptionProduct(const CString& symbol);
CString GetFirstOptionProduct(); // of those that the customer may see; empty while there is none

// The products of the same underlying and class, as one box offers them. Empty when the product is unknown.
std::vector<OptionProduct> GetSiblingProducts(const CString& symbol);

// A group is "underlying,class,product". What is gone in it becomes the nearest that is there.
CString NormaliseSymbolGroup(const CString& group);
CString SetGroupProduct(const CString& group, const CString& product);
CString GetProductOfGroup(const CString& group);

// The product that names this symbol among its related ones, such as its future; empty when none does.
CString ProductOfSymbol(const CString& symbol);

// All series of a product, and of the products that are shown with it.
std::vector<CString> GatherSymbols(const CString& product);

// The futures with which a product's synthetic prices can be compared.
std::vector<CString> GetFuturesOfProduct(const CString& product);
// Of the same kind, but for the month "05" of the options: "TXF05.TF" of "TXF03.TF", or of an id that stands for that
// contract. Empty when it names no month.
CString DeriveSelectedProduct(const CString& future, const CString& month);
