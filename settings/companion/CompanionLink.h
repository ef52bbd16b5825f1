// The link to the companion application, which shows other markets: it is told what to open, and may offer an order.
// Both are programs of the same user on this machine.
#pragma once

#include "core/Instance.h"
#include "program/ProgramPart.h"

struct CompanionOffer {
    CString symbol;
    bool isBuy = true;
    double price = 0; // 0: the market's
};
// "quote2trade?2330.TW,B,610.5"; none for anything else.
std::optional<CompanionOffer> ReadCompanionOffer(const CString& command);

class CZelkUSNamedPipeMgr : public CProgramPart
{
public:
    explicit CZelkUSNamedPipeMgr(CFrameMgr& manager);

    // "ky.ini" names the companion. Without it nothing of it is offered anywhere.
    static bool IsConfigured();

    // Each is false at once when it does not run.
    bool ExecTick(const CString& symbol) { return !symbol.empty() && Tell("exectick", symbol); }
    bool Execk(const CString& symbol) { return !symbol.empty() && Tell("execk", symbol); }
    bool OpenPage(const CString& key) { return Tell("openpage", key); }
    bool SetTradeLoggedIn(bool isLoggedIn) { return Tell("tradelogin", isLoggedIn ? "1" : "0"); }
    bool closezelkus() { return Tell("close", {}); }

    void OnProgramStart() override;
    void OnProgramEnd() override;
    void OnConnectionState(ConnectState state) override;

private:
    static bool Tell(const CString& command, const CString& value);
    void OnCommand(CString command);
    bool QuoteToTrade(const CompanionOffer& offer);

    CFrameMgr& manager_;
    CSingleInstance listener_;
};
