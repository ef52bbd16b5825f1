// The columns of an option chain and their widths; fonts and colours.
#include "market/options/OptionPaneWnd.h"

#include "draw/ColorSet.h"
#include "draw/QuoteCell.h"
#include "symbols/StockMgr.h"

namespace
{
constexpr const char* kWidestMonth = "0000/0000W0";

// The longest that each field usually shows, so that columns need not grow while prices move.
struct Mask {
    int first;
    int last;
    const char* text;
};
// Both ends of a range belong to it, and the first range that fits wins. A field that is in none
// of them gets "9999.9" from GetMask.
constexpr Mask kMasks[] = {
    {1000, 1003, "99999.9"},
    {37, 37, "999999"},
    {51, 51, "9999"},
    {52, 52, "999999"},
    {78, 78, "+999.9"},
    {79, 79, "+99.99%"},
    {114, 114, "9999.99"},
    {137, 142, "-99.9999"},
    {143, 143, "9999.99"},
    {144, 148, "-99.9999"},
    {151, 151, "+9999.99"},
    {272, 273, "999999"},
    {320, 320, "9999.99"},
};

CString GetMask(int field)
{
    const auto fits = [field](const Mask& mask) { return field >= mask.first && field <= mask.last; };
    const auto found = std::ranges::find_if(kMasks, fits);
    return found == std::end(kMasks) ? "9999.9" : found->text;
}
} // namespace

CString COptionPaneWnd::GetColumnTitle(int field)
{
    if (owncolumn::IsOwn(field)) return owncolumn::GetTitle(field);
    return GetStockMgr()->GetTitleMgr()->GetFieldName(field);
}

// Widths that were stored for other columns are of no use.
void COptionPaneWnd::SetUpColumns()
{
    const COptionModeData& settings = GetOptionModeData();
    table_->SetUpColumns();
    // The spread grid takes its stored widths itself; the call and put grids are left as they are
    // in this view.
    if (settings.GetView() == View::Spreads)
        return spreadGrid_->DefineColumns(fonts_, settings.spreadQuoteGridColWidth);

    for (const bool isCall : {true, false}) {
        const std::vector<int>& fields = table_->GetFields(isCall);
        const std::vector<int>& stored = isCall ? settings.callGridColWidth : settings.putGridColWidth;
        std::vector<CString> titles;
        std::vector<int> widths;
        for (const int field : fields) {
            titles.push_back(GetColumnTitle(field));
            widths.push_back(MeasureColumn(field, isCall));
        }
        // On its side, each row of the chain becomes a column, and the fields run downwards. Every
        // column can then hold any field, so all get one width, that of the widest field or of a
        // month title if that is wider. The side must have at least one field here.
        if (settings.IsOnItsSide()) {
            const int widest = *std::ranges::max_element(widths);
            titles.clear();
            for (int place = 0; place < GetRows().GetCount(); ++place)
                titles.push_back(GetRows()[place].label);
            const CFontRef& font = fonts_.GetFont(FontKind::Text);
            // Without rows there are no titles, and the list of widths becomes empty too.
            const int title = titles.empty() ? 0 : font.GetTextExtent(kWidestMonth).cx + font.GetHeight();
            widths.assign(titles.size(), std::max(widest, title));
        }
        COptionGridWnd& grid = GetGrid(isCall);
        // Stored widths count only if there is one for each column: five stored widths for six
        // columns are passed over for the measured ones.
        grid.SetGridColumns(titles, stored.size() == widths.size() ? stored : widths);
        const auto sorted = std::ranges::find(fields, settings.sortColumn);
        // A mark appears only in the grid of the side that is sorted, and only while its field is
        // among the columns; -1 stands for no mark.
        const bool isSorted = settings.IsSorted() && settings.call == isCall && !settings.IsOnItsSide();
        grid.SetSortMark(isSorted && sorted != fields.end() ? static_cast<int>(sorted - fields.begin()) : -1,
                         settings.ascending == COptionModeData::Ascending ? CListGridWnd::SortOrder::Ascending
                                                                          : CListGridWnd::SortOrder::Descending);
    }
}

// Shifted as the customer left them: after a shift to the right the last one in view is whole.
void COptionPaneWnd::ArrangeGridColumns()
{
    const COptionModeData& settings = GetOptionModeData();
    // The columns must be set and the grids laid out first, because the comparison below needs
    // both the width of the columns and the room for them.
    SetUpColumns();
    Layout();
    for (COptionGridWnd* const grid : {callGrid_.get(), putGrid_.get()}) {
        if (grid->GetColumnsWidth() <= grid->GetClientRect().Width()) continue;
        // The stored column may come from a longer list of fields: 7 in a grid of 5 columns
        // becomes 4.
        grid->SetFirstScrollColumn(std::clamp(settings.firstCol, 0, grid->GetColumnCount() - 1));
        if (settings.gridAlign == COptionModeData::AlignedRight) grid->ScrollColumns(CListGridWnd::Page::Right);
    }
}

// Takes the greatest of title, mask and longest text, so a value longer than its mask still widens
// the column. With 48, 61 and 55 the result is 62, one pixel being for the line.
int COptionPaneWnd::MeasureColumn(int field, bool isCall)
{
    const CFontRef &words = fonts_.GetFont(FontKind::Text), &digits = fonts_.GetFont(FontKind::Digits);
    const int title = words.GetTextExtent(GetColumnTitle(field)).cx + words.GetHeight() / 2 + 10;
    const CString& longest = table_->GetLongestText(isCall, field);
    constexpr int kLine = 1; // between two columns
    return kLine + std::max({title,
                             MeasureQuoteCell(digits, field, GetMask(field), true),
                             MeasureQuoteCell(digits, field, longest, true)});
}

// One width has to serve the box of months and the strikes below it. The first needs room for an
// arrow, the second for a mark at either end, each reckoned as wide as a row is high.
int COptionPaneWnd::MeasureGroupBox() const
{
    const CFontRef& font = fonts_.GetFont(FontKind::Text);
    const int rowHeight = callGrid_->GetRowHeight(); // of the marks at both ends of a strike too
    int width = std::max(font.GetTextExtent(kWidestMonth).cx + COptionStrip::kBoxArrow,
                         fonts_.GetFont(FontKind::Digits).GetTextExtent(kWidestMonth).cx + 2 * rowHeight);
    // On its side, DrawStrikes writes the field names of the put side into this column, so the
    // longest of them must fit as well.
    if (GetOptionModeData().IsOnItsSide()) {
        for (const int field : table_->GetFields(false))
            width = std::max(width, font.GetTextExtent(GetColumnTitle(field)).cx + font.GetHeight());
    }
    return width;
}

// Only the grids of the current view are read; the widths stored for the other view stay as they
// were.
void COptionPaneWnd::StoreColumnWidths()
{
    COptionModeData& settings = GetOptionModeData();
    if (settings.GetView() == View::Spreads) {
        settings.spreadQuoteGridColWidth = spreadGrid_->GetCurrentWidths();
    } else {
        settings.callGridColWidth = callGrid_->GetCurrentWidths();
        settings.putGridColWidth = putGrid_->GetCurrentWidths();
    }
    SetPageModified(PageChange::View);
}

// --- Fonts and colours

void COptionPaneWnd::ApplyFonts()
{
    const COptionModeData& settings = GetOptionModeData();
    fonts_.SetFontSize(settings.fontSize);
    if (settings.useDefaultFaces) fonts_.SetFontFaces({}, {});
    else fonts_.SetFontFaces(settings.textFont, settings.digitFont);
    const CFont& font = fonts_.GetFont(FontKind::Text).GetFont();
    for (CWnd* const box : {&groupBox_, &sideBox_})
        box->SetFont(font);
    strip_->ApplyFonts();
    // The quotes and the contract below the chain need not exist, hence the checks before each of
    // them.
    if (callQuote_) callQuote_->SetFonts(settings);
    if (putQuote_) putQuote_->SetFonts(settings);
    if (contract_) contract_->SetFonts(fonts_);
}

void COptionPaneWnd::OnFontChanged()
{
    if (!IsReady()) return;
    // Widths must go before the grids are arranged: their number would still match, and
    // SetUpColumns would take them again for the new font. The fonts come next, as the measuring
    // uses them.
    GetOptionModeData().ClearColumnWidths();
    ApplyFonts();
    ArrangeGridColumns();
}

void COptionPaneWnd::ApplyColors()
{
    const CColorSet& colors = GetColors();
    for (CKYCustomizeComboBox* const box : {&groupBox_, &sideBox_})
        ApplyBoxColors(*box, colors);
    strip_->ApplyColors(colors);
    scroll_->ApplyColours();
    for (CKYIconButton& button : scrollButtons_)
        button.ColorSetChange(colors.GetKind());
    // Titles, strikes and marks are drawn by the pane itself, so it has to be painted again as a
    // whole.
    Invalidate();
}
