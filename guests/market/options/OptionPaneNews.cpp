// What the market and the program tell an option chain.
#include "market/options/OptionPaneWnd.h"

#include "RvProxy/DataSets.h"
#include "draw/ColorSet.h"
#include "market/options/OptionProducts.h"

namespace
{
constexpr int kOptionGroups = 5;
constexpr int kSoon = 300; // milliseconds: a market lists its series one by one
constexpr int kFrame = 40; // as often as an eye can follow

// By which greeks and theoretical prices are reckoned.
bool ConcernsValues(const RvNotify& notify)
{
    return notify.code == RvCode::InfoDataChange &&
           (notify.GetInfoSet() == infoset::OptionParameters || notify.GetInfoSet() == infoset::OptionParameters2);
}
} // namespace

void COptionPaneWnd::HandleNews()
{
    using Me = COptionPaneWnd;
    On(WM_RVNOTIFY, &Me::OnRvDataNotify);
    On(WM_KYSNEWS, &Me::OnKysNews);
    On(WM_SETSYMBOL, &Me::OnSetSymbol);
    On(WM_COLORSCHANGED, &Me::ApplyColors);
    On(WM_RELOAD, &Me::OnReload);
}

// Every price of the program comes through here.
int COptionPaneWnd::OnRvDataNotify(const RvNotify& notify)
{
    if (!IsReady()) return 0;
    if (ConcernsChain(notify)) ReloadSoon();
    if (!IsShown()) return 0;
    if (ConcernsValues(notify)) {
        table_->RecalcItems();
        RedrawSoon();
    }
    const bool isOfProduct = references_.pool.DoRvSDataNotify(notify);
    const bool hasCells = table_->OnDataNotify(notify);
    if (isOfProduct || hasCells) RedrawSoon();
    return isOfProduct || hasCells;
}

// Series come and go, and the tables that name them arrive after the symbols.
bool COptionPaneWnd::ConcernsChain(const RvNotify& notify) const
{
    switch (notify.code) {
    case RvCode::ExchChange: return notify.GetExchange() == kExchTF || chain_.IsEmpty();
    case RvCode::ExchSymbolChange: {
        const CString symbol(notify.GetSymbol());
        return symbol == product_ || ProductOfSymbol(symbol) == product_ || GetRows().FindPlace(symbol) >= 0;
    }
    case RvCode::InfoDataChange:
        return notify.GetInfoSet() == infoset::OptionProducts || notify.GetInfoSet() == infoset::OptionFutures;
    case RvCode::GroupTypeChange:
    case RvCode::GroupChange: return notify.GetGroupType() == kOptionGroups;
    default: return false;
    }
}

// Another customer may see other markets.
void COptionPaneWnd::OnKysNews(const KYSNotify& notify)
{
    if (!IsReady()) return;
    if (const auto* const status = std::get_if<LoginStatus>(&notify); status && *status == LoginStatus::Accepted)
        return ReloadSoon();
    const auto* const command = std::get_if<KYSCommand>(&notify);
    if (!command) return;
    switch (command->event) {
    case ProgramEvent::SystemParametersChanged: return OnFontChanged();
    case ProgramEvent::QuotesChanged:
    case ProgramEvent::DerivedCellsChanged: table_->RecalcItems(); return ShowRows();
    default: return;
    }
}

void COptionPaneWnd::ReloadSoon()
{
    if (!reload_.IsRunning()) reload_.StartOnce(kSoon);
}

// Any symbol that belongs to a product, such as its future or one of its series.
bool COptionPaneWnd::OnSetSymbol(const CString& symbol)
{
    if (symbol.empty() || CompareNoCase(symbol, product_) == 0) return false;
    const CString product = ProductOfSymbol(symbol);
    COptionModeData& settings = GetOptionModeData();
    if (product.empty() || product == product_ || !settings.SetSymbol(product, CModeData::Symbol::Check)) return false;
    Reload();
    SetPageModified(PageChange::View);
    return true;
}

// The market tells everything anew to whoever subscribes anew.
void COptionPaneWnd::OnReload()
{
    if (!IsShown()) return;
    table_->Unsubscribe();
    references_.pool = {};
    for (const CWnd* const quote : {static_cast<CWnd*>(callQuote_.get()), static_cast<CWnd*>(putQuote_.get())})
        if (quote) SendMessage(quote->GetSafeHwnd(), WM_RELOAD());
    Reload();
}

// --- What changed is drawn together. A light goes out after a second, whatever else happens.

void COptionPaneWnd::OnTick()
{
    if (IsShown()) RedrawSoon();
}

void COptionPaneWnd::RedrawSoon()
{
    if (!redraw_.IsRunning()) redraw_.StartOnce(kFrame);
}

void COptionPaneWnd::RedrawChanges()
{
    if (!IsShown() || isResizing_) return;
    table_->Recompute(CReckonedCells::Track::WithLight);
    if (table_->CountMissingQuotes() < unplaced_) SortAgain();
    FollowTheMoney();
    strip_->LayoutStrip(strip_->GetRect(), table_->IsPreMarketSimulation());
    if (CentreOnAtTheMoney()) ShowRows();
    callGrid_->RedrawChangedCells();
    putGrid_->RedrawChangedCells();
    if (GetOptionModeData().GetView() == View::Spreads) spreadGrid_->RedrawChangedCells();
    table_->SetDrawn();
    InvalidateRect(strip_->GetRect());
    const int daysLeft = table_->FindDaysLeft(); // fewer after midnight
    if (std::exchange(daysLeft_, daysLeft) != daysLeft) InvalidateRect(places_.strikes);
}
