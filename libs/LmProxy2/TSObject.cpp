#include "LmProxy2/TSObject.h"

namespace
{
template <class Record>
void Put(std::vector<Record>& records, Record record)
{
    const auto known = std::ranges::find_if(records, [&record](const Record& other) {
        return other.kind == record.kind && other.tradeID == record.tradeID;
    });
    if (known != records.end()) *known = std::move(record);
    else records.push_back(std::move(record));
}

// A record for any market serves each.
template <class Record>
std::optional<Record> Find(const std::vector<Record>& records, AccountKind kind, const CString& tradeID)
{
    for (const Record& record : records)
        if (record.tradeID == tradeID && (record.kind == kind || record.kind == AccountKind::Any)) return record;
    return std::nullopt;
}
} // namespace

TradeState ITSObject::GetState() const
{
    const std::scoped_lock guard(gate_);
    return state_;
}

void ITSObject::SetState(TradeState state)
{
    const std::scoped_lock guard(gate_);
    if (state == TradeState::Disconnected && state_ != state) ++session_;
    state_ = state;
}

int ITSObject::GetSession() const
{
    const std::scoped_lock guard(gate_);
    return session_;
}

std::vector<AccInfo> ITSObject::GetAccounts() const
{
    const std::scoped_lock guard(gate_);
    return accounts_;
}

std::optional<AccInfo> ITSObject::FindAccount(AccountKind kind, const CString& tradeID) const
{
    const std::scoped_lock guard(gate_);
    return Find(accounts_, kind, tradeID);
}

void ITSObject::AddAccount(AccInfo account)
{
    const std::scoped_lock guard(gate_);
    Put(accounts_, std::move(account));
}

void ITSObject::ResetAccounts()
{
    const std::scoped_lock guard(gate_);
    accounts_.clear();
    certificates_.clear();
}

void ITSObject::AddCAInfo(CAInfo record)
{
    const std::scoped_lock guard(gate_);
    Put(certificates_, std::move(record));
}

std::optional<CAInfo> ITSObject::GetCAInfo(AccountKind kind, const CString& tradeID) const
{
    const std::scoped_lock guard(gate_);
    return Find(certificates_, kind, tradeID);
}
