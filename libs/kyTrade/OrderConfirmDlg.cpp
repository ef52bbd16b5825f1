#include "kyTrade/OrderConfirmDlg.h"

#include "kyTrade/OrderFields.h"
#include "kyTrade/OrderUtil.h"
#include "kyTrade/ServerName.h"
#include "kyTrade/TradeCenter.h"
#include "kyTrade/TradeColor.h"
#include "resources/dialogs/Deal.h"
#include "resources/texts/Deal.h"
#include "resources/texts/DealTerms.h"
#include "resources/texts/Reports.h"
#include "ui/DC.h"
#include "ui/Font.h"

namespace
{
using Form = dialog::ConfirmOrders;
using Words = CTradeFormatUtil;
enum Column { Side, Product, Volume, Price, Kind, Condition };

TextId GetTitle(AUTH_OPTION option)
{
    switch (option) {
    case AUTH_OPTION::Cancel: return text::ConfirmCancellations;
    case AUTH_OPTION::ChangeVolume: return text::ConfirmReductions;
    case AUTH_OPTION::ChangePrice: return text::ConfirmNewPrices;
    case AUTH_OPTION::KeepAfterAll: return text::ConfirmKeeping;
    case AUTH_OPTION::Replace: return text::ConfirmReplacements;
    case AUTH_OPTION::Subscribe: return text::ConfirmSubscriptions;
    case AUTH_OPTION::Unsubscribe: return text::ConfirmUnsubscriptions;
    default: return text::ConfirmNewOrders;
    }
}

// Abroad he pays in another currency.
CString DescribePrice(const COrder& order)
{
    const bool hasCurrency = order.TT == Lm_TT::Overseas && HasLimit(order);
    return Trim(Words::FormatPriceString(order) + " " + (hasCurrency ? Words::GetPriceUnit(order) : CString()));
}

// A list may have an order before its answer gives it the name by which the two are known as one.
CString DescribeCount(AUTH_OPTION option, const std::vector<COrder>& orders)
{
    const auto isNamed = [](const COrder& order) { return !GetServerName(order).empty(); };
    const std::size_t named = std::ranges::count_if(orders, isNamed);
    if (option != AUTH_OPTION::Cancel || named == 0 || named == orders.size())
        return Format(text::ConfirmCount, GetTitle(option), orders.size());
    return Format(text::ConfirmCountAwaited, GetTitle(option), named, orders.size() - named);
}
} // namespace

COrderConfirmDlg::COrderConfirmDlg(CWnd* owner, AUTH_OPTION option, std::vector<COrder> orders, bool goesOn,
                                   Answer answer)
    : CTraderDialog(Form::Id, owner), option_(option), orders_(std::move(orders)), goesOn_(goesOn),
      answer_(std::move(answer)), list_(this, Form::Orders)
{
    On(WM_DEALSCHANGED, &COrderConfirmDlg::OnOrders);
}

bool COrderConfirmDlg::OnInitDialog()
{
    using enum CListCtrl::Align;
    constexpr int kAir = 20;
    constexpr std::pair<TextId, CListCtrl::Align> kColumns[] = {{text::ConfirmSide, Left},
                                                                {text::ConfirmProduct, Left},
                                                                {text::ConfirmVolume, Right},
                                                                {text::ConfirmPrice, Right},
                                                                {text::ConfirmKind, Center},
                                                                {text::ConfirmCondition, Left},
                                                                {text::ConfirmAccount, Left},
                                                                {text::ConfirmOrderNo, Left}};
    const bool areNew = option_ == AUTH_OPTION::New || option_ == AUTH_OPTION::OrderAgain;
    const int columns = static_cast<int>(std::size(kColumns)) - (areNew ? 1 : 0);
    const auto measure = [font = list_.GetFont()](const CString& words) {
        return GetTextExtent(font, words).cx + kAir;
    };
    for (int column = 0; column < columns; ++column)
        list_.InsertColumn(column, kColumns[column].first, measure(kColumns[column].first), kColumns[column].second);
    for (const COrder& order : orders_) {
        const CString cells[] = {Words::FormatSideString(order),
                                 order.FormatSymbolString(),
                                 DescribeVolume(order),
                                 DescribePrice(order),
                                 Words::FormatTypeString(order),
                                 Words::FormatConditionString(order),
                                 order.DealAccUI,
                                 order.OrderNo};
        const int row = list_.InsertItem(list_.GetItemCount(), {});
        for (int column = 0; column < columns; ++column) { // a subscription has not all of them
            if (IsSubscription(option_) && (column == Side || column == Kind || column == Condition)) continue;
            list_.SetItemText(row, column, cells[column]);
            list_.SetColumnWidth(column, std::max(list_.GetColumnWidth(column), measure(cells[column])));
        }
    }
    SetWindowText(GetTitle(option_));
    GetDlgItem(Form::Summary)->SetWindowText(DescribeCount(option_, orders_));
    CString hint;
    if (areNew && std::ranges::any_of(orders_, COrderUtil::BuysDerivative)) hint += CString(text::ConfirmDerivative);
    const bool arePlaced = areNew || option_ == AUTH_OPTION::Replace;
    if (arePlaced && std::ranges::any_of(orders_, &COrder::IsPreOrder)) hint += CString(text::ConfirmPreOrders);
    GetDlgItem(Form::Hint)->SetWindowText(hint);
    SetResize(kWhole, {Form::Orders.value});
    SetResize(kBottomLeft, {Form::Hint.value});
    SetResize(kBottomRight, {Form::Send.value, Form::Cancel.value});
    ShowAllColumns(columns);
    const bool takesOff = option_ == AUTH_OPTION::Cancel || option_ == AUTH_OPTION::ChangeVolume;
    if (takesOff) DealMgr()->GetTradeCenter().AddNotifyWnd(GetSafeHwnd());
    return true;
}

void COrderConfirmDlg::OnDestroy()
{
    if (DealMgr()) DealMgr()->GetTradeCenter().RemoveNotifyWnd(GetSafeHwnd());
    CTraderDialog::OnDestroy();
}

// What he takes off may be filled while he looks.
void COrderConfirmDlg::OnOrders()
{
    for (int row = 0; row < std::ssize(orders_); ++row) {
        COrder& order = orders_[row];
        if (!DealMgr()->GetTradeCenter().Renew(order)) continue;
        list_.SetItemText(row, Volume, DescribeVolume(order));
        list_.SetItemText(row, Price, DescribePrice(order));
    }
}

// Another press may come before the dialog has gone. The first one counts.
void COrderConfirmDlg::End(DialogResult result)
{
    EndDialog(result);
    if (const Answer answer = std::exchange(answer_, nullptr)) answer(result == DialogResult::Ok);
}

void COrderConfirmDlg::OnOK() { End(DialogResult::Ok); }
void COrderConfirmDlg::OnCancel() { End(DialogResult::Cancel); }

// New orders of one side have its color along the upper edge.
void COrderConfirmDlg::OnEraseBkgnd(CDC& dc)
{
    constexpr int kBand = 6;
    CXTResizeDialog::OnEraseBkgnd(dc);
    const bool areNew = option_ == AUTH_OPTION::New || option_ == AUTH_OPTION::OrderAgain;
    const Lm_BS side = orders_.empty() || HasTwoLegs(orders_[0].TT) ? Lm_BS::None : orders_[0].BS;
    const bool isOne = std::ranges::all_of(orders_, [side](const COrder& order) { return order.BS == side; });
    if (areNew && isOne && side != Lm_BS::None)
        dc.FillSolidRect({0, 0, GetClientRect().right, kBand},
                         GetColor(side == Lm_BS::Buy ? ColorIndexVaz::Buy : ColorIndexVaz::Sell));
}

// He does not confirm what lies beyond the window's edge.
void COrderConfirmDlg::ShowAllColumns(int columns)
{
    constexpr int kScrollBar = 20;
    int lacking = kScrollBar - list_.GetClientRect().Width();
    for (int column = 0; column < columns; ++column)
        lacking += list_.GetColumnWidth(column);
    if (lacking <= 0) return;
    const CRect now = GetWindowRect();
    const int left = std::max(now.left - lacking / 2, std::min(now.left, 0));
    MoveWindow({left, now.top, left + now.Width() + lacking, now.bottom});
}

CString COrderConfirmDlg::DescribeVolume(const COrder& order) const
{
    const int open = order.GetOpenVol();
    if (option_ != AUTH_OPTION::ChangeVolume) return Words::FormatVolString(order, open);
    return Format(text::ConfirmReduction,
                  Words::FormatVolString(order, order.ChangeVol),
                  Words::FormatVolString(order, std::max(open - order.ChangeVol, 0)));
}
