/*
 * Shows the cage's headlines that pass the customer's filter. The window registers with the cage
 * when it is created and rebuilds its list at each change. SetSettings also needs that cage, so
 * the window must be created first.
 */
#include "news/bar/NewsBarWnd.h"

#include "frame/MainFrame.h"
#include "menus/UsableMenu.h"
#include "news/bar/FrameNews.h"
#include "news/store/NewsHeadlineList.h"
#include "panes/PaneMessages.h"
#include "resources/menus/News.h"

CNewsBarWnd::CNewsBarWnd()
{
    On(WM_NEWSCHANGED, &CNewsBarWnd::Refresh);
    On(WM_RELOAD, &CNewsBarWnd::OnReload);
    On(WM_FONTCHANGED, &CNewsBarWnd::OnFontChanged);
}

CNewsBarWnd::~CNewsBarWnd()
{
    // The cage is null if the window was never created. Signing off comes before DestroyWindow, as
    // it needs the handle.
    if (cage_) cage_->RemoveNotifyWnd(GetSafeHwnd());
    DestroyWindow();
}

bool CNewsBarWnd::OnCreate()
{
    constexpr int kViewId = 8000;
    cage_ = CNewsCage::Get();
    cage_->AddNotifyWnd(GetSafeHwnd());
    return view_.Create({.parent = this, .id = kViewId, .style = WS_CHILD | WS_VISIBLE});
}

void CNewsBarWnd::SetSettings(const CNewsBarModeData& settings)
{
    settings_.CopyFrom(settings);
    settings_.ApplyDefaultFonts();
    view_.SetFonts(settings_);
    Refresh();
}

// Its place is as high as its rows.
void CNewsBarWnd::OnFontChanged() { GetOwnerFrame(*this)->FindPart<CFrameNews>()->ApplySettings(); }

int CNewsBarWnd::GetBarHeight() const { return settings_.rows * view_.GetRowHeight(); }

void CNewsBarWnd::Refresh()
{
    const auto list = std::make_shared<CNewsHeadlineList>();
    // Up to ten headlines whatever the number of rows: with 3 rows, the others are reached by
    // scrolling.
    list->Build(cage_->GetHeadlines(), settings_.choice.MakeFilter(), kMost);
    // Asks the whole cage, not the filtered list: if headlines are there but none passes, the view
    // says so instead of claiming to be reading still.
    view_.SetReading(cage_->GetHeadlines().empty());
    view_.SetRows(list);
}

void CNewsBarWnd::OnContextMenu(CPoint onScreen)
{
    CMainFrame& frame = *GetOwnerFrame(*this);
    GetUsableMenu(menu::NewsBar, frame).TrackPopupMenu(onScreen, frame);
}
