/*
 * Reckons and draws a table of figures for one call and one put. SetSeries puts both symbols and
 * their underlyings into a pool, and notifications of new data lead to Recalculate, which writes
 * both columns as finished texts. Painting only arranges these texts, so a change of view or fonts
 * needs no more than a repaint. The order of kContent is that of the rows, both on the screen and
 * in GetValueText.
 */
#include "market/options/OptCallPutContractWnd.h"

#include "draw/ColorSet.h"
#include "draw/Fonts.h"
#include "draw/QuoteFields.h"
#include "panes/OwnerColors.h"
#include "panes/PaneMessages.h"
#include "resources/texts/Options.h"
#include "resources/texts/Tick.h"
#include "symbols/StockMgr.h"
#include "ui/DC.h"

namespace
{
struct Row {
    TextId title;
    int field; // 0: the price less what it should be
    const char* format;
};
// The size comes from the header: a row added here needs a larger kRows, and a larger kRows alone
// would leave a row without a format.
constexpr std::array<Row, COptCallPutContractWnd::kRows> kContent = {{
    {text::GreekDelta, field::Delta, "%.2f"},
    {text::GreekGamma, field::Gamma, "%.4f"},
    {text::GreekTheta, field::Theta, "%.2f"},
    {text::GreekVega, field::Vega, "%.2f"},
    {text::GreekRho, field::Rho, "%.2f"},
    {text::ImpliedVolatility, field::ImpliedVolatility, "%.2f"},
    {text::TheoryPrice, field::TheoryPrice, "%.2f"},
    {text::TheoryGap, 0, "%.2f"},
    {text::IntrinsicValueLabel, field::IntrinsicValue, "%.2f"},
    {text::OptionTimeValue, field::TimeValue, "%.2f"},
}};

// What rounds to 0 has no sign.
CString WriteValue(const char* format, double value)
{
    // With two decimals -0.001 is written as "-0.00", which reads back as 0 and loses its sign;
    // "-0.01" keeps it.
    const CString text = Format(format, value);
    return ToDouble(text) == 0 ? Replace(text, "-", "") : text;
}
} // namespace

COptCallPutContractWnd::COptCallPutContractWnd()
{
    using Me = COptCallPutContractWnd;
    // Painting may come before any series is set, and then shows kNoText in place of blank cells.
    callTexts_.fill(kNoText);
    putTexts_.fill(kNoText);
    On(WM_RVNOTIFY, &Me::OnRvDataNotify);
    // Colours are looked up while painting, so of Recalculate only the repaint at its end matters
    // here.
    On(WM_COLORSCHANGED, &Me::Recalculate);
}

// The window has to go while the object is still of this class. In the destructor of the base, the
// virtual OnDestroy would no longer reach the override that removes the window from the manager.
COptCallPutContractWnd::~COptCallPutContractWnd() { DestroyWindow(); }

bool COptCallPutContractWnd::Create(CWnd& parent)
{
    return CWnd::Create({.parent = &parent, .id = kId, .style = WS_CHILD});
}

bool COptCallPutContractWnd::OnCreate()
{
    CStockMgr* const stocks = GetStockMgr();
    return stocks && stocks->AddNotifyWnd(GetSafeHwnd());
}

void COptCallPutContractWnd::OnDestroy()
{
    if (CStockMgr* const stocks = GetStockMgr()) stocks->RemoveNotifyWnd(GetSafeHwnd());
}

void COptCallPutContractWnd::SetLayoutMode(COptionModeData::View view)
{
    view_ = view;
    Invalidate();
}

void COptCallPutContractWnd::SetFonts(const CModeFontSet& fonts)
{
    titleFont_ = fonts.GetFont(FontKind::Text).GetFont();
    valueFont_ = fonts.GetFont(FontKind::Digits).GetFont();
    Invalidate();
}

void COptCallPutContractWnd::SetSeries(const CString& call, const CString& put)
{
    // The same pair again leaves the pool and its subscriptions untouched.
    if (call == call_ && put == put_) return;
    call_ = call;
    put_ = put;
    // Filled on the side and assigned when complete, so pool_ is not seen half filled.
    CStockkeyPoolMgr pool;
    for (const CString& symbol : {call, put}) {
        if (symbol.empty() || !pool.AddPoolStockKey(symbol)) continue;
        // ReckonSide looks the underlying up in this same pool. The key may be used here because
        // adding the symbol has just succeeded.
        pool.AddPoolStockKey(pool.GetPoolStockKey(symbol)->GetSpotID());
    }
    pool_ = pool;
    Recalculate();
}

// --- Values

int COptCallPutContractWnd::OnRvDataNotify(const RvNotify& notify)
{
    const bool isOfParameters = notify.code == RvCode::InfoDataChange || notify.code == RvCode::HistDataChange;
    // The pool is asked first, so it gets every notification. With the conditions swapped, a
    // change of parameters would cut the evaluation short and pass it by.
    if (!pool_.DoRvSDataNotify(notify) && !isOfParameters) return 0;
    Recalculate();
    return 1;
}

void COptCallPutContractWnd::Recalculate()
{
    callTexts_ = ReckonSide(call_);
    putTexts_ = ReckonSide(put_);
    Invalidate();
}

COptCallPutContractWnd::Texts COptCallPutContractWnd::ReckonSide(const CString& symbol) const
{
    Texts texts;
    texts.fill(kNoText);
    const CStockKey* const key = symbol.empty() ? nullptr : pool_.GetPoolStockKey(symbol);
    // No symbol, or one that the pool does not hold, gives a whole column of kNoText.
    if (!key) return texts;
    const QuoteKeys keys{.key = *key, .underlying = pool_.GetPoolStockKey(key->GetSpotID())};
    const auto getNumber = [&keys](int field) { return CalcFieldValue(keys, field).number; };
    for (int row = 0; row < kRows; ++row) {
        const auto& [title, field, format] = kContent[row];
        double value = kNoReal;
        if (field != 0) {
            value = getNumber(field);
        } else if (const double price = getNumber(field::Price), theory = getNumber(field::TheoryPrice);
                   price != kNoReal && theory != kNoReal) {
            // Above 0 the option costs more than its theory: 105 less 98.5 gives 6.50. If either
            // number is missing, the cell keeps kNoText.
            value = price - theory;
        }
        if (value != kNoReal) texts[row] = WriteValue(format, value);
    }
    return texts;
}

// --- Drawing

std::vector<int> COptCallPutContractWnd::CTable::LayoutNaturalWidths(const CRect& rect) const
{
    const int title = std::min(titleWidth, std::max(rect.Width() / 2, 0));
    // The title takes at most half. With a width of 300, a title of 80 and three columns, the two
    // others get 220 / 2 = 110 each; the inner maximum prevents a division by 0 for a single
    // column.
    std::vector<int> widths(columns, std::max(rect.Width() - title, 0) / std::max(columns - 1, 1));
    widths[titleColumn] = title;
    return widths;
}

void COptCallPutContractWnd::OnPaint()
{
    CPaintDC dc(*this);
    const CColorSet& colors = GetOwnerColorSet(*this);
    const CRect client = GetClientRect();
    dc.FillSolidRect(client, colors.GetColor(color::Ground));

    const bool hasBoth = view_ == COptionModeData::TForm;
    std::vector<CString> titles, texts;
    for (const Row& row : kContent)
        titles.push_back(row.title);
    // The texts go in column by column, so the order of these calls has to agree with titleColumn:
    // call, titles, put for both sides, titles first for one.
    const auto add = [&texts](const auto& column) { texts.insert(texts.end(), column.begin(), column.end()); };
    if (hasBoth) add(callTexts_);
    add(titles);
    // Every view but Calls ends with the put, the one with both sides included.
    add(view_ == COptionModeData::Calls ? callTexts_ : putTexts_);

    table_.columns = hasBoth ? 3 : 2;
    table_.titleColumn = hasBoth ? 1 : 0;
    // The table outlives a painting, so without this a wide title of an earlier font would keep
    // its width.
    table_.titleWidth = 0;
    // The additional wide character leaves a margin beside the longest title.
    for (const CString& title : titles)
        table_.titleWidth = std::max(table_.titleWidth, GetTextExtent(titleFont_, title + "国").cx);
    std::vector<CFont> fonts(table_.columns, valueFont_);
    fonts[table_.titleColumn] = titleFont_;
    table_.SetSize(kRows, table_.columns);
    table_.SetFonts(titleFont_, valueFont_);
    table_.SetCellFonts(std::move(fonts), CTextCellGrid::Per::Column);
    table_.SetCellColors(std::vector<COLORREF>(table_.columns, colors.GetColor(color::Text)),
                         CTextCellGrid::Per::Column);
    table_.SetTexts(std::move(texts));
    table_.Draw(dc, client);
}
