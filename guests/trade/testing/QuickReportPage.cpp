#include "trade/testing/QuickReportPage.h"

#include "core/File.h"
#include "frame/MainFrame.h"
#include "model/Page.h"
#include "pages/Doc.h"
#include "pages/PageFiles.h"
#include "pages/PageViewWnd.h"
#include "testing/Steps.h"

CQuickReportPage::CQuickReportPage(CMainFrame& frame) : frame_(frame)
{
    constexpr const char* kFile = "User\\Page\\report.kyp";
    frame.SetWindowPlacement({.normal = {0, 0, 1100, 620}});
    frame.SetForegroundWindow();
    if (!FileExists(kFile)) {
        PageModel pages;
        CPaneDescriptor& tab = *pages.pages.emplace_back()->panes.emplace_back()->tabs.emplace_back();
        tab.rect = {1, 1, 999, 999};
        tab.mode = pane::QuickReport;
        tab.NeedModeData(pane::QuickReport)->init = true;
        EXPECT_TRUE(SavePageFile(kFile, pages, PagePlace::User));
    }
    frame.OpenLink(CString("page://") + kFile);
    input::Settle();
}

CQuickReportPaneWnd& CQuickReportPage::GetPane() const
{
    auto& view = dynamic_cast<CPageViewWnd&>(*frame_.GetActiveChildDocument()->GetContentWindow());
    return dynamic_cast<CQuickReportPaneWnd&>(*view.GetActivePaneWnd());
}

void CQuickReportPage::Show(int layout, CQuickReportModeData::SyncType sync)
{
    auto settings = static_cast<const CQuickReportModeData&>(*GetPane().GetCurrentModeData());
    settings.SetLayout(layout);
    settings.SetMiniSyncType(sync);
    GetPane().ApplyModeSetting(settings);
    input::Settle();
}
