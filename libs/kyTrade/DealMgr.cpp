/*
 * Keeps the state of trading that outlives a single form: the active service, remembered accounts
 * and terms, the customer's settings, and the order runs still under way. An order goes into a
 * COrderRun, which does the work; one that isn't answered when its call returns is kept until
 * DropAnswered. Windows that have registered hear of changes by message, and functions are carried
 * to this window's own thread by WM_ORDERSTEP. Init must have created the window before orders are
 * sent, and Term withdraws the global pointer before it destroys that window.
 */
#include "kyTrade/DealMgr.h"

#include "KYSProxy/KYSProxy.h"
#include "LmProxy2/LmProxy.h"
#include "LmProxy2/Session.h"
#include "RvProxy/RvProxy.h"
#include "core/Cipher.h"
#include "core/Settings.h"
#include "kyStock/StockAttr.h"
#include "kyTrade/BrokerTerms.h"
#include "kyTrade/OrderRun.h"
#include "kyTrade/OrderUtil.h"
#include "kyTrade/StockMgr2.h"
#include "kyTrade/TradeCenter.h"
#include "kyTrade/TradeKeys.h"
#include "kyUtil/RescuedFiles.h"
#include "resources/texts/Deal.h"
#include "ui/MessageBox.h"

namespace
{
CDealMgr* dealManager = nullptr;

HtmlTextMessage ReadHtml(const CXmlNode& list, const char* attribute, const CString& value)
{
    for (const CXmlNode& entry : list.GetChildren())
        if (entry.GetAttribute(attribute) == value)
            return {entry.GetAttribute("Url"), entry.GetText(), {entry.GetInt("Width"), entry.GetInt("Height")}};
    return {};
}

CXmlNode Describe(const CTradePriceSetting& setting)
{
    CXmlNode root = MakeXml("TradeSetting");
    setting.Save(root);
    return root;
}

// Turns a kind of account into the bits of the markets it can trade. Any has all bits, and a kind
// not named here has none, so that GetAccounts drops it.
unsigned GetMarketMask(AccountKind kind)
{
    switch (kind) {
    case AccountKind::Any: return ~0U;
    case AccountKind::Securities: return support::Securities | support::Emerging | support::Quotas | support::Warrants;
    case AccountKind::Futures: return support::Contracts;
    case AccountKind::HongKong: return support::Overseas;
    default: return 0;
    }
}

constexpr const char* kUsedAccounts = "LastAccounts"; // a section of his settings

// Tells nobody who he is.
CString NameUsedAccount(const CString& trader, AccountKind market)
{
    // The key is the first 32 hex digits of the hash, and the same trader and market give the same
    // key at the next start. Another format, or other numbers in AccountKind, would lose what has
    // been stored.
    return Left(ToHex(Sha256(Format("%s %d", trader, static_cast<int>(market)))), 32);
}
} // namespace

CDealMgr* DealMgr() { return dealManager; }

CDealMgr::CDealMgr()
    : tradeCenter_(std::make_unique<CTradeCenter>()), serviceCenter_(std::make_unique<CServiceCenter>()),
      brokerTerms_(std::make_unique<CBrokerTerms>())
{
    On(WM_ORDERSTEP, &CDealMgr::OnOrderStep);
}

CDealMgr::~CDealMgr() { Term(); }

bool CDealMgr::Init(CWnd& program)
{
    constexpr int kMinute = 60'000;
    if (!Create({.parent = &program, .style = WS_CHILD})) return false;
    dealManager = this;
    using Asked = CAccountQueries::Asked;
    if (!tradeCenter_->Init(*this, Asked::AtEachReport) || !serviceCenter_->Init(*this, Asked::AtEachReport) ||
        !brokerTerms_->Init(*this, Asked::AtEachLogin))
        return false;
    // The first service listed becomes the active one. If there is none, the id is empty,
    // SetActService refuses it and active_ stays empty.
    SetActService(Index2TSID(0));
    SetILmLotSize(this);
    minute_.Start(kMinute);
    return true;
}

void CDealMgr::Term()
{
    // Only the instance that Init has registered has anything to take down. So the destructor may
    // call this again after an explicit Term, and nothing happens twice.
    if (dealManager != this) return;
    dealManager = nullptr;
    SetILmLotSize(nullptr);
    DestroyWindow();
    goingOn_.clear(); // without their last steps, which find no window any more
}

// Sent or posted from whichever thread, the function runs on the thread of this window.
void CDealMgr::OnOrderStep(const std::function<void()>& step) { step(); }

void CDealMgr::OnMinute()
{
    LmpCheckServices();
    // Another program's edits arrive within about a minute this way, even if nothing is ordered
    // meanwhile.
    RefreshTradeSetting();
}

// --- The gate

SendResult CDealMgr::SendOrder(const OrderArray& orders, AUTH_OPTION option, const SendWay& way)
{
    const bool isOnWindowsThread = pthread_equal(thread_, pthread_self());
    // Windows hear of new orders before these are checked; changes and cancellations are not
    // announced, nor are orders from another thread.
    if (isOnWindowsThread && option == AUTH_OPTION::New) windows_.Send(WM_ORDERING());
    auto run = std::make_unique<COrderRun>(GetSafeHwnd(), orders, option, way, isOnWindowsThread);
    SendResult result = run->Run();
    const auto keep = [&] { // one of another thread may have been answered meanwhile
        if (!run->IsAnswered()) goingOn_.push_back(std::move(run));
    };
    // An unanswered run has to outlive this call. SendMessage waits until keep has run, so its
    // reference to the local run stays valid, and goingOn_ is changed on the windows' thread even
    // if the call came from another. If the answer came in between, run stays here and ends with
    // the call.
    if (!result.answered.IsSet()) SendMessage(GetSafeHwnd(), WM_ORDERSTEP(keep));
    return result;
}

// Its thread has told all, and may still have to return. Others may tell theirs meanwhile.
void CDealMgr::DropAnswered()
{
    const auto answered = std::ranges::find_if(goingOn_, &COrderRun::IsAnswered);
    if (answered == goingOn_.end()) return; // it was answered before its call returned
    // Moved out first, so that the run is destroyed only at the end of this method, when the list
    // no longer holds it.
    const std::unique_ptr<COrderRun> run = std::move(*answered);
    goingOn_.erase(answered);
}

std::optional<AUTH_OPTION> CDealMgr::FindAwaited(Awaited which,
                                                 const std::function<bool(const COrder& order)>& isMeant) const
{
    const auto isIt = [&](const COrderRun* run) {
        return (which == Awaited::All || run->IsOverdue()) && run->HasAny(isMeant);
    };
    // BeginAwaiting appends, so the search from the back finds the latest: if two runs hold such
    // an order, the option of the one begun later is returned.
    const auto last = std::ranges::find_if(awaited_.rbegin(), awaited_.rend(), isIt);
    return last == awaited_.rend() ? std::nullopt : std::optional((*last)->GetOption());
}

void CDealMgr::EndAwaiting(const COrderRun& run)
{
    // Erased before the windows are told, or those that ask FindAwaited in reply would still find
    // this run.
    std::erase(awaited_, &run);
    if (run.IsOverdue()) TellOverdue();
}

CString CDealMgr::FindObstacle(const COrder& order) const
{
    // The run gets a copy of the order and is only asked, never started, so nothing is sent and
    // the caller's order stays as it is.
    return COrderRun(GetSafeHwnd(), {std::make_shared<COrder>(order)}, AUTH_OPTION::New, {}, true).FindObstacle();
}

void CDealMgr::BeginCustomer()
{
    ++customer_;
    // That the customer before had ordered ahead says nothing about what the next one knows.
    ahead_.clear();
}

int CDealMgr::ConvertTT2TDateType(Lm_TT type)
{
    switch (GetAccountKind(type)) {
    case AccountKind::Futures: return LmTradingDate::Futures;
    case AccountKind::HongKong: return LmTradingDate::HongKong;
    default: return LmTradingDate::Stocks;
    }
}

bool CDealMgr::GetOrderTDate(COrder& order) const
{
    const Lm_TT type = order.TT == Lm_TT::None ? GetUsualTradeType(order.DealType) : order.TT;
    KYS_TDATE day;
    // The fields below are written even if the day is not known, so a caller has to look at the
    // returned value before it uses them, as GetOrderDay does.
    const bool isKnown = KYSGetTDate(Resolve(order.TSID), ConvertTT2TDateType(type), day);
    order.TDate = day.date;
    order.IsPreOrder = day.flag == LmTradingDate::BeforeSession;
    // Cleared first, because the order may carry the bit from an earlier call, when the market was
    // suspended. Its other state bits are kept.
    order.StateWord &= ~orderstate::Suspended;
    if (day.flag == LmTradingDate::Suspended) order.StateWord |= orderstate::Suspended;
    return isKnown;
}

int CDealMgr::GetOrderDay(Lm_TT type, const CString& service) const
{
    COrder order{.TT = type, .TSID = service};
    return GetOrderTDate(order) ? order.TDate.GetDate() : 0;
}

int CDealMgr::GetOrderDay(const CStockAttr& product) const
{
    return GetOrderDay(GetUsualTradeType(SymbolTypeToTradeType(product.GetSymbolType(), product.GetSubType())));
}

CString CDealMgr::IsNowTrade(COrder order) const
{
    // A suspended market counts before the session does: an order that is both suspended and early
    // gives "2", not "1". The order is a copy, so the caller's is not filled in.
    if (!GetOrderTDate(order) || order.StateWord & orderstate::Suspended) return "2";
    return order.IsPreOrder ? "1" : "0";
}

CString CDealMgr::XferErrorCode(const ITSResult& result)
{
    if (result.IsGood()) return {};
    const bool hasNoWay = result.code == ITSResult::Refused && result.delivery != ITSResult::Delivery::Answered;
    if (hasNoWay) return text::TradeServerSilent; // the plug-in's own words are a number
    // Words that came with the result go before the fixed texts, which serve only for results
    // without any. What is neither NoCommand nor Broken ends as unreadable.
    if (const CString own = result.GetErrorText(); !own.empty()) return own;
    if (result.code == ITSResult::NoCommand) return text::CheckNotOffered;
    return result.code == ITSResult::Broken ? text::TradeRequestBroken : text::TradeReplyUnreadable;
}

// --- Services

CString CDealMgr::GetActServiceTSID() const
{
    const std::scoped_lock guard(gate_);
    return active_;
}

bool CDealMgr::SetActService(const CString& service)
{
    // Emptiness is checked first, since GetConfigObject would take an empty id for the active
    // service and find it.
    if (service.empty() || !GetConfigObject(service)) return false;
    std::unique_lock guard(gate_);
    const bool isOther = std::exchange(active_, service) != service;
    // The lock must be gone before TellLogin: a window that asks for the active service in reply
    // would lock the same mutex on the same thread and hang.
    guard.unlock();
    if (isOther) TellLogin();
    return true;
}

CString CDealMgr::Index2TSID(int index) const
{
    const std::vector<ITSConfig> services = LmpGetTSInfo();
    return index >= 0 && index < std::ssize(services) ? services[index].GetID() : CString();
}

std::shared_ptr<ITSObject> CDealMgr::GetTSObject(const CString& service) const
{
    return LmpFindTSObject(Resolve(service));
}

TradeState CDealMgr::TradeConnState(const CString& service) const
{
    const std::shared_ptr<ITSObject> object = GetTSObject(service);
    return object ? object->GetState() : TradeState::Disconnected;
}

void CDealMgr::TellLogin()
{
    // Two stages: the windows hear of the change at once, and WM_DEALSETTLED follows by timer,
    // when messages are being handled again.
    windows_.Send(WM_DEALCHANGED());
    settling_.StartOnce(0);
}

// --- Accounts

// One that serves all markets is named by the market that was asked for.
std::vector<AccInfo> CDealMgr::GetAccounts(AccountKind market, const CString& service) const
{
    const std::shared_ptr<ITSObject> object = GetTSObject(service);
    std::vector<AccInfo> accounts = object ? object->GetAccounts() : std::vector<AccInfo>();
    const bool isOne = market != AccountKind::Any;
    // For one market, only the bits that the service supports as well count; if it supports none,
    // the list is empty. An account of kind Any passes for Futures where contracts are supported,
    // and is then returned as a Futures account.
    const unsigned traded = isOne ? GetMarketMask(market) & GetSupportTrade(service) : ~0U;
    std::erase_if(accounts, [traded](const AccInfo& account) { return !(GetMarketMask(account.kind) & traded); });
    for (AccInfo& account : accounts)
        if (isOne) account.kind = market;
    return accounts;
}

std::optional<AccInfo> CDealMgr::GetLastAccount(AccountKind market, ChosenIn where) const
{
    const std::vector<AccInfo> accounts = GetAccounts(market);
    if (accounts.empty()) return std::nullopt;
    // A remembered id counts only while it is among the present accounts. Otherwise this gives
    // end(), and the next source is tried.
    const auto find = [&accounts](const auto& known, const auto& key) {
        const auto entry = known.find(key);
        return entry != known.end() ? std::ranges::find(accounts, entry->second, &AccInfo::tradeID) : accounts.end();
    };
    auto found = find(lastAccounts_, std::tuple(DescribeTrader(), market, where));
    if (found == accounts.end()) found = find(usualAccounts_, market);
    if (found == accounts.end()) {
        const CString used = GetProfileString(kUsedAccounts, NameUsedAccount(DescribeTrader(), market));
        found = std::ranges::find(accounts, used, &AccInfo::tradeID);
    }
    return found != accounts.end() ? *found : accounts.front();
}

void CDealMgr::SetLastAccount(AccountKind market, const CString& tradeID, ChosenIn where)
{
    lastAccounts_[{DescribeTrader(), market, ChosenIn::Lists}] = tradeID;
    if (where == ChosenIn::Forms) lastAccounts_[{DescribeTrader(), market, where}] = tradeID;
}

void CDealMgr::StoreUsedAccount(AccountKind market, const CString& tradeID)
{
    WriteProfileString(kUsedAccounts, NameUsedAccount(DescribeTrader(), market), tradeID);
}

CString CDealMgr::GetAccountOf(const CString& place, AccountKind market) const
{
    const auto known = placeAccounts_.find({DescribeTrader(), market, place});
    return known == placeAccounts_.end() ? CString() : known->second;
}

void CDealMgr::KeepAccountOf(const CString& place, AccountKind market, const CString& tradeID)
{
    // Forms outside a page have an empty place and would all share one entry, so nothing is kept
    // for them.
    if (!place.empty()) placeAccounts_[{DescribeTrader(), market, place}] = tradeID;
}

std::optional<COrder> CDealMgr::GetTermsOf(const CString& place, Lm_DEAL deal) const
{
    const auto known = placeTerms_.find({DescribeTrader(), deal, place});
    return known == placeTerms_.end() ? std::nullopt : std::optional(known->second);
}

void CDealMgr::KeepTermsOf(const CString& place, const COrder& terms)
{
    if (!place.empty()) placeTerms_[{DescribeTrader(), terms.DealType, place}] = terms;
}

std::optional<LMP_ACCOUNT_INFO> CDealMgr::BuildRequestAccInfo(AccountKind market, const CString& tradeID,
                                                              const CString& service) const
{
    const std::shared_ptr<ITSObject> object = GetTSObject(service);
    std::optional<AccInfo> account = object ? object->FindAccount(market, tradeID) : std::nullopt;
    if (!account) return std::nullopt;
    // As in GetAccounts, an account that serves several markets goes out under the one asked for.
    account->kind = market;
    return *account;
}

void CDealMgr::UpdateAccount(const CString& service)
{
    // Set before the windows are told, so that those which react to the message already see
    // whether to hold back their queries. In any state but Connected it is cleared.
    bDelayQuery = TradeConnState(service) == TradeState::Connected;
    TellLogin();
}

// --- Settings

FileTrouble CDealMgr::LoadSetting(const CString& folder, const CString& customer)
{
    FileTrouble trouble = FileTrouble::None;
    settingPath_ = folder + "\\TradeSetting.xml";
    // Needed before the confirmation is set below: without accounts, GetTrader falls back to this
    // name.
    programUser_ = customer;
    const CXmlNode root = settingFile_.Load(settingPath_, trouble);
    ReadSetting(root);
    // An older file names nobody, and is his. These are its bits for orders without a confirmation.
    constexpr unsigned kAtOnce = 0x401;
    if (root && !root.FindAttribute("Unconfirmed")) {
        // Either bit in the flags of one market is enough for all: 0x400 in the foreign flags
        // alone makes the test nonzero, and SetConfirmation gets false.
        const unsigned flags =
            setting_.m_dwStockOrderFlags | setting_.m_dwFutOptOrderFlags | setting_.m_dwForeignOrderFlags;
        setting_.SetConfirmation(!(flags & kAtOnce), GetTrader());
        settingFile_.Save(Describe(setting_));
    }
    windows_.Send(WM_DEALCHANGED());
    return trouble;
}

void CDealMgr::ReadSetting(const CXmlNode& root)
{
    setting_.Load(root);
    // Know gets the setting written out anew, not the root that was read, so it has the same form
    // as what Save is given.
    settingFile_.Know(Describe(setting_));
}

CTradePriceSetting& CDealMgr::RefreshTradeSetting()
{
    if (!settingFile_.HasOthersEdits()) return setting_;
    FileTrouble trouble = FileTrouble::None;
    if (const CXmlNode root = settingFile_.Reload(trouble)) {
        // A copy, because ReadSetting overwrites setting_ in place and TellLimits needs the old
        // limits to compare with.
        const CTradeSafeSetting before = setting_.m_SafeSetting;
        ReadSetting(root);
        TellLimits(before);
    } else { // a damaged file costs him no limit
        NoteRescued(settingPath_);
        // What is in memory stays in force and replaces the damaged file.
        settingFile_.Save(Describe(setting_));
    }
    return setting_;
}

bool CDealMgr::SaveTradeSetting()
{
    const bool isStored = settingFile_.Save(Describe(setting_));
    windows_.Send(WM_DEALCHANGED());
    return isStored;
}

bool CDealMgr::SaveTradeSetting(const CTradePriceSetting& edited, const CTradePriceSetting& before)
{
    setting_ = edited;
    // Save gets the state that the dialog began with besides the edited one; the same state shows
    // TellLimits whether the limits differ.
    const bool isStored = settingFile_.Save(Describe(setting_), Describe(before));
    windows_.Send(WM_DEALCHANGED());
    TellLimits(before.m_SafeSetting);
    return isStored;
}

// Whoever hears it may ask him something, and no caller waits for that.
void CDealMgr::TellLimits(const CTradeSafeSetting& before)
{
    if (setting_.m_SafeSetting != before)
        PostMessage(GetSafeHwnd(), WM_ORDERSTEP([this] { windows_.Send(WM_LIMITSCHANGED()); }));
}

CString CDealMgr::GetTrader() const
{
    // The answer can change with a login, from the program's user to the first account's. What is
    // remembered under DescribeTrader is then looked up under another key.
    const std::vector<AccInfo> accounts = GetAccounts();
    return accounts.empty() ? programUser_ : accounts.front().userID;
}

CString CDealMgr::DescribeTrader() const { return GetActServiceTSID() + " " + GetTrader(); }

bool CDealMgr::Confirms(const CString& ladders) { return RefreshTradeSetting().Confirms(GetTrader(), ladders); }

// --- The service's file

std::optional<ITSConfig> CDealMgr::GetConfigObject(const CString& service) const
{
    const std::vector<ITSConfig> services = LmpGetTSInfo();
    const auto found = std::ranges::find(services, Resolve(service), &ITSConfig::GetID);
    return found != services.end() ? std::optional(*found) : std::nullopt;
}

CXmlNode CDealMgr::GetSetting(const CString& name, const CString& service) const
{
    const std::optional<ITSConfig> config = GetConfigObject(service);
    return config ? config->GetSetting(name) : CXmlNode();
}

unsigned CDealMgr::GetSupportTrade(const CString& service) const
{
    const std::optional<ITSConfig> config = GetConfigObject(service);
    return config ? config->GetSupportTrade() : 0;
}

unsigned CDealMgr::GetAccountSupportTrade(const CString& service) const
{
    // All bits before the login, so that the last line leaves what the service supports.
    // Afterwards the accounts add up: one for securities and one for futures give the bits of
    // both.
    unsigned mask = IsLoggedIn(service) ? 0 : ~0U;
    for (const AccInfo& account : GetAccounts(AccountKind::Any, service))
        mask |= GetMarketMask(account.kind);
    return mask & GetSupportTrade(service);
}

std::vector<Lm_DEAL> CDealMgr::GetTradeBarSeq(const CString& service) const
{
    std::vector<Lm_DEAL> deals;
    // The file's list decides both which deal types appear and in what order; what the service
    // does not support is then left out.
    for (const CString& number : Split(GetSetting("TradeBar", service).GetAttribute("Deals", "0,1,2,6,3,5,4"), ",")) {
        const auto deal = static_cast<Lm_DEAL>(ToInt(number));
        if (DealKindToMarketMask(deal) & GetSupportTrade(service)) deals.push_back(deal);
    }
    return deals;
}

std::optional<TradeBarSetting> CDealMgr::GetTradeBarSetting(Lm_DEAL deal, const CString& service) const
{
    // An attribute left out reads as 1, so an entry that names only its deal drops both
    // conditions. Without an entry there is no setting, and ConditionForPriceKind keeps the
    // condition.
    for (const CXmlNode& setting : GetSetting("TradeBar", service).GetChildren("Setting"))
        if (setting.GetInt("Deal") == static_cast<int>(deal))
            return TradeBarSetting{.dropsFOK = setting.GetInt("DropsFOK", 1) != 0,
                                   .dropsIOC = setting.GetInt("DropsIOC", 1) != 0};
    return std::nullopt;
}

Lm_COND CDealMgr::ConditionForPriceKind(const COrder& order) const
{
    using enum Lm_COND;
    if (GetAccountKind(order.TT) != AccountKind::Futures) return order.Cond;
    // At market, ROD becomes IOC, while FOK and IOC stay. With a limit price it goes the other
    // way: IOC becomes ROD if dropsIOC is set, and FOK if dropsFOK is.
    if (IsAtMarket(order.PT)) return order.Cond == ROD ? IOC : order.Cond;
    const std::optional<TradeBarSetting> setting = GetTradeBarSetting(Lm_DEAL::FuturesM, order.TSID);
    const bool drops =
        setting && ((order.Cond == IOC && setting->dropsIOC) || (order.Cond == FOK && setting->dropsFOK));
    return drops ? ROD : order.Cond;
}

bool CDealMgr::CheckSpecilFutOpt(Lm_DEAL deal, const COrder& order) const
{
    const bool isFuture = deal == Lm_DEAL::Futures;
    const CFutOptSymbolArray& contracts = isFuture ? StockMgr()->arrFutures : StockMgr()->arrOption;
    const CString products = GetSetting("SmallContracts", order.TSID).GetAttribute(isFuture ? "Futures" : "Options");
    // Only the first leg is looked at, also for an order with two.
    const CString symbol = COrderUtil::GetLegs(order).first.symbol;
    return std::ranges::any_of(Split(products, ","),
                               [&](const CString& product) { return contracts.IsInGroup(symbol, product); });
}

TradeDefaultSetting CDealMgr::GetTradeDefaultSetting(const CString& service) const
{
    // The values count by their place, from 0: "0,1,0,0,1" turns on allowsLongLasting and
    // leavesOffsetOpen, and the places from 5 on, being absent, are off.
    const std::vector<CString> values = Split(GetSetting("Defaults", service).GetAttribute("Values"), ",");
    const auto isOn = [&values](std::size_t place) { return place < values.size() && ToInt(values[place]) != 0; };
    return {.allowsLongLasting = isOn(1),
            .leavesOffsetOpen = isOn(4),
            .showsDayTradeBox = isOn(5),
            .showsDayTradeRatio = isOn(6),
            .logsInAfterNewPassword = isOn(7)};
}

std::vector<Lm_OFFSET> CDealMgr::GetOffSetAry(Lm_DEAL deal)
{
    if (DealKindToMarketGroup(deal) != AccountKind::Futures) return {};
    std::vector offsets{Lm_OFFSET::Automatic, Lm_OFFSET::New, Lm_OFFSET::Close};
    if (GetUsualTradeType(deal) == Lm_TT::Futures) offsets.push_back(Lm_OFFSET::DayTrade);
    return offsets;
}

HtmlTextMessage CDealMgr::GetHtmlTextMessage(const CString& key, const CString& service) const
{
    return ReadHtml(GetSetting("HtmlMessages", service), "Key", key);
}

HtmlTextMessage CDealMgr::GetFooter(int id, const CString& service) const
{
    return ReadHtml(GetSetting("Footers", service), "ID", std::to_string(id));
}

CXmlNode CDealMgr::GetHomeLayout(const CString& service) const { return GetSetting(tradekey::GroupDoc, service); }

CString CDealMgr::GetTradeExe(const CString& service) const
{
    const CString program = GetSetting("Companion", service).GetAttribute("Program");
    // Only a bare file name is accepted: one with a slash or backslash in it, such as
    // "tools\x.exe", counts as no companion.
    return program.find_first_of("/\\") == CString::npos ? program : CString();
}

int CDealMgr::GetCASetting(const CString& service) const
{
    constexpr int kUsualDays = 14;
    return GetSetting("Certificate", service).GetInt("WarningDays", kUsualDays);
}

int CDealMgr::GetLotSize(const std::string& stockId)
{
    // A stock without a symbol under kExchTW is asked for with the other ending: "1234" becomes
    // "1234.TE".
    const CString symbol = RvGetZelkID(kExchTW, stockId);
    return COrderUtil::GetLotSize(symbol.empty() ? stockId + ".TE" : symbol);
}
