/*
 * Reads pushed XML messages into the typed data of CPushMessage. CreatePushedMessage picks the
 * class by the number of the kind and just stores the text. The parsing happens in GetData, anew
 * at each call, and takes the values from the "val" attributes of the root's children. An alert is
 * filled through the tables of field names, then by hand where a value needs converting.
 */
#include "alerts/messages/PushedMessage.h"

#include "XmlKit3/XmlKit3.h"
#include "alerts/messages/AlertFields.h"

namespace
{
CPugiXmlNode ReadRoot(const CString& text, const char* name)
{
    CPugiXmlDocument document;
    document.LoadXml(text);
    return document.SelectSingleNode(name);
}

CString ReadValue(const CPugiXmlNode& root, const char* name)
{
    return root.SelectSingleNode(name).Attribute("val").Value();
}
} // namespace

std::shared_ptr<CPushMessage> CreatePushedMessage(const CString& text, int type)
{
    switch (type) {
    case 1: return std::make_shared<CUserMsgMessage>(text);
    case 2: return std::make_shared<CZSMsgMessage>(text);
    case 3: return std::make_shared<CZSMarketMsgMessage>(text);
    // An unknown kind still gives an object, whose GetData returns the plain int 0.
    default: return std::make_shared<CPushMessage>(text);
    }
}

CPushMessage::Data CUserMsgMessage::GetData() const
{
    const CPugiXmlNode root = ReadRoot(GetText(), "UserMsg");
    const auto read = [&root](const char* name) { return ReadValue(root, name); };
    return std::make_shared<const CloudUserDataItem>(
        CloudUserDataItem{read("AppID"), read("UserID"), read("FileType"), read("LastUpdate")});
}

CPushMessage::Data CZSMsgMessage::GetData() const
{
    using StrategyStoreData::ZSMsgType;
    const CPugiXmlNode root = ReadRoot(GetText(), "ZSMsg");
    const auto type = static_cast<ZSMsgType>(ToInt(root.Attribute("Type").Value()));
    // Other types carry no alert, so the pointer has to be checked before use.
    if (type != ZSMsgType::Alert) return StrategyMessage{type, nullptr};

    auto item = std::make_shared<ZelkSymbolAlertCenterDataItem>();
    const auto read = [&root](const char* name) { return ReadValue(root, name); };
    for (const AlertText& field : kAlertTexts)
        (*item).*field.value = read(field.name);
    for (const AlertNumber& field : kAlertNumbers) {
        const CString text = read(field.name);
        // An empty value leaves the number as the new item had it, instead of storing a converted
        // empty text.
        if (!text.empty()) (*item).*field.value = ToDouble(text);
    }
    ReadAlertTime(read("Time"), item->MessageDate, item->MessageTime);
    ReadAlertTime(read("TriggerTime"), item->TriggerDate, item->TriggerTime);
    item->BSType = read("BSType");
    // The side is derived from the text just stored: "1" is long, "2" is short, and any other
    // number is none.
    item->Side = ToAlertSide(ToInt(item->BSType));
    item->GIndex = ToInt(read("GIndex"));
    const CString source = read("WS");
    item->WS = ToInt(source);
    // Zero gives the name of the usual strategies, any other number that of the warrants.
    item->SourceName = GetStrategyName(ToDouble(source));
    return StrategyMessage{type, std::move(item)};
}

CPushMessage::Data CZSMarketMsgMessage::GetData() const
{
    return static_cast<CZSMarketData::ZSMarketType>(
        ToInt(ReadRoot(GetText(), "ZSMarketMsg").Attribute("Type").Value()));
}
