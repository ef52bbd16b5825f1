// The alerts that were triggered today, for all lists and marks that show them: the customer's own, which are kept in a
// file, and those of strategies, which the server tells again after each connection. Windows' thread.
#pragma once

#include "ZelkSymbolAlertData/AlertItem.h"
#include "kyUtil/SharedFile.h"

#include <set>
#include <tuple>

class IZelkSymbolAlertDataSink
{
public:
    virtual void OnAlertArrived(const SymbolAlert& item) = 0; // once for each
    virtual void OnReset() = 0;                               // all alerts are void
    virtual void OnReload() = 0;                              // read the history again

protected:
    ~IZelkSymbolAlertDataSink() = default;
};

class IZelkSymbolAlertData
{
public:
    // Whoever registers must end that before he is gone. A second time is no error.
    void AddSink(IZelkSymbolAlertDataSink& sink);
    void RemoveSink(IZelkSymbolAlertDataSink& sink) { std::erase(sinks_, &sink); }

    // The oldest first.
    const std::vector<SymbolAlert>& GetHistory() const { return history_; }
    // AlertSide::None: those of both sides and of none.
    int GetCount(const CString& symbol, AlertSide side = AlertSide::None) const;
    std::vector<SymbolAlert> GetAlertsOf(const CString& symbol, AlertSide side = AlertSide::None) const;

    // False for one that is known already, or that names no symbol.
    bool Add(std::shared_ptr<ZelkSymbolAlertCenterDataItem> item);
    void Forget(const std::function<bool(const ZelkSymbolAlertCenterDataItem&)>& isVoid);
    // The names of a strategy's sensors: <ZSMsg Type="3"><Sensor ID="..." Name="..."/></ZSMsg>.
    void TakeMessage(const CString& text);

    // For a customer, whose own alerts lie in this folder. What another one saw is gone.
    void Begin(const CString& folder);
    void Save(const FileStorer& store = WriteWaitingFile); // the customer's own, unless none has come
    void Clear();

private:
    using Key = std::tuple<CString, CString, int, int, CString>; // sensor or name, symbol, date, time, message
    static Key GetKey(const ZelkSymbolAlertCenterDataItem& item);

    void Load();
    void Keep(SymbolAlert item);
    template <class Call>
    void Tell(Call call);

    std::vector<IZelkSymbolAlertDataSink*> sinks_;
    std::vector<SymbolAlert> history_;
    std::set<Key> known_;
    std::map<CString, std::array<int, 3>, std::less<>> counts_; // by symbol and side
    std::map<CString, CString> sensorNames_;
    CString folder_;
    int newest_ = 0; // DisplayOrder
    CSharedFile file_{{.keys = {"Symbol", "Name", "Date", "Time", "Message"}, .version = 1}};
    bool isSaved_ = true;
};

// Null before the program has one, and after its end.
void InitZelkSymbolAlertData();
void FinitZelkSymbolAlertData();
IZelkSymbolAlertData* GetIZelkSymbolAlertData();
