#include "core/FolderWatcher.h"

#include "core/File.h"

#include <fcntl.h>
#include <filesystem>
#include <poll.h>
#include <sys/inotify.h>
#include <unistd.h>

namespace
{
constexpr unsigned kNameChanges = IN_CREATE | IN_DELETE | IN_MOVED_FROM | IN_MOVED_TO;

// A folder that is watched already stays so. One that goes while it is looked at ends the look, and its end is told.
void WatchAll(int notifier, const CString& folder)
{
    std::error_code error;
    inotify_add_watch(notifier, folder.c_str(), kNameChanges | IN_ONLYDIR);
    for (std::filesystem::recursive_directory_iterator below(folder, error), end; below != end; below.increment(error))
        if (below->is_directory(error)) inotify_add_watch(notifier, below->path().c_str(), kNameChanges | IN_ONLYDIR);
}

void Watch(int notifier, int wakeUp, const CString& folder, IFolderListener& listener)
{
    alignas(inotify_event) char events[4096];
    for (;;) {
        pollfd waiting[] = {{notifier, POLLIN, 0}, {wakeUp, POLLIN, 0}};
        if (poll(waiting, std::size(waiting), -1) < 0 && errno != EINTR) return;
        if (waiting[1].revents) return;
        if (!waiting[0].revents || read(notifier, events, sizeof events) <= 0) continue;
        WatchAll(notifier, folder);
        listener.OnFolderChanged();
    }
}
} // namespace

void CFolderWatcher::SetPath(const CString& folder)
{
    Stop();
    folder_ = folder;
}

bool CFolderWatcher::Start()
{
    Stop();
    int ends[2];
    const int notifier = folder_.empty() || !listener_ ? -1 : inotify_init1(IN_CLOEXEC);
    if (notifier < 0) return false;
    if (pipe2(ends, O_CLOEXEC) != 0) { // a browser that he starts would hold the other end open
        close(notifier);
        return false;
    }
    wakeUp_ = ends[1];
    const CString folder = FindPath(folder_);
    WatchAll(notifier, folder);
    thread_ = CWorkerThread([=, &listener = *listener_](const CEvent&) {
        Watch(notifier, ends[0], folder, listener);
        close(notifier);
        close(ends[0]);
    });
    return true;
}

void CFolderWatcher::Stop()
{
    if (wakeUp_ >= 0) close(std::exchange(wakeUp_, -1)); // the other end hears of that
    thread_.Stop(kForever);
}
