/*
 * Lists price levels from the highest down, with one row for the last price or, where there is
 * none, the reference price. LoadLevels builds levels_ anew from the data set, the names and the
 * quote whenever OnDataReload runs, be it for a new symbol or through ShowNews; sorting puts the
 * current row in its place, where GetCentralRow finds it. OnPaintDraw only reads levels_ and draws
 * two columns below a line of titles.
 */
#include "tick/prices/TickRSInfoWnd.h"

#include "RvProxy/DataSets.h"
#include "RvProxy/Notify.h"
#include "draw/ColorSet.h"
#include "kyStock/StockKey.h"
#include "resources/texts/Dayviews.h"
#include "resources/texts/Tick.h"
#include "tick/views/Cells.h"
#include "ui/DC.h"

#include <algorithm>
#include <cmath>

namespace
{
const RuntimeClass<CTickRSInfoWnd> record;
} // namespace

// Data and names that are not at hand come with notifications.
void CTickRSInfoWnd::LoadLevels()
{
    levels_.clear();
    const CStockKey* const key = GetCurrentStockAttr();
    if (!key) return;
    // Prices are kept as whole numbers: with two decimals "105" becomes 10500.
    const double scale = std::pow(10, key->GetDecimalPt());
    const CStockKey::Table prices = key->GetDBData(dataset::Levels),
                           names = CStockKey::GetInfoData(infoset::LevelNames);
    for (const DataRow& row : prices->rows) {
        // The half rounds, as the cast cuts off: 19.99 * 100 is slightly below 1999 in a double
        // and would become 1998. A row without a price gives 0 and is skipped.
        const int price = row.texts.size() < 2 ? 0 : static_cast<int>(ToDouble(row.texts[1]) * scale + 0.5);
        if (price <= 0) continue;
        const DataRow* const name = CStockKey::FindInfoRow(*names, row.texts[0]);
        // A level whose name is not found stays, with an empty one.
        levels_.push_back({price, name && name->texts.size() > 1 ? name->texts[1] : CString()});
    }
    const int last = key->GetField(field::Price), reference = key->GetField(field::ReferencePrice);
    // At most one row is current; with neither price there is none, and GetCentralRow falls back
    // to 0.
    if (last > 0) levels_.push_back({last, text::CurrentPriceLevel, true});
    else if (reference > 0) levels_.push_back({reference, text::YesterdayCloseLabel, true});
    // Of levels at one price only the first shows it.
    std::ranges::stable_sort(levels_, std::ranges::greater(), [](const PriceLevel& level) {
        // true sorts above false, so at one price the current row comes first and keeps its price
        // on view. The others keep the order of the data set.
        return std::pair(level.price, level.isCurrent);
    });
}

void CTickRSInfoWnd::OnSymbolChanged()
{
    // Before the reload, so that its update already centres the new symbol.
    SetCentered(true);
    OnDataReload();
}

void CTickRSInfoWnd::OnDataReload()
{
    LoadLevels();
    UpdateCenteredRows();
}

void CTickRSInfoWnd::OnRvDataNotify(const RvNotify& notify, bool concernsSymbol)
{
    const CStockKey* const key = GetCurrentStockAttr();
    if (concernsSymbol && notify.code == RvCode::Sunrise) return OnSymbolChanged();
    // Names belong to no single symbol, so their arrival counts whatever concernsSymbol says.
    if (concernsSymbol || notify.code == RvCode::InfoDataChange ||
        (key && notify.code == RvCode::DBDataChange && key->IsMyID(notify.GetSymbol())))
        InvalidateSoon();
}

void CTickRSInfoWnd::ShowNews() { OnDataReload(); }

int CTickRSInfoWnd::CountVisibleRows() const { return std::max(GetRowsRect().Height() / GetRowHeight() - 1, 0); }

int CTickRSInfoWnd::GetCentralRow() const
{
    const auto current = std::ranges::find(levels_, true, &PriceLevel::isCurrent);
    return current == levels_.end() ? 0 : static_cast<int>(current - levels_.begin());
}

// Markets are told in whole points.
CString CTickRSInfoWnd::GetPriceText(int price) const
{
    const CStockKey& key = *GetCurrentStockAttr();
    return key.GetSymbolType() == kTypeMarketIndex ? FormatDecimal(price, key.GetDecimalPt(), 0)
                                                   : key.GetPriceString(price);
}

void CTickRSInfoWnd::OnPaintDraw(CDC& dc)
{
    constexpr int kGap = 14;
    const CStockKey* const key = GetCurrentStockAttr();
    if (!key) return;
    int width = GetTextWidth(FontKind::Text, CString(text::LevelPriceColumn));
    for (const PriceLevel& level : levels_)
        width = std::max(width, GetTextWidth(FontKind::Digits, GetPriceText(level.price) + "."));

    const CRect rect = GetRowsRect();
    const CFontRef& words = GetModeFont(FontKind::Text);
    CRect price{rect.left, rect.top, std::min(rect.left + width, rect.right), rect.top + GetRowHeight()};
    CRect name{std::min(price.right + kGap, rect.right), price.top, rect.right, price.bottom};
    DrawCellText(dc, words, CString(text::LevelPriceColumn), price, GetColor(color::LevelsTitle), DT_RIGHT);
    DrawCellText(dc, words, CString(text::LevelsView), name, GetColor(color::LevelsTitle));

    // Starts empty at each paint, so the top row shows its price even if the row scrolled out
    // above has the same.
    CString before;
    const int end = std::min(GetFirstRow() + CountVisibleRows(), CountRows());
    for (int row = GetFirstRow(); row < end; ++row) {
        const PriceLevel& level = levels_[row];
        price = price.Offset({0, price.Height()});
        name = name.Offset({0, name.Height()});
        const CString text = GetPriceText(level.price);
        const COLORREF ink =
            level.isCurrent ? GetColor(color::CurrentLevel) : GetTradeColor(GetColorSet(), *key, level.price);
        // Texts are compared, not prices: levels that differ only in decimals left out count as
        // one price.
        if (std::exchange(before, text) != text)
            DrawValueCell(dc,
                          GetColorSet(),
                          GetModeFont(FontKind::Digits),
                          *key,
                          field::Price,
                          price,
                          {text, level.price, ink},
                          Marks::None);
        DrawCellText(dc, words, level.name, name, GetColor(color::Even));
    }
}
