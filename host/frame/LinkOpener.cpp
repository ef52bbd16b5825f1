/*
 * Finds out from the text of a key what it stands for, and opens it. OpenLink tries a command
 * first, then another program with a page of its own, then the customer's browser, and last a
 * document in the active workspace; the first that takes the key ends the search. The posting
 * methods go through the main window's message queue and come back here to OpenLink or
 * OpenDocumentLink. Why a document failed is kept in the shared error state, which is cleared
 * before the attempt and read after it.
 */
#include "frame/LinkOpener.h"

#include "KYLog/KYLog.h"
#include "base/Placeholders.h"
#include "frame/GuestMessages.h"
#include "frame/MainFrame.h"
#include "frame/Workspaces.h"
#include "kyCommon/ErrorState.h"
#include "kyTrade/DealMgr.h"
#include "menus/RecentPageList.h"
#include "model/PageNumbers.h"
#include "pages/ChildViewWnd.h"
#include "pages/Doc.h"
#include "pages/DocumentMessages.h"
#include "pages/LinkQuery.h"
#include "pages/PageFiles.h"
#include "program/Browser.h"
#include "program/FrameMgr.h"
#include "resources/commands/Symbols.h"
#include "resources/texts/Frame.h"
#include "resources/texts/Pages.h"
#include "services/KywMgr.h"
#include "services/TradeSvcConfig.h"
#include "ui/MessageBox.h"

namespace
{
constexpr Message<void(CString key, OpenOptions options)> WM_OPENLINK{0x5F4};
constexpr Message<void(CString address)> WM_OPENWEBLINK{0x5F5};

// "...[html]?90120" is an address of the trading service; empty where it has none.
CString GetBrokerageAddress(const CString& key)
{
    constexpr int kText = 2;
    // Without a "?" find gives npos, and npos + 1 is 0, so the whole key is taken as the number.
    const CString number = key.substr(key.find('?') + 1);
    const CTradeSvcConfig* const config =
        DealMgr() ? GetServices()->GetMgrLm().GetTradeSvcConfig(DealMgr()->GetActServiceTSID()) : nullptr;
    CPageLink link;
    // The order matters: config is null while there is no DealMgr, and it is used only after that
    // test. For "90120" the service is asked for setting 90120, and its answer must parse as a
    // link.
    if (!number.starts_with("90") || !config || !link.Parse(config->FormatViewSetting(ToInt(number), kText))) return {};
    // Plain Http and Https count here too, while GetOutsideAddress otherwise sends only OHttp and
    // OHttps to the browser.
    constexpr LinkKind kWeb[] = {LinkKind::Http, LinkKind::Https, LinkKind::OHttp, LinkKind::OHttps};
    return std::ranges::count(kWeb, link.GetKind()) > 0
               ? BuildLinkUrl(link.GetKind(), link.GetUrlPath(), link.GetQuery())
               : CString();
}

// Empty for every other link. Which of its windows shows the page is the browser's own business.
CString GetOutsideAddress(const CString& key)
{
    // The mark decides alone: a brokerage key without an address gives an empty text and is not
    // tried as an ordinary link.
    if (Find(key, kBrokerageMark) >= 0) return GetBrokerageAddress(key);
    CPageLink link;
    if (!link.Parse(key) || (link.GetKind() != LinkKind::OHttp && link.GetKind() != LinkKind::OHttps)) return {};
    return BuildLinkUrl(link.GetKind(), link.GetUrlPath(), link.GetQuery());
}

// A path may stand in quotes, with more behind them.
CString ResolveDocumentPath(CString key)
{
    // "C:\a b.x" /n in quotes becomes C:\a b.x, cut at the last quote that is left. A path without
    // quotes stays whole, as rfind then gives npos.
    if (key.starts_with('"')) key.erase(0, 1);
    return key.substr(0, key.rfind('"'));
}

// Pages and profiles take a context, and of the modules just the two named here. A key that does
// not parse takes none.
bool TakesPageContext(const CString& key)
{
    constexpr int kCompanyModule = 7;
    constexpr int kTextPagesModule = 16;
    CPageLink link;
    if (!link.Parse(key)) return false;
    if (link.GetKind() != LinkKind::Module)
        return link.GetKind() == LinkKind::Page || link.GetKind() == LinkKind::Profile;
    const int module = ToInt(link.GetUrlPath());
    return module == kCompanyModule || module == kTextPagesModule;
}
} // namespace

CLinkOpener::CLinkOpener(CMainFrame& frame) : frame_(frame)
{
    // The messages are posted to the frame's window, not to this object; they arrive here because
    // the frame hands messages on to its parts.
    On(WM_OPENLINK, &CLinkOpener::OnPostedLink);
    On(WM_OPENWEBLINK, &CLinkOpener::OnPostedWebLink);
    On(WM_FINDLINKTITLE, &CLinkOpener::FindLinkTitle);
}

// Asks in nearly the same order as OpenLink but opens nothing, so the two must be changed
// together.
bool CLinkOpener::CanOpenLink(const CString& key) const
{
    if (const std::optional<CommandId> command = LookupCommandLink(key))
        return frame_.GetCommandFace(*command).isHandled;
    // Without this line a brokerage key that has no address now would go on to the test for
    // documents below.
    if (Find(key, kBrokerageMark) >= 0) return !GetOutsideAddress(key).empty();
    CPageLink link;
    return !GetOutsideAddress(key).empty() || (link.Parse(key) && CkyDoc::CanShowLink(link));
}

// False does not always mean failure: a link that went to the browser also gives false, since no
// page is shown here.
bool CLinkOpener::OpenLink(const CString& key, OpenOptions options)
{
    if (const std::optional<CommandId> command = LookupCommandLink(key)) {
        PostMessage(frame_.GetSafeHwnd(), WM_COMMAND(*command));
        return true;
    }
    // Sent and not posted, because the answer decides whether the key is still to be opened here.
    const CString elsewhere = GetPageNumbers().GetCompanionKey(key);
    if (!elsewhere.empty() && SendMessage(frame_.GetSafeHwnd(), WM_OPENELSEWHERE(elsewhere))) return true;
    return !OpenExternalLink(key) && OpenDocumentLink(key, options);
}

void CLinkOpener::PostLink(const CString& key, OpenOptions options)
{
    // An empty key would otherwise come to OpenDocumentLink, fail there and perhaps bring up an
    // error message.
    if (!key.empty()) PostMessage(frame_.GetSafeHwnd(), WM_OPENLINK(key, options));
}

// Two things keep the text from doing more: other kinds of links are dropped here, and
// OnPostedWebLink goes straight to OpenDocumentLink, so the text is never looked up as a command.
void CLinkOpener::PostWebLink(const CString& address)
{
    CPageLink link;
    if (link.Parse(address) && (link.GetKind() == LinkKind::Http || link.GetKind() == LinkKind::Https))
        PostMessage(frame_.GetSafeHwnd(), WM_OPENWEBLINK(address));
}

void CLinkOpener::OpenTypedLink(int type, const CString& argument)
{
    constexpr int kTrendOfList = 31;
    constexpr int kAnalysisOfList = 32;
    // A lambda, so that the table is read only for the types that come from it.
    const auto getConfigured = [&] {
        return ExpandPlaceholders(frame_.GetFrameManager().GetMenuConfig().GetMenuUrlByType(type), argument);
    };
    switch (type) {
    case linktype::Key: return PostLink(ExpandPlaceholders(argument));
    case linktype::PlainKey: return PostLink(argument);
    case linktype::MyTrendPage:
    case linktype::MyAnalysisPage:
        // The command is posted with nothing but its id, so the argument is put beforehand where
        // the commands of a symbol's menu look for it.
        frame_.SetMenuSymbol(argument);
        PostMessage(frame_.GetSafeHwnd(),
                    WM_COMMAND(type == linktype::MyTrendPage ? cmd::OpenMyTrendPage : cmd::OpenMyAnalysisPage));
        return;
    case kTrendOfList:
    // Without a list the key stays empty and PostLink drops it, instead of opening a page about
    // nothing.
    case kAnalysisOfList: return PostLink(argument.empty() ? CString() : getConfigured(), kOpenQuietly);
    default: return PostLink(getConfigured());
    }
}

bool CLinkOpener::OpenExternalLink(const CString& key) const
{
    const CString address = GetOutsideAddress(key);
    if (address.empty()) return false;
    OpenUrlInBrowser(address);
    return true;
}

CkyDoc* CLinkOpener::OpenDocumentLink(const CString& key, OpenOptions options)
{
    // Otherwise the log and the message below could give the reason of an earlier failure.
    kyResetErrCode();
    if (CkyDoc* const document = OpenPageDocument(key, options)) return document;
    // The query may hold the key for market data.
    const CString name = key.substr(0, key.find('?'));
    MainLog.Warn("\"%s\" did not open: %s", name, kyGetErrString());
    // The whole key is removed, query included, not the shortened name.
    frame_.GetRecentPages().RemoveKey(key);
    if (options.failure == OpenOptions::Failure::ToldAsFile) ShowOpenError(text::OpenFailed, name);
    if (options.failure == OpenOptions::Failure::ToldAsLink) ShowOpenError(text::OpenLinkFailed, name);
    return nullptr;
}

CkyDoc* CLinkOpener::OpenPageDocument(const CString& key, OpenOptions options)
{
    if (key.empty()) return nullptr;
    // An address is used as it is. Anything else is taken as the path of a file, in which the link
    // is stored; a file that yields none ends the attempt.
    const std::optional<CString> link = IsUrlText(key) ? key : GetDocOriUrlFromFile(ResolveDocumentPath(key));
    if (!link) return nullptr;
    using enum CPageDocTemplate::Recent;
    return frame_.GetWorkspaces().GetTemplate().OpenInChild(*link, kActiveSlot, options.addsToRecent ? Add : Skip);
}

void CLinkOpener::ShowOpenError(TextId message, const CString& key) const
{
    // The reason must be copied out before the reset clears it.
    const CString reason = kyGetErrString();
    kyResetErrCode();
    ShowMessage(&frame_, Format(CString(message), key, reason), MB_ICONEXCLAMATION);
}

CString CLinkOpener::AppendPageContext(const CString& key) const
{
    const CString symbol = frame_.GetSymbolInput().GetSymbol();
    if (symbol.empty() || !TakesPageContext(key)) return key;
    const CChildViewWnd* const content = frame_.GetWorkspaces().GetActiveContent();
    // The list goes along only if the page shows the symbol in the box. With A in the box and B on
    // the page, the link gets A and no list.
    const bool isOfPage = content && content->GetSymbolText() == symbol;
    return AddPageContext(key, symbol, isOfPage ? content->GetSymbolListText() : CString());
}

CString CLinkOpener::FindLinkTitle(const CString& link)
{
    return frame_.GetFrameManager().GetMenuConfig().GetLinkTitle(link).value_or(CString());
}
