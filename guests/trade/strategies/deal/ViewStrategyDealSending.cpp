// From the ticked legs through the gate, into the list of what he tracks, and into files.
#include "KYLog/KYLog.h"
#include "core/File.h"
#include "core/Xml.h"
#include "kyTrade/DealMgr.h"
#include "kyTrade/ServerName.h"
#include "kyTrade/TradeKeys.h"
#include "resources/texts/OrderLists.h"
#include "resources/texts/Strategies.h"
#include "resources/texts/TradeReports.h"
#include "services/KywMgr.h"
#include "trade/buckets/OrderEditor.h"
#include "trade/buckets/OrderListDialog.h"
#include "trade/buckets/OrderListFile.h"
#include "trade/strategies/deal/LegOrders.h"
#include "trade/strategies/deal/ViewStrategyDeal.h"
#include "trade/strategies/tracking/StrategyHistory.h"
#include "ui/MessageBox.h"

using namespace preparedorder;

namespace
{
// Takes the ticked legs through the questions and checks, sends them by CBucketOrderMgr::Send and
// removes the accepted ones from the list unless he keeps them. If he wants them tracked, Expect
// enters them in CStrategyHistory as the orders leave, and EndExpecting cuts the entries down
// afterwards to what may stand at the server. TrackTicked enters legs in the same history without
// sending them. Import and export move legs between the list and files.
constexpr const char* kFolder = "User\\Strategy";

// What a leg costs him; 0 while nobody knows.
double GetCost(const COrder& leg) { return HasOwnPrice(leg.PT) ? leg.Price : indexoptions::GetLivePrice(leg.ProdID); }

// What becomes one entry of what he follows: the legs of a strategy, and every other leg by itself.
std::vector<OrderArray> SplitIntoStrategies(const OrderArray& orders)
{
    std::vector<OrderArray> strategies;
    std::map<CString, std::size_t> places; // of those with a key
    for (const auto& order : orders) {
        const CString& key = order->StrategyKey;
        const std::size_t next = strategies.size();
        // Legs with the same key share the place of the first one, and a leg without a key takes a
        // new place. Keys A, none, A, none give three groups: the first and third leg together,
        // the second alone, the fourth alone.
        const std::size_t place = key.empty() ? next : places.try_emplace(key, next).first->second;
        if (place == next) strategies.emplace_back();
        strategies[place].push_back(order);
    }
    return strategies;
}

CStrategyHistoryItem MakeEntry(const OrderArray& strategy)
{
    // Needs at least one leg, which SplitIntoStrategies ensures, and takes the account from the
    // first. The date is that of the server, not of his computer.
    return {.CreateDate = GetServices()->GetMgrKys().GetServerTime().GetDate(), .DealAcc = strategy[0]->DealAcc};
}

// Three lots sold are -3. A leg without a side would count as bought, so TrackTicked refuses it
// beforehand.
int GetSigned(const COrder& leg) { return leg.BS == Lm_BS::Sell ? -leg.Vol : leg.Vol; }

// Of what he has sent he gets as much as is filled, if the server has it.
void FollowOrder(CStrategyHistoryUnit& unit, const COrder& order)
{
    // Without a server name the unit is marked unknown. That is why EndExpecting calls this a
    // second time, when the answers are here.
    unit.OID = GetServerName(order);
    unit.SentFor = order.TDate.GetDate();
    unit.Closes = order.Offset == Lm_OFFSET::Close;
    unit.IsUnknown = unit.OID.empty();
}

// The legs and the units share their places: EndExpecting matches legs[1] with units[1], so both
// must be filled in the same order.
struct Expected {
    OrderArray legs;
    CStrategyHistoryItem entry; // with a unit for each leg
};

std::vector<Expected> Expect(const OrderArray& orders)
{
    std::vector<Expected> expected;
    std::vector<CStrategyHistoryItem> entries;
    for (const OrderArray& strategy : SplitIntoStrategies(orders)) {
        Expected& one = expected.emplace_back(strategy, MakeEntry(strategy));
        // The key is given here and kept in the returned copy, because EndExpecting finds the
        // entry in the history by it.
        one.entry.Key = NewGuidText();
        for (const auto& leg : strategy)
            FollowOrder(one.entry.units.emplace_back(leg->ProdID), *leg);
        entries.push_back(one.entry);
    }
    // All entries go in together, before SendLegs has any answer.
    CStrategyHistory::Get().Expect(entries);
    return expected;
}

// What was refused or did not leave is not followed.
void EndExpecting(std::vector<Expected> expected, const OrderArray& answered)
{
    CStrategyHistory& history = CStrategyHistory::Get();
    for (auto& [legs, entry] : expected) {
        // The units are taken out, and only those whose leg was answered and may stand go back in.
        // Of three legs with one refused, two units remain.
        const std::vector<CStrategyHistoryUnit> sent = std::exchange(entry.units, {});
        for (std::size_t place = 0; place < legs.size(); ++place) {
            if (std::ranges::count(answered, legs[place]) == 0 || !MayStand(*legs[place])) continue;
            FollowOrder(entry.units.emplace_back(sent[place]), *legs[place]);
        }
        // An entry with no unit left is removed, as there is nothing in it to follow.
        if (entry.units.empty()) history.RemoveByKey(entry.Key);
        else history.Change(entry);
    }
}
} // namespace

bool CViewStrategyDeal::RefuseLeg(const std::shared_ptr<COrder>& leg, const CString& reason)
{
    // Finds the row by the order object itself, as two legs may be of the same contract. The focus
    // is set before the message, so that he sees the row behind it.
    for (const CXTPReportRecords::Ptr& each : GetReport().GetRecords().GetAll())
        if (static_cast<const CStockTradeRec&>(*each).GetOrder() == leg)
            GetReport().HandleFocusRow(GetReport().FindRow(*each));
    GetReport().SetFocus();
    ShowMessage(GetTopLevel(), leg->FormatSymbolString() + "\n" + reason, MB_ICONEXCLAMATION);
    // The result is false in every case, so that CheckLegs can return it directly.
    return false;
}

// What he holds is ticked for the analysis, and would be doubled. Unless he wants that, it loses its tick.
bool CViewStrategyDeal::AskForHeld(OrderArray held)
{
    std::erase_if(held, [](const auto& order) { return !(order->StateWord & orderstate::Held); });
    if (held.empty()) return true;
    // No is the default button, so that a hasty Enter does not double what he holds.
    constexpr unsigned kQuestion = MB_YESNO | MB_ICONEXCLAMATION | MB_DEFBUTTON2;
    const WndPtr<CViewStrategyDeal> self(this);
    const CString question = Format(text::StrategySendHeld, held.size());
    const bool isSure = ShowMessage(GetTopLevel(), question, kQuestion) == DialogResult::Yes;
    // If the view is gone the answer is false, even after a Yes, and no member is touched any
    // more.
    if (isSure || !self) return isSure && self;
    for (const auto& order : held)
        order->CheckFlag = false;
    UpdateLegs(held);
    // Taking the ticks away does not send the rest. He sees what is left and has to press send
    // again.
    return false;
}

// One fault holds all of them back. He is asked before what may stand at the server goes out once more.
bool CViewStrategyDeal::CheckLegs(const OrderArray& orders)
{
    const auto refuse = [this](const CString& reason) {
        ShowMessage(GetTopLevel(), reason, MB_ICONEXCLAMATION);
        return false;
    };
    if (CBucketOrderMgr::Get().RefuseOld(GetTopLevel())) return false;
    if (orders.empty()) return refuse(text::ReportTickFirst);
    if (GetSelectedAccounts().empty()) return refuse(text::StrategyNotWithoutAccount);
    if (IsSending(orders)) return refuse(text::ListOnItsWay);
    // All legs go out under the first selected account.
    const AccInfo account = GetSelectedAccounts()[0];
    for (const auto& order : orders) {
        // Compares with the account the leg had so far, so it must come before SetAccount. Answers
        // from the other account are cleared, but not for a leg that may still stand at the
        // server.
        if (order->DealAcc != account.tradeID && !MayStand(*order)) order->ResetNewOrderResData();
        order->SetAccount(DealMgr()->GetActServiceTSID(), account);
        std::optional<Fault> fault = FindFault(*order);
        // Replaces a fault that FindFault has reported, so that a missing price is always named as
        // such. Orders at the market are exempt.
        if (HasOwnPrice(order->PT) && order->Price <= 0) fault = {"CHECK_PRICE", text::StrategyEnterPrice};
        if (!fault) continue;
        MainLog.Info("CViewStrategyDeal %s %s", fault->check, fault->reason);
        return RefuseLeg(order, fault->reason);
    }
    // Asked only when all legs have passed, so that he does not confirm something that is refused
    // afterwards. An empty question means there is nothing to ask.
    const CString question = AskToSendAgain(orders);
    constexpr unsigned kQuestion = MB_YESNO | MB_ICONEXCLAMATION | MB_DEFBUTTON2;
    if (question.empty()) return true;
    const WndPtr<CViewStrategyDeal> self(this);
    const bool isSure = ShowMessage(GetTopLevel(), question, kQuestion) == DialogResult::Yes;
    return isSure && self && !IsSending(orders); // from another window, while he was asked
}

void CViewStrategyDeal::SendLegs()
{
    const WndPtr<CViewStrategyDeal> self(this);
    // Edits still open in the list have to reach the orders before the ticked ones are collected.
    if (!GetReport().CommitTicks()) return;
    OrderArray legs = GetLegs(true);
    if (!AskForHeld(legs) || !CheckLegs(legs)) return;
    // The key and both check boxes are read before Send, because the view may be gone when it
    // returns.
    const CString bucket = bucketKey_;
    const bool keeps = keep_.GetCheck(), tracks = trackSent_.GetCheck();
    // This list stays whole, while legs shrinks below to those that were accepted.
    const OrderArray orders = legs;
    SendWay way{.owner = GetTopLevel(), .coversSales = true};
    std::vector<Expected> expected;
    // The history is written only when Send calls this, so a send stopped earlier leaves no
    // entries, and EndExpecting has nothing to do. It captures locals by reference and is good
    // only while Send runs.
    if (tracks)
        way.onLeave = [&] {
            expected = Expect(orders);
            return CString();
        };
    const OrderArray answered = CBucketOrderMgr::Send(bucket, orders, way);
    // Without the deal manager nothing below may run.
    if (!DealMgr()) return;
    EndExpecting(expected, answered);
    // Of three legs with two accepted, those two are removed and the third stays in the list.
    std::erase_if(legs, [&](const auto& leg) { return std::ranges::count(answered, leg) == 0 || !IsAccepted(*leg); });
    if (!keeps) CBucketOrderMgr::Get().RemoveOrder(bucket, legs);
    CBucketOrderMgr::Get().UpdateOrder(bucket, orders); // those that are left
    // Where something was refused, he reads here why.
    if (self && legs.size() == orders.size()) ShowSent(orders);
}

void CViewStrategyDeal::TrackTicked()
{
    if (!GetReport().CommitTicks()) return;
    const OrderArray orders = GetLegs(true);
    if (orders.empty()) {
        ShowMessage(GetTopLevel(), text::ReportTickFirst, MB_ICONEXCLAMATION);
        return;
    }
    for (const auto& order : orders) {
        const bool hasSide = order->BS != Lm_BS::None;
        // GetCost is the own price of a limit and the live price otherwise, 0 while that is
        // unknown. All legs are checked before the first one is entered, so a fault leaves the
        // history as it was.
        if (hasSide && GetCost(*order) > 0) continue;
        RefuseLeg(order, hasSide ? text::StrategyEnterPrice : text::ListChooseSide);
        return;
    }
    // He may have made the legs under another one.
    const std::vector<AccInfo> accounts = GetSelectedAccounts();
    OrderArray added;
    for (const auto& order : orders) {
        // Copies, so that the change of account does not reach the legs in the list. They keep
        // their StrategyKey, by which they are grouped below.
        COrder& leg = *added.emplace_back(std::make_shared<COrder>(*order));
        if (!accounts.empty()) leg.SetAccount(DealMgr()->GetActServiceTSID(), accounts[0]);
    }
    for (const OrderArray& strategy : SplitIntoStrategies(added)) {
        CStrategyHistoryItem entry = MakeEntry(strategy);
        for (const auto& leg : strategy)
            entry.units.push_back({leg->ProdID, GetSigned(*leg), GetCost(*leg)});
        CStrategyHistory::Get().AddItem(entry);
    }
    ShowStatus(Format(text::StrategyTracked, added.size()));
    if (GetVazViewFace()) GetVazViewFace()->ForwardOrderToView(ViewKind::Track, added);
}

// --- Files

void CViewStrategyDeal::ChooseImport()
{
    const WndPtr<CViewStrategyDeal> self(this);
    const CString path = ChooseOrderListFile(*GetTopLevel(), CFileDialog::Purpose::Open, kFolder);
    // While he chose the file the view may have closed or he may have logged out; then nothing is
    // imported.
    if (!path.empty() && self && GetSafeHwnd() && DealMgr()->IsLoggedIn()) ImportLegs(path);
}

// What he saw when he asked for it, also when a logout empties the list before he has named the file.
void CViewStrategyDeal::ChooseExport()
{
    if (!GetReport().CommitEdit()) return;
    const OrderArray legs = GetLegs();
    // Holds the top window and not the view, because nothing of the view is used after the dialog.
    const WndPtr<CWnd> owner(GetTopLevel());
    const CString path = ChooseOrderListFile(*owner, CFileDialog::Purpose::Save, kFolder);
    if (!path.empty()) WriteOrderListFile(owner.get(), path, WriteOrderFile(legs));
}

bool CViewStrategyDeal::ImportLegs(const CString& path)
{
    CString bytes;
    // A file that cannot be read becomes an empty node, so the test of the name below catches that
    // case as well as a file of another kind.
    const CXmlNode root = ReadFile(path, bytes) ? ReadXml(bytes) : CXmlNode();
    if (root.GetName() != tradekey::OrdersFile) {
        ShowMessage(GetTopLevel(), Format(text::ListFileUnreadable, path), MB_ICONEXCLAMATION);
        return false;
    }
    const OrderArray legs = LoadLegs(root);
    if (legs.empty()) {
        ShowMessage(GetTopLevel(), text::ListFileHasNothing, MB_ICONEXCLAMATION);
        return false;
    }
    // Imported legs arrive ticked, ready for the next send.
    for (const auto& leg : legs)
        leg->CheckFlag = true;
    AddLegs(legs);
    return true;
}

bool CViewStrategyDeal::ExportLegs(const CString& path)
{
    // Writes all legs, ticked or not, without asking for a path.
    return WriteOrderListFile(GetTopLevel(), path, WriteOrderFile(GetLegs()));
}
