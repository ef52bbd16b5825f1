/*
 * Keeps symbol lists, titles, the symbol table and stored parameters in step with logins and with
 * notices from the market data and the program, then passes each notice on to the registered
 * windows. Both notice handlers update the shared state first and broadcast last, so a window that
 * asks during a notice meets the new state. A login chooses the customer's folders before it loads
 * anything from them. Symbol look-ups are handed to the symbol table, while list ids that no
 * longer lead anywhere are exchanged for ones that do.
 */
#include "symbols/StockMgr.h"

#include "KYLog/KYLog.h"
#include "KYSProxy/KYSProxy.h"
#include "base/LoginInfo.h"
#include "base/SysParam.h"
#include "base/UserFolders.h"
#include "kyRcFile/RcFile.h"
#include "kyStock/StockKey.h"
#include "kyUnData/UnData.h"
#include "model/PageNumbers.h"
#include "model/PaneDescriptor.h"
#include "services/LoginService.h"
#include "services/MgrRv.h"

namespace
{
// Set by the constructor and cleared by the destructor, so GetStockMgr gives null outside that
// span and callers have to test it.
CStockMgr* stockManager = nullptr;

// Customers who keep their settings apart: from now on all folders are this one's, and so are the parameters.
void UseOwnFolders()
{
    CString user;
    // The full id from the login has precedence; the user name serves when that is missing or
    // empty.
    if (!KYSGetLoginInfo(LoginValue::FullUserID, user) || user.empty()) user = GetLoginInfo().userName;
    SetUserFolderName(user);
    CSysParam& parameters = GetSysParam();
    // A folder without parameters gives the defaults, so that those of the customer before do not
    // stay in force.
    if (!parameters.LoadFromFolder(GetUserDataFolder())) parameters.SetDefaults();
    // Set last, because loading or resetting may replace the value. OnLogin reads it at the next
    // login.
    parameters.savesByAccount = true;
}

void BuildUserFolders()
{
    // One folder that fails is logged, and the others are still tried.
    for (const CString& folder : {GetUserPageFolder(),
                                  GetUserLayoutFolder(),
                                  GetUserFavoriteFolder(),
                                  GetUserRecentFolder(),
                                  GetUserDataFolder()})
        if (!gfnBuildFolders(folder)) MainLog.Error("The folder %s can't be made", folder);
}
} // namespace

CStockMgr* GetStockMgr() { return stockManager; }

CStockMgr::CStockMgr(CLoginService& login, CMgrRv& data) : CServiceMgr("StockMgr"), login_(login), data_(data)
{
    stockManager = this;
    On(WM_RVNOTIFY, &CStockMgr::OnRvDataNotify);
    On(WM_KYSNEWS, &CStockMgr::OnKysNotify);
}

CStockMgr::~CStockMgr() { stockManager = nullptr; }

// Before the first login there are the lists and titles that come with the program, or those of all customers.
bool CStockMgr::InitPos(CWnd& frameManager)
{
    if (!CServiceMgr::InitPos(frameManager)) return false;
    // The libraries are loaded before notices are asked for, so that the first notice finds them
    // filled.
    SetupLibraries();
    login_.AddNotifyWnd(GetSafeHwnd());
    data_.AddNotifyWnd(GetSafeHwnd());
    return true;
}

// Nobody is told anything any more.
void CStockMgr::TermPre()
{
    // Stored before the window goes. A failure is logged and does not stop the shutdown.
    if (!lists_.SaveSymbolList()) MainLog.Error("The last changes of watch lists can't be stored");
    DestroyWindow();
}

// Runs at the start and again at each login. It reads from whatever the user data folder is at
// that moment, so the folder and the parameters must be settled before the call.
void CStockMgr::SetupLibraries()
{
    const CString folder = GetUserDataFolder();
    kyRCSetPath(folder);
    lists_.Init(folder);
    titles_.Init(folder);
    lists_.SetUserDefaultExch(GetSysParam().exchangeOrder);
    GetPageNumbers().LoadFromFolder(folder);
    LoadDefaultModes();
}

// --- What changes

template <class R, class... A>
void CStockMgr::SendNotifyWndMsg(const message::Call<R, A...>& call)
{
    // Milliseconds for one round through all windows: 200 is still accepted, 201 is logged.
    constexpr int kSlow = 200;
    const std::int64_t start = GetTickCount();
    windows_.Send(call);
    const std::int64_t elapsed = GetTickCount() - start;
    if (elapsed > kSlow) MainLog.Info("All windows took %d ms for message %d", elapsed, call.number);
}

int CStockMgr::OnRvDataNotify(const RvNotify& notify)
{
    // Changes of exchanges, their symbols or the directory rebuild the whole table; group changes
    // refresh only the groups. Other codes need nothing here and are just passed on.
    switch (notify.code) {
    case RvCode::ExchChange:
    case RvCode::ExchSymbolChange:
    case RvCode::DirectoryChange: GetSymbolTableMgr()->RebuildSymbolTable(); break;
    case RvCode::GroupTypeChange:
    case RvCode::GroupChange: lists_.UpdateGroups(); break;
    default: break;
    }
    SendNotifyWndMsg(WM_RVNOTIFY(notify));
    return 1;
}

void CStockMgr::OnKysNotify(const KYSNotify& notify)
{
    // The notice holds one kind at a time, so at most one branch runs. A login status other than
    // Accepted takes back the extra lists that OnLogin added.
    if (const auto* const status = std::get_if<LoginStatus>(&notify)) {
        if (*status == LoginStatus::Accepted) OnLogin();
        else lists_.RemoveExtraKYInfo();
    } else if (const auto* const command = std::get_if<KYSCommand>(&notify)) {
        OnKysEvent(command->event);
    } else if (const auto* const service = std::get_if<TradingServiceState>(&notify)) {
        lists_.UpdateTSLogin(service->service);
    } else if (const auto* const holdings = std::get_if<HoldingsChange>(&notify)) {
        // Changed holdings take the same path as a changed trading login, for the service that
        // they belong to.
        lists_.UpdateTSLogin(holdings->service);
    }
    SendNotifyWndMsg(WM_KYSNEWS(notify));
}

void CStockMgr::OnLogin()
{
    const bool isInOwnFolders = !GetUserFolderName().empty(); // of the customer before, which this one must leave
    // Once a customer has had own folders, the folder name stays set. The next one then gets own
    // folders too, even if the parameters do not ask for it, and never writes into those of the
    // customer before.
    if (GetSysParam().savesByAccount || isInOwnFolders) UseOwnFolders();
    BuildUserFolders();
    SetupLibraries();
    GetSymbolTableMgr()->InitAuthorizedExch();
    CString features;
    KYSGetUserExtraValue("Features", features);
    lists_.AddExtraKYInfo(features);
}

// Whoever changed something has stored and announced it. To read it again is no news.
void CStockMgr::OnKysEvent(ProgramEvent event)
{
    switch (event) {
    case ProgramEvent::SymbolListsChanged:
    case ProgramEvent::SymbolListCountChanged: return lists_.UpdateKYSymbolList();
    case ProgramEvent::TitlesChanged: return titles_.Update();
    case ProgramEvent::SystemParametersChanged:
        // The parameters are read again first, since the exchange order in the next line comes
        // from them.
        GetSysParam().Reload();
        return lists_.SetUserDefaultExch(GetSysParam().exchangeOrder);
    case ProgramEvent::PageNumbersChanged: GetPageNumbers().LoadFromFolder(GetUserDataFolder()); return;
    case ProgramEvent::PaneDefaultsChanged: return LoadDefaultModes();
    case ProgramEvent::InitStateChanged:
        // States before the end of the initialization are passed over.
        if (KYSGetAppInitState() == AppInitState::Done) lists_.ReLoadDefaultExch();
        return;
    default: return;
    }
}

// --- Symbols

bool CStockMgr::LookUpSymbolGetValue(int field, const CString& symbol, const CString& exchange, long& value)
{
    return GetSymbolTableMgr()->LookUpSymbolGetValue(field, symbol, exchange, value);
}

bool CStockMgr::LookUpSymbolGetInt(int field, const CString& symbol, const CString& exchange, int& value)
{
    return GetSymbolTableMgr()->LookUpSymbolGetInt(field, symbol, exchange, value);
}

bool CStockMgr::LookUpSymbolGetString(int field, const CString& symbol, const CString& exchange, CString& text)
{
    return GetSymbolTableMgr()->LookUpSymbolGetString(field, symbol, exchange, text);
}

// The result says whether the symbol is known, not whether it is permitted. For an unknown symbol
// authorized becomes 0, so it is written in either case.
bool CStockMgr::IsSymbolExchAuthorized(const CString& symbol, int& authorized)
{
    CString exchange;
    const bool isKnown = LookUpSymbolGetString(symbolfield::Exchange, symbol, {}, exchange);
    authorized = isKnown && GetSymbolTableMgr()->IsAuthorizedExch(exchange);
    return isKnown;
}

bool CStockMgr::CreateStockKey(const CString& symbol, std::shared_ptr<CStockKey>& key)
{
    const auto created = std::make_shared<CTAStockKey>();
    if (!created->Setup(symbol)) return false;
    // Handed over only after the setup has worked; on failure the caller's key stays as it was.
    key = created;
    return true;
}

CString CStockMgr::HandleDefaultExchangeSymbol(const CString& symbol)
{
    return GetSymbolTableMgr()->HandleDefaultExchangeSymbol(symbol);
}

// --- Lists

bool CStockMgr::ResolveListID(CListID& list)
{
    switch (list.GetType()) {
    case kListSymbols: return true;
    case kListHoldings: { // before the trading login there is none yet
        KYSymbolListInfo first;
        // A holdings list that is gone gives way to the first one there is. If there is none, the
        // old id stays and the answer is still true.
        const bool isGone = !lists_.CheckValidSymbolList(list.GetID(), kListHoldings);
        if (isGone && lists_.GetKYSymbolListInfo(0, first, kListHoldings)) list.SetData(kListHoldings, first.id);
        return true;
    }
    case kListDefault: return lists_.GetDefaultListIdx() >= 0 || SetFirstGroupID(list);
    case kListUser:
        // The first success ends the chain: a valid list stays as it is, then the default list is
        // tried, then the first system group with symbols.
        return lists_.CheckValidSymbolList(list.GetID(), kListUser) || SetDefaultListID(list) || SetFirstGroupID(list);
    default: return false;
    }
}

bool CStockMgr::SetDefaultListID(CListID& list)
{
    KYSymbolListInfo info;
    // Nothing is written on failure, so ResolveListID can go on to the next choice.
    if (!lists_.GetKYSymbolListInfo(lists_.GetDefaultListIdx(), info, kListUser)) return false;
    list.SetData(kListUser, info.id);
    return true;
}

bool CStockMgr::SetFirstGroupID(CListID& list)
{
    constexpr int kSystemGroups = 1;
    GroupInfo group;
    // Walks two levels, each until no group is left at the index.
    for (int top = 0; lists_.GetGroupInfo(kSystemGroups, {}, top, group); ++top) {
        const HKYGROUP parent{kSystemGroups, group.key};
        GroupInfo below;
        for (int index = 0; lists_.GetGroupInfo(kSystemGroups, parent, index, below); ++index) {
            // The id is the path of both keys: "CHIP" below "TOP" gives "TOP,CHIP". Groups without
            // symbols are passed over, so the list chosen here has something to show.
            const CString id = group.key + "," + below.key;
            if (lists_.GetGroupSymbols({kSystemGroups, id}).empty()) continue;
            list.SetData(kListGroup, id);
            return true;
        }
    }
    return false;
}

bool CStockMgr::GetDefaultTitleID(CString& title)
{
    // The title is overwritten even when the answer is false; it is empty then.
    title = titles_.GetDefault().GetID();
    return !title.empty();
}
