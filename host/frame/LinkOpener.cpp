#include "frame/LinkOpener.h"

#include "core/Process.h"
#include "frame/MainFrame.h"
#include "frame/MenuConfig.h"
#include "model/PageLink.h"

namespace
{
// Empty for every other link. Which of its windows shows the page is the browser's own business.
CString GetOutsideAddress(const CString& key)
{
    CPageLink link;
    if (!link.Parse(key) || (link.GetKind() != LinkKind::OHttp && link.GetKind() != LinkKind::OHttps)) return {};
    const CString scheme = SchemeName(link.GetKind() == LinkKind::OHttp ? LinkKind::Http : LinkKind::Https);
    return scheme + "://" + link.GetUrlPath() + (link.GetQuery().empty() ? "" : "?" + link.GetQuery());
}
} // namespace

bool CLinkOpener::CanOpenLink(const CString& key) const
{
    const std::optional<CommandId> command = LookupCommandLink(key);
    return command ? frame_.GetCommandFace(*command).isHandled : !GetOutsideAddress(key).empty();
}

bool CLinkOpener::OpenLink(const CString& key, OpenOptions)
{
    if (const std::optional<CommandId> command = LookupCommandLink(key)) {
        PostMessage(frame_.GetSafeHwnd(), WM_COMMAND(*command));
        return true;
    }
    OpenExternalLink(key);
    return false;
}

bool CLinkOpener::OpenExternalLink(const CString& key) const
{
    const CString address = GetOutsideAddress(key);
    if (address.empty()) return false;
    OpenAddress(address);
    return true;
}
