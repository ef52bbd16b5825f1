/*
 * Keeps the order buckets of one login in memory and in a file that other programs on the same
 * folder may change too. Reading parks the stored orders by number, and TakeParked moves those
 * whose account and product are known into the tab's sorted list. Changes start a timer for saving
 * and, where windows must show them, tell the listeners. Sending goes through BeginSending,
 * MarkSent and EndSending in that order, so that the file names an order as sent before it leaves.
 * A reload replaces tabs and orders, so pointers from before it are stale.
 */
#include "trade/buckets/BucketOrderMgr.h"

#include "KYLog/KYLog.h"
#include "LmProxy2/LmProxy.h"
#include "kyTrade/DealMgr.h"
#include "kyTrade/OrderUtil.h"
#include "kyTrade/StockMgr2.h"
#include "kyTrade/TradeKeys.h"
#include "kyUtil/SaveUserFile.h"
#include "program/FrameMgr.h"
#include "program/ProgramWnd.h"
#include "program/StoreNotice.h"
#include "resources/texts/Deal.h"
#include "resources/texts/Notices.h"
#include "resources/texts/OrderLists.h"
#include "services/KywMgr.h"
#include "symbols/StockMgr.h"
#include "trade/buckets/OrderEditor.h"
#include "trade/login/TraderFolder.h"
#include "trade/views/ViewBase.h"
#include "ui/MessageBox.h"
#include "ui/ReportControl.h"

#include <random>

namespace
{
using Change = BucketSyncInfo::Change;

WndPtr<CBucketOrderMgr> manager;

constexpr const char* kRoot = "BucketTabs";
constexpr const char* kTab = "Tab";
constexpr const char* kSentFor = "SentFor"; // the day
constexpr const char* kReadOn = "ReadOn";   // the day on which he last had an offered price before his eyes

int GetToday() { return GetServices()->GetMgrKys().GetServerTime().GetDate(); }

// Whether he can trade it now, or could until its product ended. Its account is the one that has its number today.
bool Bind(COrder& order)
{
    // Ended products count as known, so that their orders reach the list, where BeginDay removes
    // and announces them. Without a matching account in its market group an order stays parked.
    const std::vector<AccInfo> accounts = DealMgr()->GetAccounts(DealKindToMarketGroup(order.DealType));
    const auto account = std::ranges::find(accounts, order.DealAcc, &AccInfo::tradeID);
    const bool isKnown = preparedorder::HasKnownProducts(order) || preparedorder::HasEnded(order);
    if (account == accounts.end() || !isKnown) return false;
    order.SetAccount(DealMgr()->GetActServiceTSID(), *account);
    if (!IsValidDate(order.GTDEndDate)) preparedorder::NameProduct(order); // of an earlier version
    return true;
}

// The program ended while it was on its way.
void SettleSending(COrder& order)
{
    // MarkSent stores the Sent flag before an order leaves, so the flag without a status text
    // means that no answer was recorded. An order with a text keeps its state.
    if (!(order.StateWord & orderstate::Sent) || !order.StatusDesc.empty()) return;
    order.StateWord |= orderstate::Unknown | orderstate::NotBack;
    order.StatusDesc = text::OrderStateUnknown;
}

// They rise through the list, and stay as long as the order: the answer to one may come after another login.
std::int64_t ReadNumber(const CString& key) { return ToInt64(key.substr(key.rfind('_') + 1)); }
// The number is what follows the last underscore: "Page A_B_1_42" gives 42, whatever underscores
// the tab's Inst holds.
std::int64_t GetNumber(const std::shared_ptr<COrder>& order) { return ReadNumber(order->BucketKey); }

// Another program on the same folder gives none of these.
std::int64_t MakeNumber(const CBucketTab& tab)
{
    using namespace std::chrono;
    // Microseconds since the epoch, unless the tab has already reached them: with the counter at
    // 1000 and the clock at 998 the number is 1001. So numbers rise even when the clock is set
    // back or two orders share a microsecond.
    const auto now = duration_cast<microseconds>(system_clock::now().time_since_epoch());
    return std::max<std::int64_t>(tab.counter + 1, now.count());
}

// Copies what came of a sending but not the order's terms, such as its price, so Send can restore
// what it has reset without touching the rest.
void TakeOutcome(const COrder& from, COrder& order)
{
    order.StateWord = from.StateWord;
    order.OID = from.OID;
    order.OrderNo = from.OrderNo;
    order.StatusDesc = from.StatusDesc;
    order.ErrCode = from.ErrCode;
    order.ErrMsg = from.ErrMsg;
}

CXmlNode Describe(const std::vector<std::unique_ptr<CBucketTab>>& tabs)
{
    CXmlNode root = MakeXml(kRoot);
    for (const auto& tab : tabs) {
        CXmlNode section = root.AppendChild(kTab);
        section.SetAttribute("Inst", tab->Inst);
        section.SetAttribute("Type", tab->Type);
        section.SetAttribute("Name", tab->Name);
        section.SetAttribute("Key", tab->Key);
        section.SetAttribute("ActiveTab", tab->ActiveTab);
        section.SetAttribute(tradekey::KeepOrder, tab->KeepOrder);
        section.SetAttribute("SortItem", tab->ListSorting.item);
        section.SetAttribute("SortOrder", tab->ListSorting.order);
        // Parked orders go between the others by number: with orders 5 and 9 and a parked 7, the 7
        // is written just before the 9. One iterator serves the whole tab, so none is written
        // twice.
        auto parked = tab->Parked.begin();
        const auto saveParked = [&](std::int64_t below) {
            for (; parked != tab->Parked.end() && parked->first < below; ++parked)
                section.AppendCopy(parked->second);
        };
        for (const auto& order : tab->Orders) {
            saveParked(GetNumber(order));
            // While an order is at the gate the file gets the copy in sending, so a save in the
            // meantime neither stores its reset state nor loses the Sent mark.
            const auto atGate = tab->sending.find(order->BucketKey);
            const COrder& stored = atGate != tab->sending.end() ? atGate->second : *order;
            CXmlNode element = section.AppendChild(tradekey::Order);
            stored.Save(element);
            if (stored.FromQuote) element.SetAttribute(kReadOn, GetToday());
            if (preparedorder::MayStand(stored) && stored.TDate != CTime())
                element.SetAttribute(kSentFor, stored.TDate.GetDate());
        }
        // No number is above the counter, so this writes the parked orders that come behind the
        // last one in the list.
        saveParked(tab->counter + 1);
    }
    return root;
}
} // namespace

CString NewGuidText()
{
    static std::random_device source;
    std::uint32_t bits[4];
    for (std::uint32_t& part : bits)
        part = source();
    bits[1] = (bits[1] & 0xFFFF0FFF) | 0x4000; // made at random
    bits[2] = (bits[2] & 0x3FFFFFFF) | 0x80000000;
    return Format("%08X-%04X-%04x-%04X-%04X%08X",
                  bits[0],
                  bits[1] >> 16,
                  bits[1] & 0xFFFF,
                  bits[2] >> 16,
                  bits[2] & 0xFFFF,
                  bits[3]);
}

CBucketOrderMgr& CBucketOrderMgr::Get() { return GetProgramWnd(manager); }

void CBucketOrderMgr::RemoveListener(HWND window)
{
    if (manager) manager->listeners_.Remove(window);
}

CBucketOrderMgr::CBucketOrderMgr() : file_({.keys = {"Key", "BucketKey"}, .encoding = LmGetCodePage()})
{
    On(WM_DEALCHANGED, &CBucketOrderMgr::OnDealChanged);
    On(WM_RVNOTIFY, &CBucketOrderMgr::OnRvNotify);
}

CBucketOrderMgr::~CBucketOrderMgr() = default;

bool CBucketOrderMgr::OnCreate()
{
    DealMgr()->AddNotifyWnd(GetSafeHwnd());
    StockMgr()->AddNotifyWnd(GetSafeHwnd());
    OnDealChanged();
    return true;
}

void CBucketOrderMgr::OnDestroy()
{
    if (DealMgr()) DealMgr()->RemoveNotifyWnd(GetSafeHwnd());
    if (StockMgr()) StockMgr()->RemoveNotifyWnd(GetSafeHwnd());
    if (isChanged_) Save();
}

void CBucketOrderMgr::OnDealChanged()
{
    const CString trading = DescribeTradeLogin();
    const CString login = trading.empty() ? CString() : trading + " " + GetTraderFolder();
    // The new login is stored before Load runs, so a further message about the same login ends
    // here instead of reading again. After a logout the tabs stay in memory until the next Load
    // clears them.
    if (std::exchange(login_, login) == login) return;
    if (login.empty()) SaveChanges();
    else Load(GetTraderFolder());
}

// More symbols are known now.
int CBucketOrderMgr::OnRvNotify(const RvNotify& notify)
{
    if (!notify.ConcernsSymbols() || login_.empty()) return 0;
    for (const auto& tab : tabs_) {
        const OrderArray taken = TakeParked(*tab);
        for (const auto& order : taken)
            order->CheckFlag = false; // he has ticked what he saw
        if (!taken.empty()) Tell(Change::OrdersAdded, *tab, taken);
    }
    BeginDay();
    return 1;
}

// What he has kept can be sent anew. Orders of products that have ended go: once other ones have their ids, nobody must
// send them.
void CBucketOrderMgr::BeginDay()
{
    std::set<CString> products;
    for (const auto& tab : tabs_) {
        // Both lists are gathered first, because RemoveOrder takes orders out of the vector that
        // this loop walks.
        OrderArray ended, kept;
        for (const auto& order : tab->Orders) {
            if (tab->sending.contains(order->BucketKey)) continue;
            if (preparedorder::HasEnded(*order)) ended.push_back(order);
            else if (preparedorder::WasForEarlierDay(*order)) kept.push_back(order);
        }
        for (const auto& order : kept)
            order->ResetNewOrderResData();
        UpdateOrder(tab->Key, kept);
        for (const auto& order : ended)
            products.insert(order->FormatSymbolString());
        RemoveOrder(tab->Key, ended);
    }
    if (products.empty()) return;
    const CString words = Format(text::BucketsEnded, Join(std::vector(products.begin(), products.end()), "、"));
    MainLog.Info("%s", words);
    GetFrameMgr()->GetNotices().Show(
        PushedMessage{.source = text::TextNoticeKind, .title = text::BucketsFile, .text = words});
}

// --- The file

bool CBucketOrderMgr::Load(const CString& folder)
{
    // The order matters: changes are saved while path_ still names the old folder, and the tabs
    // are cleared so that Read finds no former ones. Otherwise ticks, sorting and running sendings
    // of one login could pass to another's tabs with the same key.
    SaveChanges();
    path_ = folder + "\\OrderBucket.xml";
    tabs_.clear();
    return Read();
}

bool CBucketOrderMgr::Read()
{
    FileTrouble trouble = FileTrouble::None;
    const CXmlNode root = file_.Load(path_, trouble);
    const auto former = std::exchange(tabs_, {});
    bool isWhole = !root || root.GetName() == kRoot;
    // The &= calls ReadTab for all sections even after one has failed, so the good tabs survive a
    // damaged one.
    if (isWhole)
        for (const CXmlNode& section : root.GetChildren())
            isWhole &= ReadTab(section);
    if (!isWhole) {
        KeepUserFile(path_);
        trouble = FileTrouble::Damaged;
        // What could be read is due to be saved again, now that the damaged file is kept aside. If
        // no tab could be read, this leaves nothing to save.
        isChanged_ = !tabs_.empty();
    }
    // When they are read anew, the program that sends one may still get the answer.
    for (const auto& tab : tabs_)
        TakeParked(*tab, former.empty());
    for (const auto& tab : former) {
        CBucketTab* const same = FindTab(tab->Key);
        if (!same) continue;
        same->ActiveTab = tab->ActiveTab;
        same->ListSorting = tab->ListSorting;
        std::set<CString> ticked; // here, and not in the other program
        for (const auto& order : tab->Orders)
            if (order->CheckFlag) ticked.insert(order->BucketKey);
        for (const auto& order : same->Orders)
            order->CheckFlag = ticked.contains(order->BucketKey);
        same->sending = std::move(tab->sending);
        // The copies at the gate take the values just read, so the next save doesn't write older
        // ones over another program's change.
        for (auto& [key, atGate] : same->sending)
            if (const auto order = FindOrder(same->Key, key)) atGate = *order;
    }
    BeginDay();
    if (GetStockMgr()) GetStockMgr()->TellFileTrouble(trouble, text::BucketsFile);
    listeners_.Send(WM_BUCKETSYNC({.Kind = Change::Reloaded}));
    return trouble == FileTrouble::None;
}

bool CBucketOrderMgr::ReadTab(const CXmlNode& section)
{
    // A tab that lacks one of these, or whose key is empty or taken, is refused, and Read then
    // treats the file as damaged.
    for (const char* const name : {"Inst", "Type", "Name", "Key"})
        if (!section.FindAttribute(name)) return false;
    const CString key = section.GetAttribute("Key");
    if (key.empty() || FindTab(key)) return false;
    CBucketTab& tab = *tabs_.emplace_back(std::make_unique<CBucketTab>());
    tab.Inst = section.GetAttribute("Inst");
    tab.Type = section.GetInt("Type");
    tab.Name = section.GetAttribute("Name");
    tab.Key = key;
    tab.ActiveTab = section.GetInt("ActiveTab") != 0;
    tab.KeepOrder = section.GetInt(tradekey::KeepOrder) != 0;
    tab.ListSorting = {section.GetInt("SortItem", -1), section.GetInt("SortOrder")};
    for (const CXmlNode& element : section.GetChildren()) {
        const std::int64_t number = ReadNumber(element.GetAttribute("BucketKey"));
        const bool isFree = number > 0 && !tab.Parked.contains(number);
        // A number that isn't positive or is taken already gives way to the next one: keys ending
        // in 5, 5 and 3 become 5, 6 and 3, with the counter at 6.
        tab.Parked[isFree ? number : tab.counter + 1] = element;
        tab.counter = tab.Parked.rbegin()->first;
    }
    return true;
}

OrderArray CBucketOrderMgr::TakeParked(CBucketTab& tab, bool settles)
{
    OrderArray taken;
    // The test itself moves what it accepts: Keep puts the order into the list under its old
    // number, and true then takes the entry out of Parked. What can't be bound stays as it was
    // stored, since the changes are made to a loaded copy.
    std::erase_if(tab.Parked, [&](const auto& parked) {
        COrder order;
        order.Load(parked.second);
        order.TDate = CTime::FromDate(parked.second.GetInt(kSentFor));
        if (settles) SettleSending(order);
        if (!Bind(order)) return false;
        const bool isOld = order.FromQuote && parked.second.GetInt(kReadOn) != GetToday();
        if (isOld && !preparedorder::MayStand(order)) order.Price = 0; // that of today comes with its quote
        taken.push_back(Keep(tab, order, parked.first));
        return true;
    });
    return taken;
}

bool CBucketOrderMgr::Save(const FileStorer& store)
{
    isChanged_ = false;
    const bool isSaved = file_.Save(Describe(tabs_), {}, store);
    // The reload is left to the timer because callers may still be walking the tabs: BeginDay
    // saves through RemoveOrder inside its loop, and Read replaces them all.
    if (file_.HasOthersEdits()) reading_.StartOnce(0); // when nobody is in the middle of his orders
    return isSaved;
}

void CBucketOrderMgr::Reload()
{
    // His own changes go to the file first, because Read replaces the tabs with what is stored
    // there.
    SaveChanges();
    Read();
}

// Not while he types in a row: all of them are made anew.
void CBucketOrderMgr::ReloadMeanwhile()
{
    constexpr int kCalm = 500;
    const CWnd* const focus = GetFocus();
    if (focus && dynamic_cast<const CXTPReportControl*>(focus->GetParent())) reading_.StartOnce(kCalm);
    else Reload();
}

bool CBucketOrderMgr::RefuseOld(CWnd* owner)
{
    if (!file_.HasOthersEdits()) return false;
    // On true the tab and order pointers that the caller got earlier are stale.
    Reload();
    ShowMessage(owner, text::ListChangedElsewhere, MB_ICONEXCLAMATION);
    return true;
}

void CBucketOrderMgr::SaveChanges(const FileStorer& store)
{
    if (isChanged_ && !Save(store)) TellNotStored(text::BucketsFile);
}

void CBucketOrderMgr::SaveMeanwhile() { SaveChanges(StoreMeanwhile(text::BucketsFile)); }

// A crash costs him no more than the last moments.
void CBucketOrderMgr::Touch(int calm)
{
    isChanged_ = true;
    // A running timer isn't started again, so steady editing can't put off the save: with 2000, a
    // change at 0 and one at 1500 are both saved at 2000. A calm of 0 replaces the wait.
    if (calm == 0 || !saving_.IsRunning()) saving_.StartOnce(calm);
}

void CBucketOrderMgr::Tell(Change kind, CBucketTab& tab, OrderArray orders)
{
    Touch();
    listeners_.Send(WM_BUCKETSYNC({kind, tab.Inst, tab.Type, &tab, std::move(orders)}));
}

// --- Tabs

CBucketTab* CBucketOrderMgr::FindTab(const CString& key) const
{
    const auto found = std::ranges::find(tabs_, key, [](const auto& tab) { return tab->Key; });
    return found != tabs_.end() ? found->get() : nullptr;
}

std::vector<CBucketTab*> CBucketOrderMgr::CollectTabs(const CString& inst, int type) const
{
    std::vector<CBucketTab*> group;
    for (const auto& tab : tabs_)
        if (tab->Inst == inst && tab->Type == type) group.push_back(tab.get());
    return group;
}

bool CBucketOrderMgr::NameExists(const CString& name, int type, const CString& inst) const
{
    return std::ranges::any_of(CollectTabs(inst, type), [&name](const CBucketTab* tab) { return tab->Name == name; });
}

CBucketTab* CBucketOrderMgr::AddTab(const CString& inst, int type, const CString& name)
{
    const std::vector<CBucketTab*> group = CollectTabs(inst, type);
    if (std::ssize(group) >= kMostTabs) {
        MainLog.Info("CBucketOrderMgr::AddTab() exceeded max count ");
        return nullptr;
    }
    const auto isLast = [&group](const auto& tab) { return !group.empty() && tab.get() == group.back(); };
    // The new tab goes right behind the last of its group, or to the end when the group is empty.
    // This keeps groups together, in the order in which CollectTabs returns them.
    const auto last = std::ranges::find_if(tabs_, isLast);
    CBucketTab& tab = **tabs_.insert(last == tabs_.end() ? last : last + 1, std::make_unique<CBucketTab>());
    tab.Inst = inst;
    tab.Type = type;
    tab.Name = name;
    // Two programs on one folder both make the first ones.
    tab.Key = Format("%s_%d_%s", inst, type, name);
    // A renamed tab keeps its key: after "A" has become "B", a new "A" would get the same one, and
    // FindTab returns the earlier tab. The new tab then takes a random key.
    if (FindTab(tab.Key) != &tab) tab.Key = NewGuidText();
    Tell(Change::TabAdded, tab);
    return &tab;
}

void CBucketOrderMgr::RemoveTab(const CString& key)
{
    CBucketTab* const tab = FindTab(key);
    if (!tab) return;
    // Told while the tab still exists, since the message carries a pointer to it. After the erase
    // the key must not be read, as it may be the tab's own.
    Tell(Change::TabRemoved, *tab);
    std::erase_if(tabs_, [tab](const auto& each) { return each.get() == tab; });
    SaveChanges();
}

bool CBucketOrderMgr::RenameTab(const CString& key, const CString& name)
{
    CBucketTab* const tab = FindTab(key);
    if (!tab) return false;
    tab->Name = name;
    Tell(Change::TabChanged, *tab);
    return true;
}

bool CBucketOrderMgr::ReorderTabs(const CString& inst, int type, const std::vector<CBucketTab*>& tabs)
{
    const std::vector<CBucketTab*> group = CollectTabs(inst, type);
    // These must be exactly the tabs of the group, in whatever order, or the swaps below would not
    // find them.
    if (tabs.empty() || !std::ranges::is_permutation(group, tabs)) return false;
    auto place = tabs_.begin();
    for (CBucketTab* const tab : tabs) {
        // The place moves over the slots that belong to the group and the wanted tab is swapped
        // in, so other groups stay where they are. From a, b, c to c, a, b: a and c change places,
        // giving c, b, a, and then b and a do.
        place = std::find_if(
            place, tabs_.end(), [&](const auto& each) { return std::ranges::count(group, each.get()) > 0; });
        std::iter_swap(place, std::find_if(place, tabs_.end(), [tab](const auto& each) { return each.get() == tab; }));
        ++place;
    }
    Touch();
    listeners_.Send(WM_BUCKETSYNC({.Kind = Change::TabsReordered, .Inst = inst, .Type = type}));
    return true;
}

void CBucketOrderMgr::SetActiveTab(const CString& key)
{
    const CBucketTab* const active = FindTab(key);
    if (!active) return;
    const std::vector<CBucketTab*> group = CollectTabs(active->Inst, active->Type);
    const auto isSo = [active](const CBucketTab* tab) { return tab->ActiveTab == (tab == active); };
    // Leaves before Touch, so nothing is saved when nothing has changed.
    if (std::ranges::all_of(group, isSo)) return; // as each time when the windows show them anew
    for (CBucketTab* const tab : group)
        tab->ActiveTab = tab == active;
    Touch();
}

void CBucketOrderMgr::SetKeepOrder(const CString& key, bool keeps)
{
    CBucketTab* const tab = FindTab(key);
    if (!tab) return;
    tab->KeepOrder = keeps;
    Tell(Change::TabChanged, *tab);
}

void CBucketOrderMgr::SetSorting(const CString& key, CBucketTab::Sorting sorting)
{
    CBucketTab* const tab = FindTab(key);
    if (!tab) return;
    tab->ListSorting = sorting;
    Touch();
}

CBucketTab& CBucketOrderMgr::ShareTab(int market, const CXmlNode& page)
{
    OnDealChanged(); // a page may hear of a login first
    const CString inst = "Page " + DealMgr()->GetActServiceTSID();
    if (const std::vector<CBucketTab*> group = CollectTabs(inst, market); !group.empty()) return *group[0];
    // AddTab can't return null here, because the group was empty.
    CBucketTab& tab = *AddTab(inst, market, inst);
    tab.KeepOrder = page.SelectSingleNode(tradekey::UserUI).GetInt(tradekey::KeepOrder) != 0;
    for (CXmlNode& order : page.SelectSingleNode(tradekey::Orders).GetChildren(tradekey::Order)) {
        order.SetAttribute("BucketKey", std::to_string(++tab.counter));
        tab.Parked[tab.counter] = order;
    }
    TakeParked(tab);
    Touch(0); // the page's own file will soon be without them
    return tab;
}

// --- Orders

std::shared_ptr<COrder> CBucketOrderMgr::Keep(CBucketTab& tab, const COrder& order, std::int64_t number)
{
    // The tab gets its own copy, with a key made from its Inst, Type and the number. The insert
    // keeps Orders rising by number, on which FindOrder's binary search and the merging in
    // Describe rely.
    const auto copy = std::make_shared<COrder>(order);
    copy->BucketKey = Format("%s_%d_%d", tab.Inst, tab.Type, number);
    return *tab.Orders.insert(std::ranges::upper_bound(tab.Orders, number, {}, GetNumber), copy);
}

OrderArray CBucketOrderMgr::AddOrder(const CString& key, const OrderArray& orders)
{
    CBucketTab* const tab = FindTab(key);
    if (!tab || orders.empty()) return {};
    OrderArray added;
    for (const auto& order : orders) {
        added.push_back(Keep(*tab, *order, tab->counter = MakeNumber(*tab)));
        preparedorder::NameProduct(*added.back());
    }
    Tell(Change::OrdersAdded, *tab, added);
    return added;
}

std::shared_ptr<COrder> CBucketOrderMgr::FindOrder(const CString& key, const CString& orderKey) const
{
    const CBucketTab* const tab = FindTab(key);
    if (!tab) return nullptr;
    // The search goes by number, and then the whole key is compared: "X_2_7" isn't found in a tab
    // that holds "X_1_7".
    const auto found = std::ranges::lower_bound(tab->Orders, ReadNumber(orderKey), {}, GetNumber);
    return found != tab->Orders.end() && (*found)->BucketKey == orderKey ? *found : nullptr;
}

bool CBucketOrderMgr::UpdateOrder(const CString& key, const OrderArray& orders)
{
    CBucketTab* const tab = FindTab(key);
    OrderArray updated;
    for (const auto& order : tab ? orders : OrderArray()) {
        const std::shared_ptr<COrder> stored = FindOrder(key, order->BucketKey);
        if (!stored) continue;
        // The values go into the stored object, because the lists share it and a new one would
        // part them from the bucket. Callers may also hand in the stored order itself, already
        // changed.
        if (stored != order) *stored = *order;
        updated.push_back(stored);
    }
    if (updated.empty()) return false;
    Tell(Change::OrdersUpdated, *tab, updated);
    return true;
}

bool CBucketOrderMgr::RemoveOrder(const CString& key, const OrderArray& orders)
{
    CBucketTab* const tab = FindTab(key);
    if (!tab) return false;
    std::set<CString> keys;
    for (const auto& order : orders)
        keys.insert(order->BucketKey);
    // Orders are matched by key, so copies serve too. The partition is stable because those that
    // stay must keep rising by number.
    const auto stays = [&keys](const auto& order) { return !keys.contains(order->BucketKey); };
    const auto first = std::stable_partition(tab->Orders.begin(), tab->Orders.end(), stays);
    const OrderArray removed(first, tab->Orders.end());
    tab->Orders.erase(first, tab->Orders.end());
    if (removed.empty()) return false;
    Tell(Change::OrdersRemoved, *tab, removed);
    SaveChanges(); // a deleted order that came back would go out with the next ones
    return true;
}

OrderArray CBucketOrderMgr::Send(const CString& key, const OrderArray& orders, const SendWay& way)
{
    // Comes before the reset below, so that the copies in sending, and with them the file, hold
    // the orders as they were. Later steps fetch the manager anew, since the program may end
    // during SendOrder.
    Get().BeginSending(key, orders);
    std::vector<COrder> before;
    for (const auto& order : orders) {
        before.push_back(*order);
        order->ResetNewOrderResData();
    }
    SendWay marking = way;
    // The orders are first marked in the file; the caller's own onLeave is asked only if that gave
    // no fault. A text returned from here says why they stay.
    marking.onLeave = [&] {
        const CString fault = Get().MarkSent(key, orders);
        return fault.empty() && way.onLeave ? way.onLeave() : fault;
    };
    DealMgr()->SendOrder(orders, AUTH_OPTION::New, marking);
    if (!DealMgr()) return {}; // the program has ended
    Get().EndSending(key, orders);
    OrderArray answered;
    for (std::size_t place = 0; place < orders.size(); ++place) {
        const std::shared_ptr<COrder>& order = orders[place];
        const std::shared_ptr<COrder> stored = Get().FindOrder(key, order->BucketKey);
        // An order that has not left takes over the stored values if a reload has put another
        // object in its place. Otherwise a status text makes it an answered one, and one that has
        // neither left nor been answered gets its former outcome back. One that has left without a
        // text stays as it is.
        const bool hasLeft = order->StateWord & orderstate::Sent;
        if (stored && stored != order && !hasLeft) *order = *stored; // another program may have sent it
        else if (!order->StatusDesc.empty()) answered.push_back(order);
        else if (!hasLeft) TakeOutcome(before[place], *order);
    }
    return answered;
}

void CBucketOrderMgr::BeginSending(const CString& key, const OrderArray& orders)
{
    CBucketTab* const tab = FindTab(key);
    if (!tab) return;
    for (const auto& order : orders)
        tab->sending.emplace(order->BucketKey, *order);
}

// The program may end in the next moment, and nobody must send them once more without being asked. Returns why
// they stay: he has seen them as they were before another program changed or sent them.
CString CBucketOrderMgr::MarkSent(const CString& key, const OrderArray& orders)
{
    if (file_.HasOthersEdits()) Reload();
    CBucketTab* const tab = FindTab(key);
    // The very same object is required, so callers must hand in the stored orders and not copies.
    // After a reload the objects are new, and the sending stops even if the change concerned
    // another tab.
    if (!std::ranges::all_of(orders, [&](const auto& order) { return FindOrder(key, order->BucketKey) == order; }))
        return text::ListChangedElsewhere;
    for (const auto& order : orders) {
        order->FromQuote = false; // the price is his now
        // The Sent flag goes to the copy that Describe writes. The live order stays without it
        // here, because Send later reads its flag to see whether it has left.
        COrder& stored = tab->sending[order->BucketKey] = *order;
        stored.StateWord |= orderstate::Sent;
    }
    isChanged_ = true;
    // Written before the orders leave: if the program ends now, the next start finds Sent without
    // a text, and SettleSending marks the outcome as unknown.
    SaveChanges();
    return {};
}

void CBucketOrderMgr::EndSending(const CString& key, const OrderArray& orders)
{
    CBucketTab* const tab = FindTab(key);
    if (!tab) return;
    // From here on the file gets the live orders again, with their answers.
    for (const auto& order : orders)
        tab->sending.erase(order->BucketKey);
    Touch();
}

bool CBucketOrderMgr::IsSending(const CString& key, const OrderArray& orders) const
{
    const CBucketTab* const tab = FindTab(key);
    return std::ranges::any_of(orders, [tab](const auto& order) {
        return preparedorder::IsOnItsWay(*order) || (tab && tab->sending.contains(order->BucketKey));
    });
}
