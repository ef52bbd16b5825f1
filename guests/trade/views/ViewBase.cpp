/*
 * Makes views from the class names in a layout and keeps them informed about the trade login.
 * CreateTradeView finds the class, and CViewBase::Create then opens the window, loads the settings
 * and reports the login, in this order. While its window exists a view is registered with DealMgr,
 * and EnableDeal follows when the text of DescribeTradeLogin has changed. The footer class adds a
 * strip at the lower edge and leaves the rest to the derived view.
 */
#include "trade/views/ViewBase.h"

#include "kyTrade/DealMgr.h"
#include "kyTrade/TradeKeys.h"
#include "kyUI/HtmlMessage.h"
#include "trade/views/QueryViews.h"
#include "ui/Around.h"
#include "ui/DC.h"
#include "ui/SystemColors.h"
#include "ui/Topmost.h"

CString DescribeTradeLogin()
{
    if (!DealMgr() || !DealMgr()->IsLoggedIn()) return {};
    // The session number is part of the text, so that a new login with the same service and
    // accounts still counts as a change.
    CString login = Format("%s %d", DealMgr()->GetActServiceTSID(), DealMgr()->GetTSObject()->GetSession());
    for (const AccInfo& account : DealMgr()->GetAccounts())
        login += " " + account.tradeID;
    return login;
}

bool CanCreateTradeView(const CXmlNode& section)
{
    const CString name = section.GetAttribute(tradekey::Class);
    if (name != "CViewTabContainer") return MakeQueryView(name) || runtime::HasClass(name);
    // For a container ViewData is the number of its inner sections. One that can be created is
    // enough, at whatever depth; a container without sections is refused.
    return std::ranges::any_of(GetViewSections(section, section.GetInt(tradekey::ViewData)), CanCreateTradeView);
}

std::unique_ptr<CViewBase> CreateTradeView(CWnd& parent, const CXmlNode& section)
{
    const CString name = section.GetAttribute(tradekey::Class);
    std::unique_ptr<CViewBase> view = MakeQueryView(name, section.GetInt(tradekey::ViewData));
    if (!view) view = CreateObject<CViewBase>(name);
    // A view whose window cannot be created is destroyed here, and the caller gets null.
    return view && view->Create(parent, section) ? std::move(view) : nullptr;
}

CViewBase::CViewBase() { On(WM_DEALCHANGED, &CViewBase::OnDealChanged); }

bool CViewBase::Create(CWnd& parent, const CXmlNode& section)
{
    // Both numbers must be set before the window exists, because the footer is built in OnCreate
    // and inner tabs are read in DoPropExchange.
    viewData_ = section.GetInt(tradekey::ViewData);
    footerID_ = section.GetInt(tradekey::Footer);
    if (!DealMgr() || !CWnd::Create({.parent = &parent, .rect = parent.GetClientRect(), .style = WS_CHILD}))
        return false;
    auto settings = CXTPPropExchangeXMLNode::Loading(section);
    DoPropExchange(settings);
    // Comes after the settings, so that EnableDeal already finds them loaded.
    OnDealChanged();
    return true;
}

bool CViewBase::OnCreate() { return DealMgr()->AddNotifyWnd(GetSafeHwnd()); }

void CViewBase::OnDestroy()
{
    if (DealMgr()) DealMgr()->RemoveNotifyWnd(GetSafeHwnd());
}

CVazViewInterface* CViewBase::GetVazViewFace() const { return FindAround<CVazViewInterface>(GetParent()); }

void CViewBase::ShowSent(const OrderArray& orders)
{
    // The focus shows whether he is still at this view. If he has moved on, no list is brought to
    // the front.
    if (CVazViewInterface* const face = GetVazViewFace(); face && HoldsFocus(*this)) face->ShowSent(orders);
}

void CViewBase::OnDealChanged()
{
    OnTradeSettingChanged();
    const CString login = DescribeTradeLogin();
    // At first login_ holds no value, which differs even from an empty text, so a new view hears
    // once that it is disabled. Later calls with the same text do not reach EnableDeal.
    if (std::exchange(login_, login) != login) EnableDeal(DealMgr()->GetActServiceTSID(), !login.empty());
}

// --- With a footer

CViewStrategyBaseFooter::CViewStrategyBaseFooter() = default;
CViewStrategyBaseFooter::~CViewStrategyBaseFooter() = default;

bool CViewStrategyBaseFooter::OnCreate()
{
    constexpr int kFooterId = 6932;
    if (!CViewBase::OnCreate()) return false;
    const HtmlTextMessage footer = GetFooterID() != 0 ? DealMgr()->GetFooter(GetFooterID()) : HtmlTextMessage();
    // A missing footer is no failure: the view opens without it, and footerHeight_ stays 0.
    if (footer.IsEmpty() || footer.size.cy <= 0) return true;
    footer_ = std::make_unique<CHtmlMessageWnd>();
    if (!footer_->Create(*this, kFooterId)) return true;
    footerHeight_ = footer.size.cy;
    if (footer.url.empty()) footer_->SetHtmlText(footer.html);
    else footer_->SetHtmlUrl(footer.url);
    return true;
}

CRect CViewStrategyBaseFooter::GetContentRect() const
{
    const CRect client = GetClientRect();
    // A client height of 300 with a footer of 40 leaves 260; a height of 30 leaves 0.
    return {0, 0, client.right, std::max(client.bottom - footerHeight_, 0)};
}

void CViewStrategyBaseFooter::OnSize(CSize size)
{
    const CRect content = GetContentRect();
    if (footer_) footer_->MoveWindow({0, content.bottom, size.cx, size.cy});
    Layout(content);
}

void CViewStrategyBaseFooter::OnEraseBkgnd(CDC& dc) { dc.FillSolidRect(GetClientRect(), GetSysColor(COLOR_BTNFACE)); }
