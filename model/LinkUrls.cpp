/*
 * Joins scheme, path and query of a link into one address text; two of the kinds borrow the scheme
 * of another.
 */
#include "model/LinkUrls.h"

namespace
{
CString JoinUrl(const CString& scheme, const CString& path, const CString& query)
{
    // The question mark comes only with a query that is not empty.
    return scheme + "://" + path + (query.empty() ? "" : "?" + query);
}
} // namespace

CString BuildLinkUrl(LinkKind kind, const CString& path, const CString& query)
{
    if (kind == LinkKind::None || kind == LinkKind::Profile) return {};
    if (kind == LinkKind::OHttp) kind = LinkKind::Http;
    if (kind == LinkKind::OHttps) kind = LinkKind::Https;
    return JoinUrl(SchemeName(kind), path, query);
}

CString BuildHelpUrl(const CString& path, const CString& query) { return JoinUrl("ohttp/help", path, query); }
