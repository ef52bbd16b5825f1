/*
 * Turns an XML file into a feed's contents and a list of steps. Load fills the lists that TestFeed
 * answers from and keeps the Step elements; PlayStep takes the next of these and hands its events
 * to Play, which calls the matching TestFeed method. Connect must come before the first step,
 * since those methods speak to the receiver.
 */
#include "RvProxy/testing/FileFeed.h"

#include "core/File.h"

#include <stdexcept>

namespace
{
Fields ReadFields(const CXmlNode& element)
{
    Fields fields;
    for (const auto& [name, value] : element.GetAttributes()) {
        // I48="5" sets integer field 48 to 5. The same elements carry plain attributes such as ID,
        // which have no number and are passed over.
        const int number = ToInt(Mid(name, 1));
        if (number <= 0) continue;
        if (name[0] == 'I') fields.Set({IntField{number}, ToInt(value)});
        if (name[0] == 'R') fields.Set({RealField{number}, ToDouble(value)});
        if (name[0] == 'T') fields.Set({TextField{number}, value});
    }
    return fields;
}

FeedSymbol ReadSymbol(const CXmlNode& element)
{
    // Trading times stay those of MakeStock, as do lot size and volume unit unless a fact replaces
    // them. Exchange, Type and SubType are overwritten even when the element lacks them.
    FeedSymbol symbol = MakeStock(element.GetAttribute("ID"), element.GetAttribute("Name"));
    symbol.exchange = element.GetInt("Exchange");
    symbol.type = element.GetInt("Type");
    symbol.subType = element.GetInt("SubType");
    symbol.decimals = element.GetInt("Decimals", symbol.decimals);
    symbol.underlying = element.GetAttribute("Underlying");
    symbol.facts.Set(ReadFields(element));
    return symbol;
}

KYHistData ReadDay(const CXmlNode& element)
{
    return {.tradeDate = element.GetInt("Date"),
            .date = element.GetInt("Date"),
            .volume = ToDouble(element.GetAttribute("Volume")),
            .close = element.GetInt("Close"),
            .open = element.GetInt("Open"),
            .high = element.GetInt("High"),
            .low = element.GetInt("Low")};
}
} // namespace

bool FileFeed::Load(const CString& path)
{
    CString contents;
    if (!ReadFile(path, contents)) return false;
    const CXmlNode root = ReadXml(contents);
    if (root.GetName() != "Feed") return false;
    // The default exchanges give way to the file's, while symbols and days are added to what is
    // there.
    exchanges.clear();
    for (const CXmlNode& each : root.GetChildren("Exchange"))
        exchanges.push_back({each.GetInt("ID"), each.GetAttribute("Name"), each.GetInt("Date")});
    for (const CXmlNode& each : root.GetChildren("Symbol"))
        symbols.push_back(ReadSymbol(each));
    for (const CXmlNode& each : root.GetChildren("Day"))
        days[each.GetAttribute("ID")].push_back(ReadDay(each));
    steps_ = root.GetChildren("Step");
    return true;
}

bool FileFeed::PlayStep()
{
    if (played_ == steps_.size()) return false;
    // The step counts as played before its events run, even if one of them throws.
    for (const CXmlNode& event : steps_[played_++].GetChildren())
        Play(event);
    return true;
}

void FileFeed::Play(const CXmlNode& event)
{
    const CString name = event.GetName(), id = event.GetAttribute("ID");
    if (name == "Quote") SetQuote(id, ReadFields(event));
    else if (name == "Trade") AddTrade(id, event.GetInt("Time"), event.GetInt("Price"), event.GetInt("Volume"));
    else if (name == "TradingDay") BeginDay(event.GetInt("Exchange"), event.GetInt("Date"));
    else if (name == "Break") Break();
    else if (name == "Restore") Restore();
    else throw std::invalid_argument("A feed has no " + name);
}
