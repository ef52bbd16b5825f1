/*
 * Renames damaged files and collects their places under a lock until somebody takes the list.
 */
#include "core/Damage.h"

#include "core/File.h"
#include "core/Log.h"

#include <mutex>

namespace
{
std::mutex lock;
std::vector<CString> damaged;
} // namespace

CString KeepDamaged(const CString& path)
{
    // Found first, as the path may lead elsewhere after the renaming.
    const CString place = FindPath(path), kept = KeepAside(path);
    LogLine(Format("\"%s\" was damaged. It was kept as \"%s\".", path, kept));
    const std::scoped_lock guard(lock);
    damaged.push_back(place);
    return kept;
}

std::vector<CString> TakeDamaged()
{
    const std::scoped_lock guard(lock);
    return std::exchange(damaged, {});
}
