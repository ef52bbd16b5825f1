#include "frame/ActivePane.h"

#include "model/Page.h"
#include "pages/Doc.h"
#include "ui/Frame.h"

CkyDoc* GetActiveDocument(const CMDIFrameWnd& frame)
{
    const CMDIChildWnd* const child = frame.MDIGetActive();
    return child ? dynamic_cast<CkyDoc*>(child->GetActiveDocument()) : nullptr;
}

CPaneDescriptor* GetActiveTab(const CMDIFrameWnd& frame)
{
    const CkyDoc* const document = GetActiveDocument(frame);
    const PageData* const page = document ? document->GetCurrentPage() : nullptr;
    const PagePane* const place = page ? page->GetActivePane() : nullptr;
    return place ? place->GetActiveTab() : nullptr;
}
