/*
 * Arranges four child views in two rows around a common column of prices. OnCreate makes them from
 * the class names that GetHostedViewClass gives for each place, and the second window differs only
 * in two of those names. Layout measures the prices, places the children and hides those that do
 * not suit the symbol or the height. It runs again after a change of size, symbol or settings, and
 * when news alters the width of the prices.
 */
#include "tick/integrated/IntegratedInfoWnd.h"

#include "RvProxy/Fields.h"
#include "draw/ColorSet.h"
#include "kyStock/StockKey.h"
#include "tick/integrated/PaneInfoWnd.h"
#include "tick/pane/ViewKinds.h"
#include "tick/views/TickFieldWnd.h"
#include "ui/DC.h"

namespace
{
const RuntimeClass<CIntegratedInfoWnd> record;
const RuntimeClass<CIntegratedInfoTwoWnd> recordOfSecond;

constexpr int kLeastHeight = 20;
} // namespace

CIntegratedInfoWnd::CIntegratedInfoWnd() = default;
CIntegratedInfoWnd::~CIntegratedInfoWnd() { DestroyWindow(); }

std::string_view CIntegratedInfoWnd::GetHostedViewClass(Place place) const
{
    // The names stand in the order of Place, which is the index.
    constexpr std::string_view kClasses[] = {"CPaneKWnd", "CPaneAskWnd", "CPaneBidWnd", "CPaneChartWnd"};
    return kClasses[place];
}

std::string_view CIntegratedInfoTwoWnd::GetHostedViewClass(Place place) const
{
    // Asks and bids are the same as in the base.
    return place == UpperLeft    ? "CLeftInfoWnd"
           : place == LowerRight ? "CRightInfoWnd"
                                 : CIntegratedInfoWnd::GetHostedViewClass(place);
}

bool CIntegratedInfoWnd::OnCreate()
{
    if (!CTickGroupWnd::OnCreate()) return false;
    for (const Place place : {UpperLeft, Asks, Bids, LowerRight}) {
        std::unique_ptr<CTickChildWnd>& view = views_[static_cast<std::size_t>(place)];
        // The call is virtual and made after construction, so the names of a derived window are
        // used.
        view = CreateObject<CTickChildWnd>(GetHostedViewClass(place));
        view->SetOwner(this, tickview::None);
        if (!view->EnsureChildViewCreated(*this)) return false;
    }
    return true;
}

std::vector<CTickChildWnd*> CIntegratedInfoWnd::GetShownViews()
{
    std::vector<CTickChildWnd*> shown;
    // While this window is hidden the list is empty, though the views exist.
    for (const auto& view : views_)
        if (isShown_ && view) shown.push_back(view.get());
    return shown;
}

void CIntegratedInfoWnd::OnShowView(bool shown)
{
    // Set first, because GetShownViews answers by it. The children are then placed before they
    // hear that they are shown.
    isShown_ = shown;
    Layout();
    for (const auto& view : views_) {
        if (shown) view->OnColorSetChanged();
        view->OnShowView(shown);
    }
}

void CIntegratedInfoWnd::OnSymbolChanged()
{
    CTickGroupWnd::OnSymbolChanged();
    Layout();
}

void CIntegratedInfoWnd::OnRvDataNotify(const RvNotify& notify, bool concernsSymbol)
{
    CTickGroupWnd::OnRvDataNotify(notify, concernsSymbol);
    // Moving the children at each price would be waste, so they move only when the column gets
    // wider or narrower.
    if (concernsSymbol && CalcMiddleWidth() != middle_) Layout();
}

void CIntegratedInfoWnd::OnSettingsChanged()
{
    Layout();
    CTickGroupWnd::OnSettingsChanged();
}

void CIntegratedInfoWnd::OnColorSetChanged()
{
    for (const auto& view : views_)
        view->OnColorSetChanged();
    Invalidate();
}

// The widest of ten prices, five of each side, plus a margin left and right. Both rows use this
// one width, so their prices line up. Without a symbol only the margins remain.
int CIntegratedInfoWnd::CalcMiddleWidth() const
{
    const CStockKey* const key = GetCurrentStockAttr();
    int widest = 0;
    for (const IntField best : {field::AskPrice, field::BidPrice}) {
        for (int level = 0; key && level < 5; ++level) {
            CString text;
            key->GetFieldString(Level(best, level), text);
            widest = std::max(widest, GetTextWidth(FontKind::Digits, text));
        }
    }
    return widest + 2 * kCellTextMargin;
}

// An index has no prices to stand between the charts, which get their room.
void CIntegratedInfoWnd::Layout()
{
    const CStockKey* const key = GetCurrentStockAttr();
    // Without a symbol the places are laid out as for one with prices.
    const bool hasBook = !key || HasOrderBook(*key);
    middle_ = CalcMiddleWidth();
    const CRect all = GetClientRect().Inflate(-2, -2);
    const bool hasRoom = all.Height() >= kLeastHeight;
    // For a client area of 404 x 204 and a column of 60, before is 172 and behind 232. Asks take
    // 172 to 402 in the upper row and bids 2 to 232 in the lower, so both contain the column from
    // 172 to 232.
    const int before = all.CenterPoint().x - middle_ / 2, behind = before + middle_, half = all.CenterPoint().y;
    const CRect places[] = {{all.left, all.top, hasBook ? before : all.right, half},
                            {before, all.top, all.right, half},
                            {all.left, half, behind, all.bottom},
                            {hasBook ? behind : all.left, half, all.right, all.bottom}};
    for (std::size_t place = 0; place < views_.size(); ++place) {
        // A size can arrive before OnCreate has filled all places; then the rest is left for a
        // later call.
        if (!views_[place]) return;
        views_[place]->MoveWindow(places[place]);
        views_[place]->ShowWindow(hasRoom &&
                                  (hasBook || place == std::size_t{UpperLeft} || place == std::size_t{LowerRight}));
    }
    Invalidate();
}

// The margin of two in Layout keeps the children off this frame.
void CIntegratedInfoWnd::OnPaintDraw(CDC& dc) { dc.FrameRect(GetClientRect(), CBrush{GetColor(color::ChartFrame)}); }
