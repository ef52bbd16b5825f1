/*
 * Starts an optional quote plug-in and adapts it to each login. InitPre loads and begins it,
 * Connect sets its permission and symbol count, Disconnect switches it off, and TermPos ends it.
 * Its functions are looked up by name, through the handle that InitPre keeps.
 */
#include "services/MgrRTAPI.h"

#include "KYLog/KYLog.h"
#include "LmProxy2/Plugins.h"
#include "base/LoginValues.h"
#include "core/IniFile.h"

namespace
{
constexpr const char* kIniFile = "ky.ini";
constexpr const char* kSection = "RT";
constexpr int kUnset = -1;

constexpr const char* kClassID = "9BC35EDC-C8B9-4789-9D90-8C31DD261F81";
constexpr const char* kProgramID = "RvQuoteObj.Application";
} // namespace

// Without the plug-in the program runs all the same. One that is there and fails is a failure.
InitResult CMgrRTAPI::InitPre()
{
    if (CIniFile(kIniFile).GetInt(kSection, "QuoteAPI", 0) == 0) return InitResult::Ready;
    const HINSTANCE library = LoadPlugin("RvQuoteObj");
    auto* const init = FindEntry<int(const char*, const char*, const char*)>(library, "RvQuoteInit");
    auto* const process = FindEntry<int(int* goesOn)>(library, "RvQuoteProcessCmdLine");
    auto* const serve = FindEntry<int()>(library, "RvQuoteRegisterClassFactory");
    // A plug-in that lacks one of these three entries is treated as not installed.
    if (!init || !process || !serve) return InitResult::Ready;

    if (!init(GetProgramFolder().c_str(), kClassID, kProgramID)) return InitResult::Failed;
    // Kept as soon as init has succeeded, so the handle is held even if one of the next calls
    // fails.
    library_ = library;
    // Starts at 1, so a plug-in that leaves it alone lets the program go on; 0 gives NotWanted.
    int goesOn = 1;
    if (process(&goesOn) && !serve()) return InitResult::Failed;
    return goesOn ? InitResult::Ready : InitResult::NotWanted;
}

// The installation's word goes before the login's.
void CMgrRTAPI::Connect()
{
    if (!library_) return;
    const CIniFile file(kIniFile);
    const int enabled = file.GetInt(kSection, "QuoteAPIEnable", kUnset);
    // In the file, 1 means on and another set value off, even for a login that says "Y".
    Enable(enabled != kUnset ? enabled == 1 : CompareNoCase(GetUserExtra("RTAPI"), "Y") == 0);

    const CString quota = GetUserExtra("RTQuota");
    int count = file.GetInt(kSection, "QuoteAPICount", kUnset);
    if (count == kUnset && !quota.empty()) count = ToInt(quota);
    auto* const setCount = FindEntry<void(int)>(library_, "RvQuoteSetSymbolCount");
    if (setCount) setCount(count); // also "no limit", or that of the customer before would stay
}

void CMgrRTAPI::Disconnect()
{
    if (library_) Enable(false);
}

void CMgrRTAPI::Enable(bool isEnabled) const
{
    auto* const enable = FindEntry<void(int)>(library_, "RvQuoteSetEnable");
    if (!enable) return MainLog.Error("The quote plug-in can't be switched on or off");
    enable(isEnabled);
    MainLog.Info("Set RT API enable %s", isEnabled ? "Yes" : "No");
}

void CMgrRTAPI::TermPos()
{
    // The handle is emptied before the plug-in ends, so a later Connect or Disconnect does
    // nothing.
    if (auto* const fini = FindEntry<void()>(std::exchange(library_, {}), "RvQuoteFini")) fini();
}
