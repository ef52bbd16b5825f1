#include "frame/StartPages.h"

#include "base/Placeholders.h"
#include "base/SysParam.h"
#include "core/File.h"
#include "frame/FrameMgr.h"
#include "frame/LinkOpener.h"
#include "frame/MainFrame.h"
#include "frame/MainStatusBar.h"
#include "kyCommon/ErrorState.h"
#include "pages/Doc.h"
#include "pages/DocumentMessages.h"
#include "resources/Texts.h"

namespace
{
constexpr const char* kLastLink = "LastUrl%d";
constexpr const char* kLastTitle = "LastUrlTitle%d";
constexpr const char* kLastWorkspace = "LastWS";

// Nobody asked for these pages, so they are none of the recent ones.
constexpr OpenOptions kOpenUnasked{.failure = OpenOptions::Failure::Untold, .addsToRecent = false};

// "title@link"
TitledLink ReadOwnStartPage(const CString& text)
{
    const std::size_t mark = text.rfind('@', text.find("://"));
    if (mark == CString::npos) return {.link = text};
    return {.title = text.substr(0, mark), .link = text.substr(mark + 1)};
}

bool NamesMissingFile(const CString& text)
{
    const CString expanded = ExpandPlaceholders(text);
    CPageLink link;
    const CString path = link.Parse(expanded) ? link.GetUrlPath() : expanded;
    return MakeLower(path).ends_with("." + CString(text::PageExtension)) && !FileExists(path);
}
} // namespace

TitledLink GetDefaultStartPage(const CMenuConfig& config, int slot)
{
    const std::optional<CModuleMap> pages = config.GetModule(moduleid::StartPages);
    const CModuleNode* const page = pages ? pages->GetItemOrFirst(slot) : nullptr;
    return page ? TitledLink{page->name, page->link} : TitledLink();
}

CStartPages::CStartPages(CMainFrame& frame) : frame_(frame) { On(WM_OPENSTARTPAGE, &CStartPages::OnOpenStartPage); }

TitledLink CStartPages::ReadLastPage(int slot) const
{
    const CSettingsKey& settings = frame_.GetRegConfig();
    return {settings.GetText(Format(kLastTitle, slot)), settings.GetText(Format(kLastLink, slot))};
}

void CStartPages::RestoreLastPages()
{
    const bool restores = GetSysParam().restoresPages;
    for (int slot = 0; slot < kWorkspaceCount; ++slot) {
        const TitledLink last = ReadLastPage(slot);
        waiting_[slot] = restores && !NamesMissingFile(last.link) ? last : TitledLink();
    }
    if (restores) frame_.GetWorkspaces().ActivateChildFrame(frame_.GetRegConfig().GetInt(kLastWorkspace));
    UpdateWorkspaceTabTitles();
    OpenWorkspaceHome();
}

void CStartPages::SaveLastPages() const
{
    CSettingsKey settings = frame_.GetRegConfig();
    for (int slot = 0; slot < kWorkspaceCount; ++slot) {
        const TitledLink page = GetPageToRemember(slot);
        settings.Set(Format(kLastLink, slot), page.link);
        settings.Set(Format(kLastTitle, slot), page.title);
    }
    settings.Set(kLastWorkspace, frame_.GetActiveChildIndex());
}

// The usual start page is not remembered, so that a new configuration can bring another one.
TitledLink CStartPages::GetPageToRemember(int slot) const
{
    const CkyDoc* const document = frame_.GetWorkspaces().GetDocument(slot);
    if (!document || document->IsNewPage()) return {};
    if (document->IsStartModule()) return waiting_[slot].link.empty() ? TitledLink() : waiting_[slot];
    const TitledLink usual = GetDefaultStartPage(frame_.GetFrameManager().GetMenuConfig(), slot);
    const bool startsUsually = GetSysParam().startPages[slot] != StartPage::Own;
    if (startsUsually && document->GetLink().EqualsText(ExpandPlaceholders(usual.link))) return {};
    return {document->GetTitle(), CollapsePlaceholders(document->GetLink().GetUrl())};
}

TitledLink CStartPages::GetWorkspaceStartLink(int slot) const
{
    TitledLink chosen;
    switch (GetSysParam().startPages[slot]) {
    case StartPage::Usual: break;
    case StartPage::Last: chosen = ReadLastPage(slot); break;
    case StartPage::Own: chosen = ReadOwnStartPage(GetSysParam().startLinks[slot]); break;
    }
    if (!chosen.link.empty() && !NamesMissingFile(chosen.link)) return chosen;
    return GetDefaultStartPage(frame_.GetFrameManager().GetMenuConfig(), slot);
}

void CStartPages::UpdateWorkspaceTabTitles()
{
    for (int slot = 0; slot < kWorkspaceCount; ++slot) {
        const CkyDoc* const document = frame_.GetWorkspaces().GetDocument(slot);
        if (!document || !document->IsStartModule()) continue;
        const TitledLink page = waiting_[slot].link.empty() ? GetWorkspaceStartLink(slot) : waiting_[slot];
        frame_.GetStatusBar().SetPageTabCaption(slot, page.title);
    }
}

void CStartPages::OpenWorkspaceHome()
{
    const CkyDoc* const document = frame_.GetActiveChildDocument();
    if (!document || !document->IsStartModule()) return;
    const int slot = frame_.GetActiveChildIndex();
    const CString last = ExpandPlaceholders(std::exchange(waiting_[slot], {}).link);
    if (last.empty() || !frame_.GetLinks().OpenDocumentLink(last, kOpenUnasked)) OpenStartPage(slot);
    kyResetErrCode(); // the log has it
}

// One of his own that is damaged must not leave him with an empty window.
bool CStartPages::OpenStartPage(int slot)
{
    const auto open = [this](const CString& link) {
        return !link.empty() && frame_.GetLinks().OpenDocumentLink(ExpandPlaceholders(link), kOpenUnasked);
    };
    const CString chosen = GetWorkspaceStartLink(slot).link;
    const CString usual = GetDefaultStartPage(frame_.GetFrameManager().GetMenuConfig(), slot).link;
    return open(chosen) || (usual != chosen && open(usual));
}

void CStartPages::OnOpenStartPage(int slot)
{
    if (!frame_.GetWorkspaces().ActivateChildFrame(slot)) return;
    const TitledLink page = GetWorkspaceStartLink(slot);
    if (page.link.empty()) frame_.OpenLink(kNewPageLink);
    else if (!OpenStartPage(slot)) frame_.GetLinks().ShowOpenError(text::OpenLinkFailed, page.title);
}

std::optional<TitledLink> CStartPages::GetActivePageLinkAndTitle() const
{
    const CkyDoc* const document = frame_.GetActiveChildDocument();
    if (!document || document->IsNewPage() || document->IsStartModule()) {
        kySetErrCode(text::SavePageFirst);
        return std::nullopt;
    }
    if (!document->GetWebAddress().empty()) {
        kySetErrCode(text::WebPageNoHome);
        return std::nullopt;
    }
    return TitledLink{document->GetTitle(), CollapsePlaceholders(document->GetLink().GetUrl())};
}
