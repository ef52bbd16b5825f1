#include "frame/ActivePane.h"

#include "frame/MainFrame.h"
#include "model/Page.h"
#include "pages/ChildViewWnd.h"
#include "pages/Doc.h"

CChildViewWnd* GetActiveContent(const CMainFrame& frame)
{
    const CkyDoc* const document = frame.GetActiveChildDocument();
    return document ? document->GetContentWindow() : nullptr;
}

CPaneWnd* GetActivePaneWnd(const CMainFrame& frame)
{
    const CChildViewWnd* const content = GetActiveContent(frame);
    return content ? content->GetActivePaneWnd() : nullptr;
}

CPaneDescriptor* GetActiveTab(const CMainFrame& frame)
{
    const CkyDoc* const document = frame.GetActiveChildDocument();
    const PageData* const page = document ? document->GetCurrentPage() : nullptr;
    const PagePane* const place = page ? page->GetActivePane() : nullptr;
    return place ? place->GetActiveTab() : nullptr;
}

CModeData* GetActiveSettings(const CMainFrame& frame)
{
    const CPaneDescriptor* const tab = GetActiveTab(frame);
    return tab ? tab->GetCurrentModeData() : nullptr;
}
