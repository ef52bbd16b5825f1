#include "pages/ChildFrame.h"

#include "model/Page.h"
#include "pages/Doc.h"
#include "pages/DocumentMessages.h"
#include "pages/View.h"
#include "resources/texts/Panes.h"
#include "ui/Around.h"

namespace
{
CString GetActivePaneKind(const CkyDoc& document)
{
    const PageData* const page = document.GetCurrentPage();
    const CPaneDescriptor* const tab = page ? page->GetPagePaneInfo(page->activePane) : nullptr;
    return tab ? "-" + LoadString(text::EmptyPane.value + tab->mode) : CString();
}
} // namespace

CChildFrame* CChildFrame::Of(const CWnd& window) { return FindAround<CChildFrame>(window.GetParent()); }

bool CChildFrame::IsActive() const
{
    const auto* const frame = dynamic_cast<const CMDIFrameWnd*>(GetParent());
    return frame && frame->MDIGetActive() == this;
}

CkyDoc& CChildFrame::GetDocument() const { return GetView().GetDocument(); }
CkyView& CChildFrame::GetView() const { return static_cast<CkyView&>(*GetActiveView()); }

void CChildFrame::OnMDIActivate(bool active)
{
    if (active) SendMessage(GetParent()->GetSafeHwnd(), WM_CHILDACTIVATED(slot_));
}

void CChildFrame::UpdateTitle(Title form)
{
    if (!GetActiveView()) return;
    const CkyDoc& document = GetDocument();
    const CString marks(static_cast<std::size_t>(document.GetModifiedLevel()), '*');
    SetWindowText(document.GetTitle() + marks + (form == Title::WithPaneKind ? GetActivePaneKind(document) : ""));
    // The tab of a workspace that shows nothing yet names the start page that it will show.
    if (!document.IsStartModule() && !document.GetTitle().empty())
        SendMessage(GetParent()->GetSafeHwnd(), WM_PAGETITLECHANGED(slot_, document.GetTitle()));
}
