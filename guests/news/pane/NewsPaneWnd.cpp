/*
 * Runs a news pane: it filters the headlines of the shared store by the pane's settings and gives
 * the same list to the headline window and the ticker. ShowOthers is the full path, for when
 * different headlines are wanted: it rebuilds the symbol list, empties the ticker and calls
 * Refresh. Refresh alone serves when the store has changed. The splitter and the ticker lie over
 * the same area, and ApplyLayout shows one of them by the type in the settings. Most entry points
 * first test for settings and IsReady, as messages can come before the pane is ready or after its
 * settings have gone.
 */
#include "news/pane/NewsPaneWnd.h"

#include "news/pane/NewsModeData.h"
#include "news/store/NewsHeadlineList.h"
#include "resources/commands/News.h"
#include "resources/commands/Panes.h"
#include "resources/menus/Panes.h"
#include "symbols/StockMgr.h"
#include "ui/Menu.h"

static const RuntimeClass<CNewsPaneWnd> record;

CNewsPaneWnd::CNewsPaneWnd()
{
    using Me = CNewsPaneWnd;
    On(WM_RVNOTIFY, &Me::OnRvNotify);
    On(WM_KYSNEWS, &Me::OnKysNews);
    On(WM_NEWSCHANGED, &Me::Refresh);
    On(WM_SETSYMBOLLIST, &Me::OnSetSymbolList);
    On(WM_RELOAD, &Me::OnReload);
    // The title belongs to the headlines, so the command is off while the ticker stands in their
    // place; the speed command below is on just then.
    On(cmd::ShowPaneTitle, &Me::ToggleTitle).Checked(&Me::HasTitle).When([this] {
        return !marquee_.IsWindowVisible();
    });
    On(cmd::SetTickerSpeed, &Me::SetSpeed).When([this] { return marquee_.IsWindowVisible(); }).Checked(&Me::HasSpeed);
}

CNewsPaneWnd::~CNewsPaneWnd()
{
    // Signed off first, because the handle is needed for it and is gone after DestroyWindow.
    cage_->RemoveNotifyWnd(GetSafeHwnd());
    DestroyWindow();
}

// Null when there is no current mode data, or when it is of another kind.
CNewsModeData* CNewsPaneWnd::GetSettings() const { return dynamic_cast<CNewsModeData*>(GetCurrentModeData()); }

// --- Its life

bool CNewsPaneWnd::OnCreate()
{
    constexpr int kSplitId = 9071, kTickerId = 9082;
    cage_->AddNotifyWnd(GetSafeHwnd());
    // Stays paused until RunTicker finds that it should run.
    marquee_.Pause(true);
    return CPaneWnd::OnCreate() && split_.Create({.parent = this, .id = kSplitId, .style = WS_CHILD}) &&
           marquee_.Create(*this, kTickerId);
}

void CNewsPaneWnd::OnInitialUpdate()
{
    CPaneWnd::OnInitialUpdate();
    // Fonts and layout come first, then the rows, and the article last, since the selected
    // headline comes from the rows.
    OnFontChanged();
    ShowOthers();
    if (GetSettings()->HasArticle()) ShowArticle(GetTitleWnd().GetSelected(), Show::Always);
}

void CNewsPaneWnd::Activate(bool active)
{
    CPaneWnd::Activate(active);
    RunTicker();
}

void CNewsPaneWnd::OnViewShown(bool shown)
{
    isPageShown_ = shown;
    RunTicker();
}

// It costs nothing while nobody sees it.
void CNewsPaneWnd::RunTicker()
{
    const CNewsModeData* const settings = GetSettings();
    // All four must hold: settings, the ticker layout, an active pane and a page in sight.
    // Whatever changes one of them has to call RunTicker again.
    const bool runs = settings && settings->type == CNewsModeData::Ticker && IsActive() && isPageShown_;
    marquee_.SetMode(runs ? CMarqueeWnd::Mode::AutoStart : CMarqueeWnd::Mode::Stopped);
    marquee_.Pause(!runs);
}

void CNewsPaneWnd::OnSplitterTracking(bool tracking)
{
    // The ticker is held still while a splitter is dragged.
    marquee_.SetHold(tracking);
    CPaneWnd::OnSplitterTracking(tracking);
}

// --- How it looks

void CNewsPaneWnd::OnSize(CSize)
{
    // Both get the full area, as just one of them is visible.
    split_.MoveWindow(GetClientRect());
    marquee_.MoveWindow(GetClientRect());
}

void CNewsPaneWnd::OnFontChanged()
{
    const CNewsModeData* const settings = GetSettings();
    if (!settings || !IsReady()) return;
    GetTitleWnd().ApplySettings(*settings);
    GetDetailWnd().ApplySettings(*settings);
    CModeFontSet fonts;
    fonts.SetFontFaces(settings->textFont, settings->digitFont);
    fonts.SetFontSize(settings->fontSize);
    marquee_.ApplySettings(settings->speed, fonts);
    // After the parts have their fonts, since the layout may bring them into sight.
    ApplyLayout();
}

void CNewsPaneWnd::ApplyLayout()
{
    // The callers have made sure that there are settings.
    const bool isTicker = GetSettings()->type == CNewsModeData::Ticker;
    split_.ShowParts(*GetSettings());
    split_.ShowWindow(!isTicker);
    marquee_.ShowWindow(isTicker);
    RunTicker();
}

void CNewsPaneWnd::ApplyModeSetting(const CModeData& changed)
{
    if (!GetSettings()) return;
    // A copy, because the base call is to change the very settings it is compared with.
    const CNewsModeData former = *GetSettings();
    CPaneWnd::ApplyModeSetting(changed);
    if (!GetSettings()->WantsNewsOf(former)) ShowOthers();
    // Fills an article part that has just been opened and is still empty. An article already shown
    // stays.
    if (GetSettings()->HasArticle() && !GetShownArticle()) ShowArticle(GetTitleWnd().GetSelected(), Show::Always);
    LinkSymbolList();
}

bool CNewsPaneWnd::HasTitle() const { return GetSettings() && GetSettings()->showTitle; }

void CNewsPaneWnd::ToggleTitle()
{
    GetSettings()->showTitle = !HasTitle();
    GetTitleWnd().ApplySettings(*GetSettings());
    SetPageModified(PageChange::Content);
}

// The menu counts from 0, the speeds from 1: index 0 is Fast.
bool CNewsPaneWnd::HasSpeed(int index) const { return GetSettings() && GetSettings()->speed == index + 1; }

void CNewsPaneWnd::SetSpeed(int index)
{
    // The new speed is stored and the old one compared: at speed 2, index 1 gives 2 == 2 and ends
    // here, while index 2 stores 3 and goes on.
    if (std::exchange(GetSettings()->speed, index + 1) == index + 1) return;
    // This is the way by which the speed reaches the ticker.
    OnFontChanged();
    SetPageModified(PageChange::Content);
}

void CNewsPaneWnd::KeepSplitSizes(int top, int down)
{
    GetSettings()->SetSplitSizes(top, down);
    SetPageModified(PageChange::Content);
}

// --- Headlines

void CNewsPaneWnd::ReloadList()
{
    CNewsModeData* const settings = GetSettings();
    // Null unless the pane is limited to a symbol list. FollowList and BuildHeadlines rely on
    // that.
    list_ = settings && settings->filterSymbol ? GetStockMgr()->CreateList(settings->watchList) : nullptr;
}

std::shared_ptr<const CHeadlineRowList> CNewsPaneWnd::BuildHeadlines(CNewsModeData& settings)
{
    // Changes the settings themselves, and must come before MakeFilter, so that the filter is made
    // from what is left.
    settings.choice.ForgetLostProviders(*cage_);
    CNewsFilterInfo filter = settings.choice.MakeFilter();
    // If the list could not be had, the filter gets an empty set of symbols, instead of being left
    // as it is without filterSymbol.
    if (settings.filterSymbol) filter.symbols = list_ ? GetNewsIds(*list_) : std::vector<CString>();
    // A new list each time: whoever still holds the former one can go on reading it.
    auto list = std::make_shared<CNewsHeadlineList>();
    list->Build(cage_->GetHeadlines(), std::move(filter));
    return list;
}

void CNewsPaneWnd::Refresh()
{
    CNewsModeData* const settings = GetSettings();
    if (!settings || !IsReady()) return;
    const std::shared_ptr<const CHeadlineRowList> headlines = BuildHeadlines(*settings);
    if (cage_->GetHeadlines().empty()) marquee_.ClearAll(); // the next customer may read others
    marquee_.AddHeadlines(headlines);
    GetTitleWnd().ApplySettings(*settings); // providers may have got their names
    GetTitleWnd().SetReading(cage_->GetHeadlines().empty());
    // The rows go in after the settings and the reading state, so the window has both when they
    // arrive.
    GetTitleWnd().SetRows(headlines);
}

int CNewsPaneWnd::OnRvNotify(const RvNotify& notify)
{
    if (!IsReady()) return 0;
    // A changed group may be the list of this pane. The page gets the notification in any case.
    if (notify.code == RvCode::GroupTypeChange || notify.code == RvCode::GroupChange) FollowList();
    return GetDetailWnd().GetPage().OnRvNotify(notify);
}

void CNewsPaneWnd::OnKysNews(const KYSNotify&)
{
    if (IsReady()) FollowList();
}

void CNewsPaneWnd::ShowOthers()
{
    // Must precede Refresh, which filters by list_. The ticker is emptied in between, so that
    // headlines of the former choice do not run on.
    ReloadList();
    marquee_.ClearAll();
    Refresh();
}

void CNewsPaneWnd::FollowList()
{
    // Without a symbol list, or with one still up to date, nothing is rebuilt.
    if (list_ && !list_->IsUpToDate()) ShowOthers();
}

bool CNewsPaneWnd::OnSetSymbolList(const CListID& list)
{
    CNewsModeData* const settings = GetSettings();
    // False tells that the list was not taken. A list that is already set gives true below,
    // without a rebuild.
    if (!settings || !settings->filterSymbol || list.GetType() == kListSpecial) return false;
    if (settings->watchList == list) return true;
    settings->watchList = list;
    ShowOthers();
    SetPageModified(PageChange::View);
    return true;
}

void CNewsPaneWnd::OnReload()
{
    if (IsReady()) cage_->Reload(GetSettings()->choice.providers);
}

// --- The article

bool CNewsPaneWnd::ShowsArticles() const { return GetSettings() && GetSettings()->type != CNewsModeData::Headlines; }

void CNewsPaneWnd::ShowDetail(bool show)
{
    CNewsModeData* const settings = GetSettings();
    // Just this one type has an article that can be opened and closed; in the others the call does
    // nothing.
    if (!settings || settings->type != CNewsModeData::HeadlinesAndArticle || settings->showDetailWnd == show) return;
    settings->showDetailWnd = show;
    ApplyLayout();
    // Otherwise the focus could stay in the window that has just been hidden.
    if (!show) GetTitleWnd().SetFocus();
    SetPageModified(PageChange::Content);
}

void CNewsPaneWnd::ShowArticle(const HeadlinePtr& headline, Show how)
{
    // Opens the article part if it was closed. UnlessKept does not, so moving through the
    // headlines never brings it back.
    if (how == Show::Always) ShowDetail(true);
    if (!GetSettings() || !GetSettings()->HasArticle()) return;
    // Keeping counts only while an article is shown; an empty part is filled even with the button
    // down.
    if (how == Show::UnlessKept && GetDetailWnd().IsPinned() && GetShownArticle()) return;
    GetDetailWnd().ShowHeadline(headline);
}

HeadlinePtr CNewsPaneWnd::GetShownArticle() const
{
    // The splitter gives its parts only as changeable ones; nothing is changed here. The page may
    // still hold a headline while it is hidden, hence the test of the settings.
    auto& detail = const_cast<CNewsSplitWnd&>(split_).GetDetailWnd();
    return GetSettings() && GetSettings()->HasArticle() ? detail.GetPage().GetHeadline() : nullptr;
}

// --- Keys and menus

void CNewsPaneWnd::OnSetFocus()
{
    const CNewsModeData* const settings = GetSettings();
    // Headlines come before the article when the pane has both. A ticker has neither, and the
    // focus is not passed on.
    if (settings && settings->HasHeadlines()) GetTitleWnd().SetFocus();
    else if (settings && settings->HasArticle()) GetDetailWnd().SetFocus();
}

void CNewsPaneWnd::FocusArticle()
{
    if (GetShownArticle()) GetDetailWnd().SetFocus();
}

// A blank goes from the headlines to the article and back.
bool CNewsPaneWnd::WantsKeyMessage(const Msg& msg) const
{
    const auto* const typed = msg.Get(WM_CHAR);
    return typed && std::get<0>(*typed) == " ";
}

// Escape leaves the article, and then closes it. Only after that it is the main window's.
bool CNewsPaneWnd::PreTranslateMessage(const Msg& msg)
{
    const auto* const pressed = msg.Get(WM_KEYDOWN);
    if (!pressed || std::get<0>(*pressed).code != VK_ESCAPE || !GetShownArticle())
        return CPaneWnd::PreTranslateMessage(msg);
    // SetFocus of the pane leads to the headlines if it has them. Once ShowDetail has closed the
    // article, GetShownArticle is null and the next Escape goes to the base class.
    if (GetDetailWnd().HasFocus()) SetFocus();
    else ShowDetail(false);
    return true;
}

bool CNewsPaneWnd::CopySelection()
{
    // False leaves the copying to the caller, as no text is selected here.
    if (!GetShownArticle() || GetDetailWnd().GetPage().GetSelection().empty()) return false;
    GetDetailWnd().GetPage().Copy();
    return true;
}

void CNewsPaneWnd::OnContextMenu(CPoint onScreen) { ShowContextMenu(CMenu(menu::NewsPane), onScreen); }
