/*
 * Shows the panel beside a quick-trade ladder: products to choose from, totals of the orders, and
 * what is held. The common panel does the layout and the product list; its two derived classes
 * supply the tables and usual products for contracts and for stocks. The host's data arrives
 * through the setters, and clicks go back to the host. ReloadProducts turns the stored list into
 * the grid's, and StoreProducts writes changes back. SetSymbol has to come before SetOrders, which
 * divides by the unit found there.
 */
#include "trade/quick/SideBar.h"

#include "kyStock/CurrentQuote.h"
#include "kySymbol/ListID.h"
#include "kySymbol/StockService.h"
#include "kySymbol/SymbolList.h"
#include "kySymbol/WatchListBox.h"
#include "kyTrade/OrderUtil.h"
#include "kyTrade/StockMgr2.h"
#include "kyTrade/TradeColor.h"
#include "resources/texts/QuickTrade.h"
#include "symbols/SymbolResolution.h"
#include "trade/quick/PositionSum.h"
#include "trade/strategies/rules/RuleBase.h"
#include "ui/DC.h"

namespace
{
using Kind = CCustomRecordItem5::Kind;

constexpr int kLine = 24;
constexpr int kGap = 3;
constexpr int kProductLines = 3; // at least
constexpr int kMostStocks = 100, kMostContracts = 5;

CKYSymbolListMgr& GetLists() { return *StockMgr()->GetStockService().GetSymbolListMgr(); }

// A table knows its own height. Any other part, such as a button, gets one line.
int GetHeightOf(const CWnd& part)
{
    const auto* const table = dynamic_cast<const CSideTable*>(&part);
    return table ? table->GetBestHeight() : kLine;
}
} // namespace

// stored names the member of the mode data that holds this panel's list: fiveProd for contracts,
// prodList for stocks. The same code can so read and write either.
CQTSidePanel::CQTSidePanel(CProductList::Kind kind, int mostProducts, std::vector<CString> CQTModeData::*stored)
    : products_(kind, mostProducts), stored_(stored),
      orders_({{}, {text::SideBuys, Kind::Buy}, {text::SideSells, Kind::Sell}}, {{text::SideOrdered, true},
                                                                                 {text::SideCancelled},
                                                                                 {text::SideUnfilled},
                                                                                 {text::SideFilled},
                                                                                 {text::SideFailed}})
{
    using Me = CQTSidePanel;
    On(ControlId<CButton>{HeldProducts}, &Me::LoadHeldProducts);
    On(ControlId<CComboBox>{Lists}, CBN_SELCHANGE, &Me::OnList);
    On(ControlId<CComboBox>{Lists}, CBN_CLOSEUP, &Me::OnListClosed);
    On(ControlId<CGridButtonCtrl>{Products}, GBN_CLICKED, &Me::OnProduct);
    On(CommandId{Update}, [this] { Refresh(&IQuickTradeHost::RequeryOrders); });
    On(CommandId{UpdatePositions}, [this] { Refresh(&IQuickTradeHost::RequeryPositions); });
}

CQTSidePanel::~CQTSidePanel() = default;

bool CQTSidePanel::Create(CWnd& parent, int id)
{
    return CWnd::Create({.parent = &parent, .id = id, .style = WS_CHILD});
}

bool CQTSidePanel::OnCreate()
{
    grid_.textColor = RGB(0, 0, 255);
    grid_.SetHeiRatio(1.5);
    const CString held = text::SideHeldProducts;
    // The chain stops at the first window that cannot be created. The captions and lists set below
    // need these windows, so they come after it.
    if (!held_.Create(*this, {ControlKind::Button, HeldProducts, {0, 0, 77, kLine}, held, {.noTabStop = true}}) ||
        !listBox_.Create(*this, {ControlKind::DropDownList, Lists, {0, 0, 77, kLine}, "", {.noTabStop = true}}) ||
        !grid_.Create(*this, Products) || !update_.Create(*this, Update) || !orders_.Create(*this, Orders) ||
        !CreateTables())
        return false;
    ShowOrdersStale(false);
    FollowLists();
    return true;
}

int CQTSidePanel::GetBestHeight()
{
    int height = 2 * (kLine + kGap) + kProductLines * kLine + kGap + orders_.GetBestHeight() + kGap;
    for (const CWnd* const table : GetTables())
        if (Shows(*table)) height += GetHeightOf(*table) + kGap;
    return height;
}

void CQTSidePanel::OnSize(CSize size)
{
    // With a width of 200 the button reaches from 3 to 100 and the list from 103 to 197.
    const int left = kGap, right = size.cx - kGap, middle = (left + right) / 2;
    held_.MoveWindow({left, 0, middle, kLine});
    listBox_.MoveWindow({middle + kGap, 0, right, kLine});
    int top = kLine + kGap;
    const auto place = [&](CWnd& window, int height) {
        window.MoveWindow({left, top, right, top + height});
        top += height + kGap;
    };
    // The grid takes up the difference from the best height. A panel 50 higher gives it 122, one
    // 30 lower gives it 42, and it does not go below 0.
    place(grid_, std::max(kProductLines * kLine + size.cy - GetBestHeight(), 0)); // products have what the tables leave
    place(update_, kLine);
    place(orders_, orders_.GetBestHeight());
    for (CWnd* const table : GetTables()) {
        // A hidden table takes no room, and the next one moves up.
        table->ShowWindow(Shows(*table));
        if (Shows(*table)) place(*table, GetHeightOf(*table));
    }
}

// It has less room than the ladder.
void CQTSidePanel::ApplyFont(LOGFONT form)
{
    constexpr int kLargest = 12;
    // A negative height is a character height, so the larger number is the smaller font: -16
    // becomes -12, and -10 stays.
    form.height = std::max(form.height, -kLargest);
    const CFont font(form);
    SetFont(font);
    orders_.GetPaintManager().SetTextFont(font);
    for (CWnd* const table : GetTables())
        if (auto* const report = dynamic_cast<CSideTable*>(table)) report->GetPaintManager().SetTextFont(font);
    OnSize(GetClientRect().Size());
}

void CQTSidePanel::OnPaint()
{
    CPaintDC dc(*this);
    dc.FillSolidRect(GetClientRect(), GetColor(ColorIndexVaz::BuySellNullBase));
}

// --- Products

void CQTSidePanel::FollowLists()
{
    // The name of the chosen list is taken from the old lists_ before the box is filled again, as
    // its place may change.
    const int place = listBox_.GetCurSel();
    lists_ = FillWatchListBox(listBox_, GetLists(), place < 0 ? CString() : CString(lists_[place]));
}

void CQTSidePanel::OnList()
{
    const int place = listBox_.GetCurSel();
    CString symbols;
    if (place < 0 || !GetLists().GetSymoblIDList(lists_[place], symbols, kListUser)) return;
    // This must precede StoreProducts, which would otherwise add the held products' placeholder to
    // the list he has just chosen.
    heldSymbols_.reset();
    products_.SetProducts(Split(symbols, ","));
    StoreProducts();
    grid_.SetFocus();
}

// Where nothing is held, no product is taken away.
void CQTSidePanel::LoadHeldProducts()
{
    // Without a host the list is empty and nothing changes. Otherwise at least one held symbol
    // must be of a kind that this panel takes.
    const std::vector<CString> held = host_ ? host_->GetProductLists() : std::vector<CString>();
    if (std::ranges::any_of(held, [this](const CString& symbol) { return products_.Takes(symbol); })) {
        // Only the placeholder is stored, in place of the whole former list. ReloadProducts puts
        // the current symbols in for it.
        host_->GetModeData().*stored_ = {CQTModeData::kHeldProducts};
        ReloadProducts();
    }
    grid_.SetFocus();
}

// They are no list of his own: another account holds others.
std::vector<CString> CQTSidePanel::NameHeld(std::vector<CString> symbols)
{
    const auto place = std::ranges::find(symbols, CQTModeData::kHeldProducts);
    if (place == symbols.end()) return symbols;
    // It gets a value even if nothing is held. An empty list therefore means that the placeholder
    // is in use but has brought no symbol, which FollowHoldings looks for. The caller has made
    // sure of host_.
    heldSymbols_ = host_->GetProductLists();
    // The held symbols take the placeholder's place: A, placeholder, B with X and Y held becomes
    // A, X, Y, B.
    symbols.insert(symbols.erase(place), heldSymbols_->begin(), heldSymbols_->end());
    return symbols;
}

void CQTSidePanel::FollowAccount()
{
    if (heldSymbols_) ReloadProducts();
}

// What stands there stays under his hand.
void CQTSidePanel::FollowHoldings()
{
    if (heldSymbols_ && heldSymbols_->empty()) ReloadProducts();
}

// A contract that has expired gives its place to a usual one.
void CQTSidePanel::ReloadProducts()
{
    if (!host_) return;
    std::vector<CString> all = host_->GetModeData().*stored_;
    if (all.empty()) all = GetUsualProducts();
    // The placeholder counts as one place. If it is alone and nothing is held, one usual product
    // fills the grid.
    const std::size_t places = all.size();
    // NameHeld sets this only when it finds the placeholder, so an old value has to go first.
    heldSymbols_.reset();
    products_.SetProducts(NameHeld(std::move(all)));
    // If two of five stored contracts are no longer taken, three remain, and usual ones that are
    // not among them fill up to five. The result is shown but not stored here.
    if (all = products_.GetSymbols(); all.size() < places) {
        for (const CString& usual : GetUsualProducts())
            if (all.size() < places && std::ranges::count(all, usual) == 0) all.push_back(usual);
        products_.SetProducts(all);
    }
    // Until now SetSymbol adds nothing. Otherwise it could store a list of one symbol over his own
    // before that was read.
    isLoaded_ = true;
    ShowProducts();
}

void CQTSidePanel::StoreProducts()
{
    std::vector<CString> own = products_.GetSymbols();
    if (heldSymbols_) {
        // What came from the holdings is not stored by name; the placeholder stands for it at the
        // end. With X and Y held and A added, A and the placeholder are stored.
        std::erase_if(own, [this](const CString& symbol) { return std::ranges::count(*heldSymbols_, symbol) > 0; });
        own.push_back(CQTModeData::kHeldProducts);
    }
    if (host_) host_->GetModeData().*stored_ = std::move(own);
    ShowProducts();
}

void CQTSidePanel::ShowProducts()
{
    const std::vector<CQTProductEntry>& all = products_.GetAll();
    grid_.Init(1, static_cast<int>(all.size()));
    for (int index = 0; index < std::ssize(all); ++index)
        grid_.SetGridInfo(index, ConvertSymbolID(all[index].symbol), all[index].symbol == symbol_);
}

void CQTSidePanel::OnListClosed()
{
    if (host_) host_->FocusLadder();
}

void CQTSidePanel::OnProduct(int index)
{
    const std::vector<CQTProductEntry>& all = products_.GetAll();
    if (!host_ || index < 0 || index >= std::ssize(all)) return;
    // The copy keeps the symbol valid should the host's call change the entries of products_.
    host_->SetSymbol(CString(all[index].symbol));
    host_->FocusLadder();
}

// Space means the ladder's cancellations again, and not this button.
void CQTSidePanel::Refresh(void (IQuickTradeHost::*query)())
{
    if (!host_) return;
    (host_->*query)();
    host_->FocusLadder();
}

// --- What it is told

void CQTSidePanel::SetSymbol(const CString& symbol)
{
    symbol_ = symbol;
    // If no ladder order can be made for the symbol, the deal type of an empty order serves.
    // SetOrders divides its counts by this unit.
    unit_ = COrderUtil::GetVolUnit(MakeLadderOrder(symbol).value_or(COrder()).DealType, Lm_TT::Regular, symbol);
    // A list that has changed is stored, which also shows it. If it has not, only the mark on the
    // current product has to move.
    if (isLoaded_ && !symbol.empty() && products_.AddRecentProduct(symbol)) StoreProducts();
    else ShowProducts();
}

// 0 means that there is no current quote; OnPrice takes it as unknown.
double CQTSidePanel::GetCurrentPrice() const { return HasCurrentQuote(symbol_) ? CStockMgr2::GetPriceNow(symbol_) : 0; }

void CQTSidePanel::SetOrders(const CLadderOrders& orders, bool areKnown)
{
    // Unknown orders leave the cells without values, for a 0 would say that there are none.
    if (!areKnown) return orders_.ClearValues();
    for (const Lm_BS side : {Lm_BS::Buy, Lm_BS::Sell}) {
        const CLadderOrders::Totals totals = orders.GetTotals(side);
        const int column = side == Lm_BS::Buy ? 1 : 2;
        // The order must be that of the rows given to orders_ in the constructor. Column 0 has the
        // captions.
        const int counts[] = {totals.ordered, totals.cancelled, totals.unfilled, totals.filled, totals.failed};
        for (int row = 0; row < std::ssize(counts); ++row)
            orders_.SetValue(row, column, std::to_string(counts[row] / unit_));
    }
}

void CQTSidePanel::ShowOrdersStale(bool isStale)
{
    update_.SetCaption(isStale ? text::SideOldOrders : text::SideUpdate, isStale);
}

// --- Futures and options

CQTSideBar5::CQTSideBar5()
    : CQTSidePanel(CProductList::Kind::Contracts, kMostContracts, &CQTModeData::fiveProd),
      table_({{}, {text::SideBuys, Kind::Buy}, {text::SideSells, Kind::Sell}},
             {{text::SideOpenInterest, true}, {text::SideAverage}, {text::SideProfit, false, Kind::Gain}})
{
}

bool CQTSideBar5::CreateTables()
{
    if (!table_.Create(*this, 11072) || !updatePositions_.Create(*this, UpdatePositions)) return false;
    ShowOIStale(false);
    return true;
}

// The near months of the great indices, with their nights where they have any, and an option near the money.
std::vector<CString> CQTSideBar5::GetUsualProducts()
{
    // The first product is also the one whose price stands for the index below, so its place
    // matters.
    std::vector<CString> products;
    for (const char* const near : {"FITXN*1.TF", "FITE*1.TF", "FITF*1.TF", "FIMTXN*1.TF"})
        products.push_back(COrderUtil::GetOrderedSymbol(near));
    const auto options = StockMgr()->arrOption.LookupFromTargetID("TXO00.TF");
    if (!options) return products;
    const COptSymbolList* const month = indexoptions::GetMonth(*options, StrategyMonth::Near);
    if (!month) return products;
    const std::vector<double> strikes = month->GetStrikes();
    const double index = CStockMgr2::GetPriceNow(products.front());
    // A missing price is waited for, and one that is there ends the waiting. Until it comes the
    // list has no option; OnNews then loads the products again.
    Await(index > 0 ? CString() : products.front());
    if (index <= 0) return products;
    // At 18,040 the strikes 17,900, 18,000 and 18,100 are 140, 40 and 60 away, and 18,000 is
    // taken. Of two equally near the first wins. Without strikes the result is the end, which must
    // not be read.
    const auto nearest =
        std::ranges::min_element(strikes, {}, [index](double strike) { return std::abs(strike - index); });
    if (nearest == strikes.end()) return products;
    if (const ContractPtr option = month->GetOptSymbolInfo(*nearest, true)) products.push_back(option->symbol);
    return products;
}

void CQTSideBar5::Await(const CString& symbol)
{
    // Each symbol added to the pool is removed when another or an empty one replaces it. The same
    // symbol again does nothing, so it is not added twice.
    const CString before = std::exchange(awaited_, symbol);
    if (before == symbol || !StockMgr()) return;
    if (!symbol.empty()) StockMgr()->AddPoolStockKey(symbol);
    if (!before.empty()) StockMgr()->DelPoolStockKey(before);
}

void CQTSideBar5::OnNews(std::string_view symbol)
{
    const bool isAwaited = !awaited_.empty() && CStaticKey(awaited_).IsMyID(symbol);
    // News without a price is not enough, as the option could still not be chosen.
    if (!isAwaited || CStockMgr2::GetPriceNow(awaited_) <= 0) return;
    Await({}); // he may have chosen products of his own meanwhile, and those need no price
    ReloadProducts();
}

// The two sides have prices of their own.
std::vector<COrder> CQTSideBar5::GetPositions(Lm_BS side) const
{
    std::vector<COrder> own = positions_;
    std::erase_if(own, [side](const COrder& position) { return position.BS != side; });
    return own;
}

void CQTSideBar5::SetPositions(const std::optional<std::vector<COrder>>& positions)
{
    constexpr int kOpen = 0, kAverage = 1;
    ShowOIStale(false);
    positions_ = positions.value_or(std::vector<COrder>());
    // No value means that the positions are unknown and clears the table. An empty list means that
    // there are none, and shows 0.
    if (!positions) return table_.ClearValues();
    for (const Lm_BS side : {Lm_BS::Buy, Lm_BS::Sell}) {
        const CPositionSum sum = CPositionSum::Add(GetPositions(side));
        const int column = side == Lm_BS::Buy ? 1 : 2;
        // GetPositions has left only one side, so this sum is that side's number.
        table_.SetValue(kOpen, column, std::to_string(sum.buys + sum.sells));
        table_.SetValue(kAverage, column, sum.IsEmpty() ? CString(kNoText) : Format("%.2f", sum.average));
    }
    // The profit depends on the positions too, and must not wait for the next price.
    OnPrice();
}

// What he has bought and sold of one contract closes each other.
int CQTSideBar5::GetClosable(Lm_OT, const CLadderOrders& orders) const
{
    const CPositionSum sum = CPositionSum::Add(positions_);
    // Positive means that more is bought, negative that more is sold. Five bought and two sold
    // leave 3 to sell.
    const int open = sum.buys - sum.sells;
    // Open orders that would close the position are taken off, but cannot turn it round. Of 3 with
    // one unfilled sell, 2 remain; of -3 with two unfilled buys, -1, and with five of them 0.
    return open > 0 ? std::max(open - orders.GetTotals(Lm_BS::Sell).unfilled, 0)
                    : std::min(open + orders.GetTotals(Lm_BS::Buy).unfilled, 0);
}

void CQTSideBar5::ShowOIStale(bool isStale)
{
    updatePositions_.SetCaption(isStale ? text::SideStale : text::SideUpdatePositions, isStale);
}

void CQTSideBar5::OnPrice()
{
    constexpr int kProfit = 2;
    const double price = GetCurrentPrice(), point = CStockMgr2::GetMoneyPerPoint(symbol_);
    for (const Lm_BS side : {Lm_BS::Buy, Lm_BS::Sell}) {
        const std::vector<COrder> own = GetPositions(side);
        // Without a position, a price or a value per point the cell shows the text for nothing,
        // and not a profit of 0.
        const bool isKnown = !own.empty() && price > 0 && point > 0;
        const double profit = CPositionSum::GetProfit(own, price, point);
        table_.SetValue(kProfit, side == Lm_BS::Buy ? 1 : 2, isKnown ? COrderUtil::ConvertNumber(profit) : kNoText);
    }
}

// --- Stocks

CQTSideBarStk5::CQTSideBarStk5()
    : CQTSidePanel(CProductList::Kind::Stocks, kMostStocks, &CQTModeData::prodList),
      table_({{text::SideHeld}, {text::SideYesterday}, {text::SideToday}, {text::SideAverage}},
             {{text::SideCash}, {text::SideMargin}, {text::SideShort}, {text::SideOddLots}})
{
}

bool CQTSideBarStk5::CreateTables()
{
    if (!table_.Create(*this, 11078) || !updateHoldings_.Create(*this, UpdatePositions)) return false;
    ShowOIStale(false);
    return true;
}

void CQTSideBarStk5::SetHolding(const std::optional<LMP_HOLDING_RECORD>& holding)
{
    // Kept even when it has no value, as GetClosable answers from it.
    holding_ = holding;
    if (!holding) return table_.ClearValues();
    // The order is that of the rows in the constructor. Odd lots are shown in shares, the others
    // in lots.
    const std::pair<const LmHeld*, int> rows[] = {{&holding->Cash, holding->LotShares},
                                                  {&holding->Margin, holding->LotShares},
                                                  {&holding->Short, holding->LotShares},
                                                  {&holding->OddLot, 1}};
    for (int row = 0; row < std::ssize(rows); ++row) {
        const auto& [held, unit] = rows[row];
        // The lower limit of 1 avoids a division by zero when the record has no lot size. With
        // 1,000 shares to a lot, 3,000 shares show as 3.
        table_.SetValue(row, 1, COrderUtil::ConvertNumber(held->yesterday / std::max(unit, 1)));
        table_.SetValue(row, 2, COrderUtil::ConvertNumber(held->today / std::max(unit, 1)));
        // An average is shown only while something is held today.
        const bool hasAverage = held->today != 0 && held->averagePrice > 0;
        table_.SetValue(row, 3, hasAverage ? Format("%.2f", held->averagePrice) : CString(kNoText));
    }
}

// Of what is held in that way.
int CQTSideBarStk5::GetClosable(Lm_OT credit, const CLadderOrders&) const
{
    // As long as the holdings are unknown, nothing counts as closable.
    if (!holding_) return 0;
    const LmHeld& held = IsMargin(credit) ? holding_->Margin : IsShort(credit) ? holding_->Short : holding_->Cash;
    // The answer is in lots. Unlike with contracts, the orders are not taken off here; the
    // record's own closable number is used as it is.
    return held.closable / std::max(holding_->LotShares, 1);
}

void CQTSideBarStk5::ShowOIStale(bool isStale)
{
    updateHoldings_.SetCaption(isStale ? text::SideOldHoldings : text::SideUpdateHoldings, isStale);
}
