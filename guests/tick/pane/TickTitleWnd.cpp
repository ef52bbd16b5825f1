/*
 * Draws one line with a symbol's name, badge and quote, and lets the mouse follow, open or replace
 * the symbol. No place is stored: the badge, the name and the cells are measured anew from the
 * current key for each painting and each hit test, so what is clicked is what is drawn. Without a
 * key there is only the symbol from the settings, and no cells. Hovering is the one state kept
 * beside the box: SetHovered asks for the box, ShowSymbolBar fills it when it is due, and
 * OnSymbolTyped hands the resolved symbol to the page.
 */
#include "tick/pane/TickTitleWnd.h"

#include "draw/ColorSet.h"
#include "draw/Formats.h"
#include "draw/SymbolStates.h"
#include "frame/LinkOpener.h"
#include "frame/MainFrame.h"
#include "kyStock/StockKey.h"
#include "kySymbol/SymbolTable.h"
#include "kyZelkSymbolAlertMgr/SymbolAlertMgr.h"
#include "program/FrameMgr.h"
#include "resources/commands/Symbols.h"
#include "resources/texts/Quotes.h"
#include "resources/texts/Symbols.h"
#include "resources/texts/Tick.h"
#include "services/Standstill.h"
#include "symbols/StockMgr.h"
#include "symbols/SymbolResolution.h"
#include "tick/pane/TickModeData.h"
#include "tick/pane/TickPaneWnd.h"
#include "tick/views/Cells.h"
#include "tick/views/DetailFields.h"
#include "ui/CommandBars.h"
#include "ui/DC.h"
#include "ui/ToolTip.h"

#include <algorithm>

namespace
{
constexpr int kLarger = 1;
constexpr int kGap = 8;
constexpr int kBarId = 5031;
constexpr int kState = 0;

// The mark of a symbol that had an alert today stands at the right end.
CRect GetAlertMarkRect(const CWnd& title)
{
    const CRect client = title.GetClientRect();
    // The mark is a square as wide as the title is high: in a title of 200 by 24 it begins at 176.
    return {client.right - client.bottom, 0, client.right, client.bottom};
}

bool HasAlertMark(const CStockKey& key)
{
    const IZelkSymbolAlertData* const alerts = GetIZelkSymbolAlertData();
    return alerts && alerts->GetCount(key.GetID()) > 0;
}

// Tells apart four cases: quotes that may still come, quotes the customer has no right to, a state
// of the symbol that has a text, and a symbol that simply has not traded.
CString DescribeMissingPrice(const CStockKey& key)
{
    if (!key.IsQuoteValid()) { // the market lists some symbols whose quotes it will never give him
        const CSymbolTableMgr& table = *GetStockMgr()->GetSymbolTableMgr();
        const bool mayCome = table.IsAuthorizedExch(table.GetSymbolAndExchID(key.GetID()).second);
        return mayCome ? GetWaitingText(text::Loading) : Format(text::SymbolWithoutRight, key.GetID());
    }
    const CString state = GetStateText(key.GetField(field::State));
    return state.empty() ? CString(text::NoTradeYet) : state;
}
} // namespace

bool CTickTitleWnd::OnCreate()
{
    using Me = CTickTitleWnd;
    On(WM_SYMBOLBARDUE, &Me::ShowSymbolBar);
    On(WM_SYMBOLBARLEFT, &Me::HideSymbolBar);
    On(ControlId<CWnd>{cmd::SymbolBarBox.value}, NC_EXECUTE, &Me::OnSymbolTyped);
    if (!CTickChildWnd::OnCreate() || !bar_.Create(*this, kBarId, 0)) return false;
    // Losing the keyboard must not count as a choice. HideSymbolBar itself moves the focus away,
    // and would otherwise set off the symbol that was being left.
    bar_.GetBox().SetExecuteOnKillFocus(false);
    bar_.ShowWindow(false);
    return true;
}

void CTickTitleWnd::OnSymbolChanged()
{
    // The box still holds the former symbol, so it may not stay open over the new one.
    HideSymbolBar();
    Invalidate();
}

// --- Places

int CTickTitleWnd::GetTitleHeight() const { return AddRowSpacing(GetRowHeight(kLarger) - 1) + 2; }

CString CTickTitleWnd::GetSymbolText() const
{
    const CTickModeData* const settings = GetPaneModeData();
    CStockKey* const key = GetCurrentStockAttr();
    if (!settings) return {};
    if (!key) return settings->symbolID;
    const CString name = ConvertSymbolID(key->GetID());
    if (!settings->showSymbolID) return name;
    // The code gives way to the price.
    const CString text = ConvertSymbolID(key->GetID(), SymbolNaming::NameAndCode);
    Cell price{.field = field::Price};
    GetDetailText(*key, price.field, price.text);
    // The price is measured just as GetCells will measure it. With the name at 2, a text of 120,
    // the gap of 8 and a price of 50, the end is 180: a room that ends at 180 keeps the code, one
    // that ends at 179 shows the name alone.
    const int wanted = GetTextWidth(FontKind::Text, text, kLarger) + kGap + MeasureCell(price);
    return GetSymbolLeft() + wanted <= GetRoomEnd(*key) ? text : name;
}

int CTickTitleWnd::GetSymbolLeft() const
{
    const CRect badge = GetBadgeRect();
    // A badge 20 wide stands from 4 to 24, so the name begins at 28; without a badge it begins at
    // 2.
    return badge.IsEmpty() ? 2 : badge.right + kGap / 2;
}

int CTickTitleWnd::GetRoomEnd(const CStockKey& key) const
{
    return GetClientRect().right - (HasAlertMark(key) ? GetAlertMarkRect(*this).Width() : 0);
}

CRect CTickTitleWnd::GetBadgeRect() const
{
    const CStockKey* const key = GetCurrentStockAttr();
    // An empty rectangle means that there is no key or no badge. Callers test for it before they
    // use the badge, so this must stay in step with FindStateBadge.
    if (!key || !FindStateBadge(*key)) return {};
    const int side = GetTextWidth(FontKind::Text, "國", kLarger) + 2;
    return CRect{0, 0, side, side}.Offset({kGap / 2, (GetClientRect().bottom - side) / 2});
}

// Only as wide as the text, so hovering and clicking beside the name do nothing. It shrinks when
// the code gives way.
CRect CTickTitleWnd::GetSymbolRect() const
{
    const int left = GetSymbolLeft();
    return {left, 1, left + GetTextWidth(FontKind::Text, GetSymbolText(), kLarger), GetClientRect().bottom - 1};
}

// Needs a current key for the volume, whose unit is set in the text font behind the digits.
// DrawCell takes the same width off again, so the two have to change together.
int CTickTitleWnd::MeasureCell(const Cell& cell) const
{
    if (cell.field == kState) return GetTextWidth(FontKind::Text, cell.text, kLarger);
    const int width = MeasureQuoteCell(GetModeFont(FontKind::Digits, kLarger), cell.field, cell.text, true);
    if (cell.field != field::TotalVolume) return width;
    return width + GetTextWidth(FontKind::Text, GetVolumeUnitText(*GetCurrentStockAttr()), kLarger);
}

// Cells are chosen by importance and then placed by position, which are two different orders. Take
// a room of 180 and widths of 50 for the price, 40 for the change, 70 for the volume, 45 for the
// ratio and 60 for the time: with 4 between cells, 126, 82 and then 8 remain, so the ratio and the
// time are left out.
std::vector<CTickTitleWnd::Cell> CTickTitleWnd::GetCells() const
{
    constexpr int kByImportance[] = {field::Price, field::Change, field::TotalVolume, field::ChangeRatio, field::Time};
    constexpr int kFromLeft[] = {
        field::Time, field::Price, field::Change, field::ChangeRatio, field::TotalVolume, kState};
    CStockKey* const key = GetCurrentStockAttr();
    if (!key) return {};

    int left = (IsSymbolBarShown() ? bar_.GetClientRect().right : GetSymbolRect().right) + kGap;
    int room = GetRoomEnd(*key) - left;
    std::vector<Cell> cells;
    const auto keepIfRoom = [&](Cell cell) {
        // The rectangle holds only a width for now, beginning at 0; it moves to its place after
        // sorting. A cell that does not fit uses up no room, so a narrower one after it may still
        // be kept.
        cell.rect = {0, 1, MeasureCell(cell), GetClientRect().bottom - 1};
        if (cell.rect.right > room) return false;
        room -= cell.rect.right + kGap / 2;
        cells.push_back(std::move(cell));
        return true;
    };
    CString text;
    GetDetailText(*key, field::Price, text);
    // Without a price no other figure is shown, only the sign for a missing value and, if it fits,
    // the reason.
    if (text == kNoText) {
        keepIfRoom({field::Price, text});
        keepIfRoom({kState, DescribeMissingPrice(*key)});
    } else {
        for (const int field : kByImportance) {
            GetDetailText(*key, field, text);
            const bool isKept = text != kNoText && keepIfRoom({field, text});
            if (field == field::Price && !isKept) break; // another figure in its place would be read as the price
        }
    }

    // The key of the sort is the place in kFromLeft, so every field that can be kept has to be
    // listed there. The reason comes last and stands to the right of the missing price.
    std::ranges::sort(cells, {}, [&](const Cell& cell) { return std::ranges::find(kFromLeft, cell.field); });
    for (Cell& cell : cells) {
        cell.rect = cell.rect.Offset({left, 0});
        left = cell.rect.right + kGap / 2;
    }
    return cells;
}

// --- Painting

void CTickTitleWnd::OnPaintDraw(CDC& dc)
{
    // An open box covers the name, and GetCells then starts behind the box instead.
    if (!IsSymbolBarShown()) DrawSymbol(dc);
    // There are no cells without a key, so the key can be used here unasked.
    for (const Cell& cell : GetCells())
        DrawCell(dc, *GetCurrentStockAttr(), cell);
    const CStockKey* const key = GetCurrentStockAttr();
    IZelkSymbolAlertMgr* const marks = GetIZelkSymbolAlertMgr();
    if (marks) marks->Forget(GetSafeHwnd()); // it stands at the right end, wherever that is
    if (key && marks) marks->Draw(*this, dc, {key->GetID(), GetAlertMarkRect(*this)});
}

void CTickTitleWnd::DrawSymbol(CDC& dc) const
{
    if (const CRect badge = GetBadgeRect(); !badge.IsEmpty())
        DrawStateBadge(dc, GetColorSet(), GetModeFont(FontKind::Text), *FindStateBadge(*GetCurrentStockAttr()), badge);
    const CRect rect = GetSymbolRect();
    const COLORREF ink =
        GetColorSet().GetSymbolTextColor(GetPaneModeData()->symbolID, *GetStockMgr()->GetSymbolTableMgr());
    DrawCellText(dc, GetModeFont(FontKind::Text, kLarger), GetSymbolText(), rect, ink);
    // The underline shows that the name can be clicked. It lies on the last row of the rectangle
    // in which hovering is tested.
    if (isHovered_) dc.FillSolidRect({rect.left, rect.bottom - 1, rect.right, rect.bottom}, ink);
}

void CTickTitleWnd::DrawCell(CDC& dc, CStockKey& key, const Cell& cell) const
{
    const CFontRef& words = GetModeFont(FontKind::Text, kLarger);
    if (cell.field == kState) return DrawCellText(dc, words, cell.text, cell.rect, GetColor(color::Title));
    CRect rect = cell.rect.Inflate(-kCellTextMargin, 0);
    if (cell.field == field::TotalVolume) {
        const CString unit = GetVolumeUnitText(key);
        DrawCellText(dc, words, unit, cell.rect, GetColor(color::Even), DT_RIGHT);
        // The unit keeps the right edge and the number ends where the unit begins.
        rect.right -= words.GetTextExtent(unit).cx;
    }
    DrawValueCell(dc,
                  GetColorSet(),
                  GetModeFont(FontKind::Digits, kLarger),
                  key,
                  cell.field,
                  rect,
                  GetDetailValue(GetColorSet(), key, cell.field));
}

// --- The mouse

std::optional<ToolTip> CTickTitleWnd::OnToolHitTest(CPoint at)
{
    const CRect badge = GetBadgeRect();
    // An empty badge contains no point, so past this line there is a key with a badge.
    if (!badge.Contains(at)) return {};
    return ToolTip{badge, FindStateBadge(*GetCurrentStockAttr())->meaning};
}

void CTickTitleWnd::OnMouseMove(Keys, CPoint at) { SetHovered(GetSymbolRect().Contains(at)); }

void CTickTitleWnd::SetHovered(bool hovered)
{
    // The mouse moves far more often than it enters or leaves the name; only a real change
    // repaints or touches the box.
    if (std::exchange(isHovered_, hovered) == hovered) return;
    Invalidate();
    // Once the box is open, leaving the name does not close it, for the mouse may have gone into
    // the box.
    if (IsSymbolBarShown()) return;
    if (hovered) bar_.ShowBarLater();
    else bar_.HideBar();
}

void CTickTitleWnd::OnLButtonDown(Keys, CPoint at)
{
    // The alert mark is asked first, and a click that it takes goes no further.
    if (IZelkSymbolAlertMgr* const marks = GetIZelkSymbolAlertMgr(); marks && marks->OnClick(*this, at)) return;
    CTickPaneWnd& pane = *GetEnclosingTickPane();
    if (GetSymbolRect().Contains(at)) pane.LinkSymbol({.symbol = pane.GetSymbolId()});
}

void CTickTitleWnd::OnLButtonDblClk(Keys, CPoint at)
{
    const CTickPaneWnd& pane = *GetEnclosingTickPane();
    CMainFrame* const main = GetOwnerFrame(*this);
    // The first half of the double click has already linked the symbol through OnLButtonDown; the
    // page opens in addition, and only for a symbol the market knows.
    if (main && GetSymbolRect().Contains(at) && pane.GetStockKey() && pane.HasSeveralPanes())
        main->GetLinks().OpenTypedLink(linktype::MyTrendPage, pane.GetSymbolLinkText());
}

void CTickTitleWnd::OnContextMenu(CPoint onScreen)
{
    HideSymbolBar();
    const CStockKey* const key = GetCurrentStockAttr();
    // The menu drops from the lower left corner of the title, wherever the click was. Without a
    // key the usual menu opens at the mouse.
    if (key) GetEnclosingTickPane()->ShowSymbolMenu(key->GetID(), ClientToScreen({0, GetClientRect().bottom}));
    else CTickChildWnd::OnContextMenu(onScreen);
}

// --- The box for another symbol

void CTickTitleWnd::ShowSymbolBar()
{
    const CTickModeData* const settings = GetPaneModeData();
    // Time has passed since the box was asked for: the mouse may have left, the symbol may have
    // been locked, or another page may be active.
    if (!isHovered_ || !settings || settings->lockSymbol || !GetEnclosingTickPane()->IsActivePane()) return;
    bar_.SetFont(GetModeFont(FontKind::Text).GetFont());
    bar_.SetColors(GetColor(color::Ground), GetColor(color::Text));
    bar_.SetEditText(settings->symbolID);
    // At least as wide as the name, so that nothing of it shows beside the box, and wider if the
    // symbol needs it.
    bar_.MoveWindow(
        {0, 0, std::max(GetSymbolRect().right, bar_.GetTextWidth(settings->symbolID)), GetClientRect().bottom});
    // The keyboard stays where it is, so that merely resting the mouse here does not take keys
    // from the page.
    bar_.ShowBar(CKYSymbolEditToolBar::Keyboard::Leave);
    Invalidate();
}

void CTickTitleWnd::HideSymbolBar()
{
    // Asked before hiding, since a hidden box no longer tells. The page gets the focus only if the
    // box had it; otherwise closing would take it from some other window.
    const bool hadKeyboard = bar_.GetBox().IsEditing();
    bar_.HideBar();
    if (hadKeyboard) GetOwnerPane()->SetFocus();
    Invalidate();
}

bool CTickTitleWnd::OnSymbolTyped()
{
    CMainFrame* const owner = GetOwnerFrame(*this); // a window of its own has none
    CMainFrame* const main = owner ? owner : GetFrameMgr()->GetActiveFrame();
    // The text is read before the box is hidden. Blanks alone choose nothing.
    const CString typed = Trim(bar_.GetEditText());
    HideSymbolBar();
    if (!main || typed.empty()) return true;
    // The page may be closed while the input is being resolved, so it is held by a pointer that
    // notices this and is tested afterwards.
    const WndPtr<CTickPaneWnd> pane(GetEnclosingTickPane());
    const std::optional<CString> symbol = main->GetSymbolInput().ResolveSymbolInput(typed);
    if (symbol && pane) pane->TakeChosenSymbol(*symbol);
    return true;
}
