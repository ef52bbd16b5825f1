/*
 * Lets the web views of one pane share a single browser window. A view being shown takes the
 * browser from whichever view of the pane holds it, or creates one, moves it under itself and only
 * then applies fonts and opens the page of its kind and symbol. The browser keeps no pointer to
 * its view: it finds it through its parent window, so it must stand in a tick view whenever a page
 * is shown or a mode value is read or written. Those values live in the pane's mode data.
 */
#include "tick/web/TickHtmlSink.h"

#include "resources/texts/Web.h"
#include "tick/pane/TickModeData.h"
#include "tick/pane/TickPaneWnd.h"
#include "tick/pane/ViewKinds.h"

static const RuntimeClass<CTickHtmlSinkBaseWnd> record;

namespace
{
constexpr int kSinkId = 7544;
constexpr int kViewLink = 7; // among the configuration's links
constexpr const char* kSubMode = "TickSubMode";

// Pairs the kind of a view with the code that its link carries: a view of kind 14 asks for page
// 41. A kind that is not in the table gets 0 from GetPageCode.
struct Page {
    int kind;
    int code;
};
constexpr Page kPages[] = {{10, 3},
                           {11, 4},
                           {14, 41},
                           {15, 5},
                           {16, 7},
                           {17, 8},
                           {20, 10},
                           {22, 11},
                           {23, 12},
                           {24, 13},
                           {25, 14},
                           {29, 39},
                           {32, 19},
                           {33, 20},
                           {34, 18},
                           {35, 21},
                           {36, 40},
                           {41, 45},
                           {48, 55}};
} // namespace

// --- The browser

CTickHtmlSink::CTickHtmlSink()
{
    GetHtmlCtrl().SetNoFocus(true);
    On(kHtml, HCN_ACTIVATED, &CTickHtmlSink::OnActivated);
}

// Without a symbol, a configured link or permission for the symbol, a notice takes the place of
// the page.
void CTickHtmlSink::Show(int pageCode)
{
    const CTickChildWnd& view = GetView();
    const CStockKey* const key = view.GetCurrentStockAttr();
    const CString pattern = GetMenuUrl(kViewLink);
    if (!key || pattern.empty() || !IsSymbolAuthorized(key->GetID())) return ShowNotice(text::NoBasicAnalysis);
    CString link = FillSymbolLink(pattern, std::to_string(pageCode), key->GetID());
    // The extra parameter is 1 or 0, for whether the pane has this view's kind configured. It is
    // added only while a rotation pane is selected.
    const CTickPaneWnd* const pane = view.GetEnclosingTickPane();
    if (pane && !view.GetPaneModeData()->selectRotatePaneID.empty())
        link += Format("&support=%d", pane->IsKindConfigured(view.GetViewKind()));
    Navigate(link, key->GetReadID());
}

void CTickHtmlSink::SetModeValue(Text key, Text value)
{
    CTickModeData* const settings = GetView().GetPaneModeData();
    // A value that is already set returns here, so repeating it does not mark the owner as
    // modified.
    if (key != kSubMode || !settings || settings->htmlSetting == value) return;
    settings->htmlSetting = value;
    GetView().SetOwnerModified();
}

CString CTickHtmlSink::GetModeValue(Text key)
{
    const CTickModeData* const settings = GetView().GetPaneModeData();
    return key == kSubMode && settings ? settings->htmlSetting : CString();
}

void CTickHtmlSink::OnSetFocus()
{
    if (CWnd* const pane = GetView().GetOwnerPane()) pane->SetFocus();
}

void CTickHtmlSink::OnActivated()
{
    if (CTickPaneWnd* const pane = GetView().GetEnclosingTickPane()) pane->ActivateFrame();
}

// --- The view

CTickHtmlSinkBaseWnd::CTickHtmlSinkBaseWnd() { On(WM_VSCROLL, &CTickHtmlSinkBaseWnd::OnVScroll); }
// The window goes here, while sink_ and this class's overrides still exist; in a base destructor
// both would be gone.
CTickHtmlSinkBaseWnd::~CTickHtmlSinkBaseWnd() { DestroyWindow(); }

int CTickHtmlSinkBaseWnd::GetPageCode() const
{
    const auto page = std::ranges::find(kPages, GetViewKind(), &Page::kind);
    return page != std::end(kPages) ? page->code : 0;
}

void CTickHtmlSinkBaseWnd::TakeSink()
{
    const CTickPaneWnd* const pane = GetEnclosingTickPane();
    // The search ends at the first view that holds the browser. Moving the pointer leaves that
    // view with null, which its other methods check for.
    for (int kind = 0; pane && !sink_ && kind <= tickview::kLast; ++kind) {
        auto* const other = dynamic_cast<CTickHtmlSinkBaseWnd*>(pane->GetView(kind));
        if (other && other->sink_) sink_ = std::move(other->sink_);
    }
    if (!sink_) sink_ = std::make_unique<CTickHtmlSink>();
    // A new browser has no window yet and is created under this view; one taken over keeps its
    // window and page and only changes parent.
    if (!sink_->GetSafeHwnd()) sink_->Create({.parent = this, .id = kSinkId, .style = WS_CHILD | WS_VISIBLE});
    else if (sink_->GetParent() != this) sink_->SetParent(*this);
    sink_->MoveWindow(GetClientRect());
    sink_->ShowWindow(true);
}

void CTickHtmlSinkBaseWnd::OnShowView(bool shown)
{
    if (!shown) {
        if (sink_) sink_->ClearSubscriptions();
        return;
    }
    // The browser must be here first, as the two calls after it do nothing without one. On hiding
    // it stays with this view, without subscriptions, until another view takes it.
    TakeSink();
    OnSettingsChanged();
    OnSymbolChanged();
}

void CTickHtmlSinkBaseWnd::OnSymbolChanged()
{
    if (sink_ && sink_->GetSafeHwnd()) sink_->Show(GetPageCode());
}

void CTickHtmlSinkBaseWnd::OnSettingsChanged()
{
    if (sink_ && GetPaneModeData()) sink_->ApplyModeFonts(*GetPaneModeData());
}

void CTickHtmlSinkBaseWnd::OnSize(CSize)
{
    if (sink_) sink_->MoveWindow(GetClientRect());
}

void CTickHtmlSinkBaseWnd::OnKeyDown(Key key)
{
    if (sink_) sink_->ScrollByKey(key);
}

void CTickHtmlSinkBaseWnd::OnVScroll(ScrollCode code, int)
{
    if (sink_) sink_->GetHtmlCtrl().Scroll(code);
}
