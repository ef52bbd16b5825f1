/*
 * Takes links apart into scheme, qualifier, path and query, and puts them together again. Parse
 * and SetFromParts both check first and assign afterwards, so a refused link leaves the former one
 * whole. Neither touches the view state.
 */
#include "model/PageLink.h"

namespace
{
// In the order of LinkKind.
constexpr std::array kSchemes = {"", "page", "http", "module", "ohttp", "ohttps", "http-F10", "http2", "https"};

constexpr std::string_view kMark = "://";

// The text before and behind the first mark; all of it when there is none.
std::pair<CString, CString> Cut(const CString& text, std::string_view mark)
{
    const std::size_t place = text.find(mark);
    if (place == CString::npos) return {text, {}};
    return {text.substr(0, place), text.substr(place + mark.size())};
}
} // namespace

const char* SchemeName(LinkKind kind) { return kSchemes[static_cast<std::size_t>(kind)]; }

LinkKind LookupScheme(const CString& scheme)
{
    // Starts behind the empty name of None, so that an empty scheme is not taken for a known one.
    for (std::size_t kind = 1; kind < kSchemes.size(); ++kind) {
        if (CompareNoCase(kSchemes[kind], scheme) == 0) return static_cast<LinkKind>(kind);
    }
    return LinkKind::None;
}

// Find gives 0 for a mark at the very start and a negative number for none; neither is a link.
bool IsUrlText(const CString& text) { return Find(text, kMark) > 0; }

CString BuildLinkUrl(LinkKind kind, const CString& path, const CString& query)
{
    if (kind == LinkKind::None || kind == LinkKind::Profile) return {};
    if (kind == LinkKind::OHttp) kind = LinkKind::Http;
    if (kind == LinkKind::OHttps) kind = LinkKind::Https;
    return SchemeName(kind) + CString(kMark) + path + (query.empty() ? "" : "?" + query);
}

bool CPageLink::Parse(const CString& text)
{
    if (!IsUrlText(text)) return false;
    const auto [head, place] = Cut(text, kMark);
    const auto [scheme, qualifier] = Cut(head, "/");
    const LinkKind kind = LookupScheme(scheme);
    if (kind == LinkKind::None) return false;

    kind_ = kind;
    url_ = text;
    qualifier_ = qualifier;
    std::tie(path_, query_) = Cut(place, "?");
    return true;
}

bool CPageLink::SetFromParts(LinkKind kind, const CString& path, const CString& query)
{
    // The kinds left out are those whose scheme BuildLinkUrl would change or that it gives no
    // text, so the URL made here always fits the kind.
    constexpr std::array kShown = {LinkKind::Page, LinkKind::Http, LinkKind::Module, LinkKind::Http2, LinkKind::Https};
    if (std::ranges::find(kShown, kind) == kShown.end()) return false;
    kind_ = kind;
    url_ = BuildLinkUrl(kind, path, query);
    qualifier_.clear();
    path_ = path;
    query_ = query;
    return true;
}
