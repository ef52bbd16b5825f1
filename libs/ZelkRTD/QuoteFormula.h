// Single quotes for the cells of a spreadsheet, each fetched by a formula. After InitExcelServer.
#pragma once

#include "core/Text.h"

class IStockService;
class RvNotify;

void ZelkRTDInit(IStockService& stocks);
void ZelkRTDFini();
void OnZelkRTDNotify(const RvNotify& notify);

// Empty when nothing is served.
CString GetQuoteFormula(const CString& symbol, int field);
