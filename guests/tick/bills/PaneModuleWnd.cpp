/*
 * Joins one pane to the workspace window around it and keeps the two in step when the font
 * changes. The window makes the pane as its child, places it and then gives it its first update.
 * When the pane steps its font it applies the fonts itself and then sends MPN_FONTCHANGED, which
 * the window answers with a new layout.
 */
#include "tick/bills/PaneModuleWnd.h"

#include "pages/Doc.h"
#include "resources/commands/Pages.h"

// --- The pane

CModulePaneWnd::CModulePaneWnd()
{
    On(cmd::LargerFont, [this] { SetFontSize(GetFontSizeStep(GetModeData()->fontSize, 1)); }).When([this] {
        return CanStepFontSize(GetModeData()->fontSize, true);
    });
    On(cmd::SmallerFont, [this] { SetFontSize(GetFontSizeStep(GetModeData()->fontSize, -1)); }).When([this] {
        return CanStepFontSize(GetModeData()->fontSize, false);
    });
    On(cmd::DefaultFont, [this] { SetFontSize(0); });
}

bool CModulePaneWnd::Create(CWnd& parent, int id)
{
    GetModeData()->showTitle = false;
    if (!CSingleViewPaneWnd::Create(parent, id, {.view = tickview::Chart, .style = WS_VISIBLE})) return false;
    GetModeData()->ApplyDefaultFonts();
    return true;
}

void CModulePaneWnd::SetFontSize(int size)
{
    GetModeData()->fontSize = size;
    GetModeData()->ApplyDefaultFonts();
    OnFontChanged();
}

void CModulePaneWnd::OnFontChanged()
{
    CSingleViewPaneWnd::OnFontChanged();
    NotifyParent(MPN_FONTCHANGED());
}

bool CModulePaneWnd::IsActivePane() const
{
    // With a parent of another class the cast gives null, and the pane counts as inactive.
    const auto* const page = dynamic_cast<const CChildViewWnd*>(GetParent());
    return page && page->IsInActiveChild();
}

// --- The workspace

CPaneModuleWnd::CPaneModuleWnd(int paneId) : paneId_(paneId)
{
    On(ControlId<CModulePaneWnd>{paneId}, MPN_FONTCHANGED, &CPaneModuleWnd::OnFontChanged);
}

void CPaneModuleWnd::InitialUpdate()
{
    // Placed first, so the pane has its size when its initial update runs.
    Layout();
    GetPane().OnInitialUpdate();
}

CString CPaneModuleWnd::GetLinkSymbol() const
{
    const CkyDoc* const document = GetDocument();
    return document ? Trim(document->GetLink().GetQuery()) : CString();
}
