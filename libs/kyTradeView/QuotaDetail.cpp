/*
 * Asks the server for the margin and short-selling terms of one stock and lists them in two rows.
 * The symbol comes from the order at first, and afterwards from what is typed and confirmed with
 * OnOK. Either way Ask clears the old figures, finds login and account, and sends the request;
 * OnRequestDone then looks for the stock in the reply. code_ ties the two together, since it names
 * the stock whose answer is awaited.
 */
#include "kyTradeView/QuotaDetail.h"

#include "RvProxy/RvProxy.h"
#include "kyTrade/DealMgr.h"
#include "kyTrade/OrderFields.h"
#include "kyTrade/OrderUtil.h"
#include "resources/dialogs/QuotaDetail.h"
#include "resources/texts/Deal.h"
#include "resources/texts/DealTerms.h"
#include "resources/texts/OrderForms.h"

namespace
{
using Form = dialog::QuotaDetail;

// The field names below belong to the reply to this command, so they change together with it.
constexpr TSCommandID kCreditTerms{2, 52};

// The fields of the answer.
struct Side {
    Lm_OT credit;
    const char* isStopped;
    const char* granted;
    const char* left;
    const char* share; // of the price, that is lent or pledged
};
// Their order is the order of the rows.
constexpr Side kSides[] = {{Lm_OT::Margin, "F10", "F2", "F3", "F4"}, {Lm_OT::Short, "F11", "F5", "F6", "F7"}};
constexpr const char* kCode = "F0";
constexpr const char* kName = "F1";
constexpr const char* kAllowsDayTrade = "F12";
constexpr const char* kReason = "F15";

// An order for another market carries an account that cannot hold stocks, so the last chosen
// securities account is taken, or an empty ID when there is none. DealMgr() must not be null; Ask
// has tested it before.
CString GetTradeID(const COrder& order)
{
    if (GetAccountKind(order.TT) == AccountKind::Securities && !order.DealAcc.empty()) return order.DealAcc;
    return DealMgr()->GetLastAccount(AccountKind::Securities).value_or(AccInfo()).tradeID;
}
} // namespace

// The order is copied, but the service is kept by reference and has to outlive the dialog.
CQuotaDetailDlg::CQuotaDetailDlg(CWnd* owner, const COrder& order, const CTradeServiceInterface& service)
    : CDialog(Form::Id, owner), order_(order), service_(service), symbol_(this, Form::Symbol),
      terms_(this, Form::Terms), status_(this, Form::Status)
{
    On(WM_REQUESTDONE, &CQuotaDetailDlg::OnRequestDone);
}

bool CQuotaDetailDlg::OnInitDialog()
{
    constexpr TextId kTitles[] = {
        text::ConfirmKind, text::QuotaState, text::QuotaGranted, text::QuotaLeft, text::QuotaPercent};
    constexpr int kBorders = 10;
    // Five equal columns, less a margin for the borders: a list 510 wide gives 100 to each.
    const int width = (terms_.GetClientRect().Width() - kBorders) / static_cast<int>(std::size(kTitles));
    for (int column = 0; const TextId title : kTitles) {
        terms_.InsertColumn(column, title, width, column < 2 ? CListCtrl::Align::Left : CListCtrl::Align::Right);
        ++column;
    }
    symbol_.SetWindowText(RvGetTradeID(order_.ProdID));
    // Without a symbol nothing is asked, and the dialog waits for one to be typed.
    if (!order_.ProdID.empty()) Ask(order_.ProdID);
    return true;
}

// The base is not called, so confirming looks up the symbol and leaves the dialog open.
void CQuotaDetailDlg::OnOK()
{
    const std::optional<CTradeServiceInterface::Symbol> found = service_.LookupSymbol(Trim(symbol_.GetWindowText()));
    if (found) symbol_.SetWindowText(found->displayText);
    // The text is selected so that the next symbol can be typed over it.
    symbol_.SetFocus();
    symbol_.SelectAll();
    // An unknown symbol goes on as an empty one: Ask then removes the old figures and names the
    // fault.
    Ask(found ? found->id : CString());
}

void CQuotaDetailDlg::OnDestroy()
{
    if (request_) request_->Cancel();
    CDialog::OnDestroy();
}

// The figures of one stock never stay under the name of another.
void CQuotaDetailDlg::Ask(const CString& symbol)
{
    // request_ is emptied as well as cancelled, because the checks below may return without a new
    // request. A message of the old one that still arrives then finds none, and adds no rows.
    if (request_) std::exchange(request_, {})->Cancel();
    terms_.DeleteAllItems();
    code_ = RvGetTradeID(symbol);
    if (code_.empty()) return status_.SetWindowText(FindSymbolFault(symbol_.GetWindowText(), code_));
    if (!DealMgr() || !DealMgr()->IsLoggedIn(order_.TSID)) return status_.SetWindowText(text::CheckNotLoggedIn);
    const std::shared_ptr<ITSObject> object = DealMgr()->GetTSObject(order_.TSID);
    // The quota is one of securities, whatever market the order belongs to.
    const std::optional<AccInfo> account = object->FindAccount(AccountKind::Securities, GetTradeID(order_));
    if (!account) return status_.SetWindowText(text::FormNoAccount);

    GetDlgItem(Form::Account)->SetWindowText(account->displayName);
    status_.SetWindowText(text::DetailAsking);
    request_ = LmpRequest(*object, {.id = kCreditTerms, .rows = {{code_}}});
    request_->SetAccountInfo(*account);
    request_->Call(GetSafeHwnd());
}

void CQuotaDetailDlg::OnRequestDone(int)
{
    // Null after Ask has dropped the request, or while there is no result; the window is then left
    // as it is.
    const ResultPtr result = request_ ? request_->GetResult() : nullptr;
    if (!result) return;
    if (!result->IsGood()) return status_.SetWindowText(CDealMgr::XferErrorCode(*result));
    const std::vector<CXmlNode> records = result->GetRecords();
    // The record is searched by the code that was asked for, and not taken by its place in the
    // reply.
    const auto stock = std::ranges::find(records, code_, [](const CXmlNode& one) { return one.GetAttribute(kCode); });
    if (stock == records.end()) return status_.SetWindowText(text::QuotaUnknown);

    terms_.DeleteAllItems();
    for (const Side& side : kSides) {
        const int row = terms_.InsertItem(terms_.GetItemCount(), CTradeFormatUtil::GetCreditString(side.credit));
        // Only "Y" means stopped; any other value is shown as open.
        terms_.SetItemText(row, 1, stock->GetAttribute(side.isStopped) == "Y" ? text::QuotaStopped : text::QuotaOpen);
        terms_.SetItemText(row, 2, COrderUtil::ConvertNumber(stock->GetInt(side.granted)));
        terms_.SetItemText(row, 3, COrderUtil::ConvertNumber(stock->GetInt(side.left)));
        // The share arrives as a fraction: 0.6 is shown as 60%.
        terms_.SetItemText(row, 4, Format("%.0f%%", 100 * ToDouble(stock->GetAttribute(side.share))));
    }
    const CString dayTrade = stock->GetAttribute(kAllowsDayTrade) == "Y" ? text::QuotaDayTrade : text::QuotaNoDayTrade;
    status_.SetWindowText(stock->GetAttribute(kName) + " " + dayTrade + stock->GetAttribute(kReason));
}

void kyTradeViewQuotaDetail(CWnd* owner, const COrder& order, const CTradeServiceInterface& service)
{
    // DoModal returns only when the dialog has closed, so both references stay valid for as long
    // as they are used.
    CQuotaDetailDlg(owner, order, service).DoModal();
}
