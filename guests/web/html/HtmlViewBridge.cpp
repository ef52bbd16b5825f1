// What the script of a page asks of the program, but for the market's data.
#include "KYLog/KYLog.h"
#include "base/LoginValues.h"
#include "base/Placeholders.h"
#include "edition/Language.h"
#include "frame/AutoPlay.h"
#include "frame/LinkOpener.h"
#include "frame/LinkTexts.h"
#include "frame/MainFrame.h"
#include "kyFindSymbol/FindSymbol.h"
#include "kyUtil/DialogGuard.h"
#include "menus/SymbolMenu.h"
#include "model/PageLink.h"
#include "program/Browser.h"
#include "program/FrameMgr.h"
#include "resources/texts/Program.h"
#include "symbols/StockMgr.h"
#include "symbols/SymbolResolution.h"
#include "web/html/DownloadInstallDlg.h"
#include "web/html/HtmlViewWnd.h"

namespace
{
constexpr int kTrendLink = 0, kParameterLink = 3, kWarrantsLink = 95; // among the configuration's links
constexpr const char* kNoMenu = "-1";

// What pages leave for later ones in the same workspace.
class CFrameValues : public CFramePart
{
public:
    explicit CFrameValues(CMainFrame&) {}

    // The key joins the active child's index, the kind and the name: child 2, kind 's', name "0"
    // gives "2_s_0". The kind keeps numbered and named values apart even where the names are
    // alike. A key that was not set yet is entered with an empty text, so reading before writing
    // gives an empty text.
    static CString& Of(CMainFrame& frame, char kind, const CString& name)
    {
        return frame.FindPart<CFrameValues>()->values_[Format("%d_%c_%s", frame.GetActiveChildIndex(), kind, name)];
    }
    void EndSession() override { values_.clear(); }

private:
    std::map<CString, CString> values_;
};
const FramePart<CFrameValues> record;

// The rules work in their order, each on the result of the one before: "A$B,B$C" turns "A" into
// "B" and then into "C".
CString ApplyFilter(CString text, const CString& filter)
{
    for (const CString& rule : Split(filter, ",")) {
        // The appended "$" makes the search succeed for a rule without one, whose whole text is
        // then the token. A mark at 0 means an empty token, for which there is nothing to replace.
        const int mark = Find(rule + "$", "$");
        if (mark > 0) text = Replace(text, Left(rule, mark), Mid(rule, mark + 1));
    }
    return text;
}
} // namespace

bool IsSymbolAuthorized(const CString& symbol)
{
    int isAuthorized = 0;
    // The call reports its own success apart from the right itself, so a symbol that cannot be
    // looked up counts as not authorized.
    return GetStockMgr()->IsSymbolExchAuthorized(symbol, isAuthorized) && isAuthorized != 0;
}

// The parameter matters for SYMBOLAUTH alone. A key that is not handled here is looked up among
// the user's values.
CString GetProgramValue(const CString& key, const CString& parameter)
{
    if (key == "APPVERSION" || key == "DDESERVERNAME") return GetAppValue(key);
    if (key == "SYMBOLAUTH") return IsSymbolAuthorized(parameter) ? "1" : "0";
    if (key == "DATASET") return text::DefaultDataSet;
    return GetUserInfoValue(key);
}

// --- The page about itself

void CHtmlViewWnd::SetPageContext(Text area, Text symbol, Text mode)
{
    context_.area = area;
    context_.symbol = symbol;
    context_.mode = mode;
    // The neighbours belong to the symbol shown before. A page must therefore call
    // SetCommandSymbols after this method, or its neighbours are lost.
    SetCommandSymbols({}, {});
}

// An empty text disables the command for that direction, as the conditions set in the constructor
// test these two fields.
void CHtmlViewWnd::SetCommandSymbols(Text previous, Text next)
{
    context_.previousSymbol = previous;
    context_.nextSymbol = next;
}

// Each pair is "path;exchange": "a.html;TW" makes OpenSymbol use a.html for symbols of TW. A call
// replaces the whole map; a pair without a second part is skipped, and of two pairs for one
// exchange the later wins.
void CHtmlViewWnd::SetSymbolUrlMap(Text pairs)
{
    context_.paths.clear();
    for (const CString& pair : Split(pairs, ","))
        if (const std::vector<CString> parts = Split(pair, ";"); parts.size() >= 2) context_.paths[parts[1]] = parts[0];
}

int CHtmlViewWnd::SetPageOption(Text kind, Text value)
{
    // Kind 0 with value 1 is the one combination that has an effect. No other value takes it back;
    // the flag falls when the context is reset for another page.
    if (ToInt(kind) == 0 && ToInt(value) == 1) context_.followsStyle = true;
    return ToInt(value);
}

void CHtmlViewWnd::OnWriteLog(Text text)
{
    const std::pair<const char*, CString> lines[] = {
        {"FullID", GetUserInfoValue("USERIDFULL")},
        {"Url", address_.substr(0, address_.find('?'))},
        {"Title", context_.title},
        {"Area", context_.area},
        {"SymbolID", context_.symbol},
        {"Mode", context_.mode},
        {"Log", text},
    };
    for (const auto& [name, value] : lines)
        MainLog.Error("CHtmlViewWnd::OnWriteLog() : %s : %s", name, value);
}

// --- Values

CString CHtmlViewWnd::GetValue(Text key, Text parameter)
{
    // A page that does not follow the style gets an empty text here, while SLVTYPE below is
    // answered regardless of that.
    if (key == "CSSTYPE") return context_.followsStyle || IsAlwaysStyled() ? GetCssType() : CString();
    if (key == "SLVTYPE") return GetCssType();
    return GetProgramValue(key, parameter);
}

CString CHtmlViewWnd::GetClientSize()
{
    const CSize size = GetHtmlCtrl().GetClientRect().Size();
    return IsInActiveChild() ? Format("%dX%d", size.cx, size.cy) : CString();
}

void CHtmlViewWnd::SetFrameValues(Text first, Text second, Text third)
{
    int index = 0;
    // The three values get the names "0", "1" and "2", by which GetFrameValue finds them again:
    // index 1 reads the second.
    for (const CString& value : {first, second, third})
        CFrameValues::Of(GetFrame(), 's', std::to_string(index++)) = value;
}

// An index beyond 0 to 2 gives an empty text, since SetFrameValues alone writes this kind. Values
// are found again while the same child is active as when they were written.
CString CHtmlViewWnd::GetFrameValue(int index) { return CFrameValues::Of(GetFrame(), 's', std::to_string(index)); }
void CHtmlViewWnd::SetFrameNamedValue(Text name, Text value) { CFrameValues::Of(GetFrame(), 'n', name) = value; }
CString CHtmlViewWnd::GetFrameNamedValue(Text name) { return CFrameValues::Of(GetFrame(), 'n', name); }

// The path splits at its first and last backslash: HKEY_CURRENT_USER\Software\Sub\Name asks for
// the value Name in the key Software\Sub. Any root but the two named gives false.
bool CHtmlViewWnd::RegValueExists(Text path)
{
    const int first = Find(path, "\\"), last = ReverseFind(path, "\\");
    const CString root = Left(path, first);
    if (root != "HKEY_LOCAL_MACHINE" && root != "HKEY_CURRENT_USER") return false;
    const CSettingsKey key(root == "HKEY_CURRENT_USER" ? SettingsRoot::User : SettingsRoot::Machine,
                           Mid(path, first + 1, last - first - 1));
    return key.Find(Mid(path, last + 1)).has_value();
}

// --- Symbols and lists

CString CHtmlViewWnd::FindSymbolQuery(Text)
{
    CString symbol;
    // The guard lives until the end of the if statement and so spans the query. If it refuses, the
    // symbol stays empty.
    if (CSingleDBChecker guard; guard.Check(this)) DoQuery(this, symbol);
    return symbol;
}

void CHtmlViewWnd::AddSymbolsToGroup(Text symbols)
{
    CSingleDBChecker guard;
    // The guard is declared outside the condition so that it holds while the dialog is open. With
    // no symbols it is not even asked.
    if (!symbols.empty() && guard.Check(this)) GetStockMgr()->GetSymbolListMgr()->DoSymbolAddUI(this, symbols, {});
}

// The page's script hands all keys over, also those of its fields.
void CHtmlViewWnd::StartSymbolInput(Text text)
{
    if (GetHtmlCtrl().TakesText()) return;
    GetFrame().GetAutoPlay().StopAutoPlay();
    GetFrame().GetSymbolInput().StartSymbolInputText(text);
}

void CHtmlViewWnd::ShowSymbolMenu(Text symbol)
{
    // The position is taken while the script calls; by the time the message is handled the mouse
    // may have moved on.
    PostMessage(GetSafeHwnd(), WM_TRACKSYMBOLMENU(symbol, GetCursorPos()));
}

void CHtmlViewWnd::TrackSymbolMenu(CString symbol, CPoint onScreen)
{
    const CStaticKey key(symbol);
    // Leaving here keeps the frame's menu symbol as it was, for an unknown symbol gets no menu.
    if (!key.IsKnown()) return;
    CMainFrame& frame = GetFrame();
    frame.SetMenuSymbol(symbol);
    const CMenu menu = frame.GetSymbolMenu().CreateSymbolMenuForStock(key);
    if (!menu.IsEmpty()) menu.TrackPopupMenu(onScreen, frame);
}

CString CHtmlViewWnd::GetSymbolTitle(Text symbol)
{
    if (Find(symbol, ".") < 0) return {};
    const CString name = GetSymbolName(symbol);
    // A symbol without a name is its own title. Otherwise the first part of the split symbol
    // stands before the name, with a space between.
    return name.empty() ? symbol : GetStockMgr()->GetSymbolTableMgr()->GetSymbolAndExchID(symbol).first + " " + name;
}

namespace
{
// "name:symbol,symbol;name:symbol"
CString WriteLists(int kind)
{
    const CKYSymbolListMgr& manager = *GetStockMgr()->GetSymbolListMgr();
    std::vector<CString> lists;
    for (int index = 0; index < manager.GetKYSymbolListCount(kind); ++index) {
        KYSymbolListInfo list;
        CString symbols;
        // A list is left out as a whole when either its description or its symbols cannot be had,
        // so no entry is half filled.
        if (manager.GetKYSymbolListInfo(index, list, kind) && manager.GetSymbolListIDs(kind, list.id, symbols))
            lists.push_back(list.name + ":" + symbols);
    }
    return Join(lists, ";");
}
} // namespace

CString CHtmlViewWnd::GetSymbolLists() { return WriteLists(kListUser); }
CString CHtmlViewWnd::GetAccountHoldings(Text account)
{
    // Holdings are given for an empty account, meaning no particular one; a named account gets an
    // empty text.
    return account.empty() ? WriteLists(kListHoldings) : CString();
}

// --- Links

void CHtmlViewWnd::OpenLinkByFlag(Text symbol, Text flag)
{
    // The first character decides, so "1" and "10" both open the trend link, and an empty flag the
    // other page.
    GetFrame().GetLinks().OpenTypedLink(flag.starts_with('1') ? kTrendLink : linktype::MyTrendPage, symbol);
}

void CHtmlViewWnd::OpenTypedLink0(Text symbol) { GetFrame().GetLinks().OpenTypedLink(kTrendLink, symbol); }
void CHtmlViewWnd::OpenTypedLink52(Text symbol)
{
    GetFrame().GetLinks().OpenTypedLink(linktype::MyAnalysisPage, symbol);
}

void CHtmlViewWnd::OpenTypedLink62(Text address)
{
    // Placeholders for a symbol take the one the page has told in its context.
    GetFrame().GetLinks().PostLink(ExpandPlaceholders(address, GetSymbolText()));
}

void CHtmlViewWnd::OpenMenuUrl(Text parameter)
{
    GetFrame().GetLinks().PostLink(ExpandPlaceholders(FillLink(GetMenuUrl(kParameterLink), {parameter})));
}

bool CHtmlViewWnd::OpenInBrowser(Text address)
{
    OpenUrlInBrowser(address);
    return true;
}

bool CHtmlViewWnd::DownloadFile(Text, Text address)
{
    const CString expanded = ExpandPlaceholders(address);
    const CString file = GetDownloadPath(expanded);
    // Without a path for the file no dialog is opened. After that the answer is true just when the
    // dialog ends with Ok.
    if (file.empty()) return false;
    CDownloadInstallDlg dialog(&GetFrame(), expanded, file);
    return GetFrameMgr()->DoModalDialog(dialog) == DialogResult::Ok;
}

// --- The menu

void CHtmlViewWnd::SelectMenu(Text group, Text menu)
{
    if (group == kNoMenu || menu == kNoMenu) {
        // The id then differs from that of a real menu, so choosing the former one again does not
        // pass for unchanged below.
        menu_.id = kNoMenu;
        return;
    }
    // A filter that already names the page's symbol shows that the present menu serves it, and the
    // menu stays though group and id differ. An empty symbol is ruled out first, since an empty
    // text is found in any filter.
    const bool isForSymbol = !context_.symbol.empty() && Find(menu_.filter, context_.symbol) >= 0;
    if ((group == menu_.group && menu == menu_.id) || isForSymbol) return;
    // The assignment also empties both texts and the filter, which belong to the former menu. It
    // must come before the request, which sends the new id.
    menu_ = {.group = group, .id = menu};
    AskForMenu();
}

void CHtmlViewWnd::SetMenuText1(Text text)
{
    menu_.firstLevel = text;
    PostMessage(GetFrame().GetSafeHwnd(), WM_PAGEMENUCHANGED());
}

void CHtmlViewWnd::SetMenuText2(Text text)
{
    menu_.secondLevel = text;
    PostMessage(GetFrame().GetSafeHwnd(), WM_PAGEMENUCHANGED());
}

// After a login this is sent even if no menu is chosen; the script then gets "-1" as the id.
void CHtmlViewWnd::AskForMenu() { FireScriptEvent("OnGetHtmlMenuData", {menu_.id, GetAppRegionCode()}); }

void CHtmlViewWnd::ExecMenuCommand(const CString& command)
{
    CLinkOpener& links = GetFrame().GetLinks();
    if (CompareNoCase(command, "ExecTick") == 0) return ShowInOwnPage(linktype::MyTrendPage);
    if (CompareNoCase(command, "ExecK") == 0) return ShowInOwnPage(linktype::MyAnalysisPage);
    if (CompareNoCase(command, "ExecWarrant") == 0) return links.OpenTypedLink(kWarrantsLink, context_.symbol);
    if (command.empty() || menu_.filter.empty()) return;
    // With the filter "SYM$2330.TW" the command "/p?id=SYM" becomes "/p?id=2330.TW". The three
    // fixed commands above use the page's symbol directly and need no filter.
    const CString filtered = ApplyFilter(command, menu_.filter);
    CPageLink link;
    // The kind is judged by the command as the page gave it, but the filtered text is opened.
    // Links of this kind go to the link opener; the others are taken as paths on the server and
    // open in this window, with an entry in the history.
    if (link.Parse(command) && link.GetKind() == LinkKind::OHttp) links.PostLink(ExpandPlaceholders(filtered));
    else GoTo("https://[Kyro.HTMLSERVER]" + filtered);
}
