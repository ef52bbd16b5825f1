/*
 * Builds an alert item from a JSON object, using the same tables of field names as the XML
 * messages. The helpers check the type of a value before they read it, so a missing key or a wrong
 * type ends in a substitute value.
 */
#include "alerts/messages/SensorAlert.h"

#include "KyJSON/KyJSON.h"
#include "alerts/messages/AlertFields.h"
#include "resources/texts/Alerts.h"

namespace
{
CString GetJsonString(const Json::Value& object, const char* key)
{
    const Json::Value& value = object[key];
    return value.isString() ? value.asString() : CString();
}

double GetJsonDouble(const Json::Value& object, const char* key)
{
    const Json::Value& value = object[key];
    // A number written as a text is not numeric and counts as missing.
    return value.isNumeric() ? value.asDouble() : ZelkSymbolAlertCenterDataItem::kNone;
}

// What no whole number can hold counts as missing.
int GetJsonInt(const Json::Value& object, const char* key)
{
    const double value = GetJsonDouble(object, key);
    // The range is checked before the cast, which would be undefined for larger values. NaN fails
    // the comparison too. Fractions are cut off.
    return std::abs(value) < std::numeric_limits<int>::max() ? static_cast<int>(value)
                                                             : std::numeric_limits<int>::min();
}
} // namespace

std::shared_ptr<ZelkSymbolAlertCenterDataItem> ParseSensorAlertJson(const CString& text)
{
    auto item = std::make_shared<ZelkSymbolAlertCenterDataItem>();
    Json::Value root;
    // Looking up a key needs an object, so an array or a bare value ends here as well.
    if (!Json::Reader().parse(text, root) || !root.isObject()) return item;

    for (const AlertText& field : kAlertTexts)
        (*item).*field.value = GetJsonString(root, field.name);
    for (const AlertNumber& field : kAlertNumbers)
        (*item).*field.value = GetJsonDouble(root, field.name);
    ReadAlertTime(GetJsonString(root, "Time"), item->MessageDate, item->MessageTime);
    // Starts from the present time, so that a text without a dash leaves it unchanged. Otherwise
    // 93015123 becomes 93015 after the division.
    int milliseconds = item->TriggerTime * 1000;
    ReadAlertTime(GetJsonString(root, "TriggerTime_ms"), item->TriggerDate, milliseconds);
    item->TriggerTime = milliseconds / 1000;

    item->Side = ToAlertSide(GetJsonInt(root, "BSType"));
    // Without a side BSType stays as it was.
    if (item->Side != AlertSide::None) item->BSType = item->Side == AlertSide::Long ? text::LongSide : text::ShortSide;
    if (root["WS"].isNumeric()) item->SourceName = GetStrategyName(root["WS"].asDouble());
    item->WS = GetJsonInt(root, "WS");
    item->GIndex = GetJsonInt(root, "GIndex");
    return item;
}
