#include "base/Placeholders.h"

#include "KYSProxy/KYSProxy.h"
#include "base/LoginValues.h"
#include "base/UserFolders.h"
#include "base/WebSettings.h"
#include "core/Library.h"
#include "edition/Edition.h"
#include "resources/texts/Program.h"

#include <set>

namespace
{
constexpr const char* kUser = "\\[Kyro.USER]";
constexpr std::string_view kCommon = "\\User"; // the folder of all customers
constexpr const char* kKey = "[Kyro.RvKEY]";
constexpr const char* kPackage = "[Kyro.RCFILE]";

// A key proves a login and must never be stored. A page keeps its link while the key is renewed or the customer logs
// out, so the former ones have to be recognised too.
std::set<CString> expandedKeys;

CString HandOutKey() { return *expandedKeys.insert(GetLoginValue(LoginValue::RealTimeKey)).first; }

CString GetUserPath() { return GetUserFolderName().empty() ? "\\User" : "\\User\\" + GetUserFolderName(); }
CString GetHtmlServer() { return KYSGetRvSInfo().html; }

struct Placeholder {
    const char* name;
    CString (*getValue)();
};
constexpr Placeholder kPublic[] = {
    {"[Kyro.HTMLSERVER]", GetHtmlServer},
    {"[Partner.HTMLSERVER]", [] { return GetWebSetting(WebSetting::PartnerServer); }},
    {"[KY.APPNAME]", [] { return CString(kEdition.application); }},
    {"[KY.KyroAPPID]", [] { return CString(kEdition.id); }},
};
// Who the customer is, and where things lie on his machine.
constexpr Placeholder kPrivate[] = {
    {"[Kyro.INSTALLFOLDER]", GetProgramFolder},
    {"[Kyro.SYSTEMPAGEFOLDER]", [] { return GetProgramFolder() + "\\System\\Page"; }},
    {kKey, HandOutKey},
    {"[KY.USERID]", [] { return GetLoginValue(LoginValue::UserID); }},
    {"[Kyro.KYS]", [] { return GetUserSettings("Settings").GetText("LastServer"); }},
};

CString FillIn(CString text, std::span<const Placeholder> placeholders)
{
    for (const auto& [name, getValue] : placeholders)
        if (Find(text, name) >= 0) text = Replace(text, name, getValue());
    return text;
}

constexpr TextId kSymbols[] = {text::DefaultSymbol1,
                               text::DefaultSymbol2,
                               text::DefaultSymbol3,
                               text::DefaultSymbol4,
                               text::DefaultSymbol5,
                               text::DefaultSymbol6};

// Where a path begins: at the start of a text, or behind the scheme of a link to a page.
int FindPathStart(const CString& text)
{
    constexpr std::string_view kPage = "page://";
    return MakeLower(text).starts_with(kPage) ? static_cast<int>(kPage.size()) : 0;
}

// The user's folders are relative to the program's, so their name may stand first, without a "\" before it.
CString ChangeUserFolder(const CString& text, std::string_view name, CString (*change)(const CString&))
{
    const int start = FindPathStart(text);
    const CString path = Mid(text, start);
    if (!path.starts_with(name)) return change(text);
    return Left(text, start) + Mid(change("\\" + path), 1);
}

CString CollapseUser(const CString& text) { return Replace(text, GetUserPath() + "\\", CString(kUser) + "\\"); }

// A text that has the user's folder already stays as it is, and so do temporary files.
CString ExpandUser(const CString& text)
{
    const CString path = GetUserPath();
    const CString folders = text + "\\"; // only a whole name counts: "Users" is another folder
    if (Find(text, ".tmp") >= 0) return text;
    if (Find(text, kUser) >= 0) return Replace(text, kUser, path);
    if (Find(folders, path + "\\") >= 0) return text;
    const int common = ReverseFind(folders, CString(kCommon) + "\\");
    return common < 0 ? text : Left(text, common) + path + Mid(text, common + static_cast<int>(kCommon.size()));
}

CString ExpandSymbol(const CString& text, const CString& symbol)
{
    const CString code = Left(symbol, Find(symbol + "|", "|"));
    const int exchange = ReverseFind(code, ".");
    const CString expanded = Replace(text, "[Kyro.SYMBOL]", symbol);
    return exchange < 0 ? expanded : Replace(expanded, "[Kyro.SYMBOLUNEXCH]", Left(code, exchange));
}

// Only the first one that the text has.
CString ExpandDefaultSymbol(const CString& text)
{
    for (int place = 0; place < std::ssize(kSymbols); ++place) {
        const CString name = Format("[Kyro.DEFSYMBOL%d]", place);
        const std::vector<CString> symbols = Split(CString(kSymbols[place]), ",");
        if (Find(text, name) >= 0 && !symbols.empty() && !symbols[0].empty()) return Replace(text, name, symbols[0]);
    }
    return text;
}

// By whatever name it is loaded: "http-F10://...", "ohttp/help://...".
bool IsWebLink(const CString& text) { return Find(MakeLower(Left(text, Find(text, "://"))), "http") >= 0; }

// Links to the outside carry remarks of the menu behind a "|".
CString CutRemark(const CString& link)
{
    const CString scheme = MakeLower(Left(link, Find(link, "://")));
    return scheme == "ohttp" || scheme == "ohttps" ? Left(link, Find(link + "|", "|")) : link;
}
} // namespace

CString ExpandPlaceholders(const CString& text, const CString& symbol)
{
    CString expanded = FillIn(text, kPublic);
    if (!symbol.empty()) expanded = ExpandSymbol(expanded, symbol);
    expanded = ExpandDefaultSymbol(CutRemark(expanded));
    if (IsWebLink(expanded) && !IsTrustedAddress(expanded)) return expanded;
    return FillIn(ChangeUserFolder(expanded, "[Kyro.USER]", ExpandUser), kPrivate);
}

CString CollapsePlaceholders(const CString& text)
{
    CString collapsed = text;
    const auto collapse = [&collapsed](const CString& value, const CString& name) {
        if (!value.empty()) collapsed = Replace(collapsed, value, name);
    };
    for (const CString& key : expandedKeys)
        collapse(key, kKey);
    collapse(GetHtmlServer(), "[Kyro.HTMLSERVER]");
    collapse(GetProgramFolder(), "[Kyro.INSTALLFOLDER]");
    return ChangeUserFolder(collapsed, "User\\", CollapseUser);
}

CString GetRcFileName(const CString& text)
{
    return text.starts_with(kPackage) ? Replace(text, CString(kPackage) + "\\", "") : CString();
}
