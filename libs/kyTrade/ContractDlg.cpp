/*
 * Lets the customer pick a future or an option through four boxes that depend on each other, or
 * passes securities on to the stock list's own search. Control runs downward: a product refills
 * the months, a month refills the strikes, and OnContract turns the selections into contract_, the
 * text and the state of the button. Until OnContract replaces it, contract_ is still the choice
 * before, and the steps above use it to find a similar month and strike.
 */
#include "kyTrade/ContractDlg.h"

#include "kySymbol/StockService.h"
#include "kySymbol/SymbolList.h"
#include "kyTrade/OrderUtil.h"
#include "kyTrade/StockMgr2.h"
#include "resources/dialogs/OrderForms.h"

#include <cmath>

namespace
{
using Form = dialog::ChooseContract;

// "小型台指 (FIMTX)": its contracts' names go on with the month.
CString DescribeProduct(const CStrikeMonth& product)
{
    const CString& contract = product.months.back().contracts[0]->name; // the nearest may say so in words
    // Keeps what stands before the first digit, or the whole name if it has none. A name that
    // begins with a digit leaves nothing, and the bare product code is shown.
    const CString name = Trim(contract.substr(0, contract.find_first_of("0123456789")));
    return name.empty() ? product.product : Format("%s (%s)", name, product.product);
}
} // namespace

CContractDlg::CContractDlg(CWnd* owner, const CFutOptSymbolArray& series, const CString& symbol)
    : CDialog(Form::Id, owner), products_(series.GetProducts()), contract_(series.GetFutOptSymbolInfo(symbol)),
      product_(this, Form::Product), month_(this, Form::Month), strike_(this, Form::Strike), right_(this, Form::Right)
{
    On(Form::Product, CBN_SELCHANGE, &CContractDlg::OnProduct);
    On(Form::Month, CBN_SELCHANGE, &CContractDlg::OnMonth);
    On(Form::Strike, CBN_SELCHANGE, &CContractDlg::OnContract);
    On(Form::Right, CBN_SELCHANGE, &CContractDlg::OnContract);
}

CContractDlg::~CContractDlg() = default;

bool CContractDlg::OnInitDialog()
{
    for (const auto& product : products_) {
        const int place = product_.AddString(DescribeProduct(*product));
        // The first product is selected as a fallback; a later one takes its place if it has the
        // target of the contract given.
        if (place == 0 || (contract_ && contract_->target == product->months[0].contracts[0]->target))
            product_.SetCurSel(place);
    }
    right_.SetCurSel(contract_ && !contract_->isCall ? 1 : 0);
    OnProduct();
    return true;
}

const COptSymbolList* CContractDlg::GetMonth() const
{
    const int product = product_.GetCurSel(), month = month_.GetCurSel();
    // A product's place in its box is its index in products_, so that box must keep their order.
    // Months carry their index as item data, because ended ones are left out: if months[0] has
    // ended, place 0 stands for index 1.
    return product >= 0 && month >= 0 ? &products_[product]->months[month_.GetItemData(month)] : nullptr;
}

// Month and strike stay as near as they can to those of the contract before.
void CContractDlg::OnProduct()
{
    month_.ResetContent();
    if (product_.GetCurSel() < 0) return OnMonth();
    const std::vector<COptSymbolList>& months = products_[product_.GetCurSel()]->months;
    for (int i = 0; i < std::ssize(months); ++i) {
        const COptSymbolList& list = months[i];
        if (COrderUtil::HasEnded(list.contracts[0]->symbol)) continue;
        const int place = month_.AddString(Trim(Format("%d/%02d %s", list.year, list.month, list.week)), i);
        const bool isSame = contract_ && std::tie(list.year, list.month, list.week) ==
                                             std::tie(contract_->year, contract_->month, contract_->week);
        if (place == 0 || isSame) month_.SetCurSel(place);
    }
    OnMonth();
}

void CContractDlg::OnMonth()
{
    const COptSymbolList* const month = GetMonth();
    const bool isOption = month && month->contracts[0]->isOption;
    strike_.ResetContent();
    strike_.EnableWindow(isOption);
    right_.EnableWindow(isOption);
    if (!isOption) {
        right_.SetCurSel(-1);
        return OnContract();
    }
    const std::vector<double> strikes = month->GetStrikes();
    for (const double strike : strikes)
        strike_.AddString(CTradeFormatUtil::FormatPrice(strike));
    // Without a contract before, the middle strike is wanted, index 2 of 5. An option's month must
    // have at least one strike here.
    const double wanted = contract_ ? contract_->strike : strikes[strikes.size() / 2];
    // Of two equally near strikes the earlier in the list wins: 105 wanted among 100, 110 and 120
    // selects 100.
    const auto nearest =
        std::ranges::min_element(strikes, {}, [wanted](double strike) { return std::abs(strike - wanted); });
    strike_.SetCurSel(static_cast<int>(nearest - strikes.begin()));
    OnContract();
}

void CContractDlg::OnContract()
{
    const COptSymbolList* const month = GetMonth();
    // A future leaves the strike box empty, so its month's first contract is taken. For an option
    // the place in the box indexes GetStrikes(), which must still give the order that OnMonth
    // filled in.
    if (!month) contract_.reset();
    else if (strike_.GetCurSel() < 0) contract_ = month->contracts[0];
    else contract_ = month->GetOptSymbolInfo(month->GetStrikes()[strike_.GetCurSel()], right_.GetCurSel() == 0);
    GetDlgItem(Form::Name)
        ->SetWindowText(contract_ ? COrderUtil::FormatSymbolString(contract_->symbol, contract_->name) : "");
    GetDlgItem(Form::Ok)->EnableWindow(contract_ != nullptr);
}

CString CallSymbolDlgSearch(CWnd* owner, Lm_DEAL deal, const CString& symbol)
{
    if (!StockMgr()) return {};
    if (DealKindToMarketGroup(deal) != AccountKind::Futures) {
        SymbolInfo found;
        // "1234.TE" is searched as "1234"; without a dot the symbol stays whole.
        const CString code = symbol.substr(0, symbol.rfind('.'));
        return StockMgr()->GetStockService().GetSymbolListMgr()->DoSearchUI(owner, code, found) ? found.id : CString();
    }
    const bool isFuture = DealKindToMarketMask(deal) == support::Futures;
    CContractDlg dialog(owner, isFuture ? StockMgr()->arrFutures : StockMgr()->arrOption, symbol);
    return dialog.DoModal() == DialogResult::Ok && dialog.GetContract() ? dialog.GetContract()->symbol : CString();
}
