/*
 * Brings termination signals out of the handler to a waiting thread by one-byte messages through a
 * pipe. The pipe is made once and serves later watches too.
 */
#include "core/Termination.h"

#include <atomic>
#include <cerrno>
#include <csignal>
#include <fcntl.h>
#include <unistd.h>

namespace
{
constexpr int kSignals[] = {SIGTERM, SIGINT, SIGHUP};
constexpr char kAsked = 'a';
constexpr char kOver = 'o';
int pipeEnds[2] = {-1, -1}; // a signal's handler may do little more than write
std::atomic<bool> isWatched;

void Write(char what)
{
    while (::write(pipeEnds[1], &what, 1) < 0 && errno == EINTR) {
    }
}

void OnSignal(int)
{
    // The interrupted code may be about to look at errno.
    const int error = errno;
    Write(kAsked);
    errno = error;
}
} // namespace

void CTerminationWatch::Begin()
{
    if (pipeEnds[0] < 0 && ::pipe2(pipeEnds, O_CLOEXEC) != 0) return;
    for (const int signal : kSignals)
        std::signal(signal, OnSignal);
    isWatched = true;
}

CTerminationWatch::~CTerminationWatch()
{
    isWatched = false;
    for (const int signal : kSignals)
        std::signal(signal, SIG_DFL);
    // The thread may be blocked in read, so this byte wakes it before Stop waits.
    Write(kOver);
    thread_.Stop(kForever);
}

bool CTerminationWatch::WaitForSignal() const
{
    // Stays if read fails, so a watch without a pipe ends at once.
    char what = kOver;
    while (::read(pipeEnds[0], &what, 1) < 0 && errno == EINTR) {
    }
    return what == kAsked;
}

bool AskForTermination()
{
    if (isWatched) Write(kAsked);
    return isWatched;
}
