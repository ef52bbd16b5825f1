// The pushed reports of one account, as the windows were last told of them.
#pragma once

#include "LmProxy2/Messages.h"
#include "LmProxy2/TSObject.h"

struct MsgTopic {
    CString id;
    CString key;
    friend auto operator<=>(const MsgTopic&, const MsgTopic&) = default;
};

// Whose reports they are. Those of the message bus have no service.
struct MsgOwner {
    CString service;
    AccountKind accountKind = AccountKind::None;
    CString tradeID;
    CString displayName;
};

class CMsgSymbol
{
public:
    CMsgSymbol(MsgTopic topic, MsgOwner owner) : topic_(std::move(topic)), owner_(std::move(owner)) {}

    const MsgTopic& GetTopic() const { return topic_; }
    const MsgOwner& GetOwner() const { return owner_; }

    // Their bytes, in the region's code page: columns are cut first, then converted.
    const std::vector<CString>& GetRows() const { return rows_; }
    // The rows of the last update, from 0, and whether one of them took the place of another text.
    int GetUpdateStart() const { return updateStart_; }
    int GetUpdateCount() const { return updateCount_; }
    bool IsChangedRow(int row) const;

    // From the library, where rows count from 1. False, and nothing changes, when it does not have them all.
    bool UpdateData(int first, int count);
    void ResetData();
    void MarkAllChanged();

    CString instance;                   // with MsgKind::Instance and Dynamic
    MsgStatus status = MsgStatus::None; // with MsgKind::Status and Connections

private:
    MsgTopic topic_;
    MsgOwner owner_;
    std::vector<CString> rows_;
    std::vector<int> changed_;
    int updateStart_ = 0;
    int updateCount_ = 0;
};

// What concerns a connection comes with a subscription that has only its id, and no rows.
inline constexpr Message<void(MsgKind kind, const CMsgSymbol& subscription)> WM_MSGNEWS{0x478};
