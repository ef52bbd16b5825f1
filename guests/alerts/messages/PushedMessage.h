// What the server pushes about alerts and the customer's lists, by the kind of the message.
#pragma once

#include "ZelkSymbolAlertData/AlertItem.h"

#include <variant>

// He has changed a file of his on another device.
struct CloudUserDataItem {
    CString AppID;
    CString UserID;
    CString FileType;
    CString LastUpdate;
};

namespace StrategyStoreData
{
enum class ZSMsgType : int { Alert = 1, Sensors = 3 }; // other numbers mean nothing here
}
namespace CZSMarketData
{
enum class ZSMarketType : int { Refresh = 1 };
}

class CPushMessage
{
public:
    using StrategyMessage = std::pair<StrategyStoreData::ZSMsgType, SymbolAlert>; // an alert only with that type
    using Data =
        std::variant<int, std::shared_ptr<const CloudUserDataItem>, StrategyMessage, CZSMarketData::ZSMarketType>;

    explicit CPushMessage(CString text) : text_(std::move(text)) {}
    virtual ~CPushMessage() = default;
    virtual Data GetData() const { return 0; }

protected:
    const CString& GetText() const { return text_; }

private:
    const CString text_;
};

class CUserMsgMessage : public CPushMessage
{
public:
    using CPushMessage::CPushMessage;
    Data GetData() const override;
};

class CZSMsgMessage : public CPushMessage
{
public:
    using CPushMessage::CPushMessage;
    Data GetData() const override;
};

class CZSMarketMsgMessage : public CPushMessage
{
public:
    using CPushMessage::CPushMessage;
    Data GetData() const override;
};

std::shared_ptr<CPushMessage> CreatePushedMessage(const CString& text, int type);
