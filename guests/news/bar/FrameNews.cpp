/*
 * Holds the article window and the news bar of one main window, and carries the bar's settings
 * between registry, dialog and bar. BeginSession loads them and shows or hides the bar by the
 * stored flag; EndSession hides both windows. ShowArticle climbs from any window to its main
 * window and hands the headline to the article window there.
 */
#include "news/bar/FrameNews.h"

#include "frame/GuestMessages.h"
#include "frame/MainFrame.h"
#include "kyUtil/DialogGuard.h"
#include "news/bar/NewsBarSettingDlg.h"
#include "resources/commands/Frame.h"
#include "resources/texts/Frame.h"

static const FramePart<CFrameNews> record;

namespace
{
constexpr int kHostId = 59431, kBarId = 9230;
constexpr const char* kShown = "ShowBottomNewsBar";
constexpr const char* kSettings = "NewsBar";
} // namespace

void ShowArticle(CWnd& from, const NewsHeadlineRec& headline)
{
    if (const CMainFrame* const frame = GetOwnerFrame(from))
        frame->FindPart<CFrameNews>()->GetHtmlContentBar().ShowHeadline(headline);
}

CFrameNews::CFrameNews(CMainFrame& frame) : frame_(frame), article_(frame)
{
    On(cmd::ShowNewsBar, &CFrameNews::ToggleNewsBar).Checked([this] { return showsNewsBar_; });
    On(cmd::NewsBarSettings, &CFrameNews::EditSettings);
    On(WM_RELOADSETTINGS, &CFrameNews::BeginSession);
}

CFrameNews::~CFrameNews() = default;

void CFrameNews::BeginSession()
{
    // Back to the defaults first, so that nothing from the session before is left over.
    settings_ = {};
    settings_.LoadFromRegistry(frame_.GetRegConfig().GetKey(kSettings));
    ShowNewsBar(frame_.GetRegConfig().GetInt(kShown) != 0);
}

void CFrameNews::EndSession()
{
    article_.ShowBar(false);
    host_.ShowBar(false);
}

// Whoever does not want it pays nothing for it.
void CFrameNews::ShowNewsBar(bool show)
{
    showsNewsBar_ = show;
    // Made once, at the first showing. Hiding keeps the window, so GetNewsBar can return a bar
    // that is not visible.
    if (show && !bar_) {
        bar_ = std::make_unique<CNewsBarWnd>();
        host_.Create(frame_, kHostId, text::NewsBar, *bar_, kBarId);
    }
    // Before the host is shown, so that it appears at the height of its rows.
    if (show) ApplySettings();
    host_.ShowBar(show);
}

void CFrameNews::ApplySettings()
{
    // The settings can be edited before the bar was ever shown. They then wait in settings_ until
    // ShowNewsBar applies them.
    if (!bar_) return;
    bar_->SetSettings(settings_);
    host_.SetHeldHeight(bar_->GetBarHeight());
}

void CFrameNews::ToggleNewsBar()
{
    ShowNewsBar(!showsNewsBar_);
    CSettingsKey(frame_.GetRegConfig()).Set(kShown, showsNewsBar_ ? 1 : 0);
}

void CFrameNews::EditSettings()
{
    CSingleDBChecker guard;
    if (!guard.Check(&frame_)) return;
    // The main window can be closed while the dialog is open, and this part goes with it; no
    // member may be touched then.
    const WndPtr<CMainFrame> frame(&frame_);
    CNewsBarSettingDlg dialog(&frame_, settings_);
    if (dialog.DoModal() != DialogResult::Ok || !frame) return;
    settings_.CopyFrom(dialog.GetSettings());
    settings_.SaveToRegistry(frame_.GetRegConfig().GetKey(kSettings));
    ApplySettings();
}
