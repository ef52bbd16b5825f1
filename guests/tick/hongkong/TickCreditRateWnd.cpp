/*
 * Shows one rating of the latest day at a time and moves on to the next by a timer. The timer just
 * counts shown_ up, and GetRating reduces it to a row that exists, so data may arrive or shrink
 * between two ticks. Painting and the tick both go through GetRating and keep no copy of the
 * texts.
 */
#include "tick/hongkong/TickCreditRateWnd.h"

#include "RvProxy/DataSets.h"
#include "RvProxy/Notify.h"
#include "RvProxy/Reload.h"
#include "draw/ColorSet.h"
#include "kyStock/StockKey.h"
#include "resources/texts/Hongkong.h"
#include "tick/views/Cells.h"

#include <algorithm>

static const RuntimeClass<CTickCreditRateWnd> record;

std::vector<CString> CTickCreditRateWnd::GetRating() const
{
    const CStockKey* const key = GetCurrentStockAttr();
    if (!key) return {};
    const CStockKey::Table ratings = key->GetDBData(dataset::CreditRatings);
    // The maximum below needs at least one row, and so does the division by the number of latest
    // rows.
    if (ratings->rows.empty()) return {};
    const int latest = std::ranges::max(ratings->rows, {}, &DataRow::date).date;
    const auto isLatest = [latest](const DataRow& row) { return row.date == latest; };
    auto row = ratings->rows.begin();
    // Rows of days 5, 4 and 5 hold two latest ones. With shown_ at 3, left is 3 % 2 = 1, so the
    // first match is passed over and the third row is taken. As left is below the number of
    // matches, the search can't run off the end.
    for (int left = shown_ % static_cast<int>(std::ranges::count_if(ratings->rows, isLatest));; --left, ++row) {
        row = std::find_if(row, ratings->rows.end(), isLatest);
        if (left == 0) break;
    }
    std::vector<CString> texts = row->texts;
    if (texts.size() > 2) texts.pop_back(); // it is for machines
    texts.insert(texts.begin(), FormatDate(latest));
    return texts;
}

void CTickCreditRateWnd::OnShowView(bool shown)
{
    constexpr int kEach = 5000; // milliseconds
    if (!shown) return rotation_.Stop();
    // The timer runs while the view is shown, and each showing begins again with the first rating.
    rotation_.Start(kEach);
    OnSymbolChanged();
}

void CTickCreditRateWnd::OnSymbolChanged()
{
    shown_ = 0;
    Invalidate();
}

void CTickCreditRateWnd::OnDataReload()
{
    if (const CStockKey* const key = GetCurrentStockAttr()) RvReloadDataSet(key->GetID(), dataset::CreditRatings);
    OnSymbolChanged();
}

void CTickCreditRateWnd::OnRotationTick()
{
    const std::vector<CString> before = GetRating();
    ++shown_;
    // With a single rating the next turn is the same one, and nothing needs painting.
    if (GetRating() != before) Invalidate();
}

void CTickCreditRateWnd::OnRvDataNotify(const RvNotify& notify, bool concernsSymbol)
{
    const CStockKey* const key = GetCurrentStockAttr();
    // Ratings are matched by the key's own test of the symbol, independently of concernsSymbol.
    const bool hasRatings = notify.code == RvCode::DBDataChange && notify.GetDataSet() == dataset::CreditRatings &&
                            key && key->IsMyID(notify.GetSymbol());
    if (hasRatings || (concernsSymbol && notify.code == RvCode::Sunrise)) Invalidate();
}

void CTickCreditRateWnd::OnPaintDraw(CDC& dc)
{
    constexpr int kGap = 10;
    CRect rest = GetClientRect().Inflate(-4, -1);
    const auto draw = [&](FontKind kind, const CString& text, int gap) {
        DrawCellText(dc, GetModeFont(kind), text, rest, GetColor(color::Text));
        // Cutting the drawn part off the left makes the next text follow it on the same line.
        rest.left += GetTextWidth(kind, text) + gap;
    };
    draw(FontKind::Text, text::RatingLabel, 0);
    // A text that reads as a number other than 0 gets the digit font, the others the text font.
    for (const CString& text : GetRating())
        draw(ToDouble(text) != 0 ? FontKind::Digits : FontKind::Text, text, kGap);
}
