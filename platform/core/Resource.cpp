/*
 * Finds texts, menus, dialogs, pictures and files by id in the lists of several libraries.
 * SetResourceHandle and the constructors of the two link classes store pointers to these lists in
 * one shared Known; Find asks the library that was set, then the linked ones in their order, and
 * the program's own lists only if none was set. The lists are not copied, so they must stay in
 * memory as long as anything is looked up.
 */
#include "core/Resource.h"

#include <array>
#include <atomic>

namespace
{
// Read from every thread; a library once linked stays.
struct Known {
    std::atomic<const Resources*> first;
    std::atomic<const Resources*> program;
    std::array<std::atomic<const Resources*>, 32> linked;
};

// Libraries link their resources before main begins, so this must exist when it is first asked for.
Known& GetKnown()
{
    static Known known;
    return known;
}

// The member pointer says which list of each library is searched, so one function serves the
// different kinds.
template <class Resource, class Id>
const Resource* Find(std::span<const Resource> Resources::*list, Id id)
{
    const Known& known = GetKnown();
    // Read once, so that one look-up keeps to one library even if another thread sets a new one
    // meanwhile.
    const Resources* const first = known.first;
    if (const Resource* const found = first ? FindIn(first->*list, id) : nullptr) return found;
    for (const auto& linked : known.linked) {
        const Resources* const resources = linked;
        // Slots are filled from the front and not emptied again, so the first null ends the
        // search.
        if (!resources) break;
        if (const Resource* const found = FindIn(resources->*list, id)) return found;
    }
    const Resources* const program = known.program;
    return program && !first ? FindIn(program->*list, id) : nullptr;
}
} // namespace

bool SetResourceHandle(HINSTANCE library)
{
    const auto* const resources = static_cast<const Resources*>(GetProcAddress(library, kResourcesExport));
    // Stored only when the export was found, so a failed call leaves the earlier library in use.
    if (resources) GetKnown().first = resources;
    return resources != nullptr;
}

LinkResources::LinkResources(const Resources& resources)
{
    for (auto& linked : GetKnown().linked) {
        // A failed exchange writes the slot's value into this variable, so it must be null anew
        // for each slot. The exchange itself keeps two threads from taking the same one.
        const Resources* none = nullptr;
        if (linked.compare_exchange_strong(none, &resources)) return;
    }
}

LinkProgramResources::LinkProgramResources(const Resources& resources) { GetKnown().program = &resources; }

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
const FileResource* FindResource(FileId id) { return Find(&Resources::files, id); }

const FileResource* FindIn(std::span<const FileResource> list, FileId id)
{
    const auto isIt = [id](const FileResource& file) {
        return file.id.number == id.number && CompareNoCase(file.id.type, id.type) == 0;
    };
    // Files are not ordered by id, so they are gone through one by one, and the first match
    // counts. Here the whole number is compared, not its lower 16 bits.
    const auto found = std::ranges::find_if(list, isIt);
    return found == list.end() ? nullptr : &*found;
}
