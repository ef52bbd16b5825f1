/*
 * Shows one order with its fills and keeps both current, and in a second, plain box shows why an
 * order failed. The detail dialog first displays the copy it was given, then Ask queries the
 * server for the orders of that market. OnRequestDone picks this order out of the reply, imports
 * it into order_ and redraws the two lists. Trade reports and the Refresh button lead back to Ask,
 * so request_ holds the latest query only.
 */
#include "kyTradeView/OrderDetail.h"

#include "LmProxy2/Queries.h"
#include "LmProxy2/TradeNotify.h"
#include "kyTrade/DealMgr.h"
#include "kyTrade/OrderUtil.h"
#include "kyTrade/ServerName.h"
#include "kyTrade/StockMgr2.h"
#include "resources/dialogs/OrderForms.h"
#include "resources/texts/Deal.h"
#include "resources/texts/OrderForms.h"
#include "ui/FillAnew.h"

namespace
{
using Form = dialog::OrderDetail;
using Words = CTradeFormatUtil;

// A default CTime stands for a moment that is not known, and is shown as nothing.
CString FormatMoment(CTime time, const char* pattern) { return time == CTime() ? CString() : time.Format(pattern); }
} // namespace

COrderDetailDlg::COrderDetailDlg(CWnd* owner, COrder order)
    : CXTResizeDialog(Form::Id, owner), order_(std::move(order)), facts_(this, Form::Facts), fills_(this, Form::Fills),
      status_(this, Form::Status)
{
    On(WM_REQUESTDONE, &COrderDetailDlg::OnRequestDone);
    On(WM_LMNEWS, &COrderDetailDlg::OnTradeNotify);
    On(Form::Refresh, &COrderDetailDlg::Ask);
}

COrderDetailDlg::~COrderDetailDlg() = default;

bool COrderDetailDlg::OnInitDialog()
{
    // Two pairs of name and value side by side, without titles; ShowOrder relies on these four
    // columns.
    for (int column = 0; const int width : {80, 280, 80, 170})
        facts_.InsertColumn(column++, {}, width);
    constexpr TextId kTitles[] = {
        text::DetailFillTime, text::ConfirmPrice, text::ConfirmVolume, text::DetailFee, text::DetailTax};
    for (int column = 0; const TextId title : kTitles)
        fills_.InsertColumn(column++, title, 100, CListCtrl::Align::Right);
    SetResize(kWide, {Form::Facts.value});
    SetResize(kWhole, {Form::Fills.value});
    SetResize(kBottomLeft, {Form::Status.value});
    SetResize(kBottomRight, {Form::Refresh.value, Form::Close.value});
    if (StockMgr()) StockMgr()->AddNotifyWnd(GetSafeHwnd());
    // Drawn before the query, so that the facts at hand are there while the answer is awaited, or
    // when nobody is logged in.
    ShowOrder();
    Ask();
    return true;
}

void COrderDetailDlg::OnDestroy()
{
    // The request reports to this window, so it is cancelled before the window goes.
    if (request_) request_->Cancel();
    if (StockMgr()) StockMgr()->RemoveNotifyWnd(GetSafeHwnd());
    CXTResizeDialog::OnDestroy();
}

void COrderDetailDlg::Ask()
{
    const AccountKind market = GetAccountKind(order_.TT);
    const auto account = DealMgr() ? DealMgr()->BuildRequestAccInfo(market, order_.DealAcc, order_.TSID) : std::nullopt;
    status_.SetWindowText(account ? text::DetailAsking : text::CheckNotLoggedIn);
    // There is an account only if DealMgr() was not null, which is why the manager is not tested
    // again below.
    if (!account) return;
    // The older query is dropped first, so that its answer cannot replace a newer one.
    if (request_) request_->Cancel();
    request_ = LmpRequest_QueryAll(*DealMgr()->GetTSObject(order_.TSID), market);
    request_->SetAccountInfo(*account);
    request_->Call(GetSafeHwnd());
}

void COrderDetailDlg::OnRequestDone(int)
{
    const ResultPtr result = request_->GetResult();
    if (!result) return;
    const LmList<ITSResultQueryOrder> orders = LmpResult_QueryAll(result);
    if (!orders) return status_.SetWindowText(CDealMgr::XferErrorCode(*result));
    // The reply holds all orders of the market. Both sides are reduced to their server name, since
    // the order and the record are different types.
    const auto found = std::ranges::find(*orders, GetServerName(order_), GetServerName<LMP_QUERYORDER_RECORD>);
    // The facts shown before stay in place; only the status line tells that the order was not in
    // the reply.
    if (found == orders->end()) return status_.SetWindowText(text::DetailNotFound);
    status_.SetWindowText({});
    order_.ImportQueryResData(*found);
    ShowOrder();
    // The lambda refers to locals of this method, so it must have run before the method returns.
    FillAnew(fills_, [&] { ShowFills(found->Fills); });
}

void COrderDetailDlg::OnTradeNotify(const LmTradeNotify& notify)
{
    // A report about an order counts only if its OID or its number matches. Reports of other kinds
    // lead to a query whatever they name.
    if (notify.kind != LmTradeNotify::Kind::Order || notify.OID == order_.OID || notify.orderNo == order_.OrderNo)
        Ask();
}

void COrderDetailDlg::ShowOrder()
{
    const auto volume = [this](int shares) { return Words::FormatVolString(order_, shares); };
    const std::pair<TextId, CString> facts[] = {
        {text::ConfirmProduct, order_.FormatSymbolString()},
        {text::ConfirmOrderNo, order_.OrderNo},
        {text::ConfirmAccount, order_.DealAccUI},
        {text::DetailOrderTime, FormatMoment(order_.DealTime, "%Y/%m/%d %H:%M:%S")},
        {text::ConfirmSide, Words::FormatSideString(order_)},
        {text::ConfirmKind, Words::FormatTypeString(order_)},
        {text::ConfirmPrice, Words::FormatPriceString(order_) + " " + Words::FormatConditionString(order_)},
        {text::ConfirmVolume, volume(order_.Vol)},
        {text::DetailFilled, volume(order_.MatchVol)},
        {text::DetailCancelled, volume(order_.CancelVol)},
        {text::DetailAverage, order_.MatchVol > 0 ? Words::FormatAverage(order_.MatchAvgPrice) : ""},
        {text::DetailState, order_.IsFailed && !order_.ErrMsg.empty() ? order_.ErrMsg : order_.StatusDesc},
    };
    facts_.DeleteAllItems();
    for (int place = 0; const auto& [name, value] : facts) {
        // Two facts share a row, so only an even place adds one. Place 5, the kind, goes to row 2,
        // with its name in column 2 and its value in column 3.
        if (place % 2 == 0) facts_.InsertItem(place / 2, {});
        facts_.SetItemText(place / 2, place % 2 * 2, name);
        facts_.SetItemText(place / 2, place % 2 * 2 + 1, value);
        ++place;
    }
}

void COrderDetailDlg::ShowFills(const std::vector<LMP_QUERYMATCH_RECORD>& fills)
{
    fills_.DeleteAllItems();
    for (const LMP_QUERYMATCH_RECORD& fill : fills) {
        const int row = fills_.InsertItem(fills_.GetItemCount(), FormatMoment(fill.Time, "%H:%M:%S"));
        // An order of two legs is filled at two prices, shown as "price/price2".
        const CString second = HasTwoLegs(fill.TT) ? "/" + Words::FormatPrice(fill.Price2) : "";
        fills_.SetItemText(row, 1, Words::FormatPrice(fill.Price) + second);
        // Volume and money are worded by the order's type, so that they match the facts above.
        fills_.SetItemText(row, 2, Words::FormatVolString(order_, fill.Vol));
        fills_.SetItemText(row, 3, Words::FormatMoney(order_, fill.Fee));
        fills_.SetItemText(row, 4, Words::FormatMoney(order_, fill.Tax));
    }
}

// The order is passed by value, so the dialog keeps its own copy while the caller's list changes.
void kyTradeViewOpenDetail(CWnd* owner, COrder order) { COrderDetailDlg(owner, std::move(order)).DoModal(); }

CViewErrMsgBox::CViewErrMsgBox(CWnd* owner, COrder order)
    : CDialog(dialog::OrderError::Id, owner), order_(std::move(order))
{
}

bool CViewErrMsgBox::OnInitDialog()
{
    using Box = dialog::OrderError;
    GetDlgItem(Box::Order)->SetWindowText(Words::FormatOrderString(order_));
    GetDlgItem(Box::Code)->SetWindowText(order_.ErrCode);
    // Without a message from the server, the description of the state is the best reason there is.
    GetDlgItem(Box::Reason)->SetWindowText(order_.ErrMsg.empty() ? order_.StatusDesc : order_.ErrMsg);
    return true;
}
