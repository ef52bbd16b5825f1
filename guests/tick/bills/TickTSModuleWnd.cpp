/*
 * Lists the deals of the day as a framed table, one row for a deal, with later corrections and
 * cancellations worked into it. RebuildRows runs through the trades, drops those that the filter
 * excludes and pairs each remaining deal with its change. GetTickValue then reads from that pair,
 * GetCell turns the value into text, and DrawList paints the cells column by column. The setters
 * of the filter change its members first and then call FollowFilter, which takes the same way as a
 * new symbol. For symbols that are not short-term bills the columns and cells are those of the
 * base class.
 */
#include "tick/bills/TickTSModuleWnd.h"

#include "draw/ColorSet.h"
#include "kyStock/StockKey.h"
#include "resources/texts/Bills.h"
#include "resources/texts/Quotes.h"
#include "tick/bills/DealFilterBar.h"
#include "tick/bills/DealPage.h"
#include "tick/views/Cells.h"
#include "ui/DC.h"

#include <numeric>

namespace
{
const RuntimeClass<CTickTSModuleWnd> record;

constexpr int kSmaller = -1;
constexpr int kBillKinds = 5, kDealKinds = 2;

// The texts of a group must have consecutive ids in the order of the codes, as the id is reckoned
// from the first. A code outside the group gives kNoText.
CString WriteCode(TextId first, int count, int code)
{
    return code >= 0 && code < count ? CString(TextId{first.value + code}) : CString(kNoText);
}

bool IsNumber(int field) { return field == field::Price || field == field::Volume || field == field::Tenor; }
} // namespace

CTickTSModuleWnd::CTickTSModuleWnd()
{
    using Me = CTickTSModuleWnd;
    On(WM_DEALCHOICES, &Me::ApplyChoices);
    On(WM_BILLKIND, &Me::OnBillKind);
    On(WM_DEALKIND, &Me::OnDealKind);
}

// --- Which deals

bool CTickTSModuleWnd::IsOfBills() const { return GetCurrentStockAttr()->GetSymbolType() == kTypeShortBill; }

// Needs a current symbol, which RebuildRows has checked before it asks. Both ends of the range of
// days count: with 1 to 30, a deal of 30 days is shown.
bool CTickTSModuleWnd::IsShown(int entry) const
{
    const auto read = [&](int field) { return GetCurrentStockAttr()->GetTickField(tick::Trades, entry, field); };
    if (!IsOfBills()) return true;
    const int days = read(field::Tenor), kind = read(field::DealKind);
    return days >= minDays_ && days <= maxDays_ && bills_.contains(read(field::BillKind)) &&
           (kind_ == 0 || kind == kind_);
}

void CTickTSModuleWnd::RebuildRows(Rebuild)
{
    rows_.clear();
    const CStockKey* const key = GetCurrentStockAttr();
    if (!key) return;
    // Built once for the whole run, and asked below by deal number.
    const CDealChanges changes(*key);
    for (int entry = 0; entry < key->GetTickCurrentIndex(tick::Trades); ++entry) {
        const int state = key->GetTickField(tick::Trades, entry, field::DealState);
        // These entries report on another deal. They show up in that deal's row, so they get none
        // themselves.
        if (state == int(DealStatus::Corrected) || state == int(DealStatus::Cancelled) || !IsShown(entry)) continue;
        const auto* const change = changes.Find(key->GetTickField(tick::Trades, entry, field::DealNumber));
        const bool isCancelled = change && change->state == DealStatus::Cancelled;
        // The filter above has read the deal's own entry, so a corrected deal is chosen by its
        // first figures, though the row shows the later ones. Without a change the row gets a
        // default one.
        if (isCancelled || !showsCancelledOnly_) rows_.push_back({entry, change ? *change : CDealChanges::Change{}});
    }
}

// This is the entry of the deal itself, also when the figures shown come from a correction.
CTradeRows::Entry CTickTSModuleWnd::GetEntry(int row) const { return {tick::Trades, rows_[row].deal}; }

// A correction changes a deal that may be in sight wherever he has scrolled to.
void CTickTSModuleWnd::ShowNews()
{
    DUDBaseWnd::ShowNews();
    Invalidate();
}

void CTickTSModuleWnd::FollowFilter()
{
    // Before the window exists the choice is just kept.
    if (GetSafeHwnd()) OnSymbolChanged();
}

void CTickTSModuleWnd::ApplyChoices(const CString& text)
{
    const std::optional<DealChoices> choices = ParseDealChoices(text);
    // Nothing is changed by text that can't be parsed or names no kinds; the calls of back and
    // front below rely on a list that isn't empty.
    if (!choices || choices->kinds.empty()) return;
    // The shortest and longest term are the second and third entries. One that is missing leaves
    // the former limit in force.
    if (choices->term.size() > 1) minDays_ = choices->term[1];
    if (choices->term.size() > 2) maxDays_ = choices->term[2];
    bills_ = {choices->bills.begin(), choices->bills.end()};
    // The last entry says whether only cancelled deals are wanted, and a list of exactly two
    // begins with the kind of deal. So {2, 0} shows cancelled deals of kind 2, while {1, 2, 1}
    // shows both kinds, cancelled or not.
    showsCancelledOnly_ = choices->kinds.back() == 0;
    kind_ = choices->kinds.size() == 2 ? choices->kinds.front() : 0;
    FollowFilter();
}

void CTickTSModuleWnd::ShowAllBills()
{
    minDays_ = kLeastDays;
    maxDays_ = kMostDays;
    showsCancelledOnly_ = false;
    // Comes last because it applies the filter at once. The kind of deal stays as it was chosen.
    OnBillKind(0);
}

void CTickTSModuleWnd::OnBillKind(int kind)
{
    if (kind == 0) bills_ = {1, 2, 3, 4, 5};
    else bills_ = {kind};
    FollowFilter();
}

CString CTickTSModuleWnd::GetFilterText() const
{
    int bits = 0;
    // Kind 1 is bit 1, so bit 0 stays empty: all five kinds give 2 + 4 + 8 + 16 + 32 = 62, and
    // kind 3 alone gives 8.
    for (const int kind : bills_)
        if (kind >= 1 && kind <= kBillKinds) bits |= 1 << kind;
    return Format("%d&%d", bits, kind_);
}

bool CTickTSModuleWnd::SetTradeCategoryFilter(int kind)
{
    const bool isKnown = kind >= 0 && kind <= kDealKinds;
    // An unknown kind still takes effect, as 0, and the rows are rebuilt before false is returned.
    kind_ = isKnown ? kind : 0;
    FollowFilter();
    return isKnown;
}

// --- Cells

std::vector<int> CTickTSModuleWnd::GetColumns() const
{
    using namespace field;
    if (!IsOfBills()) return DUDBaseWnd::GetColumns();
    // DealState comes last; its text is the one that can carry a time.
    return {Time, BillKind, DealKind, Tenor, Volume, Price, DealState};
}

CString CTickTSModuleWnd::GetColumnTitle(int field) const
{
    switch (field) {
    case field::BillKind: return text::BillKindColumn;
    case field::DealKind: return text::DealKindColumn;
    case field::Tenor: return text::TenorColumn;
    case field::Volume: return text::DealAmountColumn;
    case field::DealState: return text::DealNoteColumn;
    default: break;
    }
    return field == field::Price && IsOfBills() ? CString(text::DealRateColumn) : DUDBaseWnd::GetColumnTitle(field);
}

int CTickTSModuleWnd::GetTickValue(int row, int field) const
{
    const auto& [deal, change] = rows_[row];
    if (field == field::DealState) return static_cast<int>(change.state);
    // If entry 9 corrects the deal at entry 4, the amount and the rate are read from 9 and the
    // time from 4. A negative entry means that there is no change to read.
    const bool hasChanged = change.entry >= 0 && field != field::Time;
    return GetCurrentStockAttr()->GetTickField(tick::Trades, hasChanged ? change.entry : deal, field);
}

QuoteValue CTickTSModuleWnd::GetCell(int row, int field) const
{
    if (!IsOfBills()) return DUDBaseWnd::GetCell(row, field);
    const CStockKey& key = *GetCurrentStockAttr();
    const int value = GetTickValue(row, field);
    QuoteValue cell{.text = kNoText, .value = value, .color = GetColor(color::Even)};
    switch (field) {
    case field::Time: cell.text = GetTickText(row, field); break;
    case field::Price:
        // A value of 12345 with six decimals is written "1.2345", in percent; zero and below keep
        // kNoText.
        if (value > 0) cell.text = Format("%.4f", value * 100.0 * std::pow(10, -key.GetDecimalPt()));
        break;
    case field::Volume:
        if (value != 0 && value != kNoInt)
            cell.text = Format("%.2f", value * 1e-6 * std::max(key.GetField(field::VolumeUnit), 1));
        break;
    case field::Tenor:
        if (value != kNoInt) cell.text = std::to_string(value);
        break;
    // The kinds count from 1 and the texts from 0, so kind 1 takes the first text.
    case field::BillKind: cell.text = WriteCode(text::CommercialPaper1, kBillKinds, value - 1); break;
    case field::DealKind: cell.text = WriteCode(text::SoldOutright, kDealKinds, value - 1); break;
    case field::DealState: {
        cell.text = WriteCode(text::DealMade, 3, value);
        const int entry = rows_[row].change.entry;
        CString time;
        if (value != static_cast<int>(DealStatus::Cancelled)) break;
        // This is the time of the cancellation, read from its own entry; the deal's time stands in
        // the Time column.
        key.GetTickFieldString(tick::Trades, entry, field::Time, time);
        cell.text += "(" + time + ")";
        break;
    }
    default: break;
    }
    return cell;
}

// --- Painting: a table with frames

COLORREF CTickTSModuleWnd::GetRowColor(int row) const
{
    // What has become of the deal goes before the stripes, which depend on the row's place in the
    // list and not on the deal.
    switch (rows_[row].change.state) {
    case DealStatus::Corrected: return GetColor(color::CorrectedRow);
    case DealStatus::Cancelled: return GetColor(color::CancelledRow);
    default: return GetColor(row % 2 == 1 ? color::OddDealRow : color::EvenDealRow);
    }
}

// They stand still while the rows change: each has room for its longest text.
std::vector<int> CTickTSModuleWnd::MeasureColumns(const std::vector<int>& fields) const
{
    constexpr int kLeastGap = 10, kMostGap = 70;
    const auto getSample = [](int field) -> CString {
        switch (field) {
        case field::BillKind: return text::AssetBackedPaper;
        case field::DealKind: return text::SoldToBuyBack;
        case field::DealState: return CString(text::DealCancelled) + "(99:99:99)";
        default: return "99999.99";
        }
    };
    std::vector<int> widths;
    // A column takes the wider of its title and its sample, the sample measured in the smaller
    // font in which the rows are drawn.
    for (const int field : fields)
        widths.push_back(std::max(GetTextWidth(FontKind::Text, GetColumnTitle(field)),
                                  GetTextWidth(FontKind::Text, getSample(field), kSmaller)));
    const int spare = GetListRect().Width() - std::reduce(widths.begin(), widths.end());
    // The spare width is shared out evenly within limits: 350 over seven columns adds 50 to each.
    // If the texts alone are too wide, spare is negative and each column still gets 10, so the
    // table may be wider than the list.
    const int gap = std::clamp(spare / static_cast<int>(widths.size()), kLeastGap, kMostGap);
    for (int& width : widths)
        width += gap;
    return widths;
}

void CTickTSModuleWnd::DrawList(CDC& dc)
{
    if (!GetCurrentStockAttr()) return;
    const std::vector<int> fields = GetColumns();
    const std::vector<int> widths = MeasureColumns(fields);
    const CRect list = GetListRect();
    const std::vector<int> rows = GetVisibleTicks();
    const auto drawCell = [&](const CRect& cell, COLORREF ground) {
        const CDCPenSelector pen(dc, CPen{PS_SOLID, 1, GetColor(color::DealFrame)});
        const CDCBrushSelector brush(dc, CBrush{ground});
        // Rectangle leaves out its right and bottom edge, so one more pixel puts these lines where
        // the next cells draw their left and top ones, and neighbours share a single line.
        dc.Rectangle({cell.left, cell.top, cell.right + 1, cell.bottom + 1});
        // What is returned is the room for the text, 3 pixels in at each side and 1 at top and
        // bottom.
        return cell.Inflate(-kFrame / 2, -1);
    };

    // Half the width left over goes before the first column, which centres the table. One that is
    // too wide starts at the left edge.
    int left = list.left + std::max(list.Width() - std::reduce(widths.begin(), widths.end()), 0) / 2;
    for (int column = 0; column < std::ssize(fields); ++column) {
        const int field = fields[column];
        // Cut at the list's right edge; columns past it come out with no width.
        CRect cell{left, list.top, std::min(left + widths[column], list.right), list.top + GetTitleHeight()};
        DrawCellText(dc,
                     GetModeFont(FontKind::Text),
                     GetColumnTitle(field),
                     drawCell(cell, GetColor(color::DealHeadingGround)),
                     GetColor(color::DealHeadingText),
                     DT_CENTER);
        for (const int row : rows) {
            // Each cell starts where the one above ends, so the first row follows directly below
            // the heading.
            cell = {cell.left, cell.bottom, cell.right, cell.bottom + GetLineHeight()};
            const QuoteValue shown = GetCell(row, field);
            const CFontRef& font = GetModeFont(IsNumber(field) ? FontKind::Digits : FontKind::Text, kSmaller);
            DrawCellText(
                dc, font, shown.text, drawCell(cell, GetRowColor(row)), shown.color, IsNumber(field) ? DT_RIGHT : 0);
        }
        left = cell.right;
    }
}
