// The floating bar of a main window in which a chart shows its report on a period.
#pragma once

#include "bars/FloatDialogBar.h"
#include "kyUI/HtmlCtrl.h"
#include "kyUI/HtmlExternal.h"

class CMainFrame;
struct ReportPeriod;

class CWebBar : public CFloatDialogBar, public CHtmlExternal
{
public:
    explicit CWebBar(CMainFrame& owner);

    void ShowSectionReport(const ReportPeriod& period);

private:
    bool Create();
    void ApplyStyle() { html_.FireEvent("OnSetCSS"); }

    void SetPageTitle(Text, Text title) override { GetParent()->SetWindowText(title); }
    CString GetValue(Text key, Text parameter) override;
    void OpenTypedLink62(Text address) override;
    bool OpenInBrowser(Text address) override;

    bool OnCreate() override;
    void OnSize(CSize) override { html_.MoveWindow(GetClientRect()); }
    void OnBarClose() override {}

    CMainFrame& owner_;
    CKYHtmlCtrl html_;
};
