// A trading service that can be used: its configuration, its plug-in, its state and the accounts of its customer.
// From any thread.
#pragma once

#include "LmProxy2/TSConfig.h"

#include <mutex>

class DUDObject;

enum class TradeState {
    Disconnected = 0,
    Connected = 1, // the server has accepted a login
    Ready = 2,     // and the program has done all that follows it
};

enum class AccountKind { None = -1, Any = 0, Securities = 1, Futures = 2, HongKong = 3 };

struct AccInfo {
    AccountKind kind = AccountKind::None;
    CString tradeID; // names the account
    CString secondID;
    CString displayName;
    CString userID;   // of whom it belongs to
    CString password; // never logged

    // Where its reports are pushed; without an id they are not.
    CString messageServer;
    int messagePort = 0;
    CString messageID;
    CString messageKey; // never logged; empty: the trade id serves
    CString messageText;
};

class ITSObject
{
public:
    ITSObject(ITSConfig config, DUDObject& plugin) : config_(std::move(config)), plugin_(plugin) {}

    const ITSConfig& GetConfig() const { return config_; }
    DUDObject& GetPlugin() const { return plugin_; } // after LmFini it refuses every request

    TradeState GetState() const;
    void SetState(TradeState state);

    std::vector<AccInfo> GetAccounts() const; // in the order in which they came
    void AddAccount(AccInfo account);         // in place of one of the same kind and id
    void ResetAccounts();

private:
    const ITSConfig config_;
    DUDObject& plugin_;

    mutable std::mutex gate_; // guards what follows
    TradeState state_ = TradeState::Disconnected;
    std::vector<AccInfo> accounts_;
};
