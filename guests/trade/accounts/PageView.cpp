#include "trade/accounts/PageView.h"

#include "LmProxy2/Queries.h"
#include "kyTrade/DealMgr.h"
#include "services/KywMgr.h"
#include "services/TradeSvcConfig.h"
#include "trade/TradeNotices.h"

CPageView::CPageView(TSCommandID command)
    : CViewStrategyTitleBase({.market = AccountKind::Futures, .shown = shows::Fills}), command_(command)
{
}

CPageView::~CPageView() { DestroyWindow(); }

bool CPageView::OnCreate()
{
    constexpr int kPage = 6934;
    return CViewStrategyTitleBase::OnCreate() && page_.Create(*this, kPage);
}

RequestPtr CPageView::MakeRequest(ITSObject& object) { return LmpRequest(object, {.id = command_, .rows = {{}}}); }

void CPageView::HandleResult(const std::vector<Answer>& answers)
{
    ShowPage(answers.front().result->GetData().GetText());
}

// --- Rights

CFutOptPrivilegeQueryView::CFutOptPrivilegeQueryView()
{
    On(kProducts, CBN_SELCHANGE, &CFutOptPrivilegeQueryView::OnProduct);
}

CFutOptPrivilegeQueryView::~CFutOptPrivilegeQueryView() { DestroyWindow(); }

bool CFutOptPrivilegeQueryView::OnCreate()
{
    return products_.Create(*this, {.kind = ControlKind::DropDownList, .id = kProducts.value}) && CPageView::OnCreate();
}

std::vector<std::pair<CWnd*, int>> CFutOptPrivilegeQueryView::GetTitleControls()
{
    constexpr int kWidth = 90;
    return {{&products_, kWidth}};
}

// The service's file names the products.
void CFutOptPrivilegeQueryView::OnAccountSelected()
{
    constexpr int kView = 5205, kPlace = 4;
    if (!codes_.empty()) return;
    const CTradeSvcConfig* const config = GetServices()->GetMgrLm().GetTradeSvcConfig(DealMgr()->GetActServiceTSID());
    if (!config) return;
    codes_ = Split(config->FormatViewSetting(kView, kPlace), ",");
    for (const CString& code : codes_)
        products_.AddString(config->GetProductName(code), products_.GetCount());
    products_.SetCurSel(0);
}

void CFutOptPrivilegeQueryView::OnProduct()
{
    StopQuery();
    ResetView();
    Requery();
}

RequestPtr CFutOptPrivilegeQueryView::MakeRequest(ITSObject& object)
{
    constexpr int kLongestCode = 6;
    const int chosen = products_.GetCurSel();
    const CString code = chosen < 0 ? CString() : Left(codes_[chosen], kLongestCode);
    return LmpRequest_TFXQueryPrivilege(object, CTime::GetCurrentTime().GetDate(), code);
}

void CFutOptPrivilegeQueryView::HandleResult(const std::vector<Answer>& answers)
{
    ShowPage(LmpResult_TFXQueryPrivilege(answers.front().result).value_or(CString()));
}
