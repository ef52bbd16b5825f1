// What a call answers: collected while the replies are read, written as one XML text at its end.
#pragma once

#include "LmProxy2/border/TradePlugin.h"
#include "core/Text.h"
#include "protocol/XmlText.h"

#include <vector>

class DUDResult
{
public:
    enum Code {
        Good = 0,
        FollowUp = 100,
        Unreadable = 8000,
        Broken = 8001,
        NoCommand = 8003,
        Refused = 8200, // by the server, or by what lies between
    };
    enum class Side { Client, Server }; // where a failure arose

    explicit DUDResult(DUDItemList* items) : items_(items) {}

    void Fail(int code, Side side, std::string_view errorCode = {}, std::string_view description = {});
    // The caller runs this request next and gets the answer from it.
    void SetRequest(int group, int subCommand, std::vector<CString> parameters);
    // Forgets what replies brought.
    void Reset();

    void SetServerTime(std::string_view time) { serverTime_ = time; }
    void SetInfo(CString xml) { info_ = std::move(xml); }       // <Info>...</Info>
    void SetSummary(CString xml) { summary_ = std::move(xml); } // <Summary ... />
    void SetSummary(const std::vector<CString>& fields);
    void SetRecords(CString xml) { records_ = std::move(xml); } // <Records>...</Records>
    void AddRecord(const std::vector<CString>& fields);         // where no records text is set
    void AddOrderBlock(CString id, CString market);
    void AddBlockRow(std::vector<CString> fields); // to the last block

    // What the caller wants to know beside the text; null when he gave no list.
    DUDItemList* GetItems() const { return items_; }
    int GetBlockIndex() const { return static_cast<int>(blocks_.size()) - 1; } // of the last order block

    int GetCode() const { return code_; }
    const CString& GetErrorCode() const { return errorCode_; }
    const CString& GetDescription() const { return description_; }
    DUDObject::Outcome GetOutcome() const;

    // The text in the code page that it declares, and the same facts in the caller's list.
    CString Finish();

private:
    struct OrderBlock {
        CString id;
        CString market;
        std::vector<std::vector<CString>> rows;
    };
    CString WriteFollowUp() const;
    CString Write() const;
    CString WriteData() const;

    DUDItemList* items_;
    int code_ = Good;
    CString errorCode_;
    CString description_;
    CString serverTime_;
    Side side_ = Side::Server;
    CString info_;
    CString summary_;
    CString records_;
    std::vector<std::vector<CString>> rows_;
    std::vector<OrderBlock> blocks_;
    std::vector<CString> followUp_;
};
