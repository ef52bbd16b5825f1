/*
 * Shows one list of an account, its orders, its fills or what is still open, and lets the user
 * narrow it, sum it or place its orders anew. The settings handed over in Create hold a single
 * layout number, and market, family and style are looked up from it each time they are needed. A
 * new market or style writes another number there and tells the parent; settings changed from
 * outside come in through ApplySettings. Create must come first, as the pointer to the settings is
 * null until then.
 */
#include "trade/reports/quick/QuickReportPane.h"

#include "draw/ColorSet.h"
#include "kyTrade/DealMgr.h"
#include "kyTrade/OrderModify.h"
#include "kyTrade/TradeCenter.h"
#include "kyTradeView/TradeViewParser.h"
#include "panes/OwnerColors.h"
#include "panes/PaneMessages.h"
#include "resources/commands/TradeReports.h"
#include "resources/menus/TradeReports.h"
#include "resources/texts/Deal.h"
#include "resources/texts/TradeReports.h"
#include "trade/reports/quick/QuickReportLayouts.h"
#include "trade/reports/quick/QuickReportModeData.h"
#include "ui/Menu.h"
#include "ui/MessageBox.h"

namespace
{
constexpr ControlId<CEdit> kFilter{1121};
constexpr ControlId<CButton> kAgain{746};

using Family = QuickReportLayout::Family;
} // namespace

CQuickReportPane::CQuickReportPane()
{
    using Me = CQuickReportPane;
    On(kAgain, &Me::ShowAgainMenu);
    On(cmd::OrderAgain, &Me::OrderAgain);
    On(cmd::SumFills, &Me::SumFills).Checked(&Me::SumsFills);
    On(WM_COLORSCHANGED, &Me::OnColorsChanged);
}

// The window ends here, while the members still exist; in the destructor of the base they would
// already be gone.
CQuickReportPane::~CQuickReportPane() { DestroyWindow(); }

bool CQuickReportPane::Create(CWnd& parent, int id, CQuickReportModeData& settings, CString place)
{
    // Set before the window is made, because OnCreate reads the layout through ApplySettings.
    settings_ = &settings;
    SetPlace(std::move(place));
    return CWnd::Create({.parent = &parent, .id = id, .style = WS_CHILD | WS_VISIBLE});
}

bool CQuickReportPane::OnCreate()
{
    // The chain stops at the first control that fails; colors and settings are then not applied.
    if (!CTradeReportCore::OnCreate() || !CreateButton(again_, kAgain.value, text::ReportAgain, {.menu = true}) ||
        !filterCaption_.Create(
            *this, {.kind = ControlKind::Label, .text = CString(text::QuickOnlySymbol), .style = {.middle = true}}) ||
        !filter_.Create(*this, {.kind = ControlKind::Figures, .id = kFilter.value}))
        return false;
    OnColorsChanged();
    ApplySettings();
    return true;
}

void CQuickReportPane::OnColorsChanged() { SetKyColorSet(*this, GetOwnerColorSet(*this).GetKind()); }

// Its market decides about the account.
void CQuickReportPane::ApplySettings()
{
    // This comes first because the next line reads the layout again, and the market is to be that
    // of the adjusted one.
    settings_->AdjustLayoutToAccount();
    SetMarket(GetQuickReportLayout(settings_->GetLayout()).market);
    Reload();
}

// --- What it shows

ReportLayout CQuickReportPane::GetReportLayout() const
{
    const QuickReportLayout& layout = GetQuickReportLayout(settings_->GetLayout());
    // Only lists of orders depend on the style here; fills show all decimals in both.
    const auto prices = layout.isVariant ? CQuickQueryRec::Decimals::All : CQuickQueryRec::Decimals::AsNeeded;
    if (layout.family == Family::Fills) return {.fills = layout.columns, .prices = CQuickQueryRec::Decimals::All};
    return {.orders = layout.columns, .prices = prices};
}

void CQuickReportPane::OnMarketChanged()
{
    const QuickReportLayout& layout = GetQuickReportLayout(settings_->GetLayout());
    // Family and style stay: a variant list of fills in one market becomes the variant list of
    // fills in the other.
    SetLayout(GetQuickReportLayout(GetMarket(), layout.family, layout.isVariant).value);
    ClearFilter();
}

void CQuickReportPane::OnAccountChosen()
{
    // Emptied before the base acts on the choice, so that a symbol typed for the former account
    // doesn't narrow the new one's list.
    ClearFilter();
    CTradeReportCore::OnAccountChosen();
}

void CQuickReportPane::PrepareRows(CQuickQueryList& orders, CQuickQueryList& fills)
{
    const bool isOpenOnly = GetQuickReportLayout(settings_->GetLayout()).family == Family::Open;
    // The optional carries three cases: no value for lists that are not about open orders, an
    // empty symbol for open orders of every symbol, and a symbol for those of it alone. Open
    // futures orders have no filter, so they get the empty one whatever filterSymbol_ holds.
    orders.ShowOpenOnly(isOpenOnly ? std::optional(HasFilter() ? filterSymbol_ : CString()) : std::nullopt);
    fills.SumFills(sumsFills_);
}

void CQuickReportPane::SetLayout(int layout)
{
    // Without this test a parent such as CQuickReportPaneWnd would mark its page as modified
    // though nothing has changed.
    if (settings_->GetLayout() == layout) return;
    settings_->SetLayout(layout);
    SendMessage(GetParent()->GetSafeHwnd(), WM_QUICKREPORTCHANGED());
}

void CQuickReportPane::SwitchStyle()
{
    const QuickReportLayout& layout = GetQuickReportLayout(settings_->GetLayout());
    SetLayout(GetQuickReportLayout(layout.market, layout.family, !layout.isVariant).value);
    Relayout();
}

// Also sets the caption of the select button and which controls are enabled or visible. Open stock
// orders with two accounts give account, caption, filter, query, select, delete, again, mark and
// style; fills with one account give only account, query, select and style.
std::vector<CTradeReportCore::BarItem> CQuickReportPane::BuildControlRows()
{
    constexpr int kAccountWidth = 200, kCaptionWidth = 52, kFilterWidth = 70, kButtonWidth = 50, kWideButton = 70,
                  kMarkWidth = 26;
    const QuickReportLayout& layout = GetQuickReportLayout(settings_->GetLayout());
    const bool hasOrders = layout.family != Family::Fills, isOfStocks = layout.market == AccountKind::Securities;
    select_.SetWindowText(hasOrders ? text::ReportSelect : text::ReportShow);
    std::vector<BarItem> items{{&accountBox_, kAccountWidth}};
    again_.EnableWindow(accountBox_.GetCount() > 0);
    filterCaption_.ShowWindow(HasFilter());
    filter_.ShowWindow(HasFilter());
    if (HasFilter()) items.insert(items.end(), {{&filterCaption_, kCaptionWidth}, {&filter_, kFilterWidth}});
    items.push_back({&query_, kButtonWidth});
    items.push_back({&select_, kButtonWidth + 10});
    if (hasOrders) items.push_back({&delete_, kWideButton});
    if (hasOrders && isOfStocks) items.push_back({&again_, kWideButton + 20});
    if (accountBox_.GetCount() > 1) items.push_back({&pendingMark_, kMarkWidth});
    items.push_back({&style_, kButtonWidth});
    return items;
}

void CQuickReportPane::ShowSelectMenu()
{
    const bool hasOrders = GetQuickReportLayout(settings_->GetLayout()).family != Family::Fills;
    if (hasOrders) CTradeReportCore::ShowSelectMenu();
    else DropMenu(CMenu(menu::ShowFills), select_);
}

void CQuickReportPane::SumFills(int place)
{
    // Place 0 stands for single fills and 1 for sums, the same rule by which SumsFills sets the
    // check mark.
    sumsFills_ = place == 1;
    Rearrange();
    StartQuery();
}

// --- Only one symbol

bool CQuickReportPane::PreTranslateMessage(const Msg& msg)
{
    const auto* const pressed = msg.Get(WM_KEYDOWN);
    // Only Enter in the filter is taken, and it is used up even if TakeFilter refuses the symbol.
    if (!pressed || std::get<Key>(*pressed).code != VK_RETURN || !filter_.HasFocus())
        return CTradeReportCore::PreTranslateMessage(msg);
    TakeFilter();
    return true;
}

// The bar, the query button and PrepareRows all ask here, so that a hidden filter never narrows a
// list.
bool CQuickReportPane::HasFilter() const
{
    const QuickReportLayout& layout = GetQuickReportLayout(settings_->GetLayout());
    return layout.family == Family::Open && layout.market == AccountKind::Securities;
}

bool CQuickReportPane::TakeFilter()
{
    const CString typed = Trim(filter_.GetWindowText());
    // What follows the first dot is dropped, so 2330.TW is looked up as 2330; without a dot the
    // whole text is taken.
    const CString symbol = CTradeViewParser::GetZelkID(typed.substr(0, typed.find('.')));
    // An empty field is valid and lifts the filter. Text that gives no symbol is refused, and the
    // former filter stays in force.
    if (!typed.empty() && symbol.empty()) return SetStatus(text::CheckUnknownSymbol), false;
    filterSymbol_ = symbol;
    filter_.SetWindowText(symbol);
    Rearrange();
    return true;
}

void CQuickReportPane::ClearFilter()
{
    filterSymbol_.clear();
    filter_.SetWindowText({});
}

// The list never shows more than the symbol that stands there.
void CQuickReportPane::OnQueryButton()
{
    if (!HasFilter() || TakeFilter()) CTradeReportCore::OnQueryButton();
}

// --- Orders that are placed anew

void CQuickReportPane::ShowAgainMenu() { DropMenu(CMenu(menu::OrderAgain), again_); }

// While he looks at the dialogs, the gate has to hear what is filled. This window may end meanwhile.
void CQuickReportPane::OrderAgain(int place)
{
    // Kept in a local, because no member may be read once PlaceAnew has returned.
    const HWND listener = GetSafeHwnd();
    DealMgr()->GetTradeCenter().AddNotifyWnd(listener);
    PlaceAnew(CollectCheckedOrders(), place);
    // DealMgr is asked again, since trading too may have ended while the dialogs ran.
    if (DealMgr()) DealMgr()->GetTradeCenter().RemoveNotifyWnd(listener);
}

// What is still open is cancelled and ordered at another price, so never more than he had wanted.
void CQuickReportPane::PlaceAnew(OrderArray orders, int place)
{
    if (orders.empty()) return;
    // A single order of another kind stops them all, before any has been changed.
    if (std::ranges::any_of(orders, [](const auto& order) { return order->TT != Lm_TT::Regular; })) {
        ShowMessage(GetTopLevel(), text::ReportAgainOnlyRegular);
        return;
    }
    COrder terms = *orders.front();
    // For place 0 this is provisional: the order from the dialog replaces these terms below.
    terms.PT = place == 1 ? Lm_PT::LimitUp : Lm_PT::LimitDown;
    terms.Price = 0;
    std::optional<COrderModify> dialog; // holds the quote until his limits have been held against it
    if (place == 0) {
        const auto isAlike = [&terms](const auto& order) {
            return order->ProdID == terms.ProdID && order->BS == terms.BS;
        };
        // One price is entered for all of them, so product and side must agree.
        if (!std::ranges::all_of(orders, isAlike)) {
            ShowMessage(GetTopLevel(), text::ReportAgainAlike);
            return;
        }
        const WndPtr<CQuickReportPane> self(this);
        dialog.emplace(GetTopLevel(), *orders.front(), AUTH_OPTION::Replace);
        // The dialog runs its own message loop, in which this object or only its window may have
        // gone; both are tested before a member is used again.
        if (dialog->DoModal() != DialogResult::Ok || !self || !GetSafeHwnd()) return;
        *orders.front() = terms = dialog->GetOrder(); // which knows what has been filled meanwhile
    }
    // Only the price and its type are handed on; everything else stays as each order has it.
    for (const auto& order : orders) {
        order->PT = terms.PT;
        order->Price = terms.Price;
    }
    // The dialog has named only one of them.
    const bool areUnseen = dialog && orders.size() > 1;
    // With three orders from the dialog two were not seen, so sending is confirmed in any case.
    // With one order, or at a limit price without a dialog, the user's setting decides.
    ChangeOrders(
        std::move(orders), AUTH_OPTION::Replace, areUnseen ? SendWay::Confirm::Always : SendWay::Confirm::AsSet);
}
