// Whatever a page window can show has a link: "page://[Kyro.RCFILE]\HOME", "module://23?1", "https://...".
#pragma once

#include "core/Text.h"

enum class LinkKind {
    None,
    Page,   // a page that comes with the program, a stored one or a file
    Http,   // in the page window
    Module, // a window of the program; the path is its number
    OHttp,  // a web address outside the page window
    OHttps,
    Profile, // of a company
    Http2,
    Https,
};

const char* SchemeName(LinkKind kind);
LinkKind LookupScheme(const CString& scheme); // in any letter case
bool IsUrlText(const CString& text);          // has "://" behind at least one character
// What opens outside the page window gets its plain scheme back. Empty for no link, and for a company's profile.
CString BuildLinkUrl(LinkKind kind, const CString& path, const CString& query = {});

class CPageLink
{
public:
    // False, and nothing changes, when the text is no link.
    bool Parse(const CString& text);
    // Only what the page window itself shows.
    bool SetFromParts(LinkKind kind, const CString& path, const CString& query = {});
    void Reset() { *this = {}; }

    LinkKind GetKind() const { return kind_; }
    const CString& GetUrl() const { return url_; }
    const CString& GetQualifier() const { return qualifier_; } // "help" of "ohttp/help://..."
    const CString& GetUrlPath() const { return path_; }
    const CString& GetQuery() const { return query_; } // behind the first "?"

    // How the window looked that showed it, in that window's own words.
    const CString& GetViewState() const { return viewState_; }
    void SetViewState(const CString& state) { viewState_ = state; }

private:
    LinkKind kind_ = LinkKind::None;
    CString url_;
    CString qualifier_;
    CString path_;
    CString query_;
    CString viewState_;
};
