// The link to the companion application, which shows other markets: it is told what to open and what the customer
// holds, and may offer an order. Both are programs of the same user on this machine.
#pragma once

#include "core/Instance.h"
#include "program/ProgramPart.h"
#include "settings/companion/CompanionDownloadDlg.h"
#include "ui/Timer.h"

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
    // Of this exchange the customer gets finished days alone, there as here.
    static bool CheckEOD(int exchange);

    // Each is false at once when it does not run.
    bool ExecTick(const CString& symbol) { return !symbol.empty() && Tell("exectick", symbol); }
    bool Execk(const CString& symbol) { return !symbol.empty() && Tell("execk", symbol); }
    bool OpenPage(const CString& key) { return Tell("openpage", key); }
    bool SetTradeLoggedIn(bool isLoggedIn) { return Tell("tradelogin", isLoggedIn ? "1" : "0"); }
    bool SyncSymbolList(int type, const CString& id, const CString& name, const CString& symbols);
    bool closezelkus() { return Tell("close", {}); }

    void OnProgramStart() override;
    void OnProgramEnd() override;
    void OnConnectionState(ConnectState state) override;

private:
    static bool Tell(const CString& command, const CString& value);
    void OnCommand(CString command);
    bool QuoteToTrade(const CompanionOffer& offer);
    void OnKysNews(const KYSNotify& notify);
    void OfferSilentDownload();

    CFrameMgr& manager_;
    CSingleInstance listener_;
    CCompanionDownloadDlg download_;
    CTimer question_{this, &CZelkUSNamedPipeMgr::OfferSilentDownload}; // while it is due
    bool hasAsked_ = false;
};
