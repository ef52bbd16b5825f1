// A trading service that can be used: its configuration, its plug-in, its state and the accounts of its customer.
// From any thread.
#pragma once

#include "LmProxy2/TSConfig.h"
#include "LmProxy2/TradeCodes.h"

#include <mutex>

class DUDObject;

enum class TradeState {
    Disconnected = 0,
    Connected = 1, // the server has accepted a login
    Ready = 2,     // and the program has done all that follows it
};

struct AccInfo {
    AccountKind kind = AccountKind::None;
    CString tradeID;  // names the account
    CString secondID; // its branch
    CString displayName;
    CString userID;   // of whom it belongs to
    CString password; // never logged

    // Where its reports are pushed; without an id they are not.
    CString messageServer;
    int messagePort = 0;
    CString messageID;
    CString messageKey; // never logged; empty: the trade id serves
    CString messageText;
    CString messageServerName;

    CString thirdText;
    CString fourthText; // its name in notices
    int number = 0;
    CString message; // why it can't be used
    bool mustChangePassword = false;
    bool remindsOfPassword = false;
    bool isSynchronised = true;
    bool showsBanner = false;
    bool needsAgreement = false;
    bool hasOrderAmount = false;
    double orderAmount = 0;

    // What it is allowed.
    int credit = 0; // not 0: margin purchases and short sales
    bool hasCreditData = false;
    int state = 0;
    std::vector<int> rights;
    bool hasQuota = false;
    bool mayChangeVolume = true;
    bool isMultiAccount = false;
};

// How the requests of an account are signed.
struct CAInfo {
    AccountKind kind = AccountKind::None;
    CString tradeID;
    int type = 0; // the signatures of 0 and 1 can be checked by the server on request
    bool isRequired = false;
    bool isUnchecked = false;
    CString plugin;
    CString parameter;
    CString signer;
    CString signerKey; // never logged; empty: the account's password opens the key
    CString message;   // HTML
    CString initialSignString;
    CString tag;
    int number = 0;
    int endDate = 0;
    int warningDate = 0;

    bool MustSign() const { return isRequired && !isUnchecked; }
    CString GetSpec() const { return Format("%s|%d", tag, number); }
};

class ITSObject : public std::enable_shared_from_this<ITSObject>
{
public:
    ITSObject(ITSConfig config, DUDObject& plugin) : config_(std::move(config)), plugin_(plugin) {}

    const ITSConfig& GetConfig() const { return config_; }
    DUDObject& GetPlugin() const { return plugin_; } // after LmFini it refuses every request

    TradeState GetState() const;
    void SetState(TradeState state);
    int GetSession() const; // another number after each logout

    std::vector<AccInfo> GetAccounts() const; // in the order in which they came
    std::optional<AccInfo> FindAccount(AccountKind kind, const CString& tradeID) const;
    void AddAccount(AccInfo account); // in place of one of the same kind and id
    void ResetAccounts();             // with their certificate records

    void AddCAInfo(CAInfo record); // in place of the account's earlier one
    std::optional<CAInfo> GetCAInfo(AccountKind kind, const CString& tradeID) const;

private:
    const ITSConfig config_;
    DUDObject& plugin_;

    mutable std::mutex gate_; // guards what follows
    TradeState state_ = TradeState::Disconnected;
    int session_ = 0;
    std::vector<AccInfo> accounts_;
    std::vector<CAInfo> certificates_;
};
