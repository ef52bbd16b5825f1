/*
 * Opens pages and links in the child frames of one main window. A slot that has a child frame
 * reuses its document: the old state is saved, the new content loaded, the view updated. A slot
 * without one gets a frame and document through OpenDocumentFile, with creatingSlot_ carrying the
 * slot number to CreateNewFrame. New pages from a layout or a page model take the first way and
 * need an active child.
 */
#include "pages/PageDocTemplate.h"

#include "model/Page.h"
#include "pages/ChildFrame.h"
#include "pages/Doc.h"
#include "pages/DocumentMessages.h"
#include "pages/View.h"

CPageDocTemplate::CPageDocTemplate(CMDIFrameWnd& frame)
    : CMultiDocTemplate(Of<CkyDoc, CChildFrame, CkyView>()), frame_(frame)
{
}

CChildFrame* CPageDocTemplate::FindChildFrame(int slot) const
{
    // Null when no child is active, or when the active one is of another class.
    if (slot == kActiveSlot) return dynamic_cast<CChildFrame*>(frame_.MDIGetActive());
    for (CMDIChildWnd* const each : frame_.GetMDIChildren()) {
        auto* const child = dynamic_cast<CChildFrame*>(each);
        if (child && child->GetChildIndex() == slot) return child;
    }
    return nullptr;
}

CkyDoc* CPageDocTemplate::OpenInChild(const CString& link, int slot, Recent recent)
{
    if (slot == kActiveSlot) SendMessage(frame_.GetSafeHwnd(), WM_OPENINGPAGE());
    if (CChildFrame* const child = FindChildFrame(slot)) frame_.MDIActivate(*child);
    return OpenInChildQuietly(link, slot, recent);
}

CkyDoc* CPageDocTemplate::OpenInChildQuietly(const CString& link, int slot, Recent recent)
{
    const CChildFrame* const child = FindChildFrame(slot);
    // A negative slot can be looked up but not created, so kActiveSlot without an active child
    // ends here.
    if (!child && slot < 0) return nullptr;
    // The link may be one that the document holds and is about to forget.
    const CString wanted = link == kNewPageLink ? CString() : link;
    CkyDoc* const document =
        child ? ReopenInDocument(wanted, child->GetDocument()) : OpenPageDocumentInChild(wanted, slot);
    // A failed opening and a new page, which has no link to return to, stay out of the recent
    // pages.
    if (document && recent == Recent::Add && !document->IsNewPage())
        SendMessage(frame_.GetSafeHwnd(), WM_ADDRECENTPAGE(*document));
    return document;
}

CkyDoc* CPageDocTemplate::OpenPageDocumentInChild(const CString& link, int slot)
{
    // CreateNewFrame has no parameter for the slot, so it has to be noted before OpenDocumentFile
    // runs.
    creatingSlot_ = slot;
    return static_cast<CkyDoc*>(OpenDocumentFile(frame_, link));
}

CMDIChildWnd* CPageDocTemplate::CreateNewFrame(CMDIFrameWnd& owner, std::shared_ptr<CDocument> document)
{
    auto* const child = static_cast<CChildFrame*>(CMultiDocTemplate::CreateNewFrame(owner, std::move(document)));
    if (child) child->SetChildIndex(creatingSlot_);
    return child;
}

CkyDoc* CPageDocTemplate::ReopenInDocument(const CString& link, CkyDoc& document)
{
    // Comes first because the next line replaces the content whose state is saved here. When that
    // fails, the view is not updated.
    document.SaveCurrentState();
    if (!(link.empty() ? document.OnNewDocument() : document.OnOpenDocument(link))) return nullptr;
    document.UpdateView();
    return &document;
}

CkyDoc* CPageDocTemplate::LeaveActivePage() const
{
    SendMessage(frame_.GetSafeHwnd(), WM_OPENINGPAGE());
    const CChildFrame* const child = FindChildFrame(kActiveSlot);
    if (!child) return nullptr;
    child->GetDocument().SaveCurrentState();
    return &child->GetDocument();
}

CkyDoc* CPageDocTemplate::NewFromLayout(const CPageArea& layout)
{
    CkyDoc* const document = LeaveActivePage();
    if (!document) return nullptr;
    document->NewFromLayout(layout);
    document->UpdateView();
    return document;
}

CkyDoc* CPageDocTemplate::NewFromPageModel(const PageModel& pages)
{
    CkyDoc* const document = LeaveActivePage();
    if (!document) return nullptr;
    document->OpenFromPageModel(pages);
    document->UpdateView();
    return document;
}
