/*
 * Gives the program a few texts of its own and picks the language library: the preferred one
 * first, then the other, remembering the region of the one that is accepted.
 */
#include "edition/Language.h"

#include "core/Resource.h"

namespace
{
constexpr TextResource kTexts[] = {
    {text::LoginServers.value, "demo/kyssvr;示范:0"},
    {text::Region.value, "CN"},
};
constexpr Resources kProgramResources{.texts = kTexts};
const LinkProgramResources link(kProgramResources);

constexpr int kTraditional = 1;
constexpr int kSimplified = 2;

struct Library {
    const char* name;
    const char* region;
};
constexpr Library kOfTaiwan{"kyVersion", "TW"};
constexpr Library kOfChina{"kyVersionTWCN", "CN"};

const char* servingRegion = "";
} // namespace

CString LoadLanguageLibrary(int language, CString* reason)
{
    // Any choice but 1 and 2, so 5 as well as 0, is settled by the Region text.
    const bool simplified = language == kSimplified || (language != kTraditional && CString(text::Region) == "CN");
    for (const Library& library : {simplified ? kOfChina : kOfTaiwan, simplified ? kOfTaiwan : kOfChina}) {
        CString failure = CString(library.name) + " holds no resources";
        if (SetResourceHandle(LoadLibrary(GetProgramFolder() + "/" + library.name + ".so", &failure)))
            return servingRegion = library.region;
        // This is also filled when the second library then serves, so only an empty answer means
        // failure.
        if (reason) *reason += (reason->empty() ? "" : "; ") + failure;
    }
    return {};
}

CString GetAppRegionCode() { return servingRegion; }
