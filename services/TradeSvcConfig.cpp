#include "services/TradeSvcConfig.h"

#include "LmProxy2/TSConfig.h"
#include "kyTrade/Order.h"
#include "ui/Controls.h"

namespace
{
std::vector<int> ReadNumbers(const CString& joined)
{
    std::vector<int> numbers;
    for (const CString& number : Split(joined, ","))
        numbers.push_back(ToInt(number));
    return numbers;
}

// Of two entries with the same key the first one stays, since emplace does not overwrite.
std::map<CString, CString> ReadTexts(const std::vector<CXmlNode>& list, const char* key, const char* text)
{
    std::map<CString, CString> texts;
    for (const CXmlNode& entry : list)
        texts.emplace(entry.GetAttribute(key), entry.GetAttribute(text));
    return texts;
}

CMarketInfo ReadMarket(const CXmlNode& entry)
{
    CMarketInfo market{.id = entry.GetAttribute("ID"),
                       .name = entry.GetAttribute("Name"),
                       .code = entry.GetInt("Code"),
                       .subIDs = Split(entry.GetAttribute("SubIDs"), ",")};
    const std::vector<int> values = ReadNumbers(entry.GetAttribute("Values"));
    // Values beyond the fourth are dropped and missing ones stay 0: "5,6" gives 5, 6, 0, 0.
    std::copy_n(values.begin(), std::min(values.size(), market.values.size()), market.values.begin());
    for (const CXmlNode& type : entry.GetChildren("SubTradeType"))
        market.subTradeTypes.emplace(type.GetInt("Code"), type.GetAttribute("Name"));
    return market;
}

// The key's type is not deduced, so that a caller can pass a pair as {kind, id}. The value is
// copied out of the map.
template <class Key, class Value>
std::optional<Value> LookUp(const std::map<Key, Value>& map, const std::type_identity_t<Key>& key)
{
    const auto found = map.find(key);
    return found != map.end() ? std::optional(found->second) : std::nullopt;
}

// None for a symbol without one, whatever the exchange.
std::optional<CString> GetSuffix(const CString& symbol, const CString& exchange)
{
    // The last point counts: "A.B.US" has the suffix "US". With the exchange "X" the result is "X"
    // instead, but a symbol without a point still has none.
    const int point = ReverseFind(symbol, ".");
    if (point < 0) return std::nullopt;
    return exchange.empty() ? Mid(symbol, point + 1) : exchange;
}
} // namespace

CTradeSvcConfig::CTradeSvcConfig(const ITSConfig& config)
    : currencies_(ReadTexts(config.GetList("Currencies"), "ID", "Name")),
      exchanges_(ReadTexts(config.GetList("Exchanges"), "ID", "Name")),
      products_(ReadTexts(config.GetList("Products"), "ID", "Name")),
      extra_(ReadTexts(config.GetList("Extra"), "Key", "Text"))
{
    for (const CXmlNode& market : config.GetList("Markets"))
        markets_.push_back(ReadMarket(market));
    for (const CXmlNode& report : config.GetList("Reports")) {
        // Here a later entry with the same kind and id replaces the earlier one, unlike in
        // ReadTexts.
        reports_[{report.GetInt("Kind"), report.GetInt("ID")}] = {.value = report.GetInt("Value"),
                                                                  .secondValue = report.GetInt("SecondValue", 1),
                                                                  .text = report.GetAttribute("Text"),
                                                                  .detail = report.GetAttribute("Detail")};
    }
    for (const CXmlNode& source : config.GetList("Sources")) {
        std::vector<CSourceInfo>& list = sources_[source.GetInt("Kind")];
        const int index = source.GetInt("Index");
        // Each list stays sorted by index, and equal indexes keep the order in which they were
        // read: 2, 1, 2 becomes 1, 2, 2 with the first 2 still ahead of the other.
        list.insert(std::ranges::upper_bound(list, index, {}, &CSourceInfo::index),
                    {index, source.GetAttribute("Code"), source.GetAttribute("Text")});
    }
    for (const CXmlNode& view : config.GetList("Views"))
        for (int place = 0; place < kViewPlaces; ++place)
            views_[view.GetInt("ID")][place] = view.GetAttribute(Format("V%d", place));
}

std::optional<CMarketInfo> CTradeSvcConfig::FindMarketInfo(const CString& symbol, const CString& exchange,
                                                           int code) const
{
    const std::optional<CString> suffix = GetSuffix(symbol, exchange);
    if (!suffix) return std::nullopt;
    for (const CMarketInfo& market : markets_)
        if (market.id == *suffix || std::ranges::count(market.subIDs, *suffix) > 0) return market;
    // The code decides only when no market knows the suffix. A symbol without a suffix has
    // returned above, whatever its code.
    return GetMarketByCode(code);
}

CString CTradeSvcConfig::GetExchangeName(const CString& symbol, const CString& exchange) const
{
    const CString suffix = GetSuffix(symbol, exchange).value_or(CString());
    return LookUp(exchanges_, suffix).value_or(suffix);
}

CString CTradeSvcConfig::GetCurrencyName(const CString& id) const { return LookUp(currencies_, id).value_or(id); }
CString CTradeSvcConfig::GetProductName(const CString& code) const { return LookUp(products_, code).value_or(code); }

// A market that was found by the order's own code leaves that as it is.
bool CTradeSvcConfig::FindMarketInfo(COrder& order, WithCode withCode) const
{
    constexpr int kNoCode = -1;
    const std::optional<CMarketInfo> market = FindMarketInfo(order.ProdID, order.ExchangeText, order.MarketCode);
    if (!market) {
        // Without a suffix the order keeps the market name it had. Of its values only the first
        // two are marked as unknown.
        order.MarketName = GetSuffix(order.ProdID, order.ExchangeText).value_or(order.MarketName);
        order.MarketVal[0] = order.MarketVal[1] = kNoCode;
        return false;
    }
    order.MarketName = market->name;
    order.MarketVal = market->values;
    // The second search passes -1 to learn whether the suffix alone finds a market, which holds as
    // long as no market has that code. An order with code 9 whose suffix belongs to a market with
    // code 3 then gets 3.
    if (withCode == WithCode::Yes && FindMarketInfo(order.ProdID, order.ExchangeText, kNoCode))
        order.MarketCode = market->code;
    return true;
}

void CTradeSvcConfig::FillCurrencyName(COrder& order) const { order.CurrencyName = GetCurrencyName(order.CurrencyID); }

bool CTradeSvcConfig::FillReportInfo(int kind, COrder& order) const
{
    const CActReportInfo info = GetReportInfo(kind, order.ReportType);
    order.ReportValue = info.value;
    order.ReportText1 = info.text;
    order.ReportText2 = info.detail;
    // GetReportInfo hides whether it found the report, so the map is asked once more.
    return reports_.contains({kind, order.ReportType});
}

std::optional<CMarketInfo> CTradeSvcConfig::GetMarketByCode(int code) const
{
    // Each market is copied, because a match by sub trade type changes the id of the result and
    // must leave the stored market alone. The list's order matters: if the first market has a sub
    // trade type 5 and the second one the code 5, then 5 finds the first.
    for (CMarketInfo market : markets_) {
        if (market.code == code) return market;
        if (!market.subTradeTypes.contains(code)) continue;
        market.id = market.subTradeTypes[code];
        return market;
    }
    return std::nullopt;
}

CActReportInfo CTradeSvcConfig::GetReportInfo(int kind, int id) const
{
    // An unknown id 7 gives the text "07", with the value 0 and the second value 1.
    return LookUp(reports_, {kind, id}).value_or(CActReportInfo{.text = Format("%02d", id)});
}

std::optional<CString> CTradeSvcConfig::GetSourceText(int kind, const CString& code) const
{
    for (const CSourceInfo& source : LookUp(sources_, kind).value_or(std::vector<CSourceInfo>()))
        if (source.code == code) return source.text;
    return std::nullopt;
}

int CTradeSvcConfig::GetViewSettingValue(int view, int place) const
{
    const bool isText = place == 2 || place == 4;
    // An unknown view or a place out of range comes back empty, and so ends as -1 below.
    const CString value = FormatViewSetting(view, place);
    return isText || value.empty() ? -1 : ToInt(value);
}

CString CTradeSvcConfig::FormatViewSetting(int view, int place) const
{
    const auto found = views_.find(view);
    return found != views_.end() && place >= 0 && place < kViewPlaces ? found->second[place] : CString();
}

std::optional<CString> CTradeSvcConfig::GetExtraConfig(ExtraConfig kind) const
{
    // The enumerator's number is the index, so these keys must stay in the order of ExtraConfig,
    // and a new enumerator needs its key at the same place.
    constexpr const char* kKeys[] = {
        "LoginDB", "LoginConfirm", "TradeBar", "QueryOrder", "MatchOrder", "Logout", "ZelkUSDownload"};
    return LookUp(extra_, kKeys[static_cast<int>(kind)]);
}
