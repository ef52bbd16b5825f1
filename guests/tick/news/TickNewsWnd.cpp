/*
 * Shows a month of headlines about the page's symbol. Load settles the symbol and the newest day,
 * and Refresh then builds a fresh list from the cage's headlines and the symbol's own news and
 * hands it to the view. An empty symbol_ means that no valid day is known yet; until then each
 * notification about the symbol tries Load again, and afterwards a stock headline for symbol_
 * needs only Refresh.
 */
#include "tick/news/TickNewsWnd.h"

#include "RvProxy/RvProxy.h"
#include "core/Time.h"
#include "kyStock/StockKey.h"
#include "news/store/NewsHeadlineList.h"
#include "tick/pane/TickModeData.h"

static const RuntimeClass<CTickNewsWnd> record;

namespace
{
constexpr int kDays = 31;
}

CTickNewsWnd::CTickNewsWnd() { On(WM_NEWSCHANGED, &CTickNewsWnd::Load); }

CTickNewsWnd::~CTickNewsWnd()
{
    // There is no cage if OnCreate never ran. The window is taken off its list while the handle is
    // still valid, so before DestroyWindow.
    if (cage_) cage_->RemoveNotifyWnd(GetSafeHwnd());
    DestroyWindow();
}

bool CTickNewsWnd::OnCreate()
{
    constexpr int kListId = 9100;
    cage_ = CNewsCage::Get();
    cage_->AddNotifyWnd(GetSafeHwnd());
    return CTickChildWnd::OnCreate() &&
           headlines_.Create({.parent = this, .id = kListId, .style = WS_CHILD | WS_VISIBLE});
}

void CTickNewsWnd::OnShowView(bool shown)
{
    if (!shown) return;
    OnSettingsChanged();
    Load();
}

void CTickNewsWnd::OnSettingsChanged()
{
    if (const CTickModeData* const settings = GetPaneModeData()) headlines_.SetFonts(*settings);
}

void CTickNewsWnd::OnSymbolChanged()
{
    headlines_.ShowNewest();
    Load();
}

void CTickNewsWnd::OnDataReload() { cage_->Reload({}); }

void CTickNewsWnd::OnRvDataNotify(const RvNotify& notify, bool concernsSymbol)
{
    if (concernsSymbol && symbol_.empty()) return Load();
    if (notify.code == RvCode::StockNewsHeadline && notify.GetSymbol() == symbol_) Refresh();
}

// While there are no headlines at all, the symbol's first quote tells the day. Until then nothing stands here, least of
// all what is about another symbol.
void CTickNewsWnd::Load()
{
    // A hidden view skips the work, as OnShowView loads when it appears.
    if (!IsWindowVisible()) return;
    const CStockKey* const key = GetCurrentStockAttr();
    // Without a key the date is 0, which has to fail the check below, because key is used after it
    // without another test.
    newest_ = key ? std::max(cage_->GetLatestNewsDate(), key->GetTradingDate()) : 0;
    if (!IsValidDate(newest_)) {
        symbol_.clear();
        headlines_.SetReading(true);
        return headlines_.SetRows(std::make_shared<CNewsHeadlineList>());
    }
    symbol_ = key->GetID();
    Refresh();
}

void CTickNewsWnd::Refresh()
{
    const auto list = std::make_shared<CNewsHeadlineList>();
    // The newest day counts as one of the 31, so the first lies 30 days before it: 20261231 gives
    // 20261201.
    list->Build(cage_->GetHeadlines(), {.symbols = GetNewsIds(symbol_), .firstDate = AddDays(newest_, 1 - kDays)});
    list->AddStockNews(RvGetStockNewsHeadline(symbol_, newest_, kDays));
    // This asks about the whole cage, not the symbol's rows, so a symbol without news isn't taken
    // for one still being read.
    headlines_.SetReading(cage_->GetHeadlines().empty());
    headlines_.SetRows(list);
}
