// Posts what is new to the window that fetches it, in one order for everybody. The busier the market, the longer
// changes are gathered: the windows' thread keeps at least three quarters of its time for itself.
#pragma once

#include "RvProxy/Notify.h"
#include "core/Thread.h"

#include <deque>
#include <mutex>

struct LiveSymbol;

// A record that is ready, or a symbol whose record is made when it is fetched.
struct Announcement {
    RvNotify notify;
    std::shared_ptr<LiveSymbol> symbol;
    int kind = 0;             // of the series that changed as a whole
    bool isForReadID = false; // told once more, under the symbol's other id
    bool isTaken = false;
};

class Announcer
{
public:
    Announcer();

    void Start(HWND window);
    void Stop(); // what was not fetched is thrown away
    bool HasWindow();

    enum class Haste { Usual, AtOnce };
    void Add(Announcement announcement, Haste haste = Haste::Usual);

    // Each one once. An unknown id gives RvCode::Invalid.
    Announcement Take(int id);
    bool IsIdle();

private:
    using Time = std::int64_t; // microseconds
    void Post(Time now);
    void Run(const CEvent& stop);

    std::mutex lock_;
    HWND window_;
    std::vector<Announcement> waiting_;
    std::deque<Announcement> posted_;
    int firstPosted_ = 1; // the id of posted_'s first
    int firstOfRun_ = 0;  // what was posted last, and when its fetching began
    Time runPosted_ = 0;
    Time runBegan_ = 0;
    Time next_ = 0; // nothing but what is urgent is posted before
    CEvent wake_;
    CWorkerThread thread_;
};
