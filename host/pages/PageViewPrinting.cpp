/*
 * Prints either the active pane or the whole view. BeginPrinting must come first, as it remembers
 * the pane and counts its pages; PrintDraw then draws one page after that choice, and EndPrinting
 * drops the choice and tells the pane.
 */
#include "pages/PageViewWnd.h"
#include "panes/PaneWnd.h"
#include "printing/PrintInfo.h"

bool CPageViewWnd::BeginPrinting(CPrintInfo& info)
{
    CPaneWnd* const pane = info.scope == PrintScope::Pane ? GetActivePaneWnd() : nullptr;
    printedPane_ = pane;
    if (!pane) return true;
    const CSize room = info.GetRoom().Size();
    // With a scale of 3, a room of 2400 by 3000 is counted as 800 by 1000; without a scale the
    // pane's client size counts.
    const std::optional<int> scale = pane->GetPrintScale();
    info.pageCount =
        pane->GetPrintPageCount(scale ? CSize{room.cx / *scale, room.cy / *scale} : pane->GetClientRect().Size());
    return info.pageCount > 0;
}

void CPageViewWnd::PrintDraw(CDC& dc, const CPrintInfo& info)
{
    if (!printedPane_) return CChildViewWnd::PrintDraw(dc, info);
    if (const std::optional<int> scale = printedPane_->GetPrintScale()) ScaleToSheet(dc, info, *scale);
    else FitToSheet(dc, info, printedPane_->GetClientRect().Size());
    printedPane_->PrintDraw(dc, info.page);
}

void CPageViewWnd::EndPrinting()
{
    if (const WndPtr<CPaneWnd> pane = std::exchange(printedPane_, {})) pane->OnPrintEnd();
}
