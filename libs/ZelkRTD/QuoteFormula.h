// Single quotes for the cells of a spreadsheet, each fetched by a formula. After InitExcelServer.
#pragma once

#include "core/Text.h"

class IStockService;
class RvNotify;
struct QuoteReader;

void ZelkRTDInit(IStockService& stocks, const QuoteReader& reader);
void ZelkRTDFini();
void OnZelkRTDNotify(const RvNotify& notify);

// A number where the value is one, as sums need it. Empty when nothing is served.
CString GetQuoteFormula(const CString& symbol, int field);
