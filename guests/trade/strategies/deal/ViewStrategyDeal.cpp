/*
 * Lets him gather, edit and send the legs of a strategy, with panes below that are given the
 * ticked ones. The legs live in a tab of CBucketOrderMgr, found by bucketKey_, and the rows are a
 * view of them. AddLegs, RemoveLegs and UpdateLegs pass changes to the manager, and its sync
 * message leads through OnBucketSync to ShowLegs, which matches the rows to the legs. Quotes
 * arrive in OnRvNotify and fill missing prices. A query of positions ends in HandleResult, which
 * either replaces legs or takes off what has been closed meanwhile.
 */
#include "trade/strategies/deal/ViewStrategyDeal.h"

#include "LmProxy2/Queries.h"
#include "kyStock/CurrentQuote.h"
#include "kyTrade/DealMgr.h"
#include "kyTrade/StockMgr2.h"
#include "kyTrade/TradeKeys.h"
#include "resources/texts/OrderLists.h"
#include "resources/texts/Strategies.h"
#include "trade/TradeNotices.h"
#include "trade/buckets/OrderEditor.h"
#include "trade/buckets/OrderListFile.h"
#include "trade/strategies/deal/LegOrders.h"
#include "trade/strategies/rules/RuleBase.h"
#include "trade/views/ViewTabs.h"
#include "ui/MessageBox.h"

namespace
{
using enum OrderCell;

const RuntimeClass<CViewStrategyDeal> record;

constexpr OrderColumn kLegs[] = {{Tick, text::ListTick, 36},
                                 {Actions, text::ListActions, 48},
                                 {Side, text::ListSide, 100},
                                 {Product, text::TrackProduct, 216},
                                 {OtherProduct, text::ListOtherProduct, 70},
                                 {LivePrice, text::ListLivePrice, 64},
                                 {Volume, text::ListContracts, 110},
                                 {Price, text::StrategyPrice, 204},
                                 {Offset, text::ListOffset, 70},
                                 {Condition, text::ListCondition, 60}};

// The last price of now, where it has none yet. False: it stays as it is.
bool TakeOffer(COrder& leg)
{
    // A leg qualifies while it waits for a quote, has a price of 0 and is of a type with a price
    // of its own. An order on its way is left alone. The live price may itself be 0, which counts
    // as no offer.
    const bool lacksPrice = leg.FromQuote && leg.Price == 0 && HasOwnPrice(leg.PT);
    if (!lacksPrice || preparedorder::IsOnItsWay(leg) || !HasCurrentQuote(leg.ProdID)) return false;
    leg.Price = indexoptions::GetLivePrice(leg.ProdID);
    return leg.Price != 0;
}

// The cast is unchecked; it relies on ShowLegs, which puts rows of this type into the report.
CStockTradeRec& ToRow(const CXTPReportRecords::Ptr& each) { return static_cast<CStockTradeRec&>(*each); }
} // namespace

constinit const OrderColumns kLegColumns = kLegs;

CViewStrategyDeal::CViewStrategyDeal()
    : CViewStrategyTitleReport({.market = AccountKind::Futures, .shown = shows::Fills})
{
    using Me = CViewStrategyDeal;
    On(CommandId{AddOption}, [this] { AddContract(Lm_DEAL::Option); });
    On(CommandId{AddFuture}, [this] { AddContract(Lm_DEAL::Futures); });
    On(CommandId{StrikesUp}, [this] { Shift(true); });
    On(CommandId{StrikesDown}, [this] { Shift(false); });
    On(CommandId{Multiply}, &Me::ChooseTimes);
    On(CommandId{TickAll}, [this] { TickLegs(true); });
    On(CommandId{DeleteTicked}, [this] {
        // DeleteLegs goes by the ticks of the legs, so those in the report are committed first; if
        // that fails, nothing is deleted.
        if (GetReport().CommitTicks()) DeleteLegs(GetLegs(true));
    });
    On(CommandId{Send}, &Me::SendLegs);
    On(CommandId{Terms}, &Me::ChooseTerms);
    On(CommandId{Track}, &Me::TrackTicked);
    On(CommandId{Import}, &Me::ChooseImport);
    On(CommandId{Export}, &Me::ChooseExport);
    On(CommandId{Keep}, [this] { CBucketOrderMgr::Get().SetKeepOrder(bucketKey_, keep_.GetCheck()); });
    On(CommandRange{FirstStrategy, LastStrategy}, &Me::ChooseStrategy);
    On(WM_RVNOTIFY, &Me::OnRvNotify);
    On(WM_SERIESRELOADED, &Me::OnSeriesReloaded);
    On(WM_BUCKETSYNC, &Me::OnBucketSync);
    HandleEditing();
}

CViewStrategyDeal::~CViewStrategyDeal() { DestroyWindow(); }

// --- The window

bool CViewStrategyDeal::OnCreate()
{
    // Stops at the first part that fails. The tools and panes must exist before ResetView, since
    // ShowLegs uses them.
    if (!CViewStrategyTitleReport::OnCreate() || !CreateTools() || !quotes_.Create(*this) || !panes_.Create(*this))
        return false;
    GetDlgItem(kQuery.value)->SetWindowText(text::StrategyPositions);
    CXTPReportControl::Options options = GetReport().GetOptions();
    options.keepsPlaces = true;
    GetReport().SetOptions(options);
    for (int place = 0; place < std::ssize(kLegs); ++place) {
        CXTPReportColumn& column = GetReport().GetColumns().Add(MakeColumn(kLegs[place], place));
        if (kLegs[place].cell == Price) column.isAutoSize = false; // it follows the market too
        if (kLegs[place].cell == Product) {
            column.alignment = DT_LEFT;
            column.longText = "台指11W5卖17000(TX517000W6)"; // else a longer name would move 市 under his click
        }
    }
    ResetView();
    return CBucketOrderMgr::Get().AddListener(GetSafeHwnd());
}

bool CViewStrategyDeal::CreateTools()
{
    constexpr std::pair<int, TextId> kButtons[] = {{AddOption, text::StrategyAddOption},
                                                   {AddFuture, text::StrategyAddFuture},
                                                   {StrikesUp, text::StrategyStrikesUp},
                                                   {StrikesDown, text::StrategyStrikesDown},
                                                   {Multiply, text::StrategyMultiply},
                                                   {Terms, text::StrategyTerms},
                                                   {TickAll, text::StrategyTickAll},
                                                   {DeleteTicked, text::StrategyDelete},
                                                   {Send, text::StrategySend},
                                                   {Track, text::StrategyTrack},
                                                   {Import, text::StrategyImport},
                                                   {Export, text::StrategyExport}};
    for (const auto& [id, text] : kButtons)
        if (!buttons_.emplace_back(std::make_unique<CButton>())
                 ->Create(*this, {.kind = ControlKind::Button, .id = id, .text = CString(text)}))
            return false;
    const CString keep(text::StrategyKeep), track(text::StrategyTrackSent);
    if (!keep_.Create(*this, {.kind = ControlKind::CheckBox, .id = Keep, .text = keep}) ||
        !trackSent_.Create(*this, {.kind = ControlKind::CheckBox, .id = TrackSent, .text = track}))
        return false;
    trackSent_.SetCheck(true);
    return true;
}

void CViewStrategyDeal::OnDestroy()
{
    // While the rows and the tab are still there, what he is typing can reach its leg.
    GetReport().CommitEdit();
    // The set is emptied as the loop begins, so a symbol is given back once. StockMgr may already
    // be gone by now.
    for (const CString& symbol : std::exchange(subscribed_, {}))
        if (StockMgr()) StockMgr()->DelPoolStockKey(symbol);
    CBucketOrderMgr::RemoveListener(GetSafeHwnd());
    CViewStrategyTitleReport::OnDestroy();
}

// The tools take as many lines as they need.
void CViewStrategyDeal::LayoutBody(const CRect& body)
{
    constexpr int kGap = 4, kHeight = 22;
    CPoint at{kGap, body.top};
    const auto place = [&](CControl& tool) {
        const int width = tool.GetBestSize().cx;
        // With body.right at 800, a tool 80 wide at 730 would end at 810, past 796, so it starts
        // the next line, 26 lower. A tool that already begins a line stays there, however wide it
        // is.
        if (at.x > kGap && at.x + width > body.right - kGap) at = {kGap, at.y + kHeight + kGap};
        tool.MoveWindow({at.x, at.y, at.x + width, at.y + kHeight});
        at.x += width + kGap;
    };
    for (const auto& button : buttons_)
        place(*button);
    place(keep_);
    place(trackSent_);
    // The list gets two fifths of what the tools leave and the panes the rest: between 60 and 560
    // the border lies at 260. If the tools fill the body, both get no height rather than a
    // negative one.
    const int top = at.y + kHeight + kGap, bottom = std::max(body.bottom, top), middle = top + (bottom - top) * 2 / 5;
    CViewStrategyTitleReport::LayoutBody({0, top, body.right, middle});
    panes_.MoveWindow({0, middle, body.right, bottom});
}

// Whoever logs in next does not see the legs; they wait for the same customer.
void CViewStrategyDeal::EnableDeal(const CString& service, bool enable)
{
    CViewStrategyTitleReport::EnableDeal(service, enable);
    for (const auto& button : buttons_)
        button->EnableWindow(enable);
    // Parked legs belong to the customer who was logged in and must not turn up in the tab that
    // ShareLegs takes for the next one.
    parked_.clear();
    ShareLegs();
}

void CViewStrategyDeal::OnInitialUpdate()
{
    ShowLegs();
    CViewStrategyTitleReport::OnInitialUpdate();
}

void CViewStrategyDeal::ResetView()
{
    // An answer still to come would otherwise replace the legs; without replaced_ it can do no
    // more than take off closed positions.
    replaced_.reset();
    ClaimNothing();
    ShowLegs();
}

// The account may hold more than the list has: he has not asked, or has opened other positions since.
void CViewStrategyDeal::ClaimNothing()
{
    ShowStatus({});
    GetReport().GetPaintManager().noItemsText = text::StrategyNoLegs;
}

void CViewStrategyDeal::DoPropExchange(CXTPPropExchangeXMLNode& px)
{
    CViewStrategyTitleReport::DoPropExchange(px);
    if (px.IsLoading()) CreateStrategyButtons(px.GetNode().SelectSingleNode(tradekey::StrategyButtons));
}

void CViewStrategyDeal::CreateStrategyButtons(const CXmlNode& section)
{
    const CViewTabs* const tabs = GetVazViewFace() ? GetVazViewFace()->GetTabControl() : nullptr;
    for (const CXmlNode& each : section.GetChildren(tradekey::StrategyButton)) {
        const CXmlNode view = tabs ? tabs->GetSection(each.GetInt(tradekey::RefView, -1)) : CXmlNode();
        // The id follows from the place in strategies_, so it rises only with a view that was
        // found; a missing one is skipped without leaving a gap.
        const int place = static_cast<int>(strategies_.size()), id = FirstStrategy + place;
        if (!view || id > LastStrategy) continue;
        strategies_.push_back(view);
        // The button goes in at place, before the tools that CreateTools has made, so LayoutBody
        // puts the strategies first and in their own order.
        const CString title = view.GetAttribute(tradekey::Description) + " ▼";
        (*buttons_.insert(buttons_.begin() + place, std::make_unique<CButton>()))
            ->Create(*this, {.kind = ControlKind::Button, .id = id, .text = title});
    }
}

// --- Legs

// What he is typing in a row belongs to its leg.
void CViewStrategyDeal::ShareLegs()
{
    // The edit has to end before its row is removed and before bucketKey_ changes, or the text
    // could be lost or miss its leg.
    GetReport().CommitEdit();
    GetReport().GetRecords().RemoveAll();
    CBucketOrderMgr& buckets = CBucketOrderMgr::Get();
    bucketKey_ = DealMgr()->IsLoggedIn() ? buckets.ShareTab(CBucketOrderMgr::kLegs).Key : CString();
    ShowLegs();
}

// What an account holds, and what closes that, is there for no other; what else he has prepared goes out for the one
// that he chooses.
OrderArray CViewStrategyDeal::GetLegs(bool tickedOnly) const
{
    const CBucketTab* const tab = CBucketOrderMgr::Get().FindTab(bucketKey_);
    const std::vector<AccInfo> accounts = GetSelectedAccounts();
    // This is a list of its own over shared orders: erasing from it leaves the tab alone, but a
    // change to a leg here changes the tab's order too.
    OrderArray legs = tab ? tab->Orders : OrderArray();
    std::erase_if(legs, [&accounts](const auto& leg) {
        const bool isOfAccount = leg->StateWord & (orderstate::Held | orderstate::Closing);
        return isOfAccount && std::ranges::count(accounts, leg->DealAcc, &AccInfo::tradeID) == 0;
    });
    if (tickedOnly) std::erase_if(legs, [](const auto& leg) { return !leg->CheckFlag; });
    return legs;
}

OrderArray CViewStrategyDeal::GetIdle(OrderArray orders) const
{
    std::erase_if(orders, [this](const auto& order) { return IsSending({order}); });
    return orders;
}

bool CViewStrategyDeal::SetOrder(const OrderArray& orders)
{
    OrderArray legs;
    for (const auto& order : orders) {
        // An order and each of its SubOrders become legs of their own, the latter with the
        // strategy key of the main order. A main order without volume falls away below, while its
        // parts stay.
        legs.push_back(CopyLegOrder(*order));
        for (const COrder& below : order->SubOrders)
            legs.emplace_back(CopyLegOrder(below))->StrategyKey = order->StrategyKey;
    }
    std::erase_if(legs, [](const auto& leg) { return leg->Vol <= 0; });
    if (legs.empty() || bucketKey_.empty()) return false;
    // Comes before AddLegs, which books the legs on the first selected account. orders cannot be
    // empty here, as the legs came from it.
    SelectAccount(orders.front()->DealAcc);
    TickLegs(false);
    for (const auto& leg : legs)
        leg->CheckFlag = true;
    AddLegs(legs);
    return true;
}

// What is no option or future on the index is left out, and he is told.
void CViewStrategyDeal::AddLegs(const OrderArray& orders)
{
    const std::vector<AccInfo> accounts = GetSelectedAccounts();
    OrderArray legs;
    int foreign = 0;
    for (const auto& order : orders) {
        const indexoptions::Belongs belongs = indexoptions::IsIndexContract(order->ProdID);
        if (belongs != indexoptions::Belongs::Yes) {
            // A contract that cannot be judged yet waits in parked_ until OnSeriesReloaded sends
            // it through here again.
            if (belongs == indexoptions::Belongs::Unknown) parked_.push_back(order);
            else ++foreign;
            continue;
        }
        // When it was made, it may not have been known. What stands for the near month is another contract soon.
        order->SetSymbol(CString(order->ProdID));
        order->Vol = std::min(order->Vol, kMostOfLeg);
        if (order->Cond == Lm_COND::None) order->Cond = Lm_COND::ROD;
        if (!accounts.empty()) order->SetAccount(DealMgr()->GetActServiceTSID(), accounts[0]);
        legs.push_back(order);
    }
    CBucketOrderMgr::Get().AddOrder(bucketKey_, legs);
    if (foreign > 0) ShowStatus(Format(text::StrategyOtherProducts, foreign));
}

void CViewStrategyDeal::RemoveLegs(const OrderArray& orders)
{
    // GetIdle leaves out what is being sent, so such an order stays in the list.
    CBucketOrderMgr::Get().RemoveOrder(bucketKey_, GetIdle(orders));
}

void CViewStrategyDeal::UpdateLegs(const OrderArray& orders) { CBucketOrderMgr::Get().UpdateOrder(bucketKey_, orders); }

// --- Rows

void CViewStrategyDeal::OnBucketSync(const BucketSyncInfo& info)
{
    // A reload may replace the orders by new objects, so ShareLegs fetches the tab again and
    // builds all rows anew. Other changes matter here if they concern this view's own tab.
    if (info.Kind == BucketSyncInfo::Change::Reloaded) ShareLegs();
    else if (info.Tab && info.Tab->Key == bucketKey_) ShowLegs();
}

// The row of a leg that stays does too, with whatever he is doing there.
void CViewStrategyDeal::ShowLegs()
{
    const CActionArgs deleting{{.command = rowcommand::Delete}};
    const OrderArray legs = GetLegs();
    const CBucketTab* const tab = CBucketOrderMgr::Get().FindTab(bucketKey_);
    keep_.SetCheck(tab && tab->KeepOrder);
    for (const int id : {StrikesUp, StrikesDown, Multiply, Terms, TickAll, Export}) // of which each works on all legs
        GetDlgItem(id)->EnableWindow(!legs.empty());
    CXTPReportRecords& records = GetReport().GetRecords();
    for (int place = records.GetCount() - 1; place >= 0; --place)
        if (std::ranges::count(legs, ToRow(records.GetAll()[place]).GetOrder()) == 0) records.RemoveAt(place);
    for (int place = 0; place < std::ssize(legs); ++place) {
        // Where the rows that are left follow the order of the legs, one pass fills the gaps. With
        // legs A, B, C and rows A, C, B goes in at place 1, and C then fits at place 2.
        if (place < records.GetCount() && ToRow(records.GetAll()[place]).GetOrder() == legs[place]) continue;
        const auto row = std::make_shared<CStockTradeRec>(true, deleting, legs[place]);
        row->SetMaxVolume(kMostOfLeg);
        records.InsertAt(place, row);
    }
    const std::vector<AccInfo> accounts = GetSelectedAccounts();
    for (const CXTPReportRecords::Ptr& each : records.GetAll()) {
        COrder& leg = *ToRow(each).GetOrder();
        Subscribe(leg.ProdID);
        TakeOffer(leg);
        ShowOrder(ToRow(each), kLegColumns);
        ShowLivePrice(ToRow(each), kLegColumns);
        // What another account was refused this one may order.
        const bool isOfAccount = std::ranges::count(accounts, leg.DealAcc, &AccInfo::tradeID) > 0;
        if (!isOfAccount && !preparedorder::MayStand(leg)) each->preview.clear();
    }
    GetReport().Populate();
    GetReport().AdjustColWidth(CXTPReportControl::Fit::Tight, {FindColumn(kLegColumns, Product), 80});
    OrderArray decided = GetLegs(true);
    std::erase_if(decided, [](const auto& leg) { return leg->BS == Lm_BS::None; }); // it may earn this or the opposite
    panes_.SetLegs(decided);
}

CString CViewStrategyDeal::IdentifyRecord(const CXTPReportRecord& record) const
{
    return dynamic_cast<const CStockTradeRec&>(record).GetOrder()->BucketKey;
}

std::shared_ptr<COrder> CViewStrategyDeal::GetOrder(const ReportCell& cell) const
{
    const auto* const row = dynamic_cast<const CStockTradeRec*>(cell.record.get());
    // All of them may have been read anew since the row was made.
    return row ? CBucketOrderMgr::Get().FindOrder(bucketKey_, row->GetOrder()->BucketKey) : nullptr;
}

// --- Quotes

// It stays until the view ends: a leg often comes back to a strike.
void CViewStrategyDeal::Subscribe(const CString& symbol)
{
    // Remembered after success alone, so a symbol that was refused is tried again at the next
    // ShowLegs.
    if (!subscribed_.contains(symbol) && StockMgr()->AddPoolStockKey(symbol)) subscribed_.insert(symbol);
}

void CViewStrategyDeal::OnSeriesReloaded()
{
    // exchange empties parked_ before AddLegs runs, which may park again what is still unknown.
    if (DealMgr()->IsLoggedIn() && !parked_.empty()) AddLegs(std::exchange(parked_, {}));
}

int CViewStrategyDeal::OnRvNotify(const RvNotify& notify)
{
    const bool concernsAll = notify.code == RvCode::SystemStatus; // a dead line shows no prices
    bool isShown = false;
    OrderArray offered;
    for (const CXTPReportRecords::Ptr& each : GetReport().GetRecords().GetAll()) {
        CStockTradeRec& row = ToRow(each);
        const std::shared_ptr<COrder> order = row.GetOrder();
        if (!concernsAll && !CStaticKey(order->ProdID).IsMyID(notify.GetSymbol())) continue;
        if (TakeOffer(*order)) {
            order->OfferedAt = GetTickCount();
            offered.push_back(order);
        }
        ShowLivePrice(row, kLegColumns);
        isShown = true;
    }
    // Passed on after the loop, since a sync message from the manager leads to ShowLegs, which may
    // insert or remove the very rows being walked.
    if (!offered.empty()) UpdateLegs(offered);
    if (isShown) GetReport().RedrawControl();
    if (isShown || indexoptions::ConcernsFigures(notify)) panes_.OnPriceChanged();
    return isShown;
}

// --- His positions

// He asks for them himself. From then on it follows what he closes.
bool CViewStrategyDeal::HasQuestion() const
{
    return replaced_ ||
           std::ranges::any_of(GetLegs(), [](const auto& leg) { return (leg->StateWord & orderstate::Held) != 0; });
}

// He is asked before they replace what he has prepared.
void CViewStrategyDeal::OnQueryButton()
{
    OrderArray prepared = GetIdle(GetLegs());
    // Held legs came from the account and may go without a question. The number he is asked about
    // covers the other legs that are not being sent.
    std::erase_if(prepared, [](const auto& leg) { return leg->StateWord & orderstate::Held; });
    constexpr unsigned kQuestion = MB_YESNO | MB_ICONQUESTION | MB_DEFBUTTON2;
    // The view may be closed while the box is open; self shows that before a member is touched.
    const WndPtr<CViewStrategyDeal> self(this);
    const CString question = Format(text::StrategyReplace, prepared.size());
    if (!prepared.empty() && ShowMessage(GetTopLevel(), question, kQuestion) != DialogResult::Yes) return;
    if (!self) return;
    // ReplaceLegs removes just these prepared legs, and HandleResult replaces because a value is
    // present. An empty list counts as one too; nullopt alone means that he has not asked.
    replaced_ = prepared;
    CViewStrategyTitleReport::OnQueryButton();
}

RequestPtr CViewStrategyDeal::MakeRequest(ITSObject& object) { return LmpRequest_TFXQueryOI(object); }

void CViewStrategyDeal::HandleResult(const std::vector<Answer>& answers)
{
    // Reads the first answer. None at all, or one that is no list of positions, leaves the legs as
    // they are. replaced_ is cleared even then, so a later answer cannot replace legs on the
    // strength of an earlier consent.
    const std::optional<OrderArray> open = answers.empty() ? std::nullopt : ReadOpenLegs(answers[0].result);
    const std::optional<OrderArray> replaced = std::exchange(replaced_, std::nullopt);
    if (!open) return;
    if (replaced) ReplaceLegs(*replaced, *open);
    else TakeClosed(*open);
}

void CViewStrategyDeal::ReplaceLegs(const OrderArray& replaced, const OrderArray& open)
{
    OrderArray former = GetLegs();
    // What remains in former is to go: all held legs and the prepared ones he agreed to give up.
    // With H held and P1 prepared when he asked, and P2 added since, H and P1 go and P2 stays.
    std::erase_if(former, [&replaced](const auto& leg) { // what he has prepared since he asked stays
        return !(leg->StateWord & orderstate::Held) && std::ranges::count(replaced, leg) == 0;
    });
    RemoveLegs(former);
    AddLegs(open);
    ShareLegs(); // no row of the former ones stays
}

// A row goes, and its number falls, with the position. What he has entered there since his login stays.
void CViewStrategyDeal::TakeClosed(const OrderArray& open)
{
    OrderArray less, closed;
    for (const auto& leg : GetIdle(GetLegs())) {
        if (!(leg->StateWord & orderstate::Held)) continue;
        const auto isIt = [&leg](const auto& each) { return each->ProdID == leg->ProdID && each->BS == leg->BS; };
        const auto position = std::ranges::find_if(open, isIt);
        // The number last known from the account. 0 means that none is kept, so the leg's own
        // volume becomes the starting point.
        int& known = leg->Position.Qty; // which no file has
        if (known == 0) known = leg->Vol;
        // A volume that differs from the known one was entered here, so the leg is neither cut nor
        // removed.
        if (leg->Vol != known) continue;
        if (position != open.end()) {
            // A leg of 5 whose position is now 3 falls to 3, and known with it, so the next answer
            // is compared with 3. A position that has grown changes nothing.
            if (known > (*position)->Vol) less.emplace_back(leg)->Vol = known = (*position)->Vol;
        } else if (leg->FromQuote) {
            // A leg with a price that no longer waits for a quote does not get here and stays,
            // though its position is gone.
            closed.push_back(leg);
        }
    }
    ClaimNothing();
    if (!less.empty()) UpdateLegs(less);
    if (!closed.empty()) RemoveLegs(closed);
}
