#include "menus/SymbolPageUrl.h"

#include "base/Placeholders.h"
#include "base/SysParam.h"
#include "kyStock/StockAttr.h"
#include "menus/MenuConfig.h"

CString GetSysParamSymbolUrl(SymbolChart chart, const CString& symbol)
{
    const CString& page = chart == SymbolChart::Trend ? GetSysParam().trendPage : GetSysParam().analysisPage;
    return page.empty() ? CString() : ExpandPlaceholders(Format("page://%s?[Kyro.SYMBOL]", page), symbol);
}

// A page that is made for this kind of symbol, and for what the customer may see of it, comes first.
CString GetMenuSymbolUrl(CMenuConfig& config, SymbolChart chart, const CString& symbol)
{
    const CString made = chart == SymbolChart::Trend ? config.GetPageMap().GetSymbolTrendLink(symbol) : CString();
    if (!made.empty()) return made;
    const CStaticKey key(symbol.substr(0, symbol.find('|')));
    const int type = GetSymbolUrlType(chart, key.GetExchID(), key.GetSymbolType(), key.GetSubType());
    return ExpandPlaceholders(config.GetMenuUrlByType(type), symbol);
}

CString GetSymbolPageUrl(CMenuConfig& config, SymbolChart chart, const CString& symbol)
{
    const CString own = GetSysParamSymbolUrl(chart, symbol);
    return own.empty() ? GetMenuSymbolUrl(config, chart, symbol) : own;
}
