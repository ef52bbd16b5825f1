// Loads the history of whole kinds of symbols in the hours that the configuration allows and the customer has narrowed,
// once a trading day. One group after the other; what he starts by hand runs beside them. Everything here belongs to
// the windows' thread; only the loading itself has threads of its own.
#pragma once

#include "core/Thread.h"
#include "core/Time.h"
#include "ui/Message.h"

#include <deque>
#include <set>

class CXmlNode;

struct HistWindow {
    CTime start;    // 0: never
    int length = 0; // in seconds

    CTime GetEnd() const { return CTime(start.GetTime() + length); }
    bool Contains(CTime now) const { return start.GetTime() > 0 && now >= start && now <= GetEnd(); }
    CString ToText() const; // "22:00-02:00"
};

// One kind of data: the same symbols in one or more periods.
struct CHistSchTA {
    int id = 0;
    std::vector<int> frequencies;
    CTime lastRun;

    CString GetFreqText() const;
};

// Days without trading have no runs.
struct CHistSchExch {
    int id = 0;
    std::set<int> weekDays; // 1 is Sunday
    std::set<int> holidays;

    CString GetName() const; // empty while the customer has no data of it
    bool IsClosed(int date) const
    {
        return weekDays.contains(CTime::FromDate(date).GetDayOfWeek()) || holidays.contains(date);
    }
    // The first of its windows, from that day on, that has not ended; never, when all days are closed.
    HistWindow FindWindow(const CString& hours, CTime now) const;
    HistWindow GetNext(const HistWindow& window) const;
};

struct CHistSchSymbol {
    int type = 0;
    CString name;
    CString subTypes;
};

enum class HistStatus { Running, Scheduled, Done, NotScheduled, Waiting };

class CHistSchGroup
{
public:
    CHistSchGroup(const CHistSchExch& exchange, const CHistSchSymbol& symbol, const CXmlNode& settings, CTime now);

    CString GetKey() const; // by which its settings are stored
    CString GetName() const;
    CString GetFullName() const;
    const CHistSchExch& GetExchange() const { return *exchange_; }
    const CHistSchSymbol& GetSymbol() const { return symbol_; }
    const std::vector<CHistSchTA>& GetItems() const { return items_; }

    bool IsDefault() const { return isDefault_; }
    bool IsScheduled() const { return isScheduled_; }
    void SetPolicy(bool isScheduled);

    const HistWindow& GetAllowedWindow() const { return allowed_; }
    const HistWindow& GetWindow() const { return window_; }
    bool SetWindow(const CString& hours, CTime now); // false: it is no such text
    void AdvanceWindow() { window_ = exchange_->GetNext(window_); }

    CTime GetLastDuty() const; // 0 until all of it ran once
    bool HasRun() const;       // on the day of its window, to which the hours after midnight belong
    void SetLastRun(int item, CTime time);

private:
    void SkipDoneDay()
    {
        if (HasRun()) AdvanceWindow();
    }

    const CHistSchExch* exchange_;
    CHistSchSymbol symbol_;
    int id_ = 0;
    CString name_;
    bool isDefault_ = false;
    bool isScheduled_ = false;
    HistWindow allowed_;
    HistWindow window_;
    std::vector<CHistSchTA> items_;
};

// To the window that the scheduler was given.
struct HistProgress {
    int job = 0;
    int done = 0;
    int total = 0;
    int finishedItem = -1; // an item of the group has just ended
    bool isOver = false;
};
inline constexpr Message<void(HistProgress progress)> WM_HIST_PROGRESS{1449};

class CHistDownloadJob
{
public:
    CHistDownloadJob(int number, const CHistSchGroup& group, bool isManual, HWND owner);

    int GetNumber() const { return number_; }
    bool IsManual() const { return isManual_; }

    int done = 0;
    int total = 0;

private:
    int number_;
    bool isManual_;
    CWorkerThread worker_;
};

class CHistScheduler
{
public:
    // What a group that changes is told to.
    using Listener = std::function<void(const CHistSchGroup& group)>;

    void SetOwner(HWND owner, Listener listener);
    void LoadConfig(const CXmlNode& configuration, CTime now); // stops all that runs
    void Stop();

    const std::vector<std::unique_ptr<CHistSchGroup>>& GetGroups() const { return groups_; }
    HistStatus GetStatus(const CHistSchGroup& group) const;
    const CHistDownloadJob* FindJob(const CHistSchGroup& group) const; // null: none runs

    void Tick(CTime now); // every few seconds
    void OnProgress(const HistProgress& progress, CTime now);

    void StartJob(CHistSchGroup& group, bool isManual);
    void StopJob(CHistSchGroup& group);

private:
    bool IsQueued(const CHistSchGroup& group) const { return std::ranges::count(queue_, &group) > 0; }
    void AddGroups(const CHistSchExch& exchange, const std::vector<CXmlNode>& elements, CTime now);
    void Dequeue(CHistSchGroup& group);
    void Pump();
    void Tell(const CHistSchGroup& group) const
    {
        if (listener_) listener_(group);
    }

    HWND owner_;
    Listener listener_;
    std::vector<std::unique_ptr<CHistSchExch>> exchanges_;
    std::vector<std::unique_ptr<CHistSchGroup>> groups_;
    std::map<CHistSchGroup*, CHistDownloadJob> jobs_;
    std::deque<CHistSchGroup*> queue_; // the first one runs
    int jobsSoFar_ = 0;
};
