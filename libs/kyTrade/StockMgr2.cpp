/*
 * Keeps the pool of quoted symbols and passes news from the market and the trading side on to the
 * windows that listen. Init creates a hidden child window, makes this object the one that StockMgr
 * returns, and signs up with the stock service; Fini undoes this. Between them, market news first
 * updates the pool and then goes to the windows. AddPoolStockKey and DelPoolStockKey are called in
 * pairs, and counts_ keeps how often a symbol is held.
 */
#include "kyTrade/StockMgr2.h"

#include "RvProxy/DataSets.h"
#include "kySymbol/StockService.h"
#include "kyTrade/OrderUtil.h"
#include "kyTrade/TradeMessages.h"

#include <cmath>

namespace
{
CStockMgr2* stockManager = nullptr;
} // namespace

// Null before Init has succeeded and after Fini.
CStockMgr2* StockMgr() { return stockManager; }

CStockMgr2::CStockMgr2()
{
    On(WM_RVNOTIFY, &CStockMgr2::OnRvNotify);
    On(WM_KYSNEWS, &CStockMgr2::OnKysNotify);
    On(WM_LMNEWS, &CStockMgr2::OnTradeNotify);
    On(WM_REFRESHQUERY, &CStockMgr2::OnRefreshQuery);
}

CStockMgr2::~CStockMgr2() { Fini(); }

bool CStockMgr2::Init(CWnd& parent, IStockService& stocks)
{
    if (!Create({.parent = &parent, .style = WS_CHILD})) return false;
    stockManager = this;
    stocks_ = &stocks;
    stocks.AddNotifyWnd(GetSafeHwnd());
    return true;
}

void CStockMgr2::Fini()
{
    // Makes a second call harmless, such as the destructor's after an explicit one, and one after
    // a failed Init, when stocks_ was not set.
    if (stockManager != this) return;
    stockManager = nullptr;
    // Needs the window's handle, so the window is destroyed last.
    stocks_->RemoveNotifyWnd(GetSafeHwnd());
    pool_.ClearPoolStockKey();
    counts_.clear();
    DestroyWindow();
}

// Symbols come by the hundred, and are told of once. The terms of contracts, without which no gain can be reckoned, are
// asked for with the first: behind the histories of a page they would come late.
int CStockMgr2::OnRvNotify(const RvNotify& notify)
{
    constexpr int kCalm = 50;
    if (notify.ConcernsSymbols()) CStockKey::GetInfoData(infoset::Contracts);
    if (notify.ConcernsSymbols() && notify.GetExchange() == kExchTF) {
        arrOption.Invalidate();
        arrFutures.Invalidate();
        series_.StartOnce(kCalm);
    }
    // The pool comes before the windows, so that one which reads a quote on this news finds the
    // new one.
    pool_.DoRvSDataNotify(notify);
    windows_.Send(WM_RVNOTIFY(notify));
    return 1;
}

void CStockMgr2::OnKysNotify(const KYSNotify& notify) { windows_.Send(WM_KYSNEWS(notify)); }
void CStockMgr2::OnTradeNotify(const LmTradeNotify& notify) { windows_.Send(WM_LMNEWS(notify)); }
void CStockMgr2::OnRefreshQuery(HWND sender, AccountKind market) { windows_.Send(WM_REFRESHQUERY(sender, market)); }
void CStockMgr2::TellSeries() { windows_.Send(WM_SERIESRELOADED()); }

bool CStockMgr2::AddPoolStockKey(const CString& symbol)
{
    if (!pool_.AddPoolStockKey(symbol)) return false;
    // Counted only once the pool has accepted the symbol. Each success needs one DelPoolStockKey.
    ++counts_[symbol];
    pool_.GetPoolStockKey(symbol)->UpdateQuote();
    return true;
}

void CStockMgr2::DelPoolStockKey(const CString& symbol)
{
    // A call too many stops here and does not reach the pool. Entries are erased at 0, so a symbol
    // in counts_ is held at least once.
    if (!counts_.contains(symbol)) return;
    if (--counts_[symbol] == 0) counts_.erase(symbol);
    pool_.DelPoolStockKey(symbol);
}

int CStockMgr2::GetStockKeyRefCount(const CString& symbol) const
{
    return counts_.contains(symbol) ? counts_.at(symbol) : 0;
}

double CStockMgr2::GetPriceNow(const CString& symbol, CString* text)
{
    // Works on a key of its own, so the symbol need not have been added to the pool. The text is
    // what the field shows, while the number is 0 without a usable price.
    CStockKey key;
    key.SetupCopy(symbol);
    if (text) key.GetFieldString(field::Price, *text);
    return COrderUtil::GetPrice(key, field::Price);
}

int CStockMgr2::GetDecimalBase(const CString& symbol)
{
    // Rounded, because a power that came out a hair below 100 would be cut to 99.
    return static_cast<int>(std::lround(std::pow(10, CStaticKey(symbol).GetDecimalPt())));
}

// 0 until the market has told the terms of its contracts: 1 would make a gain far too small.
double CStockMgr2::GetMoneyPerPoint(const CString& symbol)
{
    CString product;
    CStaticKey(symbol).GetFieldString(field::ProductCode, product);
    const CStockKey::Table table = CStockKey::GetInfoData(infoset::Contracts);
    if (table->IsEmpty()) return 0;
    const DataRow* const row = CStockKey::FindInfoRow(*table, product);
    // The third text of the row holds the value. A product that is not listed, or whose row is too
    // short, counts 1 per point.
    return row && row->texts.size() > 2 ? ToDouble(row->texts[2]) : 1;
}
