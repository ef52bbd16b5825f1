/*
 * Turns what a customer typed into numbers that quotes can be compared with, and keeps his alerts
 * in an XML file. A table of the fields that can be watched drives the conversion: its flags
 * choose between a price's decimals, a volume's unit and fixed decimals. The list maps each symbol
 * to its conditions; Load fills it anew and Save writes it whole. Save names no folder, so Load
 * has to come first.
 */
#include "KyAlert/AlertList.h"

#include "kyStock/StockAttr.h"
#include "kyStock/VolumeUnits.h"
#include "resources/texts/Alerts.h"

namespace
{
// GetAlertField falls back to the first entry, so the price must stay there.
constexpr AlertField kFields[] = {
    {.field = field::Price, .name = text::AlertOnPrice, .isPrice = true},
    {.field = field::Change, .name = text::AlertOnChange, .isPrice = true, .maySink = true},
    {.field = field::ChangeRatio, .name = text::AlertOnRatio, .decimals = 2, .maySink = true},
    {.field = field::Volume, .name = text::AlertOnVolume, .isVolume = true},
    {.field = field::TotalVolume, .name = text::AlertOnTotalVolume, .isVolume = true},
    {.field = field::BestBid, .name = text::AlertOnBid, .isPrice = true},
    {.field = field::BestAsk, .name = text::AlertOnAsk, .isPrice = true},
};
// Indexed by the number of an AlertRule, so the order is that of the enum.
constexpr TextId kRules[] = {text::AlertAtLeast, text::AlertAtMost, text::AlertReaches};

// A number out of range becomes the enumerator 0, so a Kind of 7 is read as AtLeast. The one upper
// bound suffices because the enumerators run from 0 without a gap.
template <class Enum>
Enum ReadEnum(const CXmlNode& element, const char* name, Enum last)
{
    const int number = element.GetInt(name);
    return number >= 0 && number <= static_cast<int>(last) ? static_cast<Enum>(number) : Enum{};
}

// An older file has it only as what has met an alert on the price.
std::optional<double> ReadPrice(const CXmlNode& element)
{
    const bool isOnPrice = element.GetInt("Field", field::Price) == field::Price;
    const CString price = element.GetAttribute("Price", isOnPrice ? element.GetAttribute("Unread") : CString());
    return price.empty() ? std::nullopt : std::optional(ToDouble(price));
}

// Less than a whole one is none: 1,200 shares are not yet 1,300.
double GetVolumeLimit(double value, AlertRule rule, const CStockAttr& symbol)
{
    // A quotient may miss its whole number by a hair. Without the slack 200.0000000001 would be
    // rounded up to 201.
    constexpr double kSlack = 1e-6;
    const double volume = value / GetShownVolume(symbol);
    return rule == AlertRule::AtMost ? std::floor(volume + kSlack) : std::ceil(volume - kSlack);
}
} // namespace

std::span<const AlertField> GetAlertFields() { return kFields; }

const AlertField& GetAlertField(int field)
{
    const auto known = std::ranges::find(kFields, field, &AlertField::field);
    return known != std::end(kFields) ? *known : kFields[0];
}

std::optional<int> GetAlertLimit(const AlertCondition& condition, const CStockAttr& symbol)
{
    const AlertField& field = GetAlertField(condition.field);
    const CString text = Trim(condition.value);
    double value = 0;
    const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), value);
    // The whole text must be a number: "1o1" stops after its first digit, and an empty text is an
    // error at once.
    if (error != std::errc() || end != text.data() + text.size()) return std::nullopt;
    if (field.isVolume) value = GetVolumeLimit(value, condition.kind, symbol);
    else value = std::round(value * std::pow(10.0, field.isPrice ? symbol.GetDecimalPt() : field.decimals));
    // Checked before the cast, which is undefined for a double beyond int. A nan fails the
    // comparison too, and an AtMost of less than one unit ends here as 0.
    const bool isValue = std::abs(value) < kAtMarket && (value > 0 || field.maySink);
    return isValue ? std::optional(static_cast<int>(value)) : std::nullopt;
}

TextId GetAlertRuleText(AlertRule rule) { return kRules[static_cast<std::size_t>(rule)]; }

CString GetAlertText(const AlertCondition& condition)
{
    return Format("%s %s %s",
                  CString(GetAlertField(condition.field).name),
                  CString(GetAlertRuleText(condition.kind)),
                  condition.value);
}

FileTrouble CAlertList::Load(const CString& folder)
{
    FileTrouble trouble = FileTrouble::None;
    // Emptied first, so that a load without symbols leaves no alerts; the former map serves only
    // to hand on what was seen.
    const AlertMap before = std::exchange(map_, {});
    for (const CXmlNode& symbol : file_.Load(folder + "\\AlertList.xml", trouble).GetChildren("Symbol")) {
        const CString id = symbol.GetAttribute("ID");
        for (const CXmlNode& element : symbol.GetChildren("Condition")) {
            // This leaves the inner loop alone, but once the list is full each further symbol ends
            // here as well.
            if (id.empty() || CountAll() >= kMost) break;
            map_[id].push_back({.field = element.GetInt("Field", field::Price),
                                .kind = ReadEnum(element, "Kind", AlertRule::Reaches),
                                .on = element.GetInt("On") != 0,
                                .value = element.GetAttribute("Value"),
                                .from = ReadEnum(element, "From", AlertCondition::Side::Above),
                                .fromDate = element.GetInt("FromDate"),
                                .triggered = element.GetAttribute("Triggered"),
                                .triggeredYear = element.GetInt("TriggeredYear"),
                                .unread = element.GetAttribute("Unread"),
                                .price = ReadPrice(element)});
            // Whose login is only renewed misses nothing meanwhile.
            const auto known = before.find(id);
            if (known == before.end()) continue;
            // Equality leaves out what was seen, so an unchanged condition finds its former self;
            // of duplicates the first one counts.
            const auto same = std::ranges::find(known->second, map_[id].back());
            if (same != known->second.end()) map_[id].back().seen = same->seen;
        }
    }
    return trouble;
}

void CAlertList::Clear()
{
    map_.clear();
    file_.Close();
}

bool CAlertList::Save(const FileStorer& store)
{
    CXmlNode root = MakeXml("AlertList");
    for (const auto& [id, conditions] : map_) {
        if (conditions.empty()) continue;
        CXmlNode symbol = root.AppendChild("Symbol");
        symbol.SetAttribute("ID", id);
        for (const AlertCondition& condition : conditions) {
            CXmlNode element = symbol.AppendChild("Condition");
            element.SetAttribute("Field", condition.field);
            element.SetAttribute("Kind", static_cast<int>(condition.kind));
            element.SetAttribute("On", condition.on ? 1 : 0);
            element.SetAttribute("Value", condition.value);
            element.SetAttribute("From", static_cast<int>(condition.from));
            element.SetAttribute("FromDate", condition.fromDate);
            element.SetAttribute("Triggered", condition.triggered);
            element.SetAttribute("TriggeredYear", condition.triggeredYear);
            element.SetAttribute("Unread", condition.unread);
            // Without the attribute ReadPrice gives none again, unless an alert on the price has
            // an Unread text.
            if (condition.price) element.SetAttribute("Price", Format("%.6f", *condition.price));
        }
    }
    return file_.Save(root, {}, store);
}

// Alerts that are off count too, also against kMost.
int CAlertList::CountAll() const
{
    int count = 0;
    for (const auto& [id, conditions] : map_)
        count += static_cast<int>(conditions.size());
    return count;
}
