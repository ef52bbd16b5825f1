#include "frame/FrameColors.h"

#include "frame/ColorNews.h"
#include "frame/MainFrame.h"
#include "frame/Workspaces.h"
#include "pages/DocumentMessages.h"
#include "panes/PaneMessages.h"
#include "resources/commands/Frame.h"

namespace
{
constexpr const char* kScheme = "ColorSet";
constexpr const char* kReportScheme = "MatchColorSet";
} // namespace

CFrameColors::CFrameColors(CMainFrame& frame) : frame_(frame)
{
    using Me = CFrameColors;
    const auto hasReports = [this] { return frame_.GetWorkspaces().IsSlotAvailable(kReportSlot); };
    On(cmd::ColorSchemes, &Me::SetScheme).When(&Me::ShowsNoReports).Checked(&Me::HasScheme);
    On(cmd::MatchColors, &Me::SetReportScheme).When(hasReports).Checked(&Me::HasReportScheme);
    On(WM_CHILDACTIVATED, &Me::ApplyWorkspaceColors);
    On(WM_KYSNEWS, &Me::OnKysNews);
}

void CFrameColors::Load()
{
    reportScheme_ = frame_.GetRegConfig().GetInt(kReportScheme) != 0 ? 1 : 0;
    SetScheme(frame_.GetRegConfig().GetInt(kScheme));
}

void CFrameColors::Save() const
{
    CSettingsKey settings = frame_.GetRegConfig();
    settings.Set(kScheme, scheme_);
    settings.Set(kReportScheme, reportScheme_);
}

bool CFrameColors::ShowsNoReports() const
{
    return frame_.GetWorkspaces().GetPageTabKind(frame_.GetActiveChildIndex()) != TabKind::Report;
}

void CFrameColors::SetScheme(int scheme)
{
    scheme_ = scheme >= 0 && scheme < kSchemeCount ? scheme : 0;
    Show(scheme_);
}

void CFrameColors::SetReportScheme(int place)
{
    reportScheme_ = place;
    ApplyWorkspaceColors(frame_.GetActiveChildIndex());
}

void CFrameColors::ApplyWorkspaceColors(int slot)
{
    constexpr int kOnBlack = 0, kOnWhite = 2;
    const bool areReports = frame_.GetWorkspaces().GetPageTabKind(slot) == TabKind::Report;
    const int scheme = !areReports ? scheme_ : reportScheme_ == 0 ? kOnBlack : kOnWhite;
    if (scheme != shown_) Show(scheme);
}

void CFrameColors::Show(int scheme)
{
    shown_ = scheme;
    colors_.LoadScheme(scheme);
    TellColorsChanged(frame_);
    SendMessage(frame_.GetSafeHwnd(), WM_COLORSCHANGED()); // for its parts
}

// The customer's own colors are others.
void CFrameColors::OnKysNews(const KYSNotify& notify)
{
    const auto* const command = std::get_if<KYSCommand>(&notify);
    if (command && command->event == ProgramEvent::ColorsChanged) Show(shown_);
}
