// The link of the page that shows a chart of one symbol. More text may follow the symbol behind a "|". Empty: there is
// no such page.
#pragma once

#include "core/Text.h"

class CMenuConfig;
enum class SymbolChart;

CString GetSysParamSymbolUrl(SymbolChart chart, const CString& symbol);                  // the customer's own choice
CString GetMenuSymbolUrl(CMenuConfig& config, SymbolChart chart, const CString& symbol); // the configuration's
CString GetSymbolPageUrl(CMenuConfig& config, SymbolChart chart, const CString& symbol); // the first of these two
