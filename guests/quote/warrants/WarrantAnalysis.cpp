/*
 * Joins a table of warrants with a bar of assumptions above it and a chart of gains below. The
 * assumptions are kept in the table's settings: a change is stored there, handed to the table as a
 * trial, and then either loads the list of another underlying or just redraws the curves. Notices
 * from the market refresh the bar at once but reach the curves through a one-shot timer. Both ways
 * end in BuildProfitCurves, which reads the stored conditions, the rows in view and underlying_,
 * so these have to be up to date before it runs.
 */
#include "quote/warrants/WarrantAnalysis.h"

#include "draw/ColorSet.h"
#include "kyStock/StockKey.h"
#include "panes/OwnerColors.h"
#include "quote/ListChoices.h"
#include "quote/warrants/WarrantLists.h"
#include "resources/menus/Warrants.h"
#include "resources/texts/Symbols.h"
#include "resources/texts/Warrants.h"
#include "symbols/StockMgr.h"
#include "ui/Menu.h"
#include "ui/MessageBox.h"

namespace
{
// With 10, MakeProfitCurve runs from -10 to 10 and yields 21 points.
constexpr int kSteps = 10; // of a percent, on each side
// Limits the height that Layout gives the table, not the number of warrants in its list.
constexpr int kMostRows = 12;
constexpr int kFollowDelay = 500; // milliseconds; a chart that moves with every trade can't be read

// The last price, before the first trade the reference price.
double GetUnderlyingPrice(const CStockKey& key)
{
    const int last = key.GetField(field::Price);
    const int price = IsValidPositive(last) ? last : key.GetField(field::ReferencePrice);
    // The fields hold whole numbers, scaled by the key's decimals: 70050 with 2 decimals is 700.5.
    return IsValidPositive(price) ? price / std::pow(10.0, key.GetDecimalPt()) : kNoReal;
}

CString WritePrice(const CStockKey& key)
{
    const double price = GetUnderlyingPrice(key);
    return price == kNoReal ? CString(kNoText) : Format("%.2f", price);
}

// As a fraction.
double ReadVolatility(const CStockKey& key)
{
    CString text;
    const double percent = key.GetWarrantFieldString(field::HistoricalVolatility, nullptr, {}, text);
    // 25 percent becomes 0.25; zero or less counts as not known.
    return percent > 0 ? percent / 100 : kNoReal;
}

CString WriteVolatility(const CStockKey& key)
{
    const double volatility = ReadVolatility(key);
    // Back to percent, as the bar shows it: 0.25 becomes "25.00".
    return volatility == kNoReal ? CString(kNoText) : Format("%.2f", 100 * volatility);
}
} // namespace

// Changes nothing but the price in a copy of the trial, so volatility and days are the same at all
// points. If neither the trial nor the market has a price, the curve comes back with its symbol
// and no points.
ProfitCurve MakeProfitCurve(const CStockKey& warrant, const CStockKey& underlying, const WarrantTrial& trial)
{
    const double base = trial.price == kNoReal ? GetUnderlyingPrice(underlying) : trial.price;
    ProfitCurve curve{.symbol = warrant.GetID()};
    if (base == kNoReal) return curve;
    WarrantTrial assumed = trial;
    for (int percent = -kSteps; percent <= kSteps; ++percent) {
        // From a base of 700.5 the prices run from 630.45 to 770.55, in steps of 7.005.
        assumed.price = base * (100 + percent) / 100;
        const QuoteKeys keys{.key = warrant, .underlying = &underlying, .trial = &assumed};
        curve.points.emplace_back(assumed.price, CalcFieldValue(keys, field::ProfitRate).number);
    }
    // As many points lie below the base as there are steps on one side, so this is the index of
    // the base itself.
    curve.current = kSteps;
    return curve;
}

CWarrantAnalysis::CWarrantAnalysis(CQuotePaneWnd& table)
    : CQuoteCompanion(table), bar_(GetOwnerColorSet(table)), chart_(GetOwnerColorSet(table))
{
    using Me = CWarrantAnalysis;
    On(WM_TRIALCONDITIONS, &Me::OnConditions);
    On(CEffectChartWnd::kId, ECN_TABCHOSEN, &Me::OnTabChosen);
    On(WM_CHOOSEWARRANT, &Me::ChooseWarrant);
    On(WM_OPENWARRANT, &Me::OpenWarrant);
    On(WM_WARRANTMENU, &Me::ShowWarrantMenu);
}

// Defined here because the header merely declares CTAStockKey, and deleting it through the
// unique_ptr needs the full class.
CWarrantAnalysis::~CWarrantAnalysis() = default;

bool CWarrantAnalysis::Create() { return bar_.Create(table_) && chart_.Create(table_); }

// The trial is set before the list is loaded, so that the rows find it when they are shown.
// Opening a page whose underlying has no warrants shows no message.
void CWarrantAnalysis::Start()
{
    bar_.SetConditions(GetStoredConditions());
    chart_.SelectTab(table_.GetSettings().warrants.chartType);
    chart_.SelectSymbol(table_.GetSettings().warrants.activeID);
    table_.SetTrial(GetStoredConditions().GetTrial());
    LoadWarrantList(Warn::No);
}

// --- Its room

CRect CWarrantAnalysis::Layout(CRect area)
{
    // Kept from before the bar takes its strip: the chart's half is measured from the full height.
    const CRect whole = area;
    area = PlaceAbove(bar_, bar_.GetBarHeight(), area);
    const CQuoteGridWnd& grid = table_.GetGrid(0);
    const int rows = grid.GetHeaderHeight() + kMostRows * grid.GetRowHeight() + 2;
    const int half = std::max(area.top, whole.top + whole.Height() / 2);
    // With a height of 800, a bar of 40 and 262 for header and rows, the table ends at 302 and the
    // chart gets the rest. If GetRow() is 2, 564 would pass the middle, so it ends at 400. A bar
    // taller than half leaves the table no height, but no negative one.
    area.bottom = std::min(half, area.top + rows * table_.GetSettings().GetRow());
    chart_.MoveWindow({area.left, area.bottom, area.right, whole.bottom});
    chart_.ShowWindow(true);
    return area;
}

void CWarrantAnalysis::SetFonts(const CFont& font)
{
    bar_.SetFonts(font);
    chart_.SetFonts(font);
}

void CWarrantAnalysis::ApplyColours()
{
    bar_.ApplyColours();
    chart_.ApplyColours();
    // The curves carry their colours with them, so new colours need new curves.
    BuildProfitCurves();
}

// --- What the customer assumes

TrialConditions CWarrantAnalysis::GetStoredConditions() const
{
    const CQuoteModeData::Warrants& stored = table_.GetSettings().warrants;
    return {.underlying = stored.baseSymbol,
            .price = stored.basePrice,
            .volatility = stored.volatility,
            .days = stored.holdDays};
}

void CWarrantAnalysis::OnConditions(const TrialConditions& conditions)
{
    // Unchanged conditions must not mark the page as modified or load anything.
    if (conditions == GetStoredConditions()) return;
    CQuoteModeData::Warrants& stored = table_.GetSettings().warrants;
    // Compared before the next line overwrites the stored symbol.
    const bool hasOtherUnderlying = conditions.underlying != stored.baseSymbol;
    stored.baseSymbol = conditions.underlying;
    stored.basePrice = conditions.price;
    stored.volatility = conditions.volatility;
    stored.holdDays = conditions.days;
    table_.SetPageModified(PageChange::Content);
    table_.SetTrial(conditions.GetTrial());
    // LoadWarrantList builds the curves itself, once the new rows are there.
    if (hasOtherUnderlying) return LoadWarrantList(Warn::Yes);
    BuildProfitCurves();
}

// That of another underlying's warrants turns to this one.
void CWarrantAnalysis::OnListOffered(const CListID& list)
{
    const CString underlying = FindUnderlyingOfList(*GetStockMgr()->GetSymbolListMgr(), list);
    if (underlying.empty()) return;
    // The fields left out take their defaults, "--" and "0", so that a price assumed of the former
    // underlying isn't applied to this one.
    bar_.SetConditions({.underlying = underlying});
    OnConditions({.underlying = underlying});
}

// An underlying without warrants leaves the table empty, so that no row seems to be one of them.
void CWarrantAnalysis::LoadWarrantList(Warn warn)
{
    const CString symbol = table_.GetSettings().warrants.baseSymbol;
    underlying_ = std::make_unique<CTAStockKey>();
    if (underlying_->Setup(symbol)) underlying_->UpdateQuote();
    else underlying_.reset();
    // An unknown symbol counts as a stock, which gives the chart dollars as its unit.
    const int type = underlying_ ? underlying_->GetSymbolType() : kTypeStock;
    const bool isIndex = type == kTypeSectorIndex || type == kTypeMarketIndex || type == kTypeIndex;
    chart_.SetUnit(isIndex ? text::Points : text::Dollars);
    RefreshConditionBar();

    const std::optional<CListID> list =
        underlying_ ? FindWarrantList(*GetStockMgr()->GetSymbolListMgr(), CStaticKey(symbol)) : std::nullopt;
    hasWarrants_ = list.has_value();
    // The table may go while it shows the list, so the guard is asked before anything here is
    // touched again.
    const WndPtr<CQuotePaneWnd> table(&table_);
    table_.ShowList(list.value_or(CListID(kListSymbols, {})));
    if (!table || !table_.IsReady()) return;
    BuildProfitCurves();
    // The message comes last, when table and chart already agree on having no rows.
    if (!list && warn == Warn::Yes) ShowMessage(&table_, text::NoWarrants);
}

void CWarrantAnalysis::RefreshConditionBar()
{
    if (underlying_) bar_.SetMarketValues(WritePrice(*underlying_), WriteVolatility(*underlying_));
    else bar_.SetMarketValues(kNoText, kNoText);
}

void CWarrantAnalysis::OnDataNotify(const RvNotify& notify)
{
    // As long as no list was found, a notice that may change the lists tries again, without a
    // message.
    if (!hasWarrants_ && MayChangeLists(notify.code)) return LoadWarrantList(Warn::No);
    if (!underlying_) return;
    const bool isOfVolatility = notify.code == RvCode::HistDataChange && underlying_->IsMyID(notify.GetSymbol());
    const bool isOfUnderlying = isOfVolatility || underlying_->OnRvSDataNotify(notify);
    if (isOfUnderlying) RefreshConditionBar();
    const bool isOfRow = notify.code == RvCode::SymbolTick && table_.GetFieldEngine().GetPoolKeyAny(notify.GetSymbol());
    // A running timer is left alone: trades at 0, 200 and 400 ms give one redraw at 500. Starting
    // it anew with each trade would put the redraw off for as long as trades keep coming.
    if ((isOfUnderlying || isOfRow) && !follow_.IsRunning()) follow_.StartOnce(kFollowDelay);
}

// --- The chart

// The table's page may have gone since, while a dialog of it is open.
void CWarrantAnalysis::Follow()
{
    if (table_.IsReady()) BuildProfitCurves();
}

// Each curve has the colour of its row's place.
void CWarrantAnalysis::BuildProfitCurves()
{
    constexpr int kLineColors = 12;
    std::vector<ProfitCurve> curves;
    WarrantTrial trial = GetStoredConditions().GetTrial();
    // Without an underlying there are no symbols, so the loop never dereferences the null pointer.
    const std::vector<CString> symbols = underlying_ ? table_.GetSymbolsInView() : std::vector<CString>();
    // Filled in here for the chart alone; the stored condition stays "--" and goes on following
    // the market.
    if (underlying_ && trial.volatility == kNoReal) trial.volatility = ReadVolatility(*underlying_);
    for (int row = 0; row < std::ssize(symbols); ++row) {
        const CStockKey* const key = table_.GetFieldEngine().GetPoolKeyAny(symbols[row]);
        // A row without a key still uses up its colour, so the other curves keep those of their
        // rows; row 12 starts again with the first.
        if (!key) continue;
        curves.push_back(MakeProfitCurve(*key, *underlying_, trial));
        curves.back().color = GetOwnerColorSet(table_).GetColor(color::FirstQuoteLine + row % kLineColors);
    }
    chart_.SetCurves(std::move(curves));
}

std::optional<COLORREF> CWarrantAnalysis::GetNameColor(const CString& symbol) const
{
    const std::vector<ProfitCurve>& curves = chart_.GetCurves();
    const auto curve = std::ranges::find(curves, symbol, &ProfitCurve::symbol);
    return curve == curves.end() ? std::nullopt : std::optional(curve->color);
}

void CWarrantAnalysis::OnTabChosen(int tab)
{
    table_.GetSettings().warrants.chartType = tab;
    table_.SetPageModified(PageChange::View);
}

void CWarrantAnalysis::OnCursorMoved(const CString& symbol)
{
    table_.GetSettings().warrants.activeID = symbol;
    chart_.SelectSymbol(symbol);
}

void CWarrantAnalysis::ShowWarrantMenu(const CString& symbol, CPoint onScreen)
{
    // The warrant may have left the table by now; then there is no menu.
    if (const int row = table_.GetRows().FindRowOfSymbol(symbol); row >= 0)
        table_.ShowRowMenu(row, CString(symbol), onScreen);
}

// The list is the underlying's, and the table's place among bar and chart is fixed.
void CWarrantAnalysis::AdaptContextMenu(CMenu& menu) const { menu = CMenu(menu::WarrantAnalysis); }
