// The plug-in's one object: keeps what its owner sets, and runs his requests.
#pragma once

#include "protocol/Transport.h"
#include "tsplugin/Settings.h"

#include <atomic>
#include <functional>

class CTSObject final : public DUDObject
{
public:
    using Clock = std::function<CTime()>;
    explicit CTSObject(Clock clock = &CTime::GetCurrentTime) : clock_(std::move(clock)) {}
    static CTSObject& Get();

    void SetEncoding(const std::string& name, bool isBig5) override;
    bool Init(const std::string& configuration) override;
    bool SetProxy(const std::string& address, const std::string& bypass) override;
    void Release() override;

    void SetMarketFlags(int flags) override { marketFlags_ = flags; }
    int GetMarketFlags() override { return marketFlags_; }
    void SetClockOffset(int seconds) override { clockOffset_ = seconds; }
    void SetClientTag(const std::string& tag) override;
    void SetClientInfo(const std::vector<std::string>& list1, const std::vector<std::string>& list2,
                       const std::string& text) override;
    void SetLotSizeSource(ILmLotSize* source) override { lots_ = source; }
    void SetServers(const std::string& stock, const std::string& stockTrade, const std::string& hongKong,
                    const std::string& hongKongTrade) override;

    Outcome Execute(int group, int subCommand, const std::vector<DUDAccountRecord>& accounts,
                    const DUDSignature& signature, const std::vector<DUDParamRow>& rows,
                    const std::vector<DUDParamRow>& context, std::string& result, DUDItemList* items) override;
    Outcome ExecuteMulti(int group, int subCommand, const std::string& endpoint,
                         const std::vector<DUDAccountRecord>& accounts, const std::vector<DUDParamRow>& rows,
                         const std::map<std::string, DUDOrderSet>& orderSets, std::string& result,
                         DUDItemList* items) override;
    Outcome PrepareSocketRequest(int group, int subCommand, const std::vector<DUDAccountRecord>& accounts,
                                 const DUDSignature& signature, const std::vector<DUDParamRow>& rows,
                                 const std::vector<DUDParamRow>& context, TSSocketRequest& request, std::string& result,
                                 DUDItemList* items) override;
    Outcome PrepareSocketMulti(int group, int subCommand, const std::string& endpoint,
                               const std::vector<DUDAccountRecord>& accounts, const std::vector<DUDParamRow>& rows,
                               const std::map<std::string, DUDOrderSet>& orderSets, TSSocketRequest& request,
                               std::string& result, DUDItemList* items) override;
    Outcome ReadSocketReply(int group, int subCommand, const TSSocketRequest& reply, std::string& result,
                            DUDItemList* items) override;

    void CheckConnection(int group) override;
    bool IsResetDue(int group) override;

    std::string GetBrokerID() override { return "BruxAP"; }
    std::string GetBrokerName() override { return isBig5_ ? "Brux證券" : "Brux证券"; }

    std::string LoadLogoBitmap() override;
    const std::string* GetTextResource(int index) override;

    int GetSocketOrder() override { return Read().settings.socketOrder; }
    int GetKYSEncrypt() override { return Read().settings.kysEncrypt; }
    std::string GetKYSEncryptMethod() override { return Read().settings.kysEncryptMethod; }
    int GetStockOrderExpireTime() override { return Read().settings.stockOrderExpireTime; }
    int GetFutureOrderExpireTime() override { return Read().settings.futureOrderExpireTime; }
    std::string GetResString2002() override { return "4"; }
    std::string GetResString2003() override { return "200"; }

private:
    // What one call works with, whatever others set meanwhile.
    struct State {
        TSSettings settings;
        DUDClientInfo client;
        std::shared_ptr<DUDTransport> transport; // null before Init and after Release
        std::shared_ptr<const DUDCrypto> crypto;
    };
    using Build = std::function<void(DUDRequest& request, DUDCall& call, const DUDSender& sender)>;

    State Read();
    CTime GetServerTime() const { return CTime(clock_().GetTime() - clockOffset_); }
    Outcome Run(int group, int subCommand, bool isMulti, const std::vector<DUDAccountRecord>& accounts,
                const CString& endpoint, const Build& build, std::string& result, DUDItemList* items);
    Outcome Prepare(int group, int subCommand, const std::vector<DUDAccountRecord>& accounts, const Build& build,
                    TSSocketRequest& prepared, std::string& result, DUDItemList* items);
    DUDSender MakeSender(const State& state, int passwordLevel) const;
    void SendAll(const State& state, int group, std::vector<DUDRequest>& requests, DUDCall& call);
    void RecordTradeSuccess(int group);

    const Clock clock_;
    std::mutex lock_;
    State state_;
    std::map<int, CTime> lastTrade_; // by slot
    CTime nextReset_[2];             // securities, futures
    bool isBig5_ = true;
    std::atomic<int> marketFlags_ = 0;
    std::atomic<int> clockOffset_ = 0;
    std::atomic<ILmLotSize*> lots_ = nullptr;
};
