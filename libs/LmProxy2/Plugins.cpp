/*
 * Finds a plug-in in the program's folder by a loose name, loads it, and makes certificate objects
 * through its entry function. Names are compared without case, prefix or ending, and the path that
 * gets loaded is the one the folder lists.
 */
#include "LmProxy2/Plugins.h"

#include "KYLog/KYLog.h"
#include "LmProxy2/LmProxy.h"
#include "LmProxy2/border/CAPlugin.h"

#include <filesystem>

namespace
{
// "caBrux.dll" and "libCaBrux.so" both become "cabrux".
CString GetBareName(const CString& name)
{
    CString bare = MakeLower(name);
    for (const std::string_view ending : {".dll", ".so"})
        if (bare.ends_with(ending)) bare.erase(bare.size() - ending.size());
    return bare.starts_with("lib") ? bare.substr(3) : bare;
}

// Only names that the folder itself lists can match, so none leads out of it.
CString FindPlugin(const CString& name)
{
    const CString wanted = "lib" + GetBareName(name) + ".so";
    std::error_code error;
    // A folder that can't be read sets the error and lists nothing, which ends as not found.
    for (const auto& file : std::filesystem::directory_iterator(GetProgramFolder(), error))
        if (MakeLower(file.path().filename().string()) == wanted) return file.path().string();
    return {};
}
} // namespace

HINSTANCE LoadPlugin(const CString& name)
{
    CString reason = "the program's folder has none of this name";
    const CString path = FindPlugin(name);
    const HINSTANCE library = path.empty() ? HINSTANCE() : LoadLibrary(path, &reason);
    if (!library) MainLog.Error("The plug-in %s can't be loaded: %s", name, reason);
    return library;
}

std::shared_ptr<ICAPlugin> LmpGetCAObject(const CString& name)
{
    auto* const make = FindEntry<decltype(GetCAPlugin)>(LoadPlugin(name), "GetCAPlugin");
    ICAPlugin* plugin = nullptr;
    if (!make || !make(&plugin) || !plugin) return nullptr;
    plugin->SetEncoding(LmGetCodePage());
    // The plug-in made the object, so it is given back by Release and not by delete.
    return {plugin, [](ICAPlugin* held) { held->Release(); }};
}
