#include "core/FolderLock.h"

#include "core/File.h"
#include "core/Thread.h"

#include <cerrno>
#include <chrono>
#include <fcntl.h>
#include <mutex>
#include <sys/file.h>
#include <thread>
#include <unistd.h>

namespace
{
std::mutex guard;
int holders = 0; // a message that is answered while the disk is awaited may save, too
int file = -1;
} // namespace

// It ends with its program, however that ends. One that hangs, and a folder that can't be locked, as on some network
// shares, keep nobody from saving. No message is answered here: what the caller saves would be older than its answer.
CFolderLock::CFolderLock()
{
    constexpr std::int64_t kPatience = 5'000;
    constexpr std::chrono::milliseconds kPause{1};
    const std::scoped_lock changing(guard);
    if (holders++ > 0) return;
    file = ::open(MakePath("Settings\\Lock").c_str(), O_RDWR | O_CREAT | O_CLOEXEC, 0666);
    const std::int64_t latest = GetTickCount() + kPatience;
    while (file >= 0 && ::flock(file, LOCK_EX | LOCK_NB) != 0 && errno == EWOULDBLOCK && GetTickCount() < latest)
        std::this_thread::sleep_for(kPause);
}

CFolderLock::~CFolderLock()
{
    const std::scoped_lock changing(guard);
    if (--holders == 0 && file >= 0) ::close(std::exchange(file, -1));
}
