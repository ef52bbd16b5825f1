/*
 * Lets the customer prepare legs of index options and futures as rows of a report, with panes
 * below that are given the ticked ones. Legs from storage, strategies or open positions all enter
 * through AddLegs, and ShowLegs then brings rows and panes up to date. Quotes arrive in
 * OnRvNotify, which fills in missing prices and renews those taken from old quotes. Legs that
 * can't be shown yet wait in parked_, because dealing is disabled or their contract is not known;
 * EnableDeal and OnSeriesReloaded try them again.
 */
#include "trade/strategies/deal/ViewStrategyDeal.h"

#include "LmProxy2/Queries.h"
#include "kyStock/CurrentQuote.h"
#include "kyTrade/DealMgr.h"
#include "kyTrade/StockMgr2.h"
#include "kyTrade/TradeKeys.h"
#include "resources/texts/OrderLists.h"
#include "resources/texts/Strategies.h"
#include "trade/buckets/BucketOrderMgr.h"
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

constexpr const char* kOwner = "Accounts"; // of the stored legs

// Joins the service and the trade IDs with blanks, such as "S A1 A2". It is compared as a whole,
// so the same accounts in another order count as different ones.
CString DescribeAccounts()
{
    CString text = DealMgr()->GetActServiceTSID();
    for (const AccInfo& account : DealMgr()->GetAccounts())
        text += " " + account.tradeID;
    return text;
}

// The cast is unchecked: the report may hold only records of this type, as AddLegs makes them.
CStockTradeRec& ToRow(const CXTPReportRecords::Ptr& each) { return static_cast<CStockTradeRec&>(*each); }
} // namespace

// Initialized before any dynamic initialization, so static objects elsewhere can rely on it.
constinit const OrderColumns kLegColumns = kLegs;

CViewStrategyDeal::CViewStrategyDeal() : CViewStrategyTitleReport({.market = AccountKind::Futures})
{
    using Me = CViewStrategyDeal;
    On(CommandId{AddOption}, [this] { AddContract(Lm_DEAL::Option); });
    On(CommandId{AddFuture}, [this] { AddContract(Lm_DEAL::Futures); });
    On(CommandId{StrikesUp}, [this] { Shift(true); });
    On(CommandId{StrikesDown}, [this] { Shift(false); });
    On(CommandId{Multiply}, &Me::ChooseTimes);
    On(CommandId{TickAll}, [this] { TickLegs(true); });
    On(CommandId{DeleteTicked}, [this] { DeleteLegs(GetLegs(true)); });
    On(CommandId{Send}, &Me::SendLegs);
    On(CommandId{Terms}, &Me::ChooseTerms);
    On(CommandId{Track}, &Me::TrackTicked);
    On(CommandId{Import}, &Me::ChooseImport);
    On(CommandId{Export}, &Me::ChooseExport);
    // CreateStrategyButtons numbers its buttons from this range: FirstStrategy plus the place in
    // strategies_.
    On(CommandRange{FirstStrategy, LastStrategy}, &Me::ChooseStrategy);
    On(WM_RVNOTIFY, &Me::OnRvNotify);
    On(WM_SERIESRELOADED, &Me::OnSeriesReloaded);
    HandleEditing();
}

// The window must end here, while this class's members and its OnDestroy still exist; from a base
// destructor, a virtual call would no longer reach them.
CViewStrategyDeal::~CViewStrategyDeal() { DestroyWindow(); }

// --- The window

bool CViewStrategyDeal::OnCreate()
{
    if (!CViewStrategyTitleReport::OnCreate() || !CreateTools() || !quotes_.Create(*this) || !panes_.Create(*this))
        return false;
    GetDlgItem(kQuery.value)->SetWindowText(text::StrategyPositions);
    for (int place = 0; place < std::ssize(kLegs); ++place) {
        const bool followsMarket = kLegs[place].cell == LivePrice || kLegs[place].cell == Price;
        CXTPReportColumn& column = GetReport().GetColumns().Add(MakeColumn(kLegs[place], place));
        column.isAutoSize = !followsMarket; // whole at any price
        if (kLegs[place].cell == Product) column.alignment = DT_LEFT;
    }
    GetReport().GetPaintManager().noItemsText = text::StrategyNoLegs;
    return true;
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
    // Of the two boxes DoPropExchange stores only keep_, so this one begins ticked each time.
    trackSent_.SetCheck(true);
    return true;
}

void CViewStrategyDeal::OnDestroy()
{
    // Gives back what Subscribe took. The set is emptied first, so nothing can be given back
    // twice.
    for (const CString& symbol : std::exchange(subscribed_, {}))
        if (StockMgr()) StockMgr()->DelPoolStockKey(symbol);
    CViewStrategyTitleReport::OnDestroy();
}

// The tools take as many lines as they need.
void CViewStrategyDeal::LayoutBody(const CRect& body)
{
    constexpr int kGap = 4, kHeight = 22;
    CPoint at{kGap, body.top};
    const auto place = [&](CControl& tool) {
        const int width = tool.GetBestSize().cx;
        // The first tool of a line stays there even if it is too wide. With a right edge of 300, a
        // tool 110 wide at 200 would end at 310, beyond 296, and so begins the next line, 26
        // lower.
        if (at.x > kGap && at.x + width > body.right - kGap) at = {kGap, at.y + kHeight + kGap};
        tool.MoveWindow({at.x, at.y, at.x + width, at.y + kHeight});
        at.x += width + kGap;
    };
    for (const auto& button : buttons_)
        place(*button);
    place(keep_);
    place(trackSent_);
    // The legs get two fifths of what the tools leave, the panes the rest: from 100 to 600 the
    // border is at 300. The maximum keeps the height from going negative when the tools fill the
    // body.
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
    if (!enable) {
        const OrderArray legs = GetLegs();
        // In front of those already waiting, so that the shown legs keep their place before them.
        parked_.insert(parked_.begin(), legs.begin(), legs.end());
        return RemoveLegs(legs);
    }
    const CString accounts = DescribeAccounts();
    // accounts_ may come from the stored settings, so legs loaded with them survive the first
    // login only if the accounts are the same.
    if (std::exchange(accounts_, accounts) != accounts) parked_.clear();
    // parked_ must be empty before AddLegs runs, since AddLegs puts legs of unknown contracts back
    // into it.
    AddLegs(std::exchange(parked_, {}));
}

void CViewStrategyDeal::DoPropExchange(CXTPPropExchangeXMLNode& px)
{
    CViewStrategyTitleReport::DoPropExchange(px);
    CXTPPropExchangeXMLNode own = px.GetSection(tradekey::UserUI);
    bool keeps = keep_.GetCheck();
    own.Exchange(tradekey::KeepOrder, keeps);
    own.Exchange(kOwner, accounts_);
    if (!px.IsLoading()) {
        OrderArray legs = GetLegs();
        // Waiting legs are stored with the shown ones; otherwise saving while dealing is disabled
        // would lose them.
        legs.insert(legs.end(), parked_.begin(), parked_.end());
        // A leg that is on its way or may stand is not stored, so a restored list can't offer it
        // for sending a second time.
        std::erase_if(legs,
                      [](const auto& leg) { return preparedorder::IsOnItsWay(*leg) || preparedorder::MayStand(*leg); });
        return SaveOrderList(px.GetNode(), legs);
    }
    keep_.SetCheck(keeps);
    // Loaded legs do not go straight into the table: they wait for EnableDeal or for the series.
    parked_ = LoadLegs(px.GetNode());
    CreateStrategyButtons(px.GetNode().SelectSingleNode(tradekey::StrategyButtons));
}

void CViewStrategyDeal::CreateStrategyButtons(const CXmlNode& section)
{
    const CViewTabs* const tabs = GetVazViewFace() ? GetVazViewFace()->GetTabControl() : nullptr;
    for (const CXmlNode& each : section.GetChildren(tradekey::StrategyButton)) {
        const CXmlNode view = tabs ? tabs->GetSection(each.GetInt(tradekey::RefView, -1)) : CXmlNode();
        const int place = static_cast<int>(strategies_.size()), id = FirstStrategy + place;
        // A button without its view, or beyond the range, is left out and uses up no id, so ids
        // and places in strategies_ stay in step.
        if (!view || id > LastStrategy) continue;
        strategies_.push_back(view);
        const CString title = view.GetAttribute(tradekey::Description) + " ▼";
        (*buttons_.insert(buttons_.begin() + place, std::make_unique<CButton>()))
            ->Create(*this, {.kind = ControlKind::Button, .id = id, .text = title});
    }
}

// --- Legs

OrderArray CViewStrategyDeal::GetLegs(bool tickedOnly)
{
    // The rows share these orders, so a change made through the list is a change of the leg in the
    // table.
    OrderArray orders;
    for (const CXTPReportRecords::Ptr& each : GetReport().GetRecords().GetAll())
        if (const auto& order = ToRow(each).GetOrder(); order->CheckFlag || !tickedOnly) orders.push_back(order);
    return orders;
}

OrderArray CViewStrategyDeal::GetIdleLegs()
{
    OrderArray legs = GetLegs();
    std::erase_if(legs, [](const auto& leg) { return preparedorder::IsOnItsWay(*leg); });
    return legs;
}

// Flattens each order and its SubOrders into legs: one order with two below it gives three, all
// under the order's StrategyKey. Legs without volume then drop out. If none is left it returns
// false, and the table is as it was.
bool CViewStrategyDeal::SetOrder(const OrderArray& orders)
{
    OrderArray legs;
    for (const auto& order : orders) {
        legs.push_back(CopyLegOrder(*order));
        for (const COrder& below : order->SubOrders)
            legs.emplace_back(CopyLegOrder(below))->StrategyKey = order->StrategyKey;
    }
    std::erase_if(legs, [](const auto& leg) { return leg->Vol <= 0; });
    if (legs.empty()) return false;
    // The old ticks go, so that commands on ticked legs, and the panes, concern only the new ones.
    for (const auto& order : GetLegs())
        order->CheckFlag = false;
    for (const auto& leg : legs)
        leg->CheckFlag = true;
    AddLegs(legs);
    return true;
}

// What is no option or future on the index is left out, and he is told.
void CViewStrategyDeal::AddLegs(const OrderArray& orders)
{
    const CActionArgs deleting{{.command = rowcommand::Delete}};
    int foreign = 0;
    for (const auto& order : orders) {
        const indexoptions::Belongs belongs = indexoptions::IsIndexContract(order->ProdID);
        if (belongs != indexoptions::Belongs::Yes) {
            // An unknown contract may be known once the series are loaded, so its leg waits and is
            // not counted among the refused.
            if (belongs == indexoptions::Belongs::Unknown) parked_.push_back(order);
            else ++foreign;
            continue;
        }
        // When it was stored, it may not have been known. What stands for the near month is another contract soon.
        order->SetSymbol(CStaticKey(order->ProdID).GetReadID());
        order->Vol = std::min(order->Vol, kMostOfLeg);
        // A leg gets a new key each time it is taken in, also when it comes back from parked_.
        order->BucketKey = NewGuidText();
        if (order->Cond == Lm_COND::None) order->Cond = Lm_COND::ROD;
        Subscribe(order->ProdID);
        OfferPrice(order);
        const auto row = std::make_shared<CStockTradeRec>(true, deleting, order);
        row->SetMaxVolume(kMostOfLeg);
        GetReport().AddRecord2(row);
    }
    ShowLegs();
    if (foreign > 0) ShowStatus(Format(text::StrategyOtherProducts, foreign));
}

void CViewStrategyDeal::RemoveLegs(const OrderArray& orders)
{
    CXTPReportRecords& records = GetReport().GetRecords();
    // From the end, because a removal moves the rows behind it. Orders are matched as objects, not
    // by content, so a second leg with the same contract and price stays.
    for (int place = records.GetCount() - 1; place >= 0; --place)
        if (std::ranges::count(orders, ToRow(records.GetAll()[place]).GetOrder()) > 0) records.RemoveAt(place);
    ShowLegs();
}

void CViewStrategyDeal::ShowLegs()
{
    for (const CXTPReportRecords::Ptr& each : GetReport().GetRecords().GetAll()) {
        ShowOrder(ToRow(each), kLegColumns);
        ShowLivePrice(ToRow(each), kLegColumns);
    }
    GetReport().Populate();
    GetReport().AdjustColWidth(CXTPReportControl::Fit::Tight, {FindColumn(kLegColumns, Product), 80});
    OrderArray decided = GetLegs(true);
    std::erase_if(decided, [](const auto& leg) { return leg->BS == Lm_BS::None; }); // it may earn this or the opposite
    panes_.SetLegs(decided);
}

std::shared_ptr<COrder> CViewStrategyDeal::GetOrder(const ReportCell& cell) const
{
    // Gives null for a cell without a record, or with one of another type.
    const auto* const row = dynamic_cast<const CStockTradeRec*>(cell.record.get());
    return row ? row->GetOrder() : nullptr;
}

// --- Quotes

// It stays until the view ends: a leg often comes back to a strike.
void CViewStrategyDeal::Subscribe(const CString& symbol)
{
    // A symbol that could not be added is not noted, so the next leg with it tries again.
    if (!subscribed_.contains(symbol) && StockMgr()->AddPoolStockKey(symbol)) subscribed_.insert(symbol);
}

// Fills in a price only where the price type has one and it is still 0, so a price already set is
// never replaced here. FromQuote marks a price taken without a current quote, for RenewOffer to
// replace later.
void CViewStrategyDeal::OfferPrice(const std::shared_ptr<COrder>& order)
{
    if (!HasOwnPrice(order->PT) || order->Price != 0) return;
    order->Price = indexoptions::GetLivePrice(order->ProdID);
    order->FromQuote = !HasCurrentQuote(order->ProdID);
}

// An offer at a price that may be old is made again once the quote has come.
bool CViewStrategyDeal::RenewOffer(const std::shared_ptr<COrder>& order)
{
    if (!order->FromQuote || !HasCurrentQuote(order->ProdID)) return false;
    order->FromQuote = false;
    // OfferPrice passes over a price other than 0, so the old one must be cleared first.
    if (HasOwnPrice(order->PT)) order->Price = 0;
    OfferPrice(order);
    return true;
}

void CViewStrategyDeal::RenewOffers(const OrderArray& orders)
{
    for (const auto& order : orders) {
        // Marks each offer as old to force its renewal. Where no current quote is there, the mark
        // stays, and the price is renewed when one comes.
        order->FromQuote = true;
        RenewOffer(order);
    }
    ShowLegs();
}

void CViewStrategyDeal::OnSeriesReloaded()
{
    // Before the login the legs stay parked; EnableDeal takes them up.
    if (DealMgr()->IsLoggedIn() && !parked_.empty()) AddLegs(std::exchange(parked_, {}));
}

int CViewStrategyDeal::OnRvNotify(const RvNotify& notify)
{
    const bool concernsAll = notify.code == RvCode::SystemStatus; // a dead line shows no prices
    bool isShown = false;
    for (const CXTPReportRecords::Ptr& each : GetReport().GetRecords().GetAll()) {
        CStockTradeRec& row = ToRow(each);
        const std::shared_ptr<COrder> order = row.GetOrder();
        if (!concernsAll && !CStaticKey(order->ProdID).IsMyID(notify.GetSymbol())) continue;
        // hadPrice is read after the renewal. If it was 0 and OfferPrice now finds a price, the
        // whole row is written again; otherwise the live price is enough.
        const bool isRenewed = RenewOffer(order), hadPrice = order->Price != 0;
        OfferPrice(order);
        if (isRenewed || (!hadPrice && order->Price != 0)) ShowOrder(row, kLegColumns);
        ShowLivePrice(row, kLegColumns);
        isShown = true;
    }
    if (isShown) GetReport().RedrawControl();
    // The panes may depend on figures that belong to no leg, so they are told even when no row has
    // changed.
    if (isShown || indexoptions::ConcernsFigures(notify)) panes_.OnPriceChanged();
    return isShown;
}

// --- His positions

RequestPtr CViewStrategyDeal::MakeRequest(ITSObject& object) { return LmpRequest_TFXQueryOI(object); }

// Without a readable answer the table stays as it is. A readable but empty one still removes the
// idle legs.
void CViewStrategyDeal::HandleResult(const std::vector<Answer>& answers)
{
    const std::optional<OrderArray> legs = answers.empty() ? std::nullopt : ReadOpenLegs(answers[0].result);
    if (!legs) return;
    // Legs on their way stay in the table; the others give way to his positions.
    RemoveLegs(GetIdleLegs());
    AddLegs(*legs);
}
