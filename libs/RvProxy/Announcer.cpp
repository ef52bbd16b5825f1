#include "RvProxy/inside/Announcer.h"

#include <chrono>

namespace
{
constexpr std::int64_t kMillisecond = 1000;
constexpr auto kShortestPause = 60 * kMillisecond; // nobody reads faster, and tables draw after each run
constexpr auto kLongestPause = 250 * kMillisecond;
constexpr auto kGivenUp = 1000 * kMillisecond; // a window that does not fetch holds nobody up
constexpr int kShare = 4;                      // of the windows' time: one part for the data

std::int64_t Now()
{
    const auto time = std::chrono::steady_clock::now().time_since_epoch();
    return std::chrono::duration_cast<std::chrono::microseconds>(time).count();
}
} // namespace

Announcer::Announcer() : thread_([this](const CEvent& stop) { Run(stop); }) {}

void Announcer::Start(HWND window)
{
    const std::scoped_lock guard(lock_);
    window_ = window;
    next_ = 0;
    if (!waiting_.empty()) Post(Now());
}

void Announcer::Stop()
{
    const std::scoped_lock guard(lock_);
    window_ = {};
    waiting_.clear();
    firstPosted_ += static_cast<int>(std::ssize(posted_));
    posted_.clear();
}

bool Announcer::HasWindow()
{
    const std::scoped_lock guard(lock_);
    return static_cast<bool>(window_);
}

void Announcer::Add(Announcement announcement, Haste haste)
{
    const std::scoped_lock guard(lock_);
    if (!window_) return;
    waiting_.push_back(std::move(announcement));
    const Time now = Now();
    if (haste == Haste::AtOnce || now >= next_) Post(now);
    else if (waiting_.size() == 1) wake_.SetEvent();
}

// The next run begins when this one is fetched: until then next_ stands far off.
void Announcer::Post(Time now)
{
    firstOfRun_ = firstPosted_ + static_cast<int>(std::ssize(posted_));
    runPosted_ = now;
    next_ = now + kGivenUp;
    int id = firstOfRun_;
    for (Announcement& announcement : waiting_) {
        PostMessage(window_, WM_RVPOSTED(announcement.notify.code, id++));
        posted_.push_back(std::move(announcement));
    }
    waiting_.clear();
}

Announcement Announcer::Take(int id)
{
    const std::scoped_lock guard(lock_);
    const int place = id - firstPosted_;
    if (place < 0 || place >= std::ssize(posted_) || posted_[place].isTaken) return {};

    const Time now = Now();
    if (id == firstOfRun_) runBegan_ = now;
    if (place == std::ssize(posted_) - 1) {
        const Time pause = std::clamp((kShare - 1) * (now - runBegan_), Time{0}, kLongestPause);
        next_ = std::max(runPosted_ + kShortestPause, now + pause);
        if (!waiting_.empty()) wake_.SetEvent();
    }

    Announcement taken = std::move(posted_[place]);
    posted_[place].isTaken = true;
    while (!posted_.empty() && posted_.front().isTaken) {
        posted_.pop_front();
        ++firstPosted_;
    }
    return taken;
}

bool Announcer::IsIdle()
{
    const std::scoped_lock guard(lock_);
    return waiting_.empty() && posted_.empty();
}

void Announcer::Run(const CEvent& stop)
{
    int pause = kForever;
    while (WaitForAny({stop, wake_}, pause) != 0) {
        const std::scoped_lock guard(lock_);
        const Time now = Now();
        if (!waiting_.empty() && now >= next_) Post(now);
        pause = waiting_.empty() ? kForever : static_cast<int>((next_ - now) / kMillisecond) + 1;
    }
}
