// Opens links in the workspaces of one main window. A slot gets its child frame and document with its first link, and
// keeps them.
#pragma once

#include "ui/Document.h"

class CChildFrame;
class CkyDoc;
class CPageArea;
class PageModel;

inline constexpr int kActiveSlot = -1;

class CPageDocTemplate : public CMultiDocTemplate
{
public:
    explicit CPageDocTemplate(CMDIFrameWnd& frame);

    enum class Recent { Add, Skip };
    // Brings the slot to the front. Null: it shows what it did, and why is told (kyCommon/ErrorState.h).
    CkyDoc* OpenInChild(const CString& link, int slot = kActiveSlot, Recent recent = Recent::Add);
    // A slot that exists stays where it is.
    CkyDoc* OpenInChildQuietly(const CString& link, int slot, Recent recent = Recent::Add);

    // New pages in the active slot; null when there is none.
    CkyDoc* NewFromLayout(const CPageArea& layout);
    CkyDoc* NewFromPageModel(const PageModel& pages);

    CChildFrame* FindChildFrame(int slot) const;

protected:
    CMDIChildWnd* CreateNewFrame(CMDIFrameWnd& owner, std::shared_ptr<CDocument> document) override;

private:
    CkyDoc* OpenPageDocumentInChild(const CString& link, int slot);
    static CkyDoc* ReopenInDocument(const CString& link, CkyDoc& document);
    CkyDoc* LeaveActivePage() const;

    CMDIFrameWnd& frame_;
    int creatingSlot_ = kActiveSlot;
};
