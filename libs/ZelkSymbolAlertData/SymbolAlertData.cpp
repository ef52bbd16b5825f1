/*
 * Keeps the triggered alerts in one history, tells the registered sinks of each change and stores
 * the customer's own alerts as XML. Begin empties the state, reads the folder's file and has the
 * sinks read again; Add then takes new alerts, drops known ones and tells the rest. history_,
 * known_ and counts_ describe the same alerts, so Keep, Forget and Clear change all three
 * together. isSaved_ turns false when an alert of the customer's own is added, and Save writes
 * only then.
 */
#include "ZelkSymbolAlertData/SymbolAlertData.h"

namespace
{
using Item = ZelkSymbolAlertCenterDataItem;

std::unique_ptr<IZelkSymbolAlertData> data;

// What the file keeps of the customer's own alerts.
struct StoredText {
    const char* name;
    CString Item::*value;
};
// Write and Read both go through these tables, so a field added here is stored and read back.
// Fields outside them, such as Side, come back with their defaults.
constexpr StoredText kTexts[] = {
    {"Symbol", &Item::Symbol}, {"Name", &Item::SensorName}, {"Message", &Item::Msg}, {"Source", &Item::SourceName}};
struct StoredNumber {
    const char* name;
    int Item::*value;
};
constexpr StoredNumber kNumbers[] = {{"Date", &Item::TriggerDate},
                                     {"Time", &Item::TriggerTime},
                                     {"TradingDate", &Item::TradingDate},
                                     {"MessageDate", &Item::MessageDate},
                                     {"MessageTime", &Item::MessageTime}};
struct StoredValue {
    const char* name;
    double Item::*value;
};
constexpr StoredValue kValues[] = {{"Price", &Item::Price},
                                   {"Volume", &Item::Vol},
                                   {"TotalVolume", &Item::TotalVol},
                                   {"Reference", &Item::PreClose},
                                   {"Bid", &Item::Bid},
                                   {"Ask", &Item::Ask},
                                   {"LimitUp", &Item::Uplimit},
                                   {"LimitDown", &Item::Downlimit}};

void Write(const Item& item, CXmlNode element)
{
    for (const StoredText& each : kTexts)
        element.SetAttribute(each.name, item.*each.value);
    for (const StoredNumber& each : kNumbers)
        element.SetAttribute(each.name, item.*each.value);
    // A value that the alert does not have gets no attribute, and Read then leaves it at kNone. A
    // price of 130.5 is written as "130.500000".
    for (const StoredValue& each : kValues)
        if (item.*each.value != Item::kNone) element.SetAttribute(each.name, Format("%.6f", item.*each.value));
}

std::shared_ptr<Item> Read(const CXmlNode& element)
{
    auto item = std::make_shared<Item>();
    // The file holds nothing but the customer's own alerts, so the kind is not stored but set
    // here.
    item->RecordKind = Item::Kind::Ordinary;
    for (const StoredText& each : kTexts)
        (*item).*each.value = element.GetAttribute(each.name);
    for (const StoredNumber& each : kNumbers)
        (*item).*each.value = element.GetInt(each.name);
    for (const StoredValue& each : kValues)
        if (const auto text = element.FindAttribute(each.name)) (*item).*each.value = ToDouble(*text);
    return item;
}
} // namespace

void InitZelkSymbolAlertData()
{
    // A second call keeps the object there is, with its sinks and its history.
    if (!data) data = std::make_unique<IZelkSymbolAlertData>();
}
// Nothing is saved here, so Save or Clear has to come first if new alerts are to be kept.
void FinitZelkSymbolAlertData() { data.reset(); }
IZelkSymbolAlertData* GetIZelkSymbolAlertData() { return data.get(); }

void IZelkSymbolAlertData::AddSink(IZelkSymbolAlertDataSink& sink)
{
    if (std::ranges::find(sinks_, &sink) == sinks_.end()) sinks_.push_back(&sink);
}

// One that is told may leave, and take others along.
template <class Call>
void IZelkSymbolAlertData::Tell(Call call)
{
    // The loop runs over a copy, as a sink may change sinks_ while it is told. The search before
    // each call passes over those that have left meanwhile; one that joins during the round is not
    // told in it.
    for (IZelkSymbolAlertDataSink* const sink : std::vector(sinks_))
        if (std::ranges::find(sinks_, sink) != sinks_.end()) call(*sink);
}

int IZelkSymbolAlertData::GetCount(const CString& symbol, AlertSide side) const
{
    const auto known = counts_.find(symbol);
    if (known == counts_.end()) return 0;
    const std::array<int, 3>& counts = known->second;
    return side == AlertSide::None ? counts[0] + counts[1] + counts[2] : counts[static_cast<std::size_t>(side)];
}

std::vector<SymbolAlert> IZelkSymbolAlertData::GetAlertsOf(const CString& symbol, AlertSide side) const
{
    std::vector<SymbolAlert> found;
    // The count spares the walk through the whole history for a symbol without such alerts.
    if (GetCount(symbol, side) == 0) return found;
    std::ranges::copy_if(history_, std::back_inserter(found), [&](const SymbolAlert& item) {
        return item->Symbol == symbol && (side == AlertSide::None || item->Side == side);
    });
    return found;
}

IZelkSymbolAlertData::Key IZelkSymbolAlertData::GetKey(const Item& item)
{
    // The name stands in where there is no ID. The same sensor, symbol, date, time and message
    // make one alert, even if prices differ.
    return {item.SensorID.empty() ? item.SensorName : item.SensorID,
            item.Symbol,
            item.TriggerDate,
            item.TriggerTime,
            item.Msg};
}

bool IZelkSymbolAlertData::Add(std::shared_ptr<Item> item)
{
    // The insertion is the test for a duplicate as well: it fails when the key is known. An alert
    // without a symbol leaves no key behind.
    if (item->Symbol.empty() || !known_.insert(GetKey(*item)).second) return false;
    // The key with an ID does not contain the name, so filling it in now leaves the key as it was
    // inserted.
    if (item->SensorName.empty()) item->SensorName = sensorNames_[item->SensorID];
    item->DisplayOrder = ++newest_;
    isSaved_ &= item->RecordKind != Item::Kind::Ordinary;
    const SymbolAlert alert = std::move(item);
    Keep(alert);
    // Told last, so a sink that asks for counts or history finds the alert in them. The local
    // pointer keeps it alive even if a sink has it forgotten.
    Tell([&alert](IZelkSymbolAlertDataSink& sink) { sink.OnAlertArrived(alert); });
    return true;
}

void IZelkSymbolAlertData::Keep(SymbolAlert item)
{
    // Changes nothing after Add, which has inserted the key already; Load relies on it.
    known_.insert(GetKey(*item));
    ++counts_[item->Symbol][static_cast<std::size_t>(item->Side)];
    history_.push_back(std::move(item));
}

void IZelkSymbolAlertData::Forget(const std::function<bool(const Item&)>& isVoid)
{
    const auto forgotten = std::erase_if(history_, [&](const SymbolAlert& item) {
        if (!isVoid(*item)) return false;
        // The key goes too, so that Add accepts the same alert when it is told again.
        known_.erase(GetKey(*item));
        --counts_[item->Symbol][static_cast<std::size_t>(item->Side)];
        return true;
    });
    if (forgotten > 0) Tell([](IZelkSymbolAlertDataSink& sink) { sink.OnReload(); });
}

void IZelkSymbolAlertData::TakeMessage(const CString& text)
{
    for (const CXmlNode& sensor : ParseXml(text).GetChildren("Sensor"))
        sensorNames_[sensor.GetAttribute("ID")] = sensor.GetAttribute("Name");
}

void IZelkSymbolAlertData::Clear()
{
    // Must come before the history and the folder are emptied, since Save needs both. Sensor names
    // and the display order outlive the clearing.
    Save();
    history_.clear();
    known_.clear();
    counts_.clear();
    folder_.clear();
    Tell([](IZelkSymbolAlertDataSink& sink) { sink.OnReset(); });
}

void IZelkSymbolAlertData::Begin(const CString& folder)
{
    // Beginning again with the same folder keeps all alerts, those of strategies included.
    if (folder == folder_) return;
    Clear();
    folder_ = folder;
    Load();
    Tell([](IZelkSymbolAlertDataSink& sink) { sink.OnReload(); });
}

void IZelkSymbolAlertData::Load()
{
    FileTrouble trouble = FileTrouble::None;
    for (const CXmlNode& element : file_.Load(folder_ + "\\AlertHist.xml", trouble).GetChildren("Alert")) {
        std::shared_ptr<Item> item = Read(element);
        if (item->Symbol.empty() || known_.contains(GetKey(*item))) continue;
        // Numbered in the order of the file. isSaved_ stays as it is, because what was just read
        // need not be written back.
        item->DisplayOrder = ++newest_;
        Keep(std::move(item));
    }
}

void IZelkSymbolAlertData::Save(const FileStorer& store)
{
    // Without a folder the flag is not touched. With one it is set here, so a second call writes
    // nothing until another alert of the customer's own comes.
    if (folder_.empty() || std::exchange(isSaved_, true)) return;
    CXmlNode root = MakeXml("AlertHist");
    for (const SymbolAlert& item : history_)
        if (item->RecordKind == Item::Kind::Ordinary) Write(*item, root.AppendChild("Alert"));
    file_.Save(root, {}, store);
}
