// The border between the trading proxy and a trading-server plug-in. All texts are UTF-8; the result text alone is
// in the code page that it declares. Other programs load the same plug-ins, so not each operation has a caller here.
#pragma once

#include "LmProxy2/border/TradeRecords.h"

#include <map>
#include <string>
#include <utility>
#include <vector>

using DUDParamRow = std::vector<std::string>;

struct DUDAccountRecord {
    enum Market { Stock = 1, Futures = 2, HongKong = 3 };

    std::string blockId; // names the account's orders in a request for several accounts
    std::string accountId;
    std::string userId;
    std::string password;
    std::string branch;
    std::string channel;
    Market market = Stock;
};

// What a customer's certificate says to a request. An empty signature leaves the request unsigned.
struct DUDSignature {
    std::string signature;
    std::string signedText;
    std::string signer;
    std::string caType;
    std::string formNumber;
    std::string serial;
    std::string pluginName;
};

// Orders of one account within a request for several.
struct DUDOrderSet {
    DUDSignature signature;
    std::vector<DUDParamRow> rows;
    std::vector<DUDParamRow> context; // what else is known of each row
    std::vector<DUDAccountRecord> accounts;
};

// What a call leaves besides its result text. Give an empty one with each call: answer i completes record i.
struct DUDItemBlock {
    std::string id;
    std::string market; // S, F or HK
    TradeRecordList records;
};
struct DUDItemList {
    int code = 0;
    std::string errorCode;
    std::string description;
    std::string serverTime;
    bool clientError = false;
    bool mayHaveArrived = false; // false: the server has surely seen nothing of the request
    TradeRecordList records;
    std::vector<DUDItemBlock> blocks; // of requests for several accounts
};

// A request that somebody else sends to the server, and the reply that he got.
struct TSSocketRequest {
    std::string apiName;
    std::string body;
    std::string logText; // without secrets
    std::vector<std::pair<std::string, std::string>> headers;
    std::string bytes; // to send; later the reply
    int timeout = 0;   // seconds
    int duration = 0;  // milliseconds that it took
};

// Seconds in which every service may answer an order, even one whose configuration gives it less.
inline constexpr int kLeastOrderExpireTime = 30;

class ILmLotSize
{
public:
    virtual ~ILmLotSize() = default;
    virtual int GetLotSize(const std::string& stockId) = 0; // shares
};

class DUDObject
{
public:
    enum MarketFlag { Securities = 0x01, Futures = 0x02, Options = 0x04, Combinations = 0x08, Overseas = 0x10 };
    enum Outcome { Failed = 0, Done = 1, AskAgain = 2 }; // 2: the result text is the request to run next

    enum TextResource { Layout = 0, ColorSet = 1, TradeBook = 2, ViewSets = 3 };

    // Start: the encoding first, as the requests take it over; then the configuration, an XML text.
    virtual void SetEncoding(const std::string& name, bool isBig5) = 0;
    virtual bool Init(const std::string& configuration) = 0;
    virtual bool SetProxy(const std::string& address, const std::string& bypass) = 0; // after Init
    virtual void Release() = 0; // the object stays, and a new Init may follow

    virtual void SetMarketFlags(int flags) = 0;
    virtual int GetMarketFlags() = 0;
    virtual void SetClockOffset(int seconds) = 0; // local time - server time
    virtual void SetClientTag(const std::string& tag) = 0;
    virtual void SetClientInfo(const std::vector<std::string>& list1, const std::vector<std::string>& list2,
                               const std::string& text) = 0; // the lists only grow
    virtual void SetLotSizeSource(ILmLotSize* source) = 0;
    virtual void SetServers(const std::string& stock, const std::string& stockTrade, const std::string& hongKong,
                            const std::string& hongKongTrade) = 0;

    // From any thread, several at once.
    virtual Outcome Execute(int group, int subCommand, const std::vector<DUDAccountRecord>& accounts,
                            const DUDSignature& signature, const std::vector<DUDParamRow>& rows,
                            const std::vector<DUDParamRow>& context, std::string& result, DUDItemList* items) = 0;
    virtual Outcome ExecuteMulti(int group, int subCommand, const std::string& endpoint,
                                 const std::vector<DUDAccountRecord>& accounts, const std::vector<DUDParamRow>& rows,
                                 const std::map<std::string, DUDOrderSet>& orderSets, // "0", "1" ...
                                 std::string& result, DUDItemList* items) = 0;

    // The same for one trading command that somebody else sends.
    virtual Outcome PrepareSocketRequest(int group, int subCommand, const std::vector<DUDAccountRecord>& accounts,
                                         const DUDSignature& signature, const std::vector<DUDParamRow>& rows,
                                         const std::vector<DUDParamRow>& context, TSSocketRequest& request,
                                         std::string& result, DUDItemList* items) = 0;
    virtual Outcome PrepareSocketMulti(int group, int subCommand, const std::string& endpoint,
                                       const std::vector<DUDAccountRecord>& accounts,
                                       const std::vector<DUDParamRow>& rows,
                                       const std::map<std::string, DUDOrderSet>& orderSets, TSSocketRequest& request,
                                       std::string& result, DUDItemList* items) = 0;
    virtual Outcome ReadSocketReply(int group, int subCommand, const TSSocketRequest& reply, std::string& result,
                                    DUDItemList* items) = 0;

    virtual void CheckConnection(int group) = 0; // about once a minute
    virtual bool IsResetDue(int group) = 0;      // true once for each trading day

    virtual std::string GetBrokerID() = 0;
    virtual std::string GetBrokerName() = 0;
    virtual std::string LoadLogoBitmap() = 0;                  // a PNG picture
    virtual const std::string* GetTextResource(int index) = 0; // XML in UTF-8; null for an unknown one

    // Settings that the plug-in keeps for its caller.
    virtual int GetSocketOrder() = 0;
    virtual int GetKYSEncrypt() = 0;
    virtual std::string GetKYSEncryptMethod() = 0;
    virtual int GetStockOrderExpireTime() = 0;
    virtual int GetFutureOrderExpireTime() = 0;
    virtual std::string GetResString2002() = 0;
    virtual std::string GetResString2003() = 0;

protected:
    ~DUDObject() = default;
};

// What a plug-in exports: stores its one object, which nobody frees. 0 for a null address.
extern "C" int GetTSObject(DUDObject** object);
