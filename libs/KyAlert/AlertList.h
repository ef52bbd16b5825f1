// The alerts that the customer has set, and their file. Windows' thread.
#pragma once

#include "core/Damage.h"
#include "core/Ids.h"
#include "core/Missing.h"
#include "kyUtil/SharedFile.h"

#include <map>
#include <optional>
#include <tuple>

class CStockAttr;

// Stored by number.
enum class AlertRule : int {
    AtLeast = 0,
    AtMost = 1,
    Reaches = 2, // from whichever side; charts show these prices
};

struct AlertCondition {
    enum class Side : int { Unknown = 0, Below = 1, Above = 2 };

    int field = 48; // the price
    AlertRule kind = AlertRule::Reaches;
    bool on = true;
    CString value;               // as he typed it, in the units in which the field is shown
    Side from = Side::Unknown;   // where the field stood when Reaches was set, as the next quote tells
    int fromDate = 0;            // on that trading day
    CString triggered;           // "12/27 09:30:15"; it is off then, until he switches it on again
    int triggeredYear = 0;       // of that moment, which he sees without it
    CString unread;              // what has met it, until he has closed the notice of that
    std::optional<double> price; // that was traded then

    // Of the symbol's day, up to the last look: what was traded before does not count. It is not stored.
    struct Seen {
        int volume = 0;
        int high = kNoInt;
        int low = std::numeric_limits<int>::max();
    };
    std::optional<Seen> seen; // none: nobody has looked since it was switched on

    // Whoever shows it need not know from which side it is met.
    friend bool operator==(const AlertCondition& a, const AlertCondition& b)
    {
        const auto tie = [](const AlertCondition& c) { return std::tie(c.field, c.kind, c.on, c.value, c.triggered); };
        return tie(a) == tie(b);
    }
};
using AlertMap = std::map<CString, std::vector<AlertCondition>, std::less<>>; // by symbol

// What an alert can watch.
struct AlertField {
    int field;
    TextId name;
    bool isPrice;  // it has the symbol's decimals
    bool isVolume; // it has the symbol's unit
    int decimals;  // of all others
    bool maySink;  // below zero
};
std::span<const AlertField> GetAlertFields();
const AlertField& GetAlertField(int field); // the price for one that can't be watched

// The value as the market data have it; none for a text that is no such value.
std::optional<int> GetAlertLimit(const AlertCondition& condition, const CStockAttr& symbol);
CString GetAlertText(const AlertCondition& condition); // "成交价 到达 812.5"
TextId GetAlertRuleText(AlertRule rule);

class CAlertList
{
public:
    static constexpr int kMost = 1'000; // alerts in all

    // Of the customer whose data folder this is. Without a file he has none.
    FileTrouble Load(const CString& folder);
    void Clear(); // without touching the file
    bool Save(const FileStorer& store = WriteWaitingFile);

    const AlertMap& GetMap() const { return map_; }
    AlertMap& GetMap() { return map_; } // whoever changes it saves it
    int CountAll() const;

private:
    AlertMap map_;
    CSharedFile file_{{.keys = {"ID", "Field", "Kind", "Value"}, .version = 1}};
};
