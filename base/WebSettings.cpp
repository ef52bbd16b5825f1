/*
 * Reads a web setting by its enum's position in kKeys, so both must keep one order.
 */
#include "base/WebSettings.h"

#include "core/IniFile.h"

CString GetWebSetting(WebSetting setting)
{
    constexpr const char* kKeys[] = {
        "ProductPage", "ServicePage", "SupportPage", "PartnerServer", "Hosts", "SpeedTest", "NoticeHistory"};
    return Trim(CIniFile("ky.ini").GetString("Web", kKeys[static_cast<int>(setting)]));
}
