// Through here trading windows learn what changes, and share the keys of the symbols that they trade.
#pragma once

#include "KYSProxy/KYSTypes.h"
#include "LmProxy2/TradeNotify.h"
#include "kyStock/StockkeyPool.h"
#include "kyTrade/FutOptSymbols.h"
#include "kyUtil/NotifyWndList.h"
#include "ui/Timer.h"
#include "ui/Wnd.h"

class IStockService;

class CStockMgr2 : public CWnd
{
public:
    CStockMgr2();
    ~CStockMgr2() override;

    bool Init(CWnd& parent, IStockService& stocks); // which must outlive Fini
    void Fini();
    IStockService& GetStockService() const { return *stocks_; }

    // They get WM_RVNOTIFY, after the keys here have; and WM_KYSNEWS, WM_LMNEWS, WM_REFRESHQUERY, WM_SERIESRELOADED.
    bool AddNotifyWnd(HWND window) { return windows_.Add(window); }
    bool RemoveNotifyWnd(HWND window) { return windows_.Remove(window); }

    // Counted, and with its quote. One release too many does no harm.
    bool AddPoolStockKey(const CString& symbol); // false: unknown
    void DelPoolStockKey(const CString& symbol);
    int GetStockKeyRefCount(const CString& symbol) const;
    CTAStockKey* GetPoolStockKey(const CString& symbol) const { return pool_.GetPoolStockKey(symbol); } // or null

    // From any thread, of a symbol that somebody shows.
    static double GetPriceNow(const CString& symbol, CString* text = nullptr); // 0 and "--" without one
    static int GetDecimalBase(const CString& symbol);                          // 100 for two decimals
    static double GetMoneyPerPoint(const CString& symbol); // of a contract; 1 for all else. On the windows' thread

    CFutOptSymbolArray arrOption{kTypeOption};
    CFutOptSymbolArray arrFutures{kTypeFuture};

private:
    int OnRvNotify(const RvNotify& notify);
    void OnKysNotify(const KYSNotify& notify);
    void OnTradeNotify(const LmTradeNotify& notify);
    void OnRefreshQuery(HWND sender, AccountKind market);
    void TellSeries();

    IStockService* stocks_ = nullptr;
    CNotifyWndList windows_;
    CStockkeyPoolMgr pool_;
    std::map<CString, int> counts_;
    CTimer series_{this, &CStockMgr2::TellSeries};
};

CStockMgr2* StockMgr(); // null before the program has one, and after its end
