/*
 * Recognizes addresses of the former services by comparing them with texts from the settings,
 * which are looked up anew at each call.
 */
#include "web/html/FormerServices.h"

#include "core/IniFile.h"

#include <algorithm>

namespace
{
CString GetSetting(const char* key) { return Trim(CIniFile("ky.ini").GetString("Web", key)); }
} // namespace

bool IsExcludedService(const CString& address)
{
    const CString marker = GetSetting("ExcludedService");
    // Without the setting no address counts as excluded.
    return !marker.empty() && Find(address, marker) >= 0;
}

CString GetContentPageName(const CString& address)
{
    std::vector<CString> pieces = Split(address.substr(0, address.find_first_of("?#")), "/");
    // The two slashes behind the scheme leave an empty piece. Once it is removed, piece 0 is the
    // scheme, piece 1 the host with its port, and the last one the file.
    std::erase(pieces, CString());
    if (pieces.size() < 2) return {};
    const CString host = pieces[1].substr(0, pieces[1].find(':'));
    const auto isHost = [&host](const CString& each) { return CompareNoCase(Trim(each), host) == 0; };
    if (std::ranges::none_of(Split(GetSetting("ContentHosts"), ","), isHost)) return {};
    return Replace(pieces.back(), ".", "_");
}
