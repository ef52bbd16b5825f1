// Through here every window learns what changes: market data, logins, lists and titles. What all windows share lives
// here too, and is up to date before the first of them is told.
#pragma once

#include "KYSProxy/KYSTypes.h"
#include "RvProxy/Notify.h"
#include "kySymbol/StockService.h"
#include "kySymbol/SymbolList.h"
#include "kyTitle/Title.h"
#include "kyUtil/NotifyWndList.h"
#include "services/Manager.h"
#include "symbols/SalesRights.h"
#include "symbols/StockList.h"

class CMgrKys;
class CMgrNelm;
class CMgrRv;
class CMsgSymbol;
struct NelmAnswer;
enum class MsgKind;

class CStockMgr : public CServiceMgr, public IStockService
{
public:
    CStockMgr(CMgrKys& login, CMgrRv& data, CMgrMsg& messages, CMgrNelm& verification);
    ~CStockMgr() override;

    bool InitPos(IFront& front) override;
    void TermPre() override;

    // They also get WM_MSGNEWS, WM_MSGREPORT and WM_NELMNEWS.
    bool AddNotifyWnd(HWND window) override { return windows_.Add(window); }
    bool RemoveNotifyWnd(HWND window) override { return windows_.Remove(window); }

    bool LookUpSymbolGetValue(int field, const CString& symbol, const CString& exchange, long& value) override;
    bool LookUpSymbolGetInt(int field, const CString& symbol, const CString& exchange, int& value) override;
    bool LookUpSymbolGetString(int field, const CString& symbol, const CString& exchange, CString& text) override;
    bool IsSymbolExchAuthorized(const CString& symbol, int& authorized) override;
    bool CreateStockKey(const CString& symbol, std::shared_ptr<CStockKey>& key) override;
    CString HandleDefaultExchangeSymbol(const CString& symbol) override;

    CKYSymbolListMgr* GetSymbolListMgr() override { return &lists_; }
    CSymbolTableMgr* GetSymbolTableMgr() override { return &lists_.GetSymbolTableMgr(); }
    CKYTitleMgr* GetTitleMgr() override { return &titles_; }

    bool ResolveListID(CListID& list) override;
    bool SetDefaultListID(CListID& list) override;
    bool SetFirstGroupID(CListID& list) override;

    // A list that is gone gives way to the first group, and the id is changed to it. Null: there is no group either.
    // What an account holds is not known before the trading login: such a list is empty, unless it is required.
    std::shared_ptr<CStockList> CreateList(CListID& list, ListNeed need = ListNeed::Optional);
    // Of this list, else of the default list, else the market's index. The id is changed as by CreateList.
    CString GetFirstSymbolOfList(CListID* list = nullptr);
    std::shared_ptr<CStockList> GetRelatedSymbolList(const CString& symbol, Relation relation);

    bool HasTitle(const CString& title) override { return titles_.GetTitle(title) != nullptr; }
    bool GetDefaultTitleID(CString& title) override;

    void SetupLibraries(); // with what now stands in the customer's data folder
    // Of a file in the customer's data folder; the name says what is in it.
    void TellFileTrouble(FileTrouble trouble, TextId name);
    void TellFileTroubles(); // of all files that were read by those who can't tell him

    CSalesRights& GetSalesRights() { return sales_; }
    // Of a source of orders, as the login names it; none when it does not.
    enum class TradeKind { Stock, Future };
    std::optional<CString> GetTradeName(TradeKind kind, const CString& id) const;

private:
    int OnRvDataNotify(const RvNotify& notify);
    void OnKysNotify(const KYSNotify& notify);
    void OnMsgNotify(MsgKind kind, const CMsgSymbol& subscription);
    void OnMsgEvent(CString text);
    void OnNelmNotify(const NelmAnswer& answer);
    void OnLogin();
    void OnLogout();
    void OnKysEvent(ProgramEvent event);
    void LoadTradeInfo();
    template <class R, class... A>
    void SendNotifyWndMsg(const message::Call<R, A...>& call);

    CMgrKys& login_;
    CMgrRv& data_;
    CMgrMsg& messages_;
    CMgrNelm& verification_;
    CNotifyWndList windows_;
    CKYSymbolListMgr lists_;
    CKYTitleMgr titles_;
    CSalesRights sales_{messages_};
    std::map<std::pair<TradeKind, CString>, CString> tradeNames_;
    std::set<CString> toldTroubles_;
};

// Null before the program has one, and after its end.
CStockMgr* GetStockMgr();
