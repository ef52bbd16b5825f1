#include "kyTrade/OrderModify.h"

#include "kyTrade/OrderFields.h"
#include "kyTrade/OrderUtil.h"
#include "kyTrade/ServerName.h"
#include "kyTrade/StockMgr2.h"
#include "kyTrade/TradeCenter.h"
#include "resources/dialogs/OrderForms.h"
#include "resources/texts/Deal.h"
#include "resources/texts/OrderForms.h"
#include "resources/texts/Reports.h"

namespace
{
using Form = dialog::ModifyOrder;
using Words = CTradeFormatUtil;
} // namespace

COrderModify::COrderModify(CWnd* owner, COrder order, AUTH_OPTION option)
    : CTraderDialog(Form::Id, owner), order_(std::move(order)), changed_(order_), option_(option),
      unit_(Words::TellVol(order_, order_.GetOpenVol()).isInShares ? 1 : order_.GetVolUnit()),
      priceTypes_(this, Form::PriceType), value_(this, Form::Value), effect_(this, Form::Effect)
{
    On(WM_DEALSCHANGED, &COrderModify::OnOrders);
    On(Form::PriceType, CBN_SELCHANGE, &COrderModify::OnPriceType);
    On(Form::Value, EN_CHANGE, &COrderModify::ShowEffect);
    On(Form::Less, [this] { Step(-1); });
    On(Form::More, [this] { Step(1); });
}

// The quote outlives the window: the gate holds the new price against it.
COrderModify::~COrderModify()
{
    if (hasKey_ && StockMgr()) StockMgr()->DelPoolStockKey(order_.ProdID);
}

// An order that stands can get another limit; one that is made anew any kind of price.
bool COrderModify::OnInitDialog()
{
    const bool isMadeAnew = !AsksForVolume() && option_ != AUTH_OPTION::ChangePrice;
    // The list from which he comes holds back its answers meanwhile. Its price may be newer than theirs.
    if (AsksForVolume() && DealMgr()) DealMgr()->GetTradeCenter().Renew(order_);
    hasKey_ = StockMgr() && StockMgr()->AddPoolStockKey(order_.ProdID);
    SetWindowText(AsksForVolume() ? text::ChangeQuantity : isMadeAnew ? text::ModifyOrderAgain : text::ChangePrice);
    GetDlgItem(Form::Account)->SetWindowText(order_.DealAccUI);
    ShowState();
    GetDlgItem(Form::Caption)->SetWindowText(AsksForVolume() ? text::ModifyTakeOff : text::ModifyNewPrice);
    GetDlgItem(Form::Unit)
        ->SetWindowText(AsksForVolume() ? Words::TellVol(order_, order_.GetOpenVol()).unit : CString());
    FillPriceTypes(priceTypes_, order_.TT);
    priceTypes_.ShowWindow(isMadeAnew);
    if (AsksForVolume()) Step(1);
    else if (HasOwnPrice(order_.PT)) value_.SetWindowText(Words::FormatPrice(order_.Price));
    if (DealMgr()) DealMgr()->GetTradeCenter().AddNotifyWnd(GetSafeHwnd());
    value_.SetFocus();
    return false;
}

void COrderModify::OnDestroy()
{
    if (DealMgr()) DealMgr()->GetTradeCenter().RemoveNotifyWnd(GetSafeHwnd());
    CTraderDialog::OnDestroy();
}

// What he takes off leaves less when some of it is filled while he types.
void COrderModify::OnOrders()
{
    if (DealMgr()->GetTradeCenter().Renew(order_)) ShowState();
    ShowEffect();
}

void COrderModify::ShowState()
{
    const CString filled = Words::FormatVolString(order_, order_.MatchVol);
    const CString left = Words::FormatVolString(order_, order_.GetOpenVol());
    GetDlgItem(Form::Order)->SetWindowText(Words::FormatOrderString(order_));
    GetDlgItem(Form::State)->SetWindowText(Format(text::ModifyState, order_.OrderNo, filled, left));
}

CString COrderModify::Read(COrder& changed) const
{
    changed = order_;
    if (AsksForVolume()) {
        OrderCheck check = ReadVolume(value_.GetWindowText(), unit_, changed.ChangeVol);
        if (changed.ChangeVol % GetReductionUnit(order_) != 0) check = OrderCheck::Fraction;
        return changed.ChangeVol > order_.GetOpenVol() ? text::CheckWrongReduction
                                                       : COrderUtil::OrderCheckErrorString(check, changed);
    }
    if (option_ != AUTH_OPTION::ChangePrice)
        changed.PT = static_cast<Lm_PT>(priceTypes_.GetItemData(priceTypes_.GetCurSel()));
    else if (!HasOwnPrice(changed.PT)) changed.PT = Lm_PT::Limit;
    const OrderCheck check = ReadPrice(value_.GetWindowText(), changed);
    return COrderUtil::OrderCheckErrorString(check, changed);
}

// The gate would refuse it as well, but here he can wait for the answer with what he has entered.
CString COrderModify::FindObstacle(COrder& changed) const
{
    const CString fault = Read(changed);
    if (order_.GetOpenVol() <= 0) return text::CheckNothingLeft;
    const bool mustWait = DealMgr() && DealMgr()->GetTradeCenter().IsChanging(order_);
    return mustWait ? CString(text::CheckMustWait) : fault;
}

void COrderModify::OnPriceType()
{
    COrder changed;
    Read(changed);
    for (const int part : {Form::Value.value, Form::Less.value, Form::More.value})
        CWnd::GetDlgItem(part)->ShowWindow(HasOwnPrice(changed.PT)); // greyed, his price would still seem to count
    ShowEffect();
}

void COrderModify::ShowEffect()
{
    COrder changed;
    CString words = FindObstacle(changed);
    if (words.empty() && AsksForVolume())
        words = Format(text::ModifyLeft, Words::FormatVolString(order_, order_.GetOpenVol() - changed.ChangeVol));
    effect_.SetWindowText(words);
    GetDlgItem(Form::Ok)->EnableWindow(order_.GetOpenVol() > 0);
}

void COrderModify::Step(int steps)
{
    COrder changed;
    Read(changed);
    if (AsksForVolume()) {
        const int step = std::max(unit_, GetReductionUnit(order_));
        const int most = std::max(order_.GetOpenVol() / step, 1);
        value_.SetWindowText(std::to_string(std::clamp(changed.ChangeVol / step + steps, 1, most) * (step / unit_)));
    } else if (HasOwnPrice(changed.PT)) value_.SetWindowText(Words::FormatPrice(StepPrice(changed, steps)));
    value_.SetFocus(); // so that Enter confirms what he sees, and doesn't press the button once more
}

bool COrderModify::PreTranslateMessage(const Msg& msg)
{
    const auto* const key = msg.Get(WM_KEYDOWN);
    const int code = key && value_.HasFocus() ? std::get<Key>(*key).code : 0;
    if (code != VK_UP && code != VK_DOWN) return CDialog::PreTranslateMessage(msg);
    Step(code == VK_UP ? 1 : -1);
    return true;
}

void COrderModify::OnOK()
{
    COrder changed;
    if (FindObstacle(changed).empty()) {
        const auto isAsIn = [&changed](const COrder& order) {
            return std::pair(changed.Price, changed.PT) == std::pair(order.Price, order.PT);
        };
        // It would lose its place in the queue, or get a price back that another window has changed meanwhile.
        if (option_ == AUTH_OPTION::ChangePrice && (isAsIn(order_) || isAsIn(changed_))) return OnCancel();
        changed_ = changed;
        return CDialog::OnOK();
    }
    ShowEffect();
    value_.SetFocus();
    value_.SelectAll();
}

CString ChangeOrders(CWnd& list, OrderArray orders, AUTH_OPTION option, SendWay::Confirm confirm)
{
    if (option == AUTH_OPTION::Cancel) orders = DealMgr()->GetTradeCenter().ListToCancel(std::move(orders));
    if (orders.empty()) return text::CheckMustWait;
    const WndPtr<CWnd> self(&list);
    std::optional<COrderModify> dialog; // holds the quote until his limits have been held against it
    if (option == AUTH_OPTION::ChangeVolume || option == AUTH_OPTION::ChangePrice) {
        dialog.emplace(list.GetTopLevel(), *orders.front(), option);
        if (dialog->DoModal() != DialogResult::Ok || !self || !list.GetSafeHwnd()) return {};
        orders = {std::make_shared<COrder>(dialog->GetOrder())};
    }
    const SendWay way{.owner = list.GetTopLevel(), .view = list.GetSafeHwnd(), .confirm = confirm, .goesOn = true};
    const SendResult result = DealMgr()->SendOrder(orders, option, way);
    const bool isNameless =
        std::ranges::any_of(orders, [](const auto& order) { return GetServerName(*order).empty(); });
    return isNameless && !result.answered.IsSet() ? CString(text::OrderCancelsSoon) : CString(); // no row has it yet
}
