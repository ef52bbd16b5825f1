#include "LmProxy2/TSObject.h"

TradeState ITSObject::GetState() const
{
    const std::scoped_lock guard(gate_);
    return state_;
}

void ITSObject::SetState(TradeState state)
{
    const std::scoped_lock guard(gate_);
    state_ = state;
}

std::vector<AccInfo> ITSObject::GetAccounts() const
{
    const std::scoped_lock guard(gate_);
    return accounts_;
}

void ITSObject::AddAccount(AccInfo account)
{
    const std::scoped_lock guard(gate_);
    const auto known = std::ranges::find_if(accounts_, [&account](const AccInfo& other) {
        return other.kind == account.kind && other.tradeID == account.tradeID;
    });
    if (known != accounts_.end()) *known = std::move(account);
    else accounts_.push_back(std::move(account));
}

void ITSObject::ResetAccounts()
{
    const std::scoped_lock guard(gate_);
    accounts_.clear();
}
