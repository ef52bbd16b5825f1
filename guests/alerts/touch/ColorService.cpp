/*
 * Looks up colours by scheme for windows outside the main one and passes the frame's colour change
 * on to them. Scheme -1 is turned into the frame's present kind at each call, so nothing has to be
 * refreshed here.
 */
#include "alerts/touch/ColorService.h"

#include "frame/MainFrame.h"
#include "kySymbol/StockService.h"
#include "kyTrade/StockMgr2.h"
#include "panes/PaneMessages.h"

namespace
{
const FramePart<CColorService> part;
constexpr int kShown = -1;
} // namespace

CColorService::CColorService(CMainFrame& frame) : frame_(frame)
{
    On(WM_COLORSCHANGED, &CColorService::NotifyColorListeners);
}

int CColorService::GetKind() const { return frame_.GetColorSet().GetKind(); }

COLORREF CColorService::GetSchemeColor(int slot, int scheme) const
{
    // Checked before the cast to a slot; Count itself is already outside.
    if (slot < 0 || slot >= color::Count) return {};
    return ::GetSchemeColor(color::Slot{slot}, scheme == kShown ? GetKind() : scheme);
}

COLORREF CColorService::GetSymbolColorOfScheme(const CString& symbol, int scheme) const
{
    const CSymbolTableMgr* const symbols = StockMgr() ? StockMgr()->GetStockService().GetSymbolTableMgr() : nullptr;
    if (symbol.empty() || !symbols) return {};
    CColorSet colors;
    colors.LoadScheme(scheme == kShown ? GetKind() : scheme);
    return colors.GetSymbolTextColor(symbol, *symbols);
}

void CColorService::NotifyColorListeners() { listeners_.Send(WM_COLORSCHANGED()); }
