/*
 * Holds what the panes have in common: their link to frame and tab, their settings, fonts, context
 * menu and the passing on of symbols. A pane is created inside a CPaneFrame and initialised when
 * first shown; once its window is gone, frame and tab are null. Most queries therefore accept a
 * missing frame, as they must for a pane nested in another. Changes go into the tab's settings,
 * then to the display, and mark the page as modified. Symbols and lists leave through the
 * IPaneHost that the frame supplies.
 */
#include "panes/PaneWnd.h"

#include "base/AppSettings.h"
#include "base/SysParam.h"
#include "draw/Fonts.h"
#include "frame/MainFrame.h"
#include "kySymbol/ListID.h"
#include "kyUtil/DialogGuard.h"
#include "menus/UsableMenu.h"
#include "model/Page.h"
#include "panes/ModePropertySheet.h"
#include "panes/OwnerColors.h"
#include "panes/PaneFrame.h"
#include "panes/PaneKinds.h"
#include "panes/SystemPageModeDlg.h"
#include "resources/commands/Pages.h"
#include "resources/commands/Symbols.h"
#include "resources/menus/Panes.h"
#include "resources/texts/Pages.h"
#include "resources/texts/Panes.h"
#include "symbols/StockMgr.h"
#include "ui/Around.h"
#include "ui/DC.h"

namespace
{
std::tuple<int, CString, CString> GetUsualFonts()
{
    return {GetFontSizeInUse(0), GetSysParam().textFont, GetSysParam().digitFont};
}
} // namespace

// The handlers for fonts and settings use the current settings without a check, relying on the
// conditions given here.
CPaneWnd::CPaneWnd() : usualFonts_(GetUsualFonts())
{
    using Me = CPaneWnd;
    On(cmd::LargerFont, [this] { StepFont(1); }).When([this] { return CanStepFont(true); });
    On(cmd::SmallerFont, [this] { StepFont(-1); }).When([this] { return CanStepFont(false); });
    On(cmd::DefaultFont, &Me::ResetFontSize).When(&Me::HasFonts);
    On(cmd::SetDefaultFonts, [this] {
        // The page view does the work, so the command is enabled just when its counterpart there
        // is.
        PostMessage(GetPageView()->GetSafeHwnd(), WM_COMMAND(cmd::ApplyDefaultFonts));
    }).When([this] { return GetPageView()->GetCommandFace(cmd::ApplyDefaultFonts).IsEnabled(); });
    On(cmd::SystemPageSettings, &Me::EditSystemPageSettings).When([this] {
        return GetAppSettings().editsSystemPages && CanEditSettings();
    });
    // The page is captured by value, since the handlers outlive this loop.
    for (const auto& [command, page] : {std::pair(cmd::ShowInMyTrendPage, SymbolPage::Trend),
                                        std::pair(cmd::ShowInMyAnalysisPage, SymbolPage::Analysis)})
        On(command, [this, page] { OpenSymbolPage(page); }).When([this, page] { return CanOpenSymbolPage(page); });
    On(WM_COLORSCHANGED, &Me::OnColorsChanged);
    On(WM_FONTCHANGED, &Me::OnUsualFontsChanged);
    // Posted, because it ends this window.
    On(cmd::RestorePage, [this] {
        PostMessage(GetPageView()->GetSafeHwnd(), WM_COMMAND(cmd::ResetSystemPages));
    }).When(&Me::IsSystemPage);
}

CPaneWnd::~CPaneWnd() = default;

// Frame, tab and kind are stored before the window is created, as handlers that run during
// creation may need them. They are plain pointers: both objects must outlive the window. The
// settings command is registered only for kinds that have a sheet.
bool CPaneWnd::Create(CPaneFrame& frame, CPaneDescriptor& tab, int kind)
{
    constexpr int kFirstId = 100;
    frame_ = &frame;
    tab_ = &tab;
    kind_ = kind;
    if (HasSettingsSheet(kind)) On(cmd::PaneSettings, &CPaneWnd::OnSettings);
    return CWnd::Create({.parent = &frame, .id = kFirstId + kind, .style = WS_CHILD, .doubleClicks = true});
}

bool CPaneWnd::OnCreate()
{
    // Paired with the removal in OnDestroy, so the stock manager keeps no handle of a dead window.
    if (CStockMgr* const stocks = GetStockMgr()) stocks->AddNotifyWnd(GetSafeHwnd());
    return true;
}

void CPaneWnd::OnDestroy()
{
    if (CStockMgr* const stocks = GetStockMgr()) stocks->RemoveNotifyWnd(GetSafeHwnd());
}

// One of its handlers may still be running, while tab and frame go.
void CPaneWnd::PostNcDestroy()
{
    // From here on GetCurrentModeData and GetHost give null and the page queries false, which lets
    // a handler still on the stack run out.
    frame_ = nullptr;
    tab_ = nullptr;
    isSuspended_ = true;
}

// Takes the place of the first Activate(true), so it must mark the pane as active too.
void CPaneWnd::OnInitialUpdate()
{
    isInitialized_ = true;
    isActive_ = true;
}

// A pane without a place of its own stands in another one, or fills a view.
CWnd* CPaneWnd::GetPageView() const
{
    // Climbs from pane to surrounding pane until one has a frame. If there is none around, the
    // parent itself is the view.
    if (frame_) return frame_->GetPageView();
    const auto* const outer = FindAround<CPaneWnd>(GetParent());
    return outer ? outer->GetPageView() : GetParent();
}

IPaneHost* CPaneWnd::GetHost() const { return frame_ ? frame_->GetHost() : nullptr; }

CToolMgr* CPaneWnd::GetToolMgr()
{
    const CMainFrame* const main = GetOwnerFrame(*this);
    return main ? &main->GetToolMgr() : nullptr;
}

// A pane without a frame is not current, so it publishes no symbol either.
bool CPaneWnd::IsCurrentPane() const { return frame_ && frame_->GetCurrentPaneWnd() == this; }

bool CPaneWnd::IsActivePane() const { return IsCurrentPane() && frame_->IsActiveFrame(); }

bool CPaneWnd::IsPageLocked() const
{
    const PageModel* const model = frame_ ? frame_->GetPageModel() : nullptr;
    return model && model->lock;
}

bool CPaneWnd::IsSystemPage() const
{
    const PageModel* const model = frame_ ? frame_->GetPageModel() : nullptr;
    return model && model->system;
}

bool CPaneWnd::HasSeveralPanes() const
{
    const PageData* const page = frame_ ? frame_->GetPageData() : nullptr;
    return page && page->panes.size() > 1;
}

void CPaneWnd::ActivateFrame()
{
    if (frame_) frame_->ActivateFrame();
}

CModeData* CPaneWnd::GetCurrentModeData() const { return tab_ ? tab_->GetModeData(kind_) : nullptr; }

// Settings of another kind are ignored. The copy comes first, because fonts and titles are then
// worked out from it.
void CPaneWnd::ApplyModeSetting(const CModeData& changed)
{
    CModeData* const settings = GetCurrentModeData();
    if (!settings || changed.GetMode() != kind_) return;
    settings->CopyFrom(changed);
    SetPageModified(PageChange::Content);
    OnFontChanged();
    RefreshFrameTitles();
}

void CPaneWnd::OnSettings()
{
    const auto sheet = MakeSettingsSheet(kind_);
    CSingleDBChecker guard;
    // The guard stays in force until the method returns, that is, while the sheet is open; if its
    // check fails, no sheet appears.
    if (!sheet || !GetCurrentModeData() || !guard.Check(this)) return;
    const WndPtr<CPaneWnd> self(this);
    const auto changed = sheet->Edit(*this, *GetCurrentModeData());
    // While the sheet was open the pane may have been ended, or its window destroyed with the
    // object still there. The first shows in self, the second in tab_.
    if (changed && self && tab_) ApplyModeSetting(*changed);
}

void CPaneWnd::EditSystemPageSettings()
{
    CSystemPageModeDlg dialog(this, *GetCurrentModeData());
    const WndPtr<CPaneWnd> self(this);
    // The same two checks as in OnSettings. The settings are fetched again afterwards, not kept
    // across the dialog.
    if (dialog.DoModal() != DialogResult::Ok || !self || !tab_) return;
    dialog.WriteTo(*GetCurrentModeData());
    SetPageModified(PageChange::Content);
}

void CPaneWnd::SetPageModified(PageChange change)
{
    if (frame_) frame_->SetPageModified(change);
}

// Only then: a pane may have to fit its columns anew, which he has drawn as he likes them.
void CPaneWnd::OnUsualFontsChanged()
{
    // The new values are kept even if the pane is not ready, so the next message compares with the
    // latest fonts.
    const auto former = std::exchange(usualFonts_, GetUsualFonts());
    if (former != usualFonts_ && IsReady()) OnFontChanged();
}

// Also vouches for the settings that StepFont and ResetFontSize go on to use.
bool CPaneWnd::HasFonts() const
{
    return GetCurrentModeData() && HasPaneKind(kind_) && kind_ != pane::User && kind_ != pane::QuickReport;
}

bool CPaneWnd::CanStepFont(bool up) const { return HasFonts() && CanStepFontSize(GetCurrentModeData()->fontSize, up); }

void CPaneWnd::StepFont(int steps) { SetFontSize(GetFontSizeStep(GetCurrentModeData()->fontSize, steps)); }

void CPaneWnd::ResetFontSize() { SetFontSize(0); }

void CPaneWnd::SetFontSize(int size)
{
    CModeData& settings = *GetCurrentModeData();
    const int former = std::exchange(settings.fontSize, size);
    settings.ApplyDefaultFonts();
    // Compared after ApplyDefaultFonts, which may replace the size given. If it turns the 0 of a
    // reset into 12 and the pane had 12 already, nothing is redrawn and the page stays unmarked.
    if (settings.fontSize == former) return;
    OnFontChanged();
    SetPageModified(PageChange::Content);
}

CString CPaneWnd::GetTitle(Title) const { return kind_ == pane::None ? CString(text::NotSet) : GetKindName(); }

CString CPaneWnd::GetKindName() const { return GetPaneKindName(kind_); }

void CPaneWnd::RefreshFrameTitles()
{
    if (frame_) frame_->RefreshTitles();
}

CString CPaneWnd::GetListText() const
{
    const CModeData* const settings = GetCurrentModeData();
    const CListID* const list = settings ? settings->GetListID() : nullptr;
    return list ? list->ToString() : CString();
}

CString CPaneWnd::JoinSymbolText(const CString& symbol, const CString& listText)
{
    // "A" and "L" give "A|L". Without a list the symbol stands alone; without a symbol the result
    // is empty, even if there is a list.
    return symbol.empty() || listText.empty() ? symbol : symbol + "|" + listText;
}

bool CPaneWnd::CanTakeSymbol(const CString& symbol) const
{
    const CModeData* const settings = GetCurrentModeData();
    return settings && settings->AcceptsSymbol(symbol);
}

// A ready pane is sent the list and deals with it itself. One that has not been shown yet just
// gets it stored, unless its symbol is locked or its kind uses no list.
void CPaneWnd::GiveList(const CListID& list)
{
    CModeData* const settings = GetCurrentModeData();
    if (IsReady()) SendMessage(GetSafeHwnd(), WM_SETSYMBOLLIST(list));
    else if (settings && settings->UsesSymbolList() && !settings->IsSymbolLocked()) settings->SetListID(list);
}

void CPaneWnd::SelectSymbol(const CString& symbol, const CListID* list, const CString& alias)
{
    if (symbol.empty()) return;
    // A list that is nothing but its symbols would make the text endless.
    const bool namesList = list && (!alias.empty() || list->GetType() != kListSymbols);
    // The main window gets symbol and list as one text for its menus, while the host below gets
    // the symbol and its alias without the list.
    if (CMainFrame* const main = GetOwnerFrame(*this))
        main->SetMenuSymbol(JoinSymbolText(symbol, namesList ? list->ToString() : CString()));
    LinkSymbol({.symbol = symbol, .alias = alias});
}

bool CPaneWnd::CanOpenSymbolPage(SymbolPage page)
{
    CMainFrame* const main = GetOwnerFrame(*this);
    return main && !GetSymbolId().empty() && main->GetSymbolInput().HasSymbolPage(page, GetSymbolId());
}

void CPaneWnd::OpenSymbolPage(SymbolPage page)
{
    // Relies on CanOpenSymbolPage, the command's condition, for the main window.
    GetOwnerFrame(*this)->GetSymbolInput().OpenSymbolPage(GetSymbolLinkText(), page);
}

void CPaneWnd::LinkSymbol(const SymbolLink& link)
{
    IPaneHost* const host = GetHost();
    if (host && !link.symbol.empty()) host->LinkSymbol(*this, link);
}

// Taken by value, so that an empty symbol can be filled in from the settings. Tabs in the
// background publish nothing.
void CPaneWnd::PublishSymbol(CString symbol)
{
    IPaneHost* const host = GetHost();
    if (!host || !IsCurrentPane()) return;
    if (const CModeData* const settings = GetCurrentModeData(); settings && symbol.empty()) settings->GetSymbol(symbol);
    if (!symbol.empty()) host->PublishSymbol(*this, symbol);
}

void CPaneWnd::LinkSymbolList()
{
    IPaneHost* const host = GetHost();
    const CModeData* const settings = GetCurrentModeData();
    // Settings exist only while tab_ does, so it needs no check of its own here.
    if (!host || !settings || !settings->GetListID() || tab_->syncID == kNoSync) return;
    // A copy: whoever follows may change these settings in turn.
    host->LinkSymbolList(*this, CListID(*settings->GetListID()));
}

// Works outwards: first the other tabs of the place, then the titles that may name the shared
// symbol, then the panes elsewhere that follow.
void CPaneWnd::ShareSymbol()
{
    CPaneFrame* const frame = GetPaneFrame();
    if (frame && frame->IsMultiSync()) frame->SyncCurrentSymbol();
    RefreshFrameTitles();
    PublishSymbol();
}

// Acts on the active frame of the page, which need not be the one this pane is in. Lists go before
// the symbol, and only if the host shares them.
void CPaneWnd::SyncActiveFrame()
{
    IPaneHost* const host = GetHost();
    CPaneFrame* const active = host ? host->GetActivePaneFrame() : nullptr;
    if (!active || !active->IsMultiSync()) return;
    if (host->SharesLists()) active->SyncLists();
    active->SyncCurrentSymbol();
}

bool CPaneWnd::IsSplitterTracking() const
{
    const IPaneHost* const host = GetHost();
    return host && host->IsSplitterTracking();
}

void CPaneWnd::OnSplitterTracking(bool tracking)
{
    // The flag is cleared as it is read, so updates put off during a drag end in one repaint.
    if (!tracking && std::exchange(hasDeferredUpdate_, false)) Invalidate();
}

void CPaneWnd::OnPaint()
{
    // Constructed first, so the paint request is answered even if a pane draws nothing. The
    // overlay comes last to lie above the body.
    CPaintDC dc(*this);
    DrawBackground(dc);
    DrawBody(dc);
    DrawOverlay(dc);
}

void CPaneWnd::DrawBackground(CDC& dc) { dc.FillSolidRect(GetClientRect(), GetColors().GetColor(color::Ground)); }

const CColorSet& CPaneWnd::GetColors() const { return GetOwnerColorSet(*this); }

// What the customer points at may be another pane by the time he has chosen.
bool CPaneWnd::StandsStill() const
{
    const PageModel* const model = frame_ ? frame_->GetPageModel() : nullptr;
    // A pane without frame or page model does not count as standing still. A model can only come
    // from the frame, so the frame needs no second check.
    return model && !model->rotate && !frame_->IsRotating();
}

bool CPaneWnd::PreTranslateMessage(const Msg& msg)
{
    const bool asksForMore =
        msg.Get(WM_CONTEXTMENU) || msg.Get(WM_LBUTTONDBLCLK) || msg.Get(WM_RBUTTONDOWN) || msg.Get(WM_RBUTTONUP);
    // True swallows the message: while tabs or pages rotate, double clicks and right clicks go
    // nowhere, but a single left click still passes.
    return asksForMore && !StandsStill();
}

void CPaneWnd::OnContextMenu(CPoint onScreen) { ShowContextMenu(CMenu(menu::EmptyPane), onScreen); }

void CPaneWnd::ShowContextMenu(CMenu menu, CPoint onScreen)
{
    // Asked here as well, because this can be reached without passing through PreTranslateMessage.
    if (!StandsStill()) return;
    ActivateFrame();
    AppendPageParamMenu(menu);
    PruneContextMenu(menu);
    CMainFrame* const main = GetOwnerFrame(*this);
    CWnd& owner = main ? *main : *GetPageView();
    // Comes after entries have been added and pruned, and judges them by the window that will
    // receive the commands: the main window, or the page view if there is none.
    RemoveUseless(menu, owner);
    menu.TrackPopupMenu(onScreen, owner);
}

void CPaneWnd::PruneContextMenu(CMenu& menu)
{
    // Done before the early return below, so it applies whether or not pages can be edited.
    if (!IsSystemPage()) menu.Remove(cmd::RestorePage);
    if (GetAppSettings().editsPages) return;
    for (const CommandId command : {cmd::CopyPlace, cmd::PastePlace, cmd::LockPage, cmd::AddTab})
        menu.Remove(command);
}

void CPaneWnd::AppendPageParamMenu(CMenu& menu) const
{
    // The same condition as for the command's handler, so the entry appears only where it can be
    // used.
    if (GetAppSettings().editsSystemPages && CanEditSettings())
        menu.Append(text::SystemPageSettings, cmd::SystemPageSettings);
}
