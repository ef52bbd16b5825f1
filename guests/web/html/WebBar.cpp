/*
 * Shows the report on a chart's period in a floating bar of the main window that the chart belongs
 * to. The chart calls a plain function, which looks up the frame and its CWebBarPart and hands the
 * period to the bar. The bar's window is made for the first report and used again for later ones.
 * Its page fetches the style through GetValue, and an event tells it when the colors have changed.
 */
#include "web/html/WebBar.h"

#include "base/Placeholders.h"
#include "frame/LinkOpener.h"
#include "frame/MainFrame.h"
#include "panes/PaneMessages.h"
#include "panes/ToolMgr.h"
#include "program/Browser.h"
#include "resources/texts/Quotes.h"
#include "resources/texts/Web.h"
#include "ui/Screen.h"
#include "web/html/HtmlViewWnd.h"
#include "web/html/Style.h"

namespace
{
constexpr int kBarId = 59429, kHtmlId = 9608;

class CWebBarPart : public CFramePart
{
public:
    // The function is static and finds the frame from the chart, so it serves whichever main
    // window the chart is in.
    explicit CWebBarPart(CMainFrame& frame) : bar_(frame) { SetPeriodReport(ShowReport); }

    void EndSession() override { bar_.ShowBar(false); }

private:
    static void ShowReport(CWnd& chart, const ReportPeriod& period)
    {
        if (const CMainFrame* const frame = GetOwnerFrame(chart))
            frame->FindPart<CWebBarPart>()->bar_.ShowSectionReport(period);
    }

    CWebBar bar_;
};
const FramePart<CWebBarPart> record;
} // namespace

CWebBar::CWebBar(CMainFrame& owner) : owner_(owner) { On(WM_COLORSCHANGED, &CWebBar::ApplyStyle); }

bool CWebBar::Create()
{
    const CRect screen = MonitorFromRect(owner_.GetWindowRect()).rect;
    // On a screen of 1920 by 1080 the bar measures 1536 by 720.
    return CFloatDialogBar::Create(
        owner_, text::Loading, kBarId, {0, 0, screen.Width() * 4 / 5, screen.Height() * 2 / 3});
}

bool CWebBar::OnCreate()
{
    html_.SetHtmlExternal(this);
    return html_.Create(*this, kHtmlId);
}

// At once, and not when the page asks for it: one that fails to come must be able to say so.
void CWebBar::ShowSectionReport(const ReportPeriod& period)
{
    if (!GetSafeHwnd() && !Create()) return;
    const CString address = ExpandPlaceholders(text::SectionReportAddress, period.symbol);
    GetParent()->SetWindowText(text::Loading);
    // Set before the page is called, so that the wait for it already has the program's ground.
    html_.SetBkColor(owner_.GetColorSet().GetColor(color::Ground));
    html_.Navigate(Replace(Replace(address, "[Kyro.DATE1]", period.start), "[Kyro.DATE2]", period.end));
    const CRect owner = owner_.GetWindowRect();
    // Only a hidden bar is placed; one that stands open stays where it is.
    if (!IsBarShown()) MoveBar({owner.left + owner.Width() / 10, owner.top + owner.Height() / 4});
    ShowBar(true);
}

CString CWebBar::GetValue(Text key, Text parameter)
{
    return key == "CSSTYPE" ? BuildCssType(owner_.GetColorSet(), GetFontSizeInUse(0)) : GetProgramValue(key, parameter);
}

void CWebBar::OpenTypedLink62(Text address) { owner_.GetLinks().PostLink(ExpandPlaceholders(address)); }

bool CWebBar::OpenInBrowser(Text address)
{
    OpenUrlInBrowser(address);
    return true;
}
