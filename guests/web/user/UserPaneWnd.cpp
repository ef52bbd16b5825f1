#include "web/user/UserPaneWnd.h"

#include "KYSProxy/KYSProxy.h"
#include "model/Page.h"
#include "model/PageLink.h"
#include "pages/PageSplitWnd.h"
#include "pages/PageViewWnd.h"
#include "panes/PaneFrame.h"
#include "resources/menus/Web.h"
#include "resources/texts/Pages.h"
#include "resources/texts/Web.h"
#include "ui/Around.h"
#include "ui/Menu.h"
#include "web/user/UserPaneModeData.h"

static const RuntimeClass<CUserPaneWnd> record;

namespace
{
constexpr int kSinkId = 9650;
constexpr ControlId<CComboBox> kChoices{9652};
constexpr CommandId kFold{9653};
constexpr int kChoicesHeight = 24, kFoldWidth = 24;
} // namespace

// --- The sinks

CUserHtmlSink::CUserHtmlSink() { On(kHtml, HCN_ACTIVATED, &CUserHtmlSink::OnActivated); }

void CUserHtmlSink::Show(CUserPaneModeData& settings) { ShowAddress(settings.linkAddr); }

void CUserHtmlSink::ShowAddress(const CString& typed)
{
    const CString address = Trim(typed);
    awaitsLogin_ = !KYSIsLogin() && Find(address, "[Kyro.HTMLSERVER]") >= 0;
    if (awaitsLogin_) ShowNotice(text::ServerNeeded);
    else if (address.empty() || address == CUserPaneModeData::kBlank) ShowNotice(text::NoWebAddress);
    else Navigate(IsUrlText(address) ? address : "https://" + address);
}

CUserHtmlSinkEx::CUserHtmlSinkEx(CString choices) : choices_(std::move(choices))
{
    On(kChoices, CBN_SELCHANGE, &CUserHtmlSinkEx::OnChosen);
    On(kFold, &CUserHtmlSinkEx::OnFold);
}

bool CUserHtmlSinkEx::OnCreate()
{
    if (!box_.Create(*this, {.kind = ControlKind::DropDownList, .id = kChoices.value})) return false;
    for (const CString& choice : Split(choices_, ","))
        if (const int mark = Find(choice, "_"); mark > 0) box_.AddString(Mid(choice, mark + 1), ToInt(choice));
    return fold_.Create(*this, {.kind = ControlKind::Button, .id = kFold.value}) && CUserHtmlSink::OnCreate();
}

void CUserHtmlSinkEx::Layout()
{
    const CRect all = GetClientRect();
    const auto* const split = FindAround<CPageSplitWnd>(GetParent());
    const bool isFolded = settings_ && settings_->collapse;
    const bool canFold =
        isFolded || (settings_ && split && split->CanMovePaneEdge(*FindAround<CPaneFrame>(GetParent())));
    const int top = box_.GetCount() > 0 || canFold ? kChoicesHeight : 0;
    const int boxRight = canFold ? std::max(all.right - kFoldWidth, 0) : all.right;
    box_.MoveWindow({0, 0, boxRight, kChoicesHeight});
    box_.ShowWindow(box_.GetCount() > 0 && !isFolded);
    fold_.SetWindowText(isFolded ? "»" : "«");
    fold_.MoveWindow({boxRight, 0, all.right, kChoicesHeight});
    fold_.ShowWindow(canFold);
    GetHtmlCtrl().ShowWindow(!isFolded);
    GetHtmlCtrl().MoveWindow({0, top, all.right, std::max(all.bottom, top)});
}

void CUserHtmlSinkEx::Show(CUserPaneModeData& settings)
{
    settings_ = &settings;
    Layout();
    const CString& address = settings.linkAddr;
    if (box_.GetCount() == 0 || !IsUrlText(address)) return ShowAddress(address);
    box_.SetCurSel(std::max(box_.FindItemData(settings.activeItem), 0));
    ShowAddress(Format("%s%sitem=%d", address, Find(address, "?") < 0 ? "?" : "&", box_.GetItemData(box_.GetCurSel())));
}

void CUserHtmlSinkEx::OnChosen()
{
    if (!settings_) return;
    settings_->activeItem = static_cast<int>(box_.GetItemData(box_.GetCurSel()));
    FindAround<CPaneFrame>(GetParent())->SetPageModified(PageChange::View);
    Show(*settings_);
}

void CUserHtmlSinkEx::OnFold()
{
    auto* const split = FindAround<CPageSplitWnd>(GetParent());
    if (!settings_ || !split) return;
    const CPaneFrame& frame = *FindAround<CPaneFrame>(GetParent());
    const CRect client = GetClientRect();
    settings_->collapse = !settings_->collapse && split->CanMovePaneEdge(frame);
    if (settings_->collapse) settings_->preClient = client;
    const int width = settings_->collapse ? kFoldWidth : std::max(settings_->preClient.Width(), client.Width());
    split->MovePaneEdge(frame, width - client.Width());
    Layout();
}

// --- The pane

CUserPaneWnd::CUserPaneWnd() { On(WM_KYSNEWS, &CUserPaneWnd::OnKysNews); }
CUserPaneWnd::~CUserPaneWnd() { DestroyWindow(); }

bool CUserPaneWnd::OnCreate()
{
    const auto* const view = dynamic_cast<CPageViewWnd*>(GetPageView());
    const PageData* const page = view ? view->GetCurrentPage() : nullptr;
    if (page && Find(page->content, "Warrant") >= 0) sink_ = std::make_unique<CUserHtmlSinkEx>(page->linkAddr);
    else sink_ = std::make_unique<CUserHtmlSink>();
    return CPaneWnd::OnCreate() && sink_->Create({.parent = this, .id = kSinkId, .style = WS_CHILD | WS_VISIBLE});
}

void CUserPaneWnd::OnSize(CSize)
{
    if (sink_) sink_->MoveWindow(GetClientRect());
}

void CUserPaneWnd::OnInitialUpdate()
{
    Navigate();
    CPaneWnd::OnInitialUpdate();
}

void CUserPaneWnd::ApplyModeSetting(const CModeData& changed)
{
    CPaneWnd::ApplyModeSetting(changed);
    Navigate();
}

void CUserPaneWnd::Navigate()
{
    auto* const settings = dynamic_cast<CUserPaneModeData*>(GetCurrentModeData());
    if (!settings) return;
    sink_->GetHtmlCtrl().SetScroll(settings->showScroll);
    sink_->Show(*settings);
}

bool CUserPaneWnd::CopySelection()
{
    if (sink_->GetHtmlCtrl().GetSelection().empty()) return false;
    sink_->GetHtmlCtrl().Copy();
    return true;
}

void CUserPaneWnd::OnContextMenu(CPoint onScreen) { ShowContextMenu(CMenu(menu::UserPane), onScreen); }

void CUserPaneWnd::OnKysNews(const KYSNotify& notify)
{
    if (!IsReady()) return;
    const auto* const status = std::get_if<LoginStatus>(&notify);
    if (status && *status == LoginStatus::Accepted && sink_->AwaitsLogin()) Navigate();
    if (IsOfSymbolLists(notify)) sink_->FireScriptEvent("OnUserListChange");
}
