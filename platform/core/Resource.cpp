#include "core/Resource.h"

#include <algorithm>
#include <atomic>

namespace
{
std::atomic<const Resources*> current;

template <class Resource>
const Resource* Find(std::span<const Resource> Resources::*list, int id)
{
    const Resources* const resources = current;
    if (!resources) return nullptr;
    const auto found = std::ranges::lower_bound(resources->*list, id, {}, &Resource::id);
    return found != (resources->*list).end() && found->id == id ? &*found : nullptr;
}
} // namespace

bool SetResourceHandle(HINSTANCE library)
{
    const auto* const resources = static_cast<const Resources*>(GetProcAddress(library, kResourcesExport));
    if (resources) current = resources;
    return resources != nullptr;
}

CString LoadString(int id)
{
    const TextResource* const text = Find(&Resources::texts, id);
    return text ? CString(text->text) : CString();
}

TextId::operator CString() const { return LoadString(value); }

const MenuTemplate* FindResource(MenuId id) { return Find(&Resources::menus, id.value); }
const ToolBarTemplate* FindResource(ToolBarId id) { return Find(&Resources::toolBars, id.value); }
const AcceleratorTable* FindResource(AcceleratorsId id) { return Find(&Resources::accelerators, id.value); }
const DialogTemplate* FindResource(DialogId id) { return Find(&Resources::dialogs, id.value); }
const PictureResource* FindResource(CommandId id) { return Find(&Resources::commandPictures, id.value); }
const PictureResource* FindResource(BitmapId id) { return Find(&Resources::bitmaps, id.value); }
const PictureResource* FindResource(IconId id) { return Find(&Resources::icons, id.value); }
const PictureResource* FindResource(CursorId id) { return Find(&Resources::cursors, id.value); }
