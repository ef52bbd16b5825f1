#include "core/Resource.h"

#include "core/Ids.h"

#include <algorithm>
#include <atomic>

namespace
{
std::atomic<const Resources*> current;
}

bool SetResourceHandle(HINSTANCE library)
{
    const auto* const resources = static_cast<const Resources*>(GetProcAddress(library, kResourcesExport));
    if (resources) current = resources;
    return resources != nullptr;
}

CString LoadString(int id)
{
    const Resources* const resources = current;
    if (!resources) return {};
    const auto found = std::ranges::lower_bound(resources->texts, id, {}, &TextResource::id);
    return found != resources->texts.end() && found->id == id ? CString(found->text) : CString();
}

TextId::operator CString() const { return LoadString(value); }
