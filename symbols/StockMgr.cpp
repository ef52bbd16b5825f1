/*
 * Stands between the services and the windows. What the login, the market data, the messages and
 * the verification announce first updates the lists, titles, parameters and rights kept here, and
 * then goes on to the windows. A login chooses the folders, loads the parameters and then the
 * libraries from them, and last fills in trade names and sales rights. The rest looks up symbols
 * and turns the id of a list that is vague or gone into one that can be shown.
 */
#include "symbols/StockMgr.h"

#include "KYLog/KYLog.h"
#include "KYSProxy/KYSProxy.h"
#include "RvProxy/DataSets.h"
#include "RvProxy/RvProxy.h"
#include "RvProxy/SymbolGroups.h"
#include "base/AppSettings.h"
#include "base/LoginValues.h"
#include "base/SysParam.h"
#include "base/UserFolders.h"
#include "base/WindowSettings.h"
#include "core/Damage.h"
#include "core/File.h"
#include "core/WaitingFiles.h"
#include "core/WritableFolder.h"
#include "kyRcFile/RcFile.h"
#include "kyStock/StockKey.h"
#include "kyUtil/RescuedFiles.h"
#include "model/PageNumbers.h"
#include "model/PaneDescriptor.h"
#include "resources/texts/Frame.h"
#include "resources/texts/Pages.h"
#include "resources/texts/Program.h"
#include "resources/texts/Services.h"
#include "resources/texts/Settings.h"
#include "services/Front.h"
#include "services/MgrKys.h"
#include "services/MgrMsg.h"
#include "services/MgrNelm.h"
#include "services/MgrRv.h"
#include "symbols/SymbolChoices.h"

namespace
{
// Set by the constructor and cleared by the destructor, so GetStockMgr gives null before and after
// the manager's life.
CStockMgr* stockManager = nullptr;

// Files that are read by those who can't tell him, by the beginning of their names.
struct QuietFile {
    std::string_view name;
    TextId what;
    bool isReadInParts = false;
};
constexpr QuietFile kQuietFiles[] = {
    {"SysParam.xml", text::SystemParameters},
    {"PageNo.xml", text::PageNumber},
    {"User.db", text::SettingsFile},
    {"KySysFileSQLite", text::PageSettings, true},
    {"KySysPage", text::PageSettings}, // one of its pages, of which nothing can be read
};

bool HasArrangedPages()
{
    // Any page that is still listed shows that part of the file could be read; TellFileTroubles
    // chooses its words by that.
    std::vector<unsigned> pages;
    kyRcGetRWFileArr(pages);
    return !pages.empty();
}

// Customers who keep their settings apart: from now on all folders are this one's, and so are the parameters.
void UseOwnFolders()
{
    // Must come first: the calls without a customer's name below then mean his own folders and
    // settings.
    SetUserName(GetCustomerName());
    // Shared files are taken over only while he has no folder yet, so a later login does not
    // replace his own. The symbol choices below follow the same rule.
    if (!FolderExists(GetUserDataFolder()) && !TakeSharedFolders())
        MainLog.Error("Some files can't be written to the customer's own folders");
    if (!GetSymbolChoices().Exists()) CopySettings(GetSymbolChoices({}), GetSymbolChoices());
    CSysParam& parameters = GetSysParam();
    if (!parameters.LoadFromFolder(GetUserDataFolder())) parameters.SetDefaults();
    // Set after the loading, which may have brought another value. The next login decides by it
    // which folders to use.
    parameters.savesByAccount = true;
}

void MoveSettings(CSettingsKey from, CSettingsKey to)
{
    if (!from.Exists()) return;
    // Empties the target so that no old values mix with the copied ones. The source is deleted
    // only after a complete copy, so a failure loses nothing of it.
    to.DeleteTree();
    if (CopySettings(from, to)) from.DeleteTree();
}

// False: some files can't be moved, and the next login tries once more.
bool ShareEverythingOf(const CString& customer)
{
    kyRCSetPath({}); // its file moves with the others
    for (const CString& window : GetUserSettings({}).GetKeyNames())
        MoveSettings(GetWindowSettings(ToInt(window), customer), GetWindowSettings(ToInt(window), {}));
    MoveSettings(GetSymbolChoices(customer), GetSymbolChoices({}));
    return ShareFoldersOf(customer);
}

void UseSharedFolders()
{
    SetUserName({});
    const CString customer = GetNextToShare();
    // The name stays stored until everything has moved. As long as it is there, OnLogin comes here
    // again even if no customer's folders are in use.
    if (customer.empty() || ShareEverythingOf(customer)) SetNextToShare({});
    else MainLog.Error("Some files of the customer's own folders can't be moved");
    if (!GetSysParam().LoadFromFolder(GetUserDataFolder())) GetSysParam().SetDefaults();
}

void BuildUserFolders()
{
    for (const CString& folder : {GetUserPageFolder(),
                                  GetUserLayoutFolder(),
                                  GetUserFavoriteFolder(),
                                  GetUserRecentPath(),
                                  GetUserDataFolder()})
        if (!CreateDirectory(folder)) MainLog.Error("The folder %s can't be made", folder);
}

// Such a row is no report: it says that the list of accounts has changed.
bool TellsOfNewTradeList(MsgKind kind, const CMsgSymbol& subscription)
{
    // The kind is tested first, so that rows are looked at only for a notice about one. Of several
    // new rows the first decides.
    return kind == MsgKind::Row && subscription.GetRows()[subscription.GetUpdateStart()].starts_with("12");
}
} // namespace

CStockMgr* GetStockMgr() { return stockManager; }

CStockMgr::CStockMgr(CMgrKys& login, CMgrRv& data, CMgrMsg& messages, CMgrNelm& verification)
    : CServiceMgr("StockMgr"), login_(login), data_(data), messages_(messages), verification_(verification)
{
    stockManager = this;
    On(WM_RVNOTIFY, &CStockMgr::OnRvDataNotify);
    On(WM_KYSNEWS, &CStockMgr::OnKysNotify);
    On(WM_MSGNEWS, &CStockMgr::OnMsgNotify);
    On(WM_MSGREPORT, &CStockMgr::OnMsgEvent);
    On(WM_NELMNEWS, &CStockMgr::OnNelmNotify);
}

CStockMgr::~CStockMgr() { stockManager = nullptr; }

// Before the first login there are the lists and titles that come with the program, or those of all customers.
bool CStockMgr::InitPos(IFront& front)
{
    if (!CServiceMgr::InitPos(front)) return false;
    // Comes before the services get the window, since their first notification may already use the
    // lists.
    SetupLibraries();
    login_.AddNotifyWnd(GetSafeHwnd());
    data_.AddNotifyWnd(GetSafeHwnd());
    messages_.AddNotifyWnd(GetSafeHwnd());
    verification_.AddNotifyWnd(GetSafeHwnd());
    return true;
}

// Nobody is told anything any more.
void CStockMgr::TermPre()
{
    lists_.SaveSymbolList();
    DestroyWindow();
}

// With these the lists begin of a customer who has none yet and logs in to trade first.
static std::vector<CString> GetFirstSymbols()
{
    // Without a login to trade new lists begin empty.
    if (!IsTradeLogin()) return {};
    return {text::DefaultSymbol1,
            text::DefaultSymbol2,
            text::DefaultSymbol3,
            text::DefaultSymbol4,
            text::DefaultSymbol5,
            text::DefaultSymbol6};
}

void CStockMgr::SetupLibraries()
{
    // Runs at the start and again at each login, when the folder may be another one. Everything
    // below must come from the same folder.
    const CString folder = GetUserDataFolder();
    kyRCSetPath(folder);
    lists_.Init(folder, GetFirstSymbols());
    titles_.Init(folder);
    // The parameters must already be those of this customer: UseOwnFolders and UseSharedFolders
    // load them before OnLogin comes here.
    lists_.SetUserDefaultExch(GetSysParam().exchangeOrder);
    GetPageNumbers().LoadFromFolder(folder);
    LoadDefaultModes();
}

// Each once: a file of a newer version is read again and again. Those of the start wait for the first login.
void CStockMgr::TellFileTroubles()
{
    TellFileTrouble(lists_.TakeFileTrouble(), text::SymbolListsFile);
    TellFileTrouble(titles_.TakeFileTrouble(), text::TitleListsFile);
    std::set<CString> rescued;
    for (const CString& path : TakeRescued()) {
        // The insertion gives the stored name whether it is new or was there before. The set then
        // keeps the loop below from calling the same file damaged as well.
        const CString& name = *rescued.insert(GetNameOf(path)).first;
        const CString words = Format(text::UserFileRescued, name, GetFolderOf(FindPath(path)));
        GetFront().Tell(FileNotice{text::SettingsFile, words});
    }
    for (const CString& path : TakeDamaged()) {
        if (rescued.contains(GetNameOf(path))) continue;
        const auto file = std::ranges::find_if(
            kQuietFiles, [&](const QuietFile& each) { return GetNameOf(path).starts_with(each.name); });
        // A damaged file whose name has none of the known beginnings is passed over in silence.
        if (file == std::end(kQuietFiles)) continue;
        // If a file that is read in parts still yields pages, the customer is told that it was
        // rescued. In all other cases it counts as damaged.
        const TextId words = file->isReadInParts && HasArrangedPages() ? text::UserFileRescued : text::UserFileDamaged;
        GetFront().Tell(FileNotice{file->what, Format(words, CString(file->what), GetFolderOf(path))});
    }
}

void CStockMgr::TellFileTrouble(FileTrouble trouble, TextId name)
{
    if (trouble == FileTrouble::None) return;
    const TextId pattern = trouble == FileTrouble::Damaged ? text::UserFileDamaged : text::UserFileNewer;
    const CString words = Format(pattern, CString(name), FindPath(GetUserDataFolder()));
    // The words contain the folder, so a newer file is told of once in each folder. Damage is told
    // every time; the insertion is still made, as it stands first.
    if (toldTroubles_.insert(words).second || trouble == FileTrouble::Damaged) GetFront().Tell(FileNotice{name, words});
}

// --- What changes

template <class R, class... A>
void CStockMgr::SendNotifyWndMsg(const message::Call<R, A...>& call)
{
    constexpr int kSlow = 200;
    const std::int64_t start = GetTickCount();
    windows_.Send(call);
    const std::int64_t elapsed = GetTickCount() - start;
    if (elapsed > kSlow) MainLog.Info("All windows took %d ms for message %d", elapsed, call.number);
}

int CStockMgr::OnRvDataNotify(const RvNotify& notify)
{
    // The tables are renewed before the windows hear of the change, so that a window which asks
    // back at once gets the new state.
    switch (notify.code) {
    case RvCode::ExchChange:
    case RvCode::ExchSymbolChange:
    case RvCode::DirectoryChange: GetSymbolTableMgr()->RebuildSymbolTable(); break;
    case RvCode::GroupTypeChange:
    case RvCode::GroupChange: lists_.UpdateGroups(); break;
    case RvCode::InfoDataChange: // names have the colors of these groups
        if (notify.GetInfoSet() == infoset::SymbolGroups) KYSCall(ProgramEvent::ColorsChanged);
        break;
    default: break;
    }
    SendNotifyWndMsg(WM_RVNOTIFY(notify));
    return 1;
}

void CStockMgr::OnKysNotify(const KYSNotify& notify)
{
    if (const auto* const status = std::get_if<LoginStatus>(&notify)) {
        // Every status but Accepted is handled as a logout.
        if (*status == LoginStatus::Accepted) OnLogin();
        else OnLogout();
    } else if (const auto* const command = std::get_if<KYSCommand>(&notify)) {
        OnKysEvent(command->event);
    } else if (const auto* const service = std::get_if<TradingServiceState>(&notify)) {
        lists_.UpdateTSLogin(service->service);
    } else if (const auto* const holdings = std::get_if<HoldingsChange>(&notify)) {
        lists_.UpdateTSLogin(holdings->service);
    }
    SendNotifyWndMsg(WM_KYSNEWS(notify));
    if (login_.GetState() == ConnectState::LoggedIn) TellFileTroubles();
}

void CStockMgr::OnMsgNotify(MsgKind kind, const CMsgSymbol& subscription)
{
    // If NelmAsyncTDFReady takes on the new list of accounts, the windows are told nothing of this
    // row. Otherwise it goes to them like any other.
    if (TellsOfNewTradeList(kind, subscription) && NelmAsyncTDFReady()) return;
    SendNotifyWndMsg(WM_MSGNEWS(kind, subscription));
}

void CStockMgr::OnMsgEvent(CString text) { SendNotifyWndMsg(WM_MSGREPORT(std::move(text))); }

void CStockMgr::OnNelmNotify(const NelmAnswer& answer)
{
    // The rights are taken first, so that windows which ask IsTradeSymbol on this notice get the
    // new answer.
    if (const auto* const rights = std::get_if<SalesAuth>(&answer.result)) sales_.TakeSalesAuth(*rights);
    SendNotifyWndMsg(WM_NELMNEWS(answer));
}

void CStockMgr::OnLogin()
{
    if (IsWritableFolderAway())
        GetFront().Tell(FileNotice{text::SettingsFile, Format(text::UserFolderAway, GetWritableFolder())});
    // His folders may move, and what waits knows where they were. Without their disk he begins anew, as at a start.
    if (WriteWaitingFiles()) MakeWritableFolder();
    // True if the folders now in use are a customer's own, or if some are still waiting to be
    // shared. If neither holds, the shared folders are already in use and nothing needs to move.
    const bool hasOtherFolders = !GetUserFolderName().empty() || !GetNextToShare().empty();
    if (!GetSysParam().savesByAccount && hasOtherFolders) UseSharedFolders();
    // No else: UseSharedFolders has just loaded other parameters, and if these keep settings by
    // account, his own folders must follow at once.
    if (GetSysParam().savesByAccount) UseOwnFolders();
    // From here on the folders are settled. They have to exist before the libraries are set up in
    // them.
    BuildUserFolders();
    SetupLibraries();
    GetSymbolTableMgr()->InitAuthorizedExch();
    lists_.AddExtraKYInfo(GetUserFeatures(Features::AsTold));
    LoadTradeInfo();
    sales_.LoadTradeList();
}

void CStockMgr::OnLogout()
{
    // Only what the login added is taken back. Folders, lists and titles stay as they are until
    // the next login.
    lists_.RemoveExtraKYInfo();
    sales_.Clear();
}

void CStockMgr::LoadTradeInfo()
{
    const CString xml = GetLoginValue(LoginValue::Trade, "Source");
    if (xml.empty()) return;
    const CXmlNode root = ParseXml(xml);
    tradeNames_.clear();
    for (const auto& [kind, path] :
         {std::pair(TradeKind::Stock, "/Source/Stock"), {TradeKind::Future, "/Source/Future"}})
        for (const CXmlNode& source : root.SelectNodes(path + CString("/*[@TradeID and @TradeName]")))
            tradeNames_[{kind, source.GetAttribute("TradeID")}] = source.GetAttribute("TradeName");
}

std::optional<CString> CStockMgr::GetTradeName(TradeKind kind, const CString& id) const
{
    // The kind is part of the key, so the same id may have one name for stocks and another for
    // futures.
    const auto found = tradeNames_.find({kind, id});
    return found != tradeNames_.end() ? std::optional(found->second) : std::nullopt;
}

// Whoever changed something has stored and announced it. To read it again is no news.
void CStockMgr::OnKysEvent(ProgramEvent event)
{
    switch (event) {
    case ProgramEvent::SymbolListsChanged:
    case ProgramEvent::SymbolListCountChanged: return lists_.UpdateKYSymbolList();
    case ProgramEvent::TitlesChanged: return titles_.Update();
    case ProgramEvent::SystemParametersChanged:
        // Has to come before the next line, which passes on the order of exchanges from the
        // parameters just read.
        GetSysParam().Reload();
        return lists_.SetUserDefaultExch(GetSysParam().exchangeOrder);
    case ProgramEvent::PageNumbersChanged: GetPageNumbers().LoadFromFolder(GetUserDataFolder()); return;
    case ProgramEvent::PaneDefaultsChanged: return LoadDefaultModes();
    case ProgramEvent::InitStateChanged:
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

bool CStockMgr::IsSymbolExchAuthorized(const CString& symbol, int& authorized)
{
    CString exchange;
    const bool isKnown = LookUpSymbolGetString(field::Exchange, symbol, {}, exchange);
    // An unknown symbol also gives 0 here; only the returned value tells it from a known one
    // without authorization.
    authorized = isKnown && GetSymbolTableMgr()->IsAuthorizedExch(exchange);
    return isKnown;
}

bool CStockMgr::CreateStockKey(const CString& symbol, std::shared_ptr<CStockKey>& key)
{
    // The new key is set up apart, so the caller keeps the one he had when the symbol is refused.
    const auto created = std::make_shared<CTAStockKey>();
    if (!created->Setup(symbol)) return false;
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
    case kListHoldings: { // those of a certain account come after its login to trade, and not before other accounts'
        KYSymbolListInfo first;
        // An empty id becomes that of the first holdings list. If there is none it stays empty and
        // the answer is still true: CStockList::Setup then decides by its need whether the list
        // may be missing.
        if (list.GetID().empty() && lists_.GetKYSymbolListInfo(0, first, kListHoldings))
            list.SetData(kListHoldings, first.id);
        return true;
    }
    // While there is a default list the id stays as it is, and CStockList resolves it when the
    // list is made. Without one it becomes a group of the market.
    case kListDefault: return lists_.GetDefaultListIdx() >= 0 || SetFirstGroupID(list);
    case kListUser:
        // Tries in turn the list itself, the default watch list and the first group that has
        // symbols. The id changes only when one of the last two is found.
        return lists_.CheckValidSymbolList(list.GetID(), kListUser) || SetDefaultListID(list) || SetFirstGroupID(list);
    default: { // links may name a group of the market in words
        HKYGROUP group;
        if (!lists_.GetGroupHandle(GetGroupTypeOfList(list.GetType()), list.GetID(), group)) return false;
        // The handle's key replaces the words, because CStockList::IsMyGroup compares the id with
        // the keys in notifications.
        list.SetData(list.GetType(), group.key);
        return true;
    }
    }
}

bool CStockMgr::SetDefaultListID(CListID& list)
{
    KYSymbolListInfo info;
    if (!lists_.GetKYSymbolListInfo(lists_.GetDefaultListIdx(), info, kListUser)) return false;
    list.SetData(kListUser, info.id);
    return true;
}

bool CStockMgr::SetFirstGroupID(CListID& list)
{
    GroupInfo group;
    // Takes the groups in the market's order, each with those below it, until GetGroupInfo finds
    // no more. False means that no group has symbols, as may be the case before the market has
    // told of them.
    for (int top = 0; lists_.GetGroupInfo(kSystemGroups, {}, top, group); ++top) {
        const HKYGROUP parent{kSystemGroups, group.key};
        GroupInfo below;
        for (int index = 0; lists_.GetGroupInfo(kSystemGroups, parent, index, below); ++index) {
            // Joins both keys: 5 and 12 give 5,12. Empty groups are passed over, so that the list
            // chosen has something to show.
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
    // Overwrites the caller's title in any case: when the answer is false it is empty.
    title = titles_.GetDefault().GetID();
    return !title.empty();
}
