// The market's alert lists, by id ("AL000134.TW"). Some of them are conditions whose numbers each customer sets.
#pragma once

#include "core/Text.h"
#include "resources/colors/Schemes.h"

#include <optional>
#include <vector>

// Which conditions have numbers.
enum ConditionKind : int { kVolumeCondition = 0, kRatioCondition = 1 };

// Those that a customer has set for a market.
struct FieldListSpec {
    int market = 0; // 1 Taiwan, 7 Hong Kong, 8 China
    int kind = 2;
    bool isEnabled = false;
    std::vector<int> values;
    friend bool operator==(const FieldListSpec&, const FieldListSpec&) = default;
};
using FieldListSpecs = std::vector<FieldListSpec>;

inline constexpr int kAlertMarkets[] = {1, 7, 8};
const char* GetConditionList(int market, int kind);    // null: there is none
std::optional<int> IsBuiltInList(const CString& list); // the kind of its condition

// The lists of conditions that are enabled stand behind all others.
void ApplyConditionAlertIDs(std::vector<CString>& lists, const FieldListSpecs& specs);

// A condition's first number as it is compared: a volume, or a multiple of the usual one. 0: none is set.
double GetConditionThreshold(const FieldListSpecs& specs, int market, int kind);

// "market,kind,enabled,value,value;market,..."
CString FormatFieldListSpecs(const FieldListSpecs& specs);
FieldListSpecs ParseFieldListSpecs(const CString& text);

// --- From any thread.
int GetMarketOfAlertList(const CString& list); // 0 unknown
// "单笔成交大於500张(台湾)", with the numbers of its condition; empty while the market does not know the list.
CString GetAlertListCaption(const CString& list, const FieldListSpecs& specs);

enum class Promise : int { Rise = 0, Fall = 1, None = 2 };
Promise GetPromise(const CString& list); // what its signals mean for the price
color::Slot GetSignalColor(const CString& list);
std::vector<CString> ListAlertLists(int market); // without those of conditions
bool HasAlertLists(int market);
CString GetDefaultAlertList(); // what a new pane shows
