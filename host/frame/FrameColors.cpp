#include "frame/FrameColors.h"

#include "frame/MainFrame.h"
#include "panes/PaneMessages.h"
#include "resources/commands/Frame.h"

namespace
{
constexpr const char* kScheme = "ColorSet";
} // namespace

CFrameColors::CFrameColors(CMainFrame& frame) : frame_(frame)
{
    using Me = CFrameColors;
    On(cmd::ColorSchemes, &Me::SetScheme).Checked(&Me::HasScheme);
    On(WM_KYSNEWS, &Me::OnKysNews);
}

void CFrameColors::Load() { SetScheme(frame_.GetRegConfig().GetInt(kScheme)); }
void CFrameColors::Save() const { CSettingsKey(frame_.GetRegConfig()).Set(kScheme, scheme_); }

void CFrameColors::SetScheme(int scheme)
{
    scheme_ = scheme >= 0 && scheme < kSchemeCount ? scheme : 0;
    colors_.LoadScheme(scheme_);
    SendMessageToDescendants(frame_.GetSafeHwnd(), WM_COLORSCHANGED());
    SendMessage(frame_.GetSafeHwnd(), WM_COLORSCHANGED()); // for its parts
}

// The customer's own colors are others.
void CFrameColors::OnKysNews(const KYSNotify& notify)
{
    const auto* const command = std::get_if<KYSCommand>(&notify);
    if (command && command->event == ProgramEvent::ColorsChanged) SetScheme(scheme_);
}
