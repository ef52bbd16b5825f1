#include "pages/Doc.h"

#include "KYSProxy/KYSProxy.h"
#include "base/AppSettings.h"
#include "base/Placeholders.h"
#include "base/SysParam.h"
#include "base/UserFolders.h"
#include "core/File.h"
#include "kyCommon/ErrorState.h"
#include "kyRcFile/RcFile.h"
#include "model/Page.h"
#include "pages/ChildFrame.h"
#include "pages/ChildViewWnd.h"
#include "pages/DocumentMessages.h"
#include "pages/PageFiles.h"
#include "pages/View.h"
#include "resources/texts/Frame.h"
#include "resources/texts/Pages.h"
#include "resources/texts/Panes.h"
#include "resources/texts/Quotes.h"
#include "ui/MessageBox.h"
#include "ui/Screen.h"
#include "ui/WaitCursor.h"

namespace
{
constexpr int kNewPageSide = 1000;

struct ModuleTitle {
    int number;
    TextId title;
};
constexpr ModuleTitle kModuleTitles[] = {
    {kStartModule, text::StartPage},
    {7, text::BasicAnalysisPage},
    {16, text::TextPages},
    {18, text::BillTrendPage},
    {19, text::BillDetails},
    {20, text::BillIntervalPage},
    {21, text::BillTotalPage},
};

bool Refuse(TextId reason)
{
    kySetErrCode(reason);
    return false;
}

bool IsWebLink(const CPageLink& link)
{
    using enum LinkKind;
    const LinkKind kind = link.GetKind();
    return kind == Http || kind == Http2 || kind == Https || kind == Profile;
}

bool CheckWebLink(const CPageLink& link)
{
    const CString host = Left(link.GetUrlPath(), Find(link.GetUrlPath() + "/", "/"));
    if (host.empty() || host.find_first_of(" \t\r\n\\\"<>") != CString::npos) return Refuse(text::BadWebPath);
    return KYSIsLogin() || Refuse(text::ServerNeeded);
}

bool CheckModuleLink(const CPageLink& link)
{
    const CString& path = link.GetUrlPath();
    const bool isNumber = !path.empty() && path.find_first_not_of("0123456789") == CString::npos;
    return (isNumber && !GetContentClass(link).empty()) || Refuse(text::ModuleForbidden);
}

// Of all that is no page.
bool CheckLink(const CPageLink& link)
{
    if (link.GetKind() == LinkKind::Module && !CheckModuleLink(link)) return false;
    if (IsWebLink(link) && !CheckWebLink(link)) return false;
    return CkyDoc::CanShowLink(link) || Refuse(text::NoWindowForLink);
}

// Some pages come in forms for small monitors too.
CString GetMonitorSuffix(const CWnd* frame)
{
    constexpr int kSmall = 800;
    constexpr int kMedium = 1024;
    const int width = MonitorFromRect(frame ? frame->GetWindowRect() : CRect()).rect.Width();
    if (width > kMedium) return {};
    return Format("_%d", width > kSmall ? kMedium : kSmall);
}
} // namespace

CkyDoc::CkyDoc()
{
    HandleSaving();
    HandleHistory();
}

CkyDoc::~CkyDoc() = default;

bool CkyDoc::CanShowLink(const CPageLink& link)
{
    return link.GetKind() == LinkKind::Page || CreateObject<CChildViewWnd>(GetContentClass(link));
}

bool CkyDoc::OnOpenDocument(const CString& link)
{
    const bool replacesRecord = Find(link, kReplaceMark) >= 0 && history_.GetCurrent();
    std::optional<Contents> contents = Load(Replace(link, kReplaceMark, ""));
    if (!contents) return false;
    if (contents->pages && contents->systemFile.empty() && contents->pages->CountLostTabs() > 0) {
        OpenRepaired(*contents);
        return true;
    }
    Take(std::move(*contents));
    SetTitle(FindTitle());
    if (replacesRecord) UpdateHistory();
    else AddToHistory();
    return true;
}

std::optional<CkyDoc::Contents> CkyDoc::Describe(const CString& linkText) const
{
    Contents contents;
    contents.isHelp = Find(linkText, kHelpMark) >= 0;
    if (!contents.link.Parse(Replace(linkText, kHelpMark, ""))) {
        kySetErrCode(text::BadLink);
        return {};
    }
    if (contents.link.GetKind() == LinkKind::Page) contents.systemFile = GetRcFileName(contents.link.GetUrlPath());
    if (!contents.systemFile.empty() && Find(contents.link.GetQuery(), "FitMonitor") >= 0)
        contents.systemFile += GetMonitorSuffix(GetMainFrame());
    return contents;
}

std::optional<CkyDoc::Contents> CkyDoc::Load(const CString& linkText) const
{
    const CWaitCursor wait;
    std::optional<Contents> contents = Describe(linkText);
    if (!contents) return {};
    const CPageLink& link = contents->link;
    if (link.GetKind() != LinkKind::Page) {
        if (!CheckLink(link)) return {};
        return contents;
    }
    if (link.GetUrlPath().empty()) contents->pages = std::make_unique<PageModel>();
    else if (contents->systemFile.empty()) contents->pages = LoadPageFile(link.GetUrlPath());
    else contents->pages = LoadSystemPage(contents->systemFile);
    if (!contents->pages) return {};
    return contents;
}

// As a page that was never saved, so that nothing writes over the file with what is left of it.
void CkyDoc::OpenRepaired(const Contents& contents)
{
    const CString title = GetFileTitle(contents.link.GetUrlPath());
    const CString notice = Format(CString(text::PageRepaired), title, contents.pages->CountLostTabs());
    ShowMessage(GetMainFrame(), notice, MB_ICONEXCLAMATION);
    OpenFromPageModel(*contents.pages);
    SetTitleAndHistory(title);
}

void CkyDoc::Take(Contents contents)
{
    if (CkyView* const view = GetView()) view->LeaveContent(contents.link);
    retiredPages_ = std::exchange(pages_, std::move(contents.pages));
    link_ = std::move(contents.link);
    systemFile_ = std::move(contents.systemFile);
    isHelp_ = contents.isHelp;
    modified_ = ModifiedLevel::None;
    isAnswered_ = false;
    NoteStored();
}

bool CkyDoc::OnNewDocument()
{
    CPageArea single;
    single.SetSingle(kNewPageSide, kNewPageSide);
    NewFromLayout(single);
    return true;
}

void CkyDoc::NewFromLayout(const CPageArea& layout)
{
    PageModel pages;
    pages.pages.emplace_back()->SetFromArea(layout);
    pages.showTab = GetSysParam().hasPageTab;
    OpenFromPageModel(pages);
}

void CkyDoc::OpenFromPageModel(const PageModel& pages)
{
    Contents contents;
    contents.link.SetFromParts(LinkKind::Page, {});
    contents.pages = std::make_unique<PageModel>(pages);
    Take(std::move(contents));
    SetTitle(MakeUntitledTitle());
    pages_->RenamePages({}, GetTitle());
    AddToHistory();
}

void CkyDoc::UpdateView()
{
    const CWaitCursor wait;
    if (CkyView* const view = GetView()) view->OnInitialUpdate();
}

PageData* CkyDoc::GetCurrentPage() const { return pages_ ? pages_->GetCurrentPage() : nullptr; }

std::optional<int> CkyDoc::GetModuleNumber() const
{
    if (link_.GetKind() != LinkKind::Module) return {};
    return ToInt(GetLinkPath());
}

// With the scheme of a company's profile too.
CString CkyDoc::GetWebAddress() const
{
    if (!IsWebLink(link_)) return {};
    const CString query = link_.GetQuery().empty() ? "" : "?" + link_.GetQuery();
    return Format("%s://%s%s", SchemeName(link_.GetKind()), GetLinkPath(), query);
}

bool CkyDoc::IsSystemPage() const { return pages_ && pages_->system; }
bool CkyDoc::IsNewPage() const { return pages_ && GetLinkPath().empty(); }

bool CkyDoc::IsPageEditable() const
{
    const PageData* const page = GetCurrentPage();
    return page && (GetAppSettings().editsSystemPages || page->content.empty());
}

void CkyDoc::SetModifiedLevel(ModifiedLevel level)
{
    if (!GetCurrentPage()) return;
    if (level != ModifiedLevel::None) isAnswered_ = false;
    const bool clears = level == ModifiedLevel::None || (IsSystemPage() && !kyRcIsLoadFromRC());
    const ModifiedLevel former = std::exchange(modified_, clears ? ModifiedLevel::None : std::max(modified_, level));
    if (modified_ != former && GetChildFrame()) GetChildFrame()->OnUpdateFrameTitle();
    if (level == ModifiedLevel::Major && !clears) SendMessage(GetMainHwnd(), WM_PAGECHANGED());
}

void CkyDoc::SetTitleAndHistory(const CString& title)
{
    SetTitle(title);
    UpdateHistory();
}

CString CkyDoc::FindTitle() const
{
    if (IsWebLink(link_)) return text::Loading;
    const auto findInMenus = [this](const CString& link) { return SendMessage(GetMainHwnd(), WM_FINDLINKTITLE(link)); };
    CString link = link_.GetUrl();
    if (link.ends_with('?')) link.pop_back();
    if (CString title = findInMenus(link); !title.empty()) return title;

    if (const std::optional<int> number = GetModuleNumber()) {
        const auto module = std::ranges::find(kModuleTitles, *number, &ModuleTitle::number);
        return module == std::end(kModuleTitles) ? CString() : CString(module->title);
    }
    if (IsNewPage()) return MakeUntitledTitle();
    // With a symbol behind it the page is still the one that the menu offers.
    for (const CString& key : {kNewPageLink + GetLinkPath(), GetLinkPath()}) {
        if (CString title = findInMenus(key); !title.empty()) return title;
    }
    const CString title = GetFileTitle(GetLinkPath());
    return title.empty() ? MakeUntitledTitle() : title;
}

CkyView* CkyDoc::GetView() const { return GetViews().empty() ? nullptr : static_cast<CkyView*>(GetViews().front()); }
CChildViewWnd* CkyDoc::GetContentWindow() const { return GetView() ? GetView()->GetContentWindow() : nullptr; }
CChildFrame* CkyDoc::GetChildFrame() const { return GetView() ? CChildFrame::Of(*GetView()) : nullptr; }

CMDIFrameWnd* CkyDoc::GetMainFrame() const
{
    return GetChildFrame() ? static_cast<CMDIFrameWnd*>(GetChildFrame()->GetParent()) : nullptr;
}

HWND CkyDoc::GetMainHwnd() const { return GetMainFrame() ? GetMainFrame()->GetSafeHwnd() : HWND(); }

void CkyDoc::ShowFailure(TextId message, const CString& name) const
{
    const CString reason = kyGetErrString();
    kyResetErrCode();
    ShowMessage(GetMainFrame(), Format(CString(message), name, reason), MB_ICONEXCLAMATION);
}

CString MakeUntitledTitle()
{
    constexpr int kLast = 9999;
    static int count = 0;
    for (int tries = 1;; ++tries) {
        count = count % kLast + 1;
        const CString title = Format(CString(text::Untitled), count);
        const CString path = Format("%s\\%s.%s", GetUserPageFolder(), title, CString(text::PageExtension));
        if (tries == kLast || !FileExists(path)) return title;
    }
}
