/*
 * Functions without state of their own that fill placeholders in configured links and check whom
 * an entry is for.
 */
#include "frame/LinkTexts.h"

#include "KYSProxy/KYSTypes.h"
#include "base/LoginValues.h"
#include "base/Placeholders.h"
#include "core/Missing.h"
#include "kyStock/StockAttr.h"
#include "menus/ModuleMapList.h"
#include "model/PageLink.h"
#include "services/MgrNelm.h"

#include <algorithm>

// "a=%s&b=%%20%41" with the value X gives "a=X&b=%20%41". A "%s" for which no value is left stays
// as it stands.
CString FillLink(std::string_view pattern, const std::vector<CString>& values)
{
    CString link;
    auto value = values.begin();
    while (!pattern.empty()) {
        if (pattern.starts_with("%s") && value != values.end()) {
            link += *value++;
            pattern.remove_prefix(2);
        } else {
            link += pattern.front();
            pattern.remove_prefix(pattern.starts_with("%%") ? 2 : 1);
        }
    }
    return link;
}

std::optional<int> ReadDigits(std::string_view text)
{
    if (text.empty() || text.find_first_not_of("0123456789") != std::string_view::npos) return std::nullopt;
    return ToInt(text);
}

// The text is cut even when the answer is false. The name must equal a whole entry of the list,
// and an empty name is refused.
bool HasUserFeature(CString& text)
{
    constexpr std::string_view kMark = ";FUNC:";
    const std::size_t mark = text.find(kMark);
    if (mark == CString::npos) return true;
    const CString feature = text.substr(mark + kMark.size());
    text.erase(mark);
    return !feature.empty() && std::ranges::count(Split(GetUserFeatures(Features::AsTold), ";"), feature) > 0;
}

// One common bit is enough: flag 6 fits mode 2 but not mode 1.
bool IsForThisLogin(int accountFlag) { return accountFlag == 0 || (accountFlag & GetNelmVerifyMode()) != 0; }

int GetReportMenuId()
{
    constexpr int kBeforeNewPassword = 1505;
    return GetLoginValue(LoginValue::Trade, "ChangePwd") == "0" ? kBeforeNewPassword : moduleid::FirstSales;
}

CString FillMenuSymbol(const CString& link, const CString& symbol)
{
    CPageLink parsed;
    parsed.Parse(link);
    const bool isWeb = parsed.GetKind() == LinkKind::Http || parsed.GetKind() == LinkKind::Https;
    // With no symbol the mark is simply removed from a link that is not for the web.
    const char* const placeholder = !symbol.empty() ? "[Kyro.SYMBOL]" : isWeb ? "[Kyro.DEFSYMBOL0]" : "";
    return ExpandPlaceholders(Replace(link, kMenuSymbol, placeholder), symbol);
}

std::optional<CString> GetSymbolArea(const CString& symbol)
{
    CString area;
    // kNoInt means that the field could not be had; an area that is empty but known is still
    // returned.
    return CStaticKey(symbol).GetFieldString(field::WebArea, area) != kNoInt ? std::optional(area) : std::nullopt;
}
