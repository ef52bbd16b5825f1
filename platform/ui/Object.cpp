/*
 * Keeps a table from class names to the functions that make their objects, filled by AddClass and
 * ReplaceClass and read by Make.
 */
#include "ui/Object.h"

#include <cassert>

namespace
{
// Records are made before main, in any order.
std::unordered_map<std::string_view, runtime::Maker>& GetClasses()
{
    // The keys are views, so the names must outlive the table.
    static std::unordered_map<std::string_view, runtime::Maker> classes;
    return classes;
}
} // namespace

void runtime::AddClass(std::string_view name, Maker maker)
{
    // Stands outside the assert, which may be compiled out.
    [[maybe_unused]] const bool isNew = GetClasses().try_emplace(name, maker).second;
    assert(isNew && "two classes have one name");
}

void runtime::ReplaceClass(std::string_view name, Maker maker) { GetClasses().insert_or_assign(name, maker); }

bool runtime::HasClass(std::string_view name) { return GetClasses().contains(name); }

std::unique_ptr<CObject> runtime::Make(std::string_view name)
{
    const auto found = GetClasses().find(name);
    return found == GetClasses().end() ? nullptr : found->second();
}
