/*
 * Draws the cross rates of the configured currencies as a grid that scrolls both ways and lights
 * up fresh rates. The view reads the items from the menu configuration and hands them to the
 * table, where LoadKeys makes a key for each and builds the model. Notifications then pass from
 * the keys through ReadCurrency into the model, which decides whether anything needs painting.
 * Entry n belongs to number n + 1 of the model, because the dollar has no entry. Layout depends on
 * the model's size and on the fonts, so it has to follow a change of either.
 */
#include "market/currencies/FXTableWnd.h"

#include "RvProxy/Notify.h"
#include "core/Thread.h"
#include "draw/ColorSet.h"
#include "draw/Scrolling.h"
#include "frame/MainFrame.h"
#include "kyStock/StockKey.h"
#include "menus/MenuConfig.h"
#include "pages/Doc.h"
#include "panes/OwnerColors.h"
#include "panes/PaneMessages.h"
#include "program/FrameMgr.h"
#include "resources/commands/Pages.h"
#include "resources/texts/Currencies.h"
#include "symbols/StockMgr.h"
#include "tick/views/Cells.h"
#include "ui/DC.h"

namespace
{
const RuntimeClass<CFXTableViewWnd> record;

constexpr ControlId<CFlatScrollbar> kDown{9575}, kAcross{9576};
constexpr int kBar = 16, kMargin = 8;
} // namespace

// --- The workspace

void CFXTableViewWnd::InitialUpdate()
{
    const CMenuConfig& configuration = GetOwnerFrame(*this)->GetFrameManager().GetMenuConfig();
    const std::optional<CModuleMap> module = configuration.GetModule(ToInt(GetDocument()->GetLink().GetQuery()));
    std::vector<CFXTableWnd::Item> items;
    // A module that the configuration lacks gives an empty list, and the table then shows the
    // dollar alone.
    for (const CModuleNode& each : module ? module->items : std::vector<CModuleNode>())
        items.push_back({each.name, each.link == "f" ? FXDirection::InDollars : FXDirection::PerDollar});
    table_.ShowItems(std::move(items));
}

// --- The table

CFXTableWnd::CFXTableWnd()
{
    using Me = CFXTableWnd;
    On(WM_RVNOTIFY, &Me::OnRvDataNotify);
    On(WM_COLORSCHANGED, &Me::OnColorsChanged);
    On(WM_FONTCHANGED, &Me::OnUsualFontsChanged);
    On(WM_RELOAD, &Me::LoadKeys);
    On(kDown, WM_VSCROLL, &Me::OnVScroll);
    On(kAcross, WM_HSCROLL, &Me::OnHScroll);
    On(cmd::LargerFont, [this] { ChangeFont(&CModeFontSet::IncreaseFontSize); }).When([this] {
        return CanStepFontSize(fonts_.GetFontSize(), true);
    });
    On(cmd::SmallerFont, [this] { ChangeFont(&CModeFontSet::DecreaseFontSize); }).When([this] {
        return CanStepFontSize(fonts_.GetFontSize(), false);
    });
    On(cmd::DefaultFont, [this] { ChangeFont(&CModeFontSet::ResetFontSize); });
}

// The window goes while this class still exists; from the base destructor a virtual OnDestroy
// would no longer reach it.
CFXTableWnd::~CFXTableWnd() { DestroyWindow(); }

bool CFXTableWnd::OnCreate()
{
    return GetStockMgr()->AddNotifyWnd(GetSafeHwnd()) && down_.Create(*this, kDown.value, GetColors().GetKind()) &&
           across_.Create(*this, kAcross.value, GetColors().GetKind());
}

void CFXTableWnd::OnDestroy()
{
    // The manager can be gone by now, hence the test.
    if (CStockMgr* const stocks = GetStockMgr()) stocks->RemoveNotifyWnd(GetSafeHwnd());
}

void CFXTableWnd::ShowItems(std::vector<Item> items)
{
    // The old entries go with their keys. Layout comes after LoadKeys because the scroll ranges
    // need the new size of the model.
    entries_.clear();
    for (Item& item : items)
        entries_.push_back({std::move(item), nullptr});
    LoadKeys();
    Layout();
}

void CFXTableWnd::Activate(bool active)
{
    // Only a real change loads again. Turning inactive runs the same path, where every key is
    // dropped and every currency but the dollar becomes unknown.
    if (std::exchange(isActive_, active) != active) LoadKeys();
}

// One that the market does not know keeps its place.
void CFXTableWnd::LoadKeys()
{
    // One currency is added for each entry, with or without a key; otherwise the numbers of the
    // model would no longer match the entries.
    std::vector<CFXRateModel::Currency> currencies;
    for (Entry& entry : entries_) {
        auto key = std::make_unique<CStockKey>();
        if (isActive_ && key->Setup(entry.item.symbol)) {
            key->UpdateQuote();
            entry.key = std::move(key);
        } else {
            entry.key = nullptr;
        }
        currencies.push_back(ReadCurrency(entry));
    }
    // Build also clears the marks, so a reload lights up no cell.
    model_.Build(std::move(currencies));
    Invalidate();
}

CFXRateModel::Currency CFXTableWnd::ReadCurrency(const Entry& entry) const
{
    // Without a key the currency is unknown, which differs from a known one that has no price: the
    // latter keeps its 1 on the diagonal.
    if (!entry.key) return {};
    const auto read = [&key = *entry.key](int field) {
        const int price = key.GetField(field);
        // Prices are whole numbers with a separate count of decimals: 30123 with 3 decimals is
        // 30.123. A missing field becomes 0, which MidPrice takes for no price.
        return price == kNoInt ? 0.0 : price * std::pow(10, -key.GetDecimalPt());
    };
    // Before the first trade the reference price serves as the last one.
    const double traded = read(field::Price), last = traded > 0 ? traded : read(field::ReferencePrice);
    return CFXRateModel::Currency::Of({read(field::BestBid), read(field::BestAsk), last}, entry.item.direction);
}

CString CFXTableWnd::GetName(int index) const
{
    if (index == 0) return text::AmericanDollar;
    const std::unique_ptr<CStockKey>& key = entries_[index - 1].key;
    return key ? key->GetName() : CString();
}

// --- News

int CFXTableWnd::OnRvDataNotify(const RvNotify& notify)
{
    if (!isActive_) return 0;
    // These two codes can change which symbols exist, so all keys are set up again instead of one
    // being updated.
    if (notify.code == RvCode::ExchChange || notify.code == RvCode::ExchSymbolChange) {
        LoadKeys();
        return 1;
    }
    for (int index = 1; index < model_.GetSize(); ++index) {
        const Entry& entry = entries_[index - 1];
        // The loop goes on after a hit, since more than one entry may take the same notification.
        if (!entry.key || !entry.key->OnRvSDataNotify(notify)) continue;
        // False means that no shown text differs, and then nothing is painted.
        if (!model_.OnQuoteChanged(index, ReadCurrency(entry), GetTickCount())) continue;
        Invalidate();
        // Started only when idle, so a stream of quotes does not begin the wait anew each time.
        // The marks last 1000 ms and are looked at in steps of 200, so a cell may stay lit a
        // little longer.
        if (!highlight_.IsRunning()) highlight_.Start(200);
    }
    return 0;
}

void CFXTableWnd::OnHighlightOver()
{
    if (model_.ClearExpired(GetTickCount())) Invalidate();
}

void CFXTableWnd::OnColorsChanged()
{
    down_.ColorSetChange(GetColors().GetKind());
    across_.ColorSetChange(GetColors().GetKind());
    Invalidate();
}

// --- Places

const CColorSet& CFXTableWnd::GetColors() const { return GetOwnerColorSet(*this); }
int CFXTableWnd::GetRowHeight() const { return 2 * fonts_.GetFont(FontKind::Text).GetHeight(); }
// All columns, that of the names included, are as wide as ten digits.
int CFXTableWnd::GetColumnWidth() const { return fonts_.GetFont(FontKind::Digits).GetTextExtent("0000000000").cx; }

void CFXTableWnd::OnUsualFontsChanged()
{
    // The size stays as it was, but the usual fonts behind it have changed, and rows and columns
    // are measured by them.
    fonts_.SetFontSize(fonts_.GetFontSize());
    Layout();
}

void CFXTableWnd::ChangeFont(bool (CModeFontSet::*change)())
{
    if ((fonts_.*change)()) Layout();
}

// Below the title stands the row of the names, and at the left their column.
CRect CFXTableWnd::GetCellRect(int row, int column) const
{
    const int firstRow = down_.GetScrollPos(), firstColumn = across_.GetScrollPos();
    // Only real cells can be scrolled away; the names at -1 pass this test and keep their place.
    if ((row >= 0 && row < firstRow) || (column >= 0 && column < firstColumn)) return {};
    const int width = GetColumnWidth(), height = GetRowHeight();
    const int left = kMargin + (column < 0 ? 0 : column - firstColumn + 1) * width;
    // With a height of 30 and row 2 as the first one, row 3 begins at 8 + 30 + 2 * 30 = 98, and
    // the names at 38.
    const int top = kMargin + height + (row < 0 ? 0 : row - firstRow + 1) * height;
    return {left, top, left + width, top + height};
}

void CFXTableWnd::Layout()
{
    const CRect all = GetClientRect();
    const CSize room{all.right - kBar - kMargin, all.bottom - kBar - kMargin};
    // What is seen comes in without the title and the names: two rows less downwards, one column
    // less across.
    const auto set = [this](CFlatScrollbar& bar, int seen, const CRect& place) {
        // Of 21 currencies with 8 seen, 13 are hidden, and 13 is also the last position. A
        // position beyond it is pulled back, as when the window has grown.
        const int hidden = std::max(model_.GetSize() - std::max(seen, 1), 0);
        bar.MoveWindow(place);
        bar.SetScrollInfo(hidden == 0 ? SCROLLINFO{}
                                      : SCROLLINFO{.most = model_.GetSize() - 1,
                                                   .page = std::max(seen, 1),
                                                   .position = std::min(bar.GetScrollPos(), hidden)});
        bar.ShowWindow(hidden > 0);
    };
    set(down_, (room.cy - kMargin) / GetRowHeight() - 2, {all.right - kBar, all.top, all.right, all.bottom - kBar});
    set(across_,
        (room.cx - kMargin) / GetColumnWidth() - 1,
        {all.left, all.bottom - kBar, all.right - kBar, all.bottom});
    Invalidate();
}

void CFXTableWnd::Scroll(CFlatScrollbar& bar, ScrollCode code, int position)
{
    // Layout leaves the page at 0 when everything fits, so there is nothing to scroll.
    if (bar.GetScrollInfo().page == 0) return;
    bar.SetScrollPos(GetScrolledPosition(bar.GetScrollInfo(), code, position));
    Invalidate();
}

void CFXTableWnd::OnKeyDown(Key key)
{
    if (key.code == VK_LEFT || key.code == VK_RIGHT) Scroll(across_, key.code == VK_LEFT ? SB_LINEUP : SB_LINEDOWN, 0);
    else if (const std::optional<ScrollCode> code = GetScrollCode(key)) Scroll(down_, *code, 0);
}

bool CFXTableWnd::OnMouseWheel(Keys, int steps, CPoint)
{
    // One line for each message, however many steps it reports.
    Scroll(down_, steps > 0 ? SB_LINEUP : SB_LINEDOWN, 0);
    return true;
}

// --- Painting

void CFXTableWnd::DrawCell(CDC& dc, const CRect& cell, const CString& text, COLORREF ground, COLORREF ink) const
{
    const CDCPenSelector pen(dc, CPen{PS_SOLID, 1, GetColors().GetColor(color::RatesFrame)});
    const CDCBrushSelector brush(dc, CBrush{ground});
    // Rectangle leaves out its right and bottom edge, so one pixel more makes neighbours share a
    // frame line.
    dc.Rectangle({cell.left, cell.top, cell.right + 1, cell.bottom + 1});
    DrawCellText(dc, fonts_.GetFont(FontKind::Digits), text, cell.Inflate(-2, -1), ink, DT_CENTER);
}

void CFXTableWnd::OnPaint()
{
    CPaintDC dc(*this);
    const CRect all = GetClientRect();
    const auto color = [this](color::Slot slot) { return GetColors().GetColor(slot); };
    // OnEraseBkgnd does nothing, so the whole ground has to be filled here.
    dc.FillSolidRect(all, color(color::Ground));
    DrawCellText(dc,
                 fonts_.GetFont(FontKind::Text, 1),
                 CString(text::CrossRates),
                 {kMargin, kMargin, all.right - kMargin, kMargin + GetRowHeight()},
                 color(color::Text));

    const bool hasBars = across_.IsWindowVisible() || down_.IsWindowVisible();
    const int right = hasBars ? all.right - kBar : all.right;
    const auto isSeen = [&](const CRect& cell) {
        // An empty rectangle is a cell scrolled away. One that only begins inside the limits is
        // still drawn, cut off at the edge.
        return !cell.IsEmpty() && cell.left < right && cell.top < all.bottom;
    };
    const int count = model_.GetSize();
    // Starting at -1 takes in the names. Among the rates the diagonal's colour goes before that of
    // a fresh rate, and this before the stripes of the rows.
    for (int row = -1; row < count; ++row) {
        for (int column = -1; column < count; ++column) {
            const CRect cell = GetCellRect(row, column);
            if (!isSeen(cell)) continue;
            if (row < 0 && column < 0) DrawCell(dc, cell, {}, color(color::FixedRate), color(color::RatesHeadingText));
            else if (row < 0 || column < 0)
                DrawCell(dc,
                         cell,
                         GetName(std::max(row, column)),
                         color(color::RatesHeadingGround),
                         color(color::RatesHeadingText));
            else
                DrawCell(dc,
                         cell,
                         model_.GetText(row, column),
                         color(row == column                   ? color::FixedRate
                               : model_.IsChanged(row, column) ? color::NewRateGround
                               : row % 2 == 1                  ? color::OddRatesRow
                                                               : color::EvenRatesRow),
                         color(color::RateText));
        }
    }
    // Painted last, for cells may run into the corner between the bars.
    if (hasBars) dc.FillSolidRect({right, all.bottom - kBar, all.right, all.bottom}, color(color::Ground));
}
