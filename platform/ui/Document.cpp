/*
 * Brings a document, its view and their frame into being together. OpenDocumentFile makes the
 * document, lets a view share ownership of it and hands that view to a frame; only then are the
 * contents loaded, so a failure there is undone by destroying the frame. Each view enters itself
 * in its document's list and leaves it when destroyed.
 */
#include "ui/Document.h"

#include "ui/DC.h"
#include "ui/Frame.h"

bool CDocument::OnNewDocument()
{
    DeleteContents();
    return true;
}

void CDocument::SetTitle(const CString& title)
{
    title_ = title;
    for (CView* const view : views_) {
        if (auto* const frame = dynamic_cast<CMDIChildWnd*>(view->GetParent())) frame->OnUpdateFrameTitle();
    }
}

CView::~CView()
{
    if (document_) std::erase(document_->views_, this);
}

void CView::SetDocument(std::shared_ptr<CDocument> document)
{
    // Leaves the old list before the pointer changes, as the assignment may release that
    // document's last owner.
    if (document_) std::erase(document_->views_, this);
    document_ = std::move(document);
    if (document_) document_->views_.push_back(this);
}

void CView::OnPaint()
{
    CPaintDC dc(*this);
    OnDraw(dc);
}

CMDIChildWnd* CMultiDocTemplate::CreateNewFrame(CMDIFrameWnd& owner, std::shared_ptr<CDocument> document)
{
    auto view = makeView_();
    view->SetDocument(std::move(document));
    auto frame = makeFrame_();
    return frame->Create(owner, std::move(view)) ? &GiveToWindow(std::move(frame)) : nullptr;
}

CDocument* CMultiDocTemplate::OpenDocumentFile(CMDIFrameWnd& owner, const CString& link)
{
    const std::shared_ptr<CDocument> document = makeDocument_();
    document->template_ = this;
    CMDIChildWnd* const frame = CreateNewFrame(owner, document);
    if (!frame) return nullptr;
    if (link.empty()) SetDefaultTitle(*document);
    if (!(link.empty() ? document->OnNewDocument() : document->OnOpenDocument(link))) {
        frame->DestroyWindow();
        return nullptr;
    }
    owner.MDIActivate(*frame);
    frame->GetActiveView()->OnInitialUpdate();
    return document.get();
}
