/*
 * Asks the server for the lending quota of one stock and shows the answer in a modal dialog. The
 * symbol comes from the order at first, later from the input field, and is kept in symbol_, which
 * both the request and the search through its answer use. The reply arrives as a window message,
 * so the dialog stays usable while it waits.
 */
#include "trade/book/QuotaDetail.h"

#include "RvProxy/RvProxy.h"
#include "kyTrade/DealMgr.h"
#include "resources/dialogs/OrderEntry.h"
#include "resources/texts/Deal.h"
#include "resources/texts/OrderEntry.h"
#include "resources/texts/OrderForms.h"
#include "symbols/SymbolResolution.h"
#include "ui/Dialog.h"

namespace
{
using Item = dialog::QuotaDetail;
constexpr TSCommandID kQuotas{2, 52};

class CQuotaDetailDlg : public CDialog
{
public:
    CQuotaDetailDlg(CWnd* owner, CString symbol) : CDialog(Item::Id, owner), symbol_(std::move(symbol))
    {
        On(WM_REQUESTDONE, &CQuotaDetailDlg::OnRequestDone);
    }

protected:
    bool OnInitDialog() override
    {
        if (!symbol_.empty()) Ask();
        return true;
    }

    // Asks again and leaves the dialog open. The typed text replaces symbol_ only once it is found
    // in the list, so an unknown one leaves the last stock in place.
    void OnOK() override
    {
        const std::optional<CString> symbol = FindSymbolInList(this, GetDlgItem(Item::Symbol)->GetWindowText());
        if (!symbol) return Show(text::CheckUnknownSymbol);
        symbol_ = *symbol;
        Ask();
    }

private:
    void Show(const CString& answer) { GetDlgItem(Item::Answer)->SetWindowText(answer); }

    void Ask()
    {
        GetDlgItem(Item::Symbol)->SetWindowText(symbol_);
        const std::optional<AccInfo> account = DealMgr()->GetLastAccount(AccountKind::Securities);
        if (!account || !DealMgr()->IsLoggedIn()) return Show(text::CheckNotLoggedIn);
        // The earlier request is cancelled before its pointer is overwritten, as OnRequestDone
        // reads whatever request_ holds.
        if (request_) request_->Cancel();
        request_ = LmpRequest(*DealMgr()->GetTSObject(), {.id = kQuotas, .rows = {{RvGetTradeID(symbol_)}}});
        request_->SetAccountInfo(*account);
        request_->Call(GetSafeHwnd());
        Show(text::DetailAsking);
    }

    void OnRequestDone(int)
    {
        const ResultPtr result = request_->GetResult();
        if (!result) return;
        if (!result->IsGood()) return Show(CDealMgr::XferErrorCode(*result));
        for (const CXmlNode& row : result->GetRecords()) {
            // Rows are matched by trade ID, the form in which the stock was asked for, not by
            // symbol_ itself. If no row matches, the loop ends and the text for no quota is shown.
            if (row.GetAttribute("F0") != RvGetTradeID(symbol_)) continue;
            return Show(Format(text::QuotaOfStock,
                               row.GetAttribute("F1"),
                               row.GetInt("F2"),
                               row.GetInt("F3"),
                               row.GetInt("F5"),
                               row.GetInt("F6")));
        }
        Show(text::QuotaNone);
    }

    CString symbol_;
    RequestPtr request_;
};
} // namespace

// DoModal returns when the dialog is closed, so the temporary object lives long enough.
void kyTradeViewQuotaDetail(CWnd* owner, const COrder& order) { CQuotaDetailDlg(owner, order.ProdID).DoModal(); }
