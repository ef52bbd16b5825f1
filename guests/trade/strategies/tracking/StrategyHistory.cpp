/*
 * Keeps the strategies of a trader in an XML file and brings their units up to date with what has
 * become of their orders. A login loads the file from its folder; later messages run Update, where
 * TakeFills gives the units their settlement prices and fills. A change goes through Touch, which
 * saves and then tells the windows. Save first merges what another program has written since, with
 * stored_ as the common base. It may thereby replace items_, so no pointer or reference into that
 * list may be kept across a save.
 */
#include "trade/strategies/tracking/StrategyHistory.h"

#include "KYLog/KYLog.h"
#include "LmProxy2/LmProxy.h"
#include "core/CodePage.h"
#include "core/File.h"
#include "core/FolderLock.h"
#include "core/Merge.h"
#include "core/Xml.h"
#include "kyStock/StockAttr.h"
#include "kyTrade/DealMgr.h"
#include "kyTrade/OrderUtil.h"
#include "kyTrade/ServerName.h"
#include "kyTrade/StockMgr2.h"
#include "kyTrade/TradeCenter.h"
#include "kyTrade/TradeKeys.h"
#include "kyUtil/SaveUserFile.h"
#include "program/ProgramWnd.h"
#include "program/StoreNotice.h"
#include "resources/texts/Strategies.h"
#include "services/KywMgr.h"
#include "symbols/StockMgr.h"
#include "trade/buckets/BucketOrderMgr.h"
#include "trade/login/TraderFolder.h"
#include "trade/views/ViewBase.h"

namespace
{
WndPtr<CStrategyHistory> history;

constexpr const char* kRoot = "V3Strategys";
constexpr std::string_view kItemEnd = "</V3Strategy>";

CString Escape(CString text)
{
    // The ampersand has to go first: later it would also hit the entities just put in, and a "<"
    // would end up as "&amp;lt;".
    for (const auto& [letter, entity] : {std::pair("&", "&amp;"), {"'", "&apos;"}, {"<", "&lt;"}, {">", "&gt;"}})
        text = Replace(text, letter, entity);
    return text;
}

std::optional<CStrategyHistoryItem> ReadItem(const CXmlNode& element)
{
    // Without one of these the whole item is given up, as it is for a unit without its three
    // below. The other attributes may be missing, since Save leaves out those that say nothing.
    for (const char* const name : {"Key", "CreateDate", "Profit", "Loss"})
        if (!element.FindAttribute(name)) return std::nullopt;
    CStrategyHistoryItem item{.Key = element.GetAttribute("Key"),
                              .CreateDate = element.GetInt("CreateDate"),
                              .Profit = ToDouble(element.GetAttribute("Profit")),
                              .Loss = ToDouble(element.GetAttribute("Loss")),
                              .DealAcc = element.GetAttribute(tradekey::DealAcc)};
    for (const CXmlNode& unit : element.GetChildren()) {
        for (const char* const name : {"ProdID", "Vol", "Price"})
            if (!unit.FindAttribute(name)) return std::nullopt;
        item.units.push_back({.ProdID = unit.GetAttribute("ProdID"),
                              .Vol = unit.GetInt("Vol"),
                              .Price = ToDouble(unit.GetAttribute("Price")),
                              .OID = unit.GetAttribute("OID"),
                              .SentFor = unit.GetInt("SentFor"),
                              .Closes = unit.GetInt("Closes") != 0,
                              .Beside = unit.GetInt("Beside"),
                              .IsUnknown = unit.GetInt("IsUnknown") != 0,
                              .Name = unit.GetAttribute("Name"),
                              .LastDay = unit.GetInt("LastDay"),
                              .MoneyPerPoint = ToDouble(unit.GetAttribute("MoneyPerPoint"))});
        // A missing price is kept apart from 0, because TakeEnd looks for one only as long as
        // there is none.
        if (unit.FindAttribute("FinalPrice")) item.units.back().FinalPrice = ToDouble(unit.GetAttribute("FinalPrice"));
    }
    return item;
}

// The elements of strategies, each read by itself, so that a damaged line costs no more than its own.
std::vector<CXmlNode> SplitItems(const CString& text)
{
    std::vector<CXmlNode> elements;
    std::size_t end = 0;
    // The space after the name keeps the root element, whose name only has one more letter, from
    // being taken for an item.
    for (std::size_t begin = text.find("<V3Strategy "); begin != CString::npos;
         begin = text.find("<V3Strategy ", end)) {
        const std::size_t next = text.find("<V3Strategy ", begin + 1), last = text.find(kItemEnd, begin);
        // An item ends behind its closing tag, or, if that is missing, where the next item begins
        // or the text ends. With begin 10, next 200 and last 150 the end is 150 + 13 = 163; with
        // last 350 it is 200, so the damaged item does not swallow its neighbour.
        end = last < next ? last + kItemEnd.size() : std::min(next, text.size());
        elements.push_back(ParseXml(text.substr(begin, end - begin)));
    }
    return elements;
}

// Returns what can be read even if isWhole becomes false, which happens if the text as a whole
// does not give the expected root or if a single item is given up.
std::vector<CStrategyHistoryItem> ReadItems(const CString& bytes, bool& isWhole)
{
    std::vector<CStrategyHistoryItem> items;
    isWhole = ReadXml(bytes).GetName() == kRoot;
    for (const CXmlNode& element : SplitItems(DecodeXml(bytes))) {
        std::optional<CStrategyHistoryItem> item = ReadItem(element);
        if (item) items.push_back(std::move(*item));
        else isWhole = false;
    }
    return items;
}

bool IsHis(const CStrategyHistoryItem& item)
{
    const std::vector<AccInfo> accounts = DealMgr()->GetAccounts(AccountKind::Futures);
    // An item without an account counts as his, whoever is logged in.
    return item.DealAcc.empty() || std::ranges::count(accounts, item.DealAcc, &AccInfo::tradeID) > 0;
}

bool IsFollowed(const CStrategyHistoryUnit& unit) { return !unit.OID.empty(); }
} // namespace

CStrategyHistory& CStrategyHistory::Get() { return GetProgramWnd(history); }

void CStrategyHistory::RemoveNotifyWnd(HWND window)
{
    if (history) history->windows_.Remove(window);
}

CStrategyHistory::CStrategyHistory()
{
    On(WM_DEALCHANGED, &CStrategyHistory::OnDealChanged);
    On(WM_DEALSCHANGED, &CStrategyHistory::Update);
    On(WM_REQUESTDONE, &CStrategyHistory::OnPastOrders);
}

CStrategyHistory::~CStrategyHistory() = default;

bool CStrategyHistory::OnCreate()
{
    DealMgr()->AddNotifyWnd(GetSafeHwnd());
    // Called by hand once, so that a login from before this window existed is loaded too.
    OnDealChanged();
    return true;
}

void CStrategyHistory::OnDestroy()
{
    if (DealMgr()) {
        DealMgr()->RemoveNotifyWnd(GetSafeHwnd());
        DealMgr()->GetTradeCenter().RemoveNotifyWnd(GetSafeHwnd());
    }
}

void CStrategyHistory::OnDealChanged()
{
    const CString login = DescribeTradeLogin().empty() ? CString() : GetTraderFolder();
    // Without a login the list stays as it is, and login_ too, so that the same trader coming back
    // does not load the file again.
    if (!login.empty() && std::exchange(login_, login) != login) Load(login);
    // Drops the requests made so far, also those that brought no orders, so that Update can ask
    // once more.
    past_.clear();
    Update();
}

void CStrategyHistory::Update()
{
    if (TakeFills()) Touch();
}

// It listens as long as more may be filled. True: something has changed.
bool CStrategyHistory::TakeFills()
{
    // Follow and TakeEnd do not report what they change; the comparison with this copy at the end
    // does.
    const std::vector<CStrategyHistoryItem> former = items_;
    bool awaitsMore = false;
    for (CStrategyHistoryItem& item : items_) {
        if (!IsHis(item)) continue;
        for (CStrategyHistoryUnit& unit : item.units) {
            // This comes before Follow, which may empty the unit and with it the ProdID that is
            // needed here.
            TakeEnd(unit, item.DealAcc);
            if (IsFollowed(unit)) Follow(unit, item.DealAcc);
        }
        awaitsMore = awaitsMore || std::ranges::any_of(item.units, IsFollowed);
    }
    const auto isGone = [](const CStrategyHistoryUnit& unit) { return unit.ProdID.empty(); };
    // Whole items go first. If the units were erased before, an item that has lost them all would
    // look like one that never had any, and those are kept.
    std::erase_if(items_, [isGone](const CStrategyHistoryItem& item) {
        return !item.units.empty() && std::ranges::all_of(item.units, isGone);
    });
    for (CStrategyHistoryItem& item : items_)
        std::erase_if(item.units, isGone);
    CTradeCenter& center = DealMgr()->GetTradeCenter();
    if (awaitsMore) center.AddNotifyWnd(GetSafeHwnd());
    else center.RemoveNotifyWnd(GetSafeHwnd());
    return items_ != former;
}

// As its order stands now, or has ended on an earlier day. Without a fill nothing is left of the unit.
void CStrategyHistory::Follow(CStrategyHistoryUnit& unit, const CString& account)
{
    const SharedOrder order =
        DealMgr()->GetTradeCenter().FindOrder({.ProdID = unit.ProdID, .DealAcc = account, .OID = unit.OID});
    // The day is compared as well, so that an order of another day is not taken for this one.
    if (order && order->TDate.GetDate() == unit.SentFor) {
        TakeFill(unit, account, *order);
        if (order->IsWorking) return;
    } else {
        const int orderDay = DealMgr()->GetOrderDay(GetUsualTradeType(Lm_DEAL::Futures)); // the next one in the evening
        const int today = GetServices()->GetMgrKys().GetServerTime().GetDate();
        // The earlier of the two days decides. In the evening of the 12th the order day may
        // already be the 13th; an order sent for the 12th is not past then, since 12 < 12 is
        // false.
        const bool isPast = unit.SentFor < std::min(orderDay, today);
        const ResultPtr answer = isPast ? AskForPast(account, unit.SentFor) : nullptr;
        if (!answer) return;
        // Holds until TakeFill finds the order. If the answer does not contain it, the unit stays
        // unknown and is no longer followed, until it is corrected by hand.
        unit.IsUnknown = true;
        const auto orders = LmpResult_TFXQueryHisOrder(answer);
        if (!orders) return; // the next login asks again
        const auto past = std::ranges::find(*orders, unit.OID, GetServerName<LMP_QUERYORDER_RECORD>);
        if (past != orders->end()) TakeFill(unit, account, *past);
    }
    unit.EndOrder();
    // An empty ProdID is the sign by which TakeFills erases the unit.
    if (unit.Vol == 0 && !unit.IsUnknown) unit = {};
}

// What closes a position is followed as far as that was when it was filled: the rest would stand there as one that he
// does not hold.
void CStrategyHistory::TakeFill(CStrategyHistoryUnit& unit, const CString& account,
                                const LMP_QUERYORDER_RECORD& order) const
{
    unit.IsUnknown = false;
    const int side = order.BS == Lm_BS::Sell ? -1 : 1;
    // Only what is new since the last call: MatchVol counts the whole order, while Vol and Beside
    // hold what was taken from it before. The same state of an order can therefore be taken twice
    // without harm.
    const int filled = order.MatchVol - std::abs(unit.Vol) - unit.Beside;
    if (filled <= 0) return;
    int held = 0;
    for (const CStrategyHistoryItem& item : items_)
        for (const CStrategyHistoryUnit& each : item.units)
            if (each.ProdID == unit.ProdID && (item.DealAcc.empty() || item.DealAcc == account)) held += each.Vol;
    // Say 2 are held and a closing order has sold 3: side is -1, filled 3, and the clamp of 2 to
    // 0..3 takes 2. Beside becomes 1 and Vol -2, so the next call finds 3 - 2 - 1 = 0. The sum
    // includes this unit itself, so what it has closed already is not closed again.
    const int taken = unit.Closes ? std::clamp(-side * held, 0, filled) : filled;
    unit.Beside += filled - taken;
    if (taken == 0) return;
    unit.Vol += side * taken;
    // The average is that of the order so far, so it replaces the former price and is not weighed
    // against it.
    unit.Price = order.AvgPrice;
}

// What he still holds on its last day is settled, and no later order closes it. What he has closed himself by then has
// its gain at any price that both its sides share.
void CStrategyHistory::TakeEnd(CStrategyHistoryUnit& unit, const CString& account)
{
    const int lastDay = COrderUtil::GetLastDay(unit.ProdID);
    const double moneyPerPoint = CStockMgr2::GetMoneyPerPoint(unit.ProdID);
    // Copied once, while the contract is still known; a later call with a Name leaves all three
    // alone.
    if (unit.Name.empty() && IsValidDate(lastDay) && moneyPerPoint > 0)
        std::tie(unit.Name, unit.LastDay, unit.MoneyPerPoint) =
            std::tuple(CStaticKey(unit.ProdID).GetName(), lastDay, moneyPerPoint);
    // The last day itself does not count as ended; the order day must have moved past it.
    const bool hasEnded =
        unit.LastDay != 0 && unit.LastDay < DealMgr()->GetOrderDay(GetUsualTradeType(Lm_DEAL::Futures));
    // Asks only if a position is left to settle, its price is missing and there is an account to
    // ask for.
    if (!hasEnded || unit.FinalPrice || unit.Vol == 0 || account.empty()) return;
    const auto orders = LmpResult_TFXQueryHisOrder(AskForPast(account, unit.LastDay));
    if (!orders) return;
    // The price comes from the orders of the last day: the first one for this contract that has a
    // fill.
    const auto last = std::ranges::find_if(*orders, [&](const LMP_QUERYORDER_RECORD& order) { // the newest is the first
        return order.StockID == unit.ProdID && order.MatchVol > 0;
    });
    if (last != orders->end()) unit.FinalPrice = last->AvgPrice;
}

// Null until there is an answer.
ResultPtr CStrategyHistory::AskForPast(const CString& account, int day)
{
    if (!DealMgr()->IsLoggedIn()) return nullptr;
    // One request for each account and day. Its answer brings WM_REQUESTDONE and so Update, which
    // comes here again and now finds the result; without the map each answer would set off another
    // request.
    RequestPtr& request = past_[{account, day}];
    if (!request) {
        request = LmpRequest_TFXQueryHisOrder(*DealMgr()->GetTSObject(), day, day);
        request->SetAccountInfo(
            DealMgr()->GetTSObject()->FindAccount(AccountKind::Futures, account).value_or(AccInfo()));
        request->Call(GetSafeHwnd());
    }
    return request->GetResult();
}

// --- The file

bool CStrategyHistory::Load(const CString& folder)
{
    items_.clear();
    path_ = folder + "\\StrategyHistory.xml";
    CString bytes;
    bool isWhole = true;
    // With no file at all the list is empty and still counts as whole. A file that exists but
    // cannot be read goes through ReadItems too, so that it is not mistaken for a first start.
    if (ReadUserFile(path_, bytes) || FileExists(path_)) items_ = ReadItems(bytes, isWhole);
    stored_ = items_;
    if (!isWhole) {
        // The copy must be made before Touch, which writes over the file with only the items that
        // could be read.
        KeepUserFile(path_);
        if (GetStockMgr()) GetStockMgr()->TellFileTrouble(FileTrouble::Damaged, text::TrackFile);
        if (!items_.empty()) Touch();
    }
    windows_.Send(WM_STRATEGIESCHANGED());
    return isWhole;
}

// Another program on the same folder may have changed some since.
void CStrategyHistory::TakeOthersEdits()
{
    CString bytes;
    bool isWhole = false;
    const std::vector<CStrategyHistoryItem> now =
        ReadUserFile(path_, bytes) ? ReadItems(bytes, isWhole) : std::vector<CStrategyHistoryItem>();
    std::vector<CStrategyHistoryItem> merged = MergeEdits(stored_, items_, now, &CStrategyHistoryItem::Key);
    // The merge counts only if the file was read whole. Otherwise items missing from it would look
    // as if another program had removed them.
    if (isWhole) items_ = std::move(merged);
}

// Other programs read this file too: its lines end as they always did.
bool CStrategyHistory::Save(const FileStorer& store)
{
    // There is no path before the first Load.
    if (path_.empty()) return false;
    // Held from the reading to the writing, so that another program using the same lock cannot
    // store something in between that would then be lost.
    const CFolderLock lock;
    TakeOthersEdits();
    // Taken after the merge: this is the base against which the next save tells his own edits from
    // those of others.
    stored_ = items_;
    CString text = Format("<?xml version='1.0' encoding='%s' ?>\n<%s>\n", LmGetCodePage(), kRoot);
    for (const CStrategyHistoryItem& item : items_) {
        text += Format("<V3Strategy Key='%s' CreateDate='%d' Profit='%.3f' Loss='%.3f' ",
                       Escape(item.Key),
                       item.CreateDate,
                       item.Profit,
                       item.Loss);
        if (!item.DealAcc.empty()) text += Format("DealAcc='%s' ", Escape(item.DealAcc));
        text += ">\r\n";
        for (const CStrategyHistoryUnit& unit : item.units) {
            text += Format("<Unit ProdID='%s' Vol='%d'  Price='%.3f' ", Escape(unit.ProdID), unit.Vol, unit.Price);
            if (IsFollowed(unit)) text += Format("OID='%s' SentFor='%d' ", Escape(unit.OID), unit.SentFor);
            // Beside needs no place of its own, since TakeFill raises it only for a unit that
            // closes.
            if (unit.Closes) text += Format("Closes='1' Beside='%d' ", unit.Beside);
            if (unit.IsUnknown) text += "IsUnknown='1' ";
            if (!unit.Name.empty()) text += Format("Name='%s' ", Escape(unit.Name));
            if (unit.LastDay) text += Format("LastDay='%d' MoneyPerPoint='%g' ", unit.LastDay, unit.MoneyPerPoint);
            if (unit.FinalPrice) text += Format("FinalPrice='%.3f' ", *unit.FinalPrice);
            text += "/>\r\n";
        }
        text += CString(kItemEnd) + "\r\n";
    }
    text += Format("</%s>", kRoot);
    return SaveUserFile(path_, ToCodePage(text, LmGetCodePage()), store);
}

void CStrategyHistory::Touch()
{
    // Update has just done this, but the other callers have not. After Update the second pass also
    // serves TakeEnd, which ran before Follow and may have seen a Vol of 0 that is filled by now.
    TakeFills();
    Save(StoreMeanwhile(text::TrackFile));
    windows_.Send(WM_STRATEGIESCHANGED());
}

// --- Strategies

std::vector<CStrategyHistoryItem> CStrategyHistory::GetItems() const
{
    std::vector<CStrategyHistoryItem> his = items_;
    const auto isNothing = [](const CStrategyHistoryUnit& unit) { return unit.Vol == 0 && !unit.IsUnknown; };
    std::erase_if(his, [&isNothing](const CStrategyHistoryItem& item) {
        const bool isOrdered = std::ranges::any_of(item.units, IsFollowed);
        // An item whose orders are still open is left out while nothing of it is filled or
        // unknown. One without such orders is shown even if each Vol is 0.
        return !IsHis(item) || (isOrdered && std::ranges::all_of(item.units, isNothing));
    });
    return his;
}

CString CStrategyHistory::AddItem(CStrategyHistoryItem item)
{
    item.Key = NewGuidText();
    // The key is copied, since Touch may erase the item or replace the whole list.
    const CString key = items_.emplace_back(std::move(item)).Key;
    Touch();
    return key;
}

void CStrategyHistory::Expect(const std::vector<CStrategyHistoryItem>& items)
{
    // The keys stay as the caller has set them. No message is sent yet; that follows from Touch,
    // once Update finds a fill.
    std::ranges::copy(items, std::back_inserter(items_));
    if (!Save()) TellNotStored(text::TrackFile);
}

bool CStrategyHistory::RemoveByKey(const CString& key)
{
    const auto found = std::ranges::find(items_, key, &CStrategyHistoryItem::Key);
    if (found == items_.end()) return false;
    items_.erase(found);
    Touch();
    return true;
}

void CStrategyHistory::Change(const CStrategyHistoryItem& item)
{
    const auto found = std::ranges::find(items_, item.Key, &CStrategyHistoryItem::Key);
    // An item that has been removed in the meantime is not brought back.
    if (found == items_.end()) return;
    *found = item;
    Touch();
}

const CStrategyHistoryItem* CStrategyHistory::FindByKey(const CString& key) const
{
    const auto found = std::ranges::find(items_, key, &CStrategyHistoryItem::Key);
    // An empty key finds nothing, even if an item has none. The pointer leads into items_ and
    // holds only until the list changes.
    return !key.empty() && found != items_.end() ? &*found : nullptr;
}
