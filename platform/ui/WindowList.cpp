#include "ui/inside/WindowList.h"

#include "ui/Wnd.h"

#include <vector>

namespace
{
// A handle is the slot's number, counted from 1, below the slot's age.
constexpr int kAgeBits = 32;
constexpr std::uintptr_t kSlotMask = (std::uintptr_t{1} << kAgeBits) - 1;

struct Slot {
    CWnd* window = nullptr;
    std::uintptr_t age = 0;
};

struct List {
    std::vector<Slot> slots;
    std::vector<std::size_t> unused;
};

List& GetList()
{
    static List list;
    return list;
}

Slot* FindSlot(HWND window)
{
    auto& slots = GetList().slots;
    const std::size_t place = (window.value & kSlotMask) - 1;
    return place < slots.size() && slots[place].age == window.value >> kAgeBits ? &slots[place] : nullptr;
}
} // namespace

HWND AddWindow(CWnd& window)
{
    List& list = GetList();
    if (list.unused.empty()) {
        list.unused.push_back(list.slots.size());
        list.slots.emplace_back();
    }
    const std::size_t place = list.unused.back();
    list.unused.pop_back();
    Slot& slot = list.slots[place];
    slot.window = &window;
    return {slot.age << kAgeBits | (place + 1)};
}

void RemoveWindow(HWND window)
{
    Slot* const slot = FindSlot(window);
    if (!slot) return;
    slot->window = nullptr;
    ++slot->age;
    GetList().unused.push_back((window.value & kSlotMask) - 1);
}

CWnd* FromHandle(HWND window)
{
    const Slot* const slot = FindSlot(window);
    return slot ? slot->window : nullptr;
}
