/*
 * Translates between alert list ids, the conditions behind some of them, and the numbers a
 * customer has set for those conditions. Two constant tables carry the fixed knowledge: one ties
 * ids to a market and kind, the other ties id suffixes to an exchange and a name. Settings arrive
 * as text, become specs in ParseFieldListSpecs, and are then passed in by the caller for
 * thresholds, captions and the choice of visible lists. Names, types and symbols come from the
 * market's data, and no state is kept here between calls.
 */
#include "alerts/signals/AlertLists.h"

#include "RvProxy/RvProxy.h"
#include "kyStock/StockAttr.h"
#include "kyUtil/AttrSet.h"
#include "resources/colors/Schemes.h"
#include "resources/texts/Signals.h"

namespace
{
struct Condition {
    int market;
    int kind;
    const char* list;
};
// Searched in both directions, from id to condition and from market and kind to id. Both searches
// stop at the first match, so an id or a pair of market and kind must not stand here twice.
constexpr Condition kConditions[] = {
    {kExchTW, kVolumeCondition, "AL000134.TW"},
    {kExchTW, kRatioCondition, "AL000135.TW"},
    {kExchHK, kVolumeCondition, "AL000057.HK"},
    {kExchHK, kRatioCondition, "AL000058.HK"},
    {kExchSH, kVolumeCondition, "AL000064.SH"},
    {kExchSH, kRatioCondition, "AL000065.SH"},
};
constexpr int kHongKongUnit = 10'000; // volumes are set in ten thousands of shares there

const Condition* FindCondition(const CString& list)
{
    const auto found = std::ranges::find(kConditions, list, &Condition::list);
    return found == std::end(kConditions) ? nullptr : found;
}

// Disabled specs are passed over as if absent, and the first match wins. The pointer leads into
// specs and is valid only as long as that vector is unchanged.
const FieldListSpec* FindSpec(const FieldListSpecs& specs, int market, int kind)
{
    const auto found = std::ranges::find_if(
        specs, [&](const FieldListSpec& spec) { return spec.isEnabled && spec.market == market && spec.kind == kind; });
    return found == specs.end() ? nullptr : &*found;
}

struct Market {
    const char* suffix;
    int exchange;
    TextId name;
};
// Both mainland exchanges share one name for captions but keep their own exchange numbers.
constexpr Market kMarkets[] = {{".TW", kExchTW, text::Taiwan},
                               {".HK", kExchHK, text::HongKong},
                               {".SH", kExchSH, text::Mainland},
                               {".SZ", kExchSZ, text::Mainland}};

const Market* FindMarket(const CString& list)
{
    const auto found = std::ranges::find_if(kMarkets, [&](const Market& each) { return Find(list, each.suffix) >= 0; });
    return found == std::end(kMarkets) ? nullptr : found;
}
} // namespace

const char* GetConditionList(int market, int kind)
{
    const auto found = std::ranges::find_if(
        kConditions, [&](const Condition& each) { return each.market == market && each.kind == kind; });
    return found == std::end(kConditions) ? nullptr : found->list;
}

std::optional<int> IsBuiltInList(const CString& list)
{
    const Condition* const condition = FindCondition(list);
    return condition ? std::optional(condition->kind) : std::nullopt;
}

void ApplyConditionAlertIDs(std::vector<CString>& lists, const FieldListSpecs& specs)
{
    // Conditions are taken out first, so a repeated call adds no second copy and a condition
    // disabled meanwhile disappears. Other lists keep their order.
    std::erase_if(lists, [](const CString& list) { return IsBuiltInList(list).has_value(); });
    for (const int market : kAlertMarkets) {
        for (const FieldListSpec& spec : specs) {
            // Null for a kind that has no list in this market; such a spec adds nothing.
            const char* const list = GetConditionList(market, spec.kind);
            if (spec.market == market && spec.isEnabled && list) lists.push_back(list);
        }
    }
}

double GetConditionThreshold(const FieldListSpecs& specs, int market, int kind)
{
    const FieldListSpec* const spec = FindSpec(specs, market, kind);
    if (!spec || spec->values.empty()) return 0;
    const double value = spec->values.front();
    // A ratio is set in percent, so 150 becomes 1.5. A Hong Kong volume of 5 becomes 50,000
    // shares; elsewhere a volume stays as it was set.
    return kind == kRatioCondition ? value / 100 : market == kExchHK ? value * kHongKongUnit : value;
}

CString FormatFieldListSpecs(const FieldListSpecs& specs)
{
    std::vector<CString> texts;
    for (const FieldListSpec& each : specs) {
        // ParseFieldListSpecs drops a piece without values, so none is written.
        if (each.values.empty()) continue;
        texts.push_back(Format("%d,%d,%d,%s", each.market, each.kind, each.isEnabled, ToAttr(each.values)));
    }
    return Join(texts, ";");
}

FieldListSpecs ParseFieldListSpecs(const CString& text)
{
    constexpr int kHead = 3;
    FieldListSpecs specs;
    for (const CString& piece : Split(text, ";")) {
        std::vector<int> numbers;
        // A piece needs the three leading numbers and at least one value. "1,0,1,500" gives one
        // enabled spec with the value 500, while "1,0,1" is skipped without affecting its
        // neighbours.
        if (!FromAttr(piece, numbers) || std::ssize(numbers) <= kHead) continue;
        specs.push_back({.market = numbers[0],
                         .kind = numbers[1],
                         .isEnabled = numbers[2] != 0,
                         .values = {numbers.begin() + kHead, numbers.end()}});
    }
    return specs;
}

// --- What the market knows of a list

int GetMarketOfAlertList(const CString& list)
{
    const Market* const market = FindMarket(list);
    // Shenzhen counts as Shanghai, because conditions and settings know the mainland under that
    // one number.
    return !market ? 0 : market->exchange == kExchSZ ? kExchSH : market->exchange;
}

CString GetAlertListCaption(const CString& list, const FieldListSpecs& specs)
{
    CString name = CStaticKey(list).GetName();
    if (name.empty()) return {};
    const Condition* const condition = FindCondition(list);
    // Without an enabled spec the placeholders stay in the name as they are.
    if (const FieldListSpec* const spec = condition ? FindSpec(specs, condition->market, condition->kind) : nullptr) {
        // Placeholders count from one: "%1" takes values[0], "%2" takes values[1].
        for (std::size_t i = 0; i < spec->values.size(); ++i)
            name = Replace(name, "%" + std::to_string(i + 1), std::to_string(spec->values[i]));
    }
    const Market* const market = FindMarket(list);
    return market ? name + "(" + CString(market->name) + ")" : name;
}

Promise GetPromise(const CString& list)
{
    const CStaticKey key(list);
    return key.GetSymbolType() == kTypeAlertList ? static_cast<Promise>(key.GetSubType()) : Promise::None;
}

color::Slot GetSignalColor(const CString& list)
{
    const Promise promise = GetPromise(list);
    // Every subtype other than Rise and Fall gets the plain text colour, even one that Promise
    // does not name.
    return promise == Promise::Rise ? color::Rise : promise == Promise::Fall ? color::Fall : color::Text;
}

std::vector<CString> ListAlertLists(int market)
{
    std::vector<CString> lists;
    for (const BaseAttr& symbol : RvGetExchSymbols(market)) {
        if (symbol.type == kTypeAlertList && !IsBuiltInList(symbol.id)) lists.push_back(symbol.id);
    }
    return lists;
}

bool HasAlertLists(int market) { return !ListAlertLists(market).empty(); }

CString GetDefaultAlertList()
{
    const std::vector<CString> lists = ListAlertLists(kExchTW);
    // The fixed id serves while the market has no Taiwan list to offer.
    return lists.empty() ? CString("AL000001.TW") : lists.front();
}
