/*
 * Chooses, creates and replaces the window that shows a document's link. OnInitialUpdate leaves
 * content that does not suit the link, creates a window if there is none and then tells the main
 * frame that the page is shown. Symbols, focus and commands that reach the view are passed on to
 * the content, while a print preview takes the focus first and ends before the content is left or
 * the view is destroyed.
 */
#include "pages/View.h"

#include "KYLog/KYLog.h"
#include "draw/ColorSet.h"
#include "frame/Clicks.h"
#include "frame/MainFrame.h"
#include "model/Page.h"
#include "pages/ChildViewWnd.h"
#include "pages/Doc.h"
#include "pages/DocumentMessages.h"
#include "panes/OwnerColors.h"
#include "panes/PaneMessages.h"
#include "panes/ToolMgr.h"
#include "printing/PreviewView.h"
#include "printing/ViewPrinting.h"
#include "ui/DC.h"

namespace
{
constexpr int kContentId = 1;
constexpr int kInsetWithTabs = 2;

struct Module {
    int number;
    const char* windowClass;
};
constexpr Module kModules[] = {
    {kStartModule, "CNullViewWnd"},
    {2, "CFixViewWnd"},
    {3, "CTeleViewWnd"},
    {4, "CLinkViewWnd"},
    {5, "CNavigationViewWnd"},
    {6, "CFXTableViewWnd"},
    {7, "CBaseAttrViewWnd"},
    {15, "CNavigationWnd"},
    {16, "CHKModuleViewWnd"},
    {18, "CTickChartChequeRateBaseModuleWnd"},
    {19, "CTickTSBaseModuleWnd"},
    {20, "CTickChartChequeSymbolRateBaseModuleWnd"},
    {21, "CTickChartChequeAccRateBaseModuleWnd"},
    {22, "CFixViewExWnd"},
    {23, "CTradeViewWnd"},
    {1014, "CVazView"},
};

CString GetModuleWindowClass(int number)
{
    const auto module = std::ranges::find(kModules, number, &Module::number);
    // An unknown number gives an empty name, which GetContentClass hands on as "no window". 17 is
    // such a number, 16 and 18 are not.
    return module == std::end(kModules) ? "" : module->windowClass;
}
} // namespace

CString GetContentClass(const CPageLink& link, const PageData* page)
{
    switch (link.GetKind()) {
    // Without page data a page link counts as an ordinary page, since the split view is recognised
    // by the page's content.
    case LinkKind::Page: return page && Find(page->content, "SplitPage") >= 0 ? "CSplitPageView" : "CPageViewWnd";
    case LinkKind::Module: return GetModuleWindowClass(ToInt(link.GetUrlPath()));
    case LinkKind::Profile: return "CF10ProfileView";
    case LinkKind::Http:
    case LinkKind::Http2:
    case LinkKind::Https: return "CHtmlViewWnd";
    default: return {};
    }
}

CkyView::CkyView() : printing_(std::make_unique<CViewPrinting>(*this))
{
    On(WM_COLORSCHANGED, &CkyView::OnColorsChanged);
    On(WM_SETSYMBOL, &CkyView::OnSetSymbol);
    On(WM_SETSYMBOLLIST, &CkyView::OnSetSymbolList);
}

CkyView::~CkyView() = default;

CkyDoc& CkyView::GetDocument() const { return static_cast<CkyDoc&>(*CView::GetDocument()); }

void CkyView::OnInitialUpdate()
{
    CView::OnInitialUpdate();
    if (CMainFrame* const frame = GetOwnerFrame(*this)) frame->GetToolMgr().SetActiveTool(kPointerTool);
    const CkyDoc& document = GetDocument();
    LeaveContent(document.GetLink());
    // Content that stays for the new link is used again. If there is none and none can be made,
    // the view stays empty and WM_PAGESHOWN is not sent.
    if (!content_ && !CreateContent()) return;
    content_->InitialUpdate();
    if (!content_->IsInActiveChild()) content_->OnShowStateChanged(false);
    else OfferKeyboard(*this);
    SendMessage(document.GetMainFrame()->GetSafeHwnd(), WM_PAGESHOWN());
}

bool CkyView::CreateContent()
{
    const CkyDoc& document = GetDocument();
    content_ = CreateObject<CChildViewWnd>(GetContentClass(document.GetLink(), document.GetCurrentPage()));
    const CreateStruct create{
        .parent = this, .id = kContentId, .rect = GetContentRect(), .style = WS_CHILD | WS_VISIBLE};
    if (content_ && content_->Create(create)) return true;
    MainLog.Error("CkyView::OnInitialUpdate():CreateObject() Fail! \"%s\" got no window", document.GetTitle());
    // An object whose window could not be created is dropped, so the rest of the view can take a
    // non-null content_ for one with a window.
    content_.reset();
    return false;
}

void CkyView::LeaveContent(const CPageLink& next)
{
    printing_->EndPreview();
    // Asked with the link to come. OnInitialUpdate asks again with the document's link, which does
    // nothing more if the content has already gone.
    if (!content_ || content_->StaysFor(next)) return;
    content_->DestroyWindow();
    // The window is destroyed at once, but the object lives until the next content is retired or
    // the view itself goes. The assignment frees the one retired before.
    retiredContent_ = std::move(content_);
}

void CkyView::OnActivateView(bool active)
{
    if (!active) printing_->EndPreview();
    if (!content_) return;
    content_->OnShowStateChanged(active);
    if (active) OfferKeyboard(*this);
}

std::vector<CCmdTarget*> CkyView::GetSubTargets()
{
    if (!content_) return {};
    // The content stands before the printing, and without content neither is offered.
    return {content_.get(), printing_.get()};
}

CRect CkyView::GetContentRect() const
{
    const PageModel* const pages = GetDocument().GetPageModel();
    const CMainFrame* const frame = GetOwnerFrame(*GetParent());
    // The tabs count as hidden in full screen without a toolbar, even if the page model wants
    // them.
    const bool showsTabs = pages && pages->showTab && !(frame && frame->IsFullScreenNoToolbar());
    const int inset = showsTabs ? kInsetWithTabs : 0;
    const CRect client = GetClientRect();
    // With tabs, a client area of 800 by 600 gives 0, 2, 798, 598; without them it gives the whole
    // area. The lower bounds keep a tiny window from producing a negative size: at a height of 1
    // the bottom becomes 2, the same as the top.
    return {0, inset, std::max(0, client.right - inset), std::max(inset, client.bottom - inset)};
}

void CkyView::LayOutContent()
{
    if (content_) content_->MoveWindow(GetContentRect());
}

void CkyView::OnDestroy()
{
    printing_->EndPreview();
    CView::OnDestroy();
}

void CkyView::OnSetFocus()
{
    // While a preview is open it gets the keyboard, as the content lies behind it.
    if (CWnd* const preview = printing_->GetPreview()) preview->SetFocus();
    else if (content_) content_->SetFocus();
}

void CkyView::OnDraw(CDC& dc) { dc.FillSolidRect(GetClientRect(), GetOwnerColorSet(*this).GetColor(color::Ground)); }

bool CkyView::OnSetSymbol(const CString& symbol)
{
    // False if there is no content, otherwise the content's own answer.
    return content_ && SendMessage(content_->GetSafeHwnd(), WM_SETSYMBOL(symbol));
}

bool CkyView::OnSetSymbolList(const CListID& list)
{
    return content_ && SendMessage(content_->GetSafeHwnd(), WM_SETSYMBOLLIST(list));
}
