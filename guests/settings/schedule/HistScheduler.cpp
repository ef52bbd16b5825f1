/*
 * Turns the configuration into groups of symbols with hours and loads the history of each group
 * once per window. Tick compares the time with the windows and queues groups; the front of the
 * queue gets a job, whose thread posts its progress to the owner window. The owner must hand that
 * to OnProgress, which stores the last runs and at the end has StopJob move the window on and
 * start the next group. SetOwner has to come before the first job, which copies the handle.
 * Policies, hours and last runs lie in the profile under the group's key, so they outlast a new
 * LoadConfig.
 */
#include "settings/schedule/HistScheduler.h"

#include "RvProxy/RvProxy.h"
#include "core/Settings.h"
#include "core/Xml.h"
#include "kyStock/BackHistory.h"
#include "ui/Wnd.h"

#include <algorithm>

namespace
{
constexpr const char* kPolicies = "HistPolicy";
constexpr const char* kWindows = "HistSchTime";
constexpr const char* kLastRuns = "HistLastDuty";
constexpr int kDay = 24 * 60 * 60;

// "22:00" in seconds of the day.
std::optional<int> ReadClock(const CString& text)
{
    // Both parts must be there and in range: "22:00" gives 79200, while "24:00" and "15" give
    // nothing.
    const std::vector<CString> parts = Split(Trim(text), ":");
    if (parts.size() != 2) return std::nullopt;
    const int hour = ToInt(parts[0]), minute = ToInt(parts[1]);
    if (hour < 0 || hour > 23 || minute < 0 || minute > 59) return std::nullopt;
    return (hour * 60 + minute) * 60;
}

std::set<int> ReadNumbers(const CString& text)
{
    // The set sorts the numbers and drops repeats, so "8,2,8" becomes 2, 8. The key of a last run
    // relies on that order.
    std::set<int> numbers;
    for (const CString& number : Split(text, ","))
        if (!number.empty()) numbers.insert(ToInt(number));
    return numbers;
}
} // namespace

CString HistWindow::ToText() const { return start.Format("%H:%M") + "-" + GetEnd().Format("%H:%M"); }

CString CHistSchTA::GetFreqText() const
{
    // Part of the key of a last run: periods 2 and 8 give "28". Once the periods change, the old
    // last run is no longer found.
    CString text;
    for (const int frequency : frequencies)
        text += std::to_string(frequency);
    return text;
}

// --- Days and hours

CString CHistSchExch::GetName() const
{
    const std::vector<ExchangeInfo> exchanges = RvGetExch();
    const auto own = std::ranges::find(exchanges, id, &ExchangeInfo::id);
    return own != exchanges.end() ? own->name : CString();
}

HistWindow CHistSchExch::FindWindow(const CString& hours, CTime now) const
{
    const std::vector<CString> ends = Split(hours, "-");
    const std::optional<int> from = ends.size() == 2 ? ReadClock(ends[0]) : std::nullopt;
    const std::optional<int> to = from ? ReadClock(ends[1]) : std::nullopt;
    // Length 0 is how SetWindow recognizes text that cannot be read.
    if (!to) return {};
    // An end at or before the start lies on the next day: 22:00-02:00 lasts 7200 - 79200 + 86400 =
    // 14400 seconds, and equal ends make a full day.
    const HistWindow today{CTime::FromDate(now.GetDate(), *from), *to > *from ? *to - *from : *to - *from + kDay};
    // A window that is still open, its last second included, is kept; one that is over or begins
    // on a closed day gives way to the next trading day.
    return IsClosed(now.GetDate()) || today.GetEnd() < now ? GetNext(today) : today;
}

HistWindow CHistSchExch::GetNext(const HistWindow& window) const
{
    constexpr int kYear = 366;
    if (window.start.GetTime() == 0) return window;
    // The bound ends the search when all weekdays are closed; the result is then a window that
    // never comes. Otherwise the hours stay and only the date moves.
    for (int days = 1, date = window.start.GetDate(); days <= kYear; ++days) {
        date = AddDays(date, 1);
        if (!IsClosed(date)) return {CTime::FromDate(date, window.start.GetSecondOfDay()), window.length};
    }
    return {};
}

// --- A group

CHistSchGroup::CHistSchGroup(const CHistSchExch& exchange, const CHistSchSymbol& symbol, const CXmlNode& settings,
                             CTime now)
    : exchange_(&exchange), symbol_(symbol), id_(settings.GetInt("ID")), name_(settings.GetAttribute("Name")),
      isDefault_(settings.GetInt("Default") == 1), isScheduled_(GetProfileInt(kPolicies, GetKey(), 0) == 1),
      allowed_(exchange.FindWindow(settings.GetAttribute("Time"), now))
{
    // GetKey has already served the initializer of isScheduled_: exchange_, symbol_ and id_ must
    // stay declared before it.
    const CString own = GetProfileString(kWindows, GetKey());
    window_ = own.empty() ? allowed_ : exchange.FindWindow(own, now);
    for (const CXmlNode& item : settings.GetChildren("TA")) {
        const std::set<int> frequencies = ReadNumbers(item.GetAttribute("FreqType"));
        CHistSchTA& ta = items_.emplace_back(
            CHistSchTA{.id = item.GetInt("ID"), .frequencies = {frequencies.begin(), frequencies.end()}});
        ta.lastRun = CTime(GetProfileInt(kLastRuns, Format("%s,%d,%s", GetKey(), ta.id, ta.GetFreqText()), 0));
    }
    // Comes last, since HasRun needs the last runs that were just read.
    SkipDoneDay();
}

CString CHistSchGroup::GetKey() const { return Format("%d,%d,%d", exchange_->id, symbol_.type, id_); }
CString CHistSchGroup::GetName() const { return name_.empty() ? Format("GroupID %d", id_) : name_; }
CString CHistSchGroup::GetFullName() const { return Join({exchange_->GetName(), symbol_.name, GetName()}, " "); }

void CHistSchGroup::SetPolicy(bool isScheduled)
{
    isScheduled_ = isScheduled;
    WriteProfileInt(kPolicies, GetKey(), isScheduled);
}

bool CHistSchGroup::SetWindow(const CString& hours, CTime now)
{
    const HistWindow window = exchange_->FindWindow(hours, now);
    // Nothing is changed or stored when the text is unreadable or no day is open.
    if (window.length == 0) return false;
    window_ = window;
    // Only the hours are stored; the constructor finds the day for them anew.
    WriteProfileString(kWindows, GetKey(), window.ToText());
    SkipDoneDay();
    return true;
}

bool CHistSchGroup::HasRun() const
{
    const CTime last = GetLastDuty();
    if (last.GetTime() == 0 || window_.start.GetTime() == 0) return false;
    // How far the window reaches into the next day: 22:00-02:00 gives 79200 + 14400 - 86400 =
    // 7200, so a run that ended by 02:00 counts for the day before. For 15:00-16:30 it is negative
    // and no run is moved.
    const int afterMidnight = window_.start.GetSecondOfDay() + window_.length - kDay;
    const int day = AddDays(last.GetDate(), last.GetSecondOfDay() <= afterMidnight ? -1 : 0);
    return day == window_.start.GetDate();
}

CTime CHistSchGroup::GetLastDuty() const
{
    CTime last;
    for (const CHistSchTA& item : items_) {
        // One item that never ran makes the whole group count as not run; otherwise the newest
        // time holds.
        if (item.lastRun.GetTime() == 0) return {};
        last = std::max(last, item.lastRun);
    }
    return last;
}

void CHistSchGroup::SetLastRun(int item, CTime time)
{
    // The parameter is the position in items_, as Duty::Run counts it, not the id from the
    // configuration.
    CHistSchTA& ta = items_[item];
    ta.lastRun = time;
    // The profile takes an int, so a later time is cut to its maximum instead of wrapping.
    WriteProfileInt(kLastRuns,
                    Format("%s,%d,%s", GetKey(), ta.id, ta.GetFreqText()),
                    static_cast<int>(std::min<std::int64_t>(time.GetTime(), std::numeric_limits<int>::max())));
}

// --- The loading

namespace
{
// What a job's thread works on. It holds copies of the group's data, so the thread never reads the
// group itself, which belongs to the windows' thread.
struct Duty {
    int exchange = 0;
    CHistSchSymbol symbol;
    std::vector<CHistSchTA> items;
    HistProgress progress;
    HWND owner;

    void Tell(int finishedItem = -1)
    {
        // Set anew for each message, so that a finished item is reported just once.
        progress.finishedItem = finishedItem;
        PostMessage(owner, WM_HIST_PROGRESS(progress));
    }

    // What does not come in three rounds is left out; a chart asks for it again.
    void LoadItem(const std::vector<CString>& ids, int frequency, const CEvent& stop)
    {
        constexpr int kRounds = 3;
        std::vector<CString> pending = ids;
        for (int round = 0; round < kRounds && !pending.empty() && !stop.IsSet(); ++round) {
            // Each round asks only for what has not come yet. After a stop the rest stays in
            // pending without being asked for.
            std::erase_if(pending, [&](const CString& id) {
                if (stop.IsSet() || !RvBackHistExec(id, frequency, stop)) return false;
                ++progress.done;
                Tell();
                return true;
            });
        }
        // What is given up counts as done too, or done would stay below total: with 2 symbols and
        // one missing, 1 + 1 = 2.
        progress.done += static_cast<int>(pending.size());
    }

    void Run(const CEvent& stop)
    {
        const std::vector<CString> ids = RvNewBackHistObj(exchange, symbol.type, symbol.subTypes);
        for (const CHistSchTA& item : items)
            progress.total += static_cast<int>(ids.size() * item.frequencies.size());
        Tell();
        for (int item = 0; item < std::ssize(items); ++item) {
            for (const int frequency : items[item].frequencies)
                LoadItem(ids, frequency, stop);
            // Checked before the item is reported, so an item that was broken off gets no last
            // run.
            if (stop.IsSet()) return;
            Tell(item);
        }
        progress.isOver = true;
        Tell();
    }
};
} // namespace

// The number goes out with every message of the duty; by it OnProgress tells this job from an
// earlier one of the same group.
CHistDownloadJob::CHistDownloadJob(int number, const CHistSchGroup& group, bool isManual, HWND owner)
    : number_(number), isManual_(isManual),
      worker_([duty = Duty{group.GetExchange().id, group.GetSymbol(), group.GetItems(), {.job = number}, owner}](
                  const CEvent& stop) mutable { duty.Run(stop); })
{
}

// --- The scheduler

void CHistScheduler::SetOwner(HWND owner, Listener listener)
{
    // A running job keeps the handle it was started with; the listener changes at once.
    owner_ = owner;
    listener_ = std::move(listener);
}

void CHistScheduler::Stop()
{
    // Unlike StopJob, this neither moves the windows on nor tells the listener.
    jobs_.clear();
    queue_.clear();
}

// Elements without an id are left out, and those of one id are one. The list shows exchanges in their order, and kinds
// and groups by their numbers.
void CHistScheduler::LoadConfig(const CXmlNode& configuration, CTime now)
{
    Stop();
    // The order follows the pointers: jobs and queue refer to groups, and groups to exchanges.
    groups_.clear();
    exchanges_.clear();
    std::map<CHistSchExch*, std::vector<CXmlNode>> elements;
    for (const CXmlNode& element : configuration.SelectNodes("HistData/Exch")) {
        const int id = element.GetInt("ID", -1);
        if (id < 0) continue;
        auto known = std::ranges::find(exchanges_, id, [](const auto& each) { return each->id; });
        // Held by unique_ptr, an exchange keeps its address while the vector grows; its groups
        // point to it.
        if (known == exchanges_.end())
            known = exchanges_.insert(known, std::make_unique<CHistSchExch>(CHistSchExch{.id = id}));
        (*known)->weekDays.merge(ReadNumbers(element.GetAttribute("WeekDay")));
        (*known)->holidays.merge(ReadNumbers(element.GetAttribute("Holiday")));
        // Groups wait for a second pass: their constructor looks for a trading day and needs the
        // closed days from all elements of the exchange.
        elements[known->get()].push_back(element);
    }
    for (const auto& exchange : exchanges_)
        AddGroups(*exchange, elements[exchange.get()], now);
}

void CHistScheduler::AddGroups(const CHistSchExch& exchange, const std::vector<CXmlNode>& elements, CTime now)
{
    // Sorts by type and number. The first element of a pair wins; a later one is ignored, its
    // items included.
    std::map<std::pair<int, int>, std::unique_ptr<CHistSchGroup>> groups;
    for (const CXmlNode& element : elements) {
        for (const CXmlNode& type : element.GetChildren("Symbol")) {
            const CHistSchSymbol symbol{
                type.GetInt("Type", -1), type.GetAttribute("Name"), type.GetAttribute("SubType")};
            for (const CXmlNode& settings : type.GetChildren("SchGroup")) {
                if (symbol.type < 0 || !settings.FindAttribute("ID")) continue;
                std::unique_ptr<CHistSchGroup>& group = groups[{symbol.type, settings.GetInt("ID")}];
                if (!group) group = std::make_unique<CHistSchGroup>(exchange, symbol, settings, now);
            }
        }
    }
    for (auto& [key, group] : groups)
        groups_.push_back(std::move(group));
}

const CHistDownloadJob* CHistScheduler::FindJob(const CHistSchGroup& group) const
{
    // The keys are pointers to non-const groups, so map::find would not take this one.
    const auto job = std::ranges::find_if(jobs_, [&group](const auto& each) { return each.first == &group; });
    return job != jobs_.end() ? &job->second : nullptr;
}

HistStatus CHistScheduler::GetStatus(const CHistSchGroup& group) const
{
    // Asked before the queue, because the group at the front stays queued while its job runs.
    if (FindJob(group)) return HistStatus::Running;
    if (IsQueued(group)) return HistStatus::Waiting;
    if (!group.IsScheduled()) return HistStatus::NotScheduled;
    return group.HasRun() ? HistStatus::Done : HistStatus::Scheduled;
}

void CHistScheduler::Tick(CTime now)
{
    for (const auto& group : groups_) {
        // On a closed day the group is left as it is, even with a run that came over midnight.
        if (group->GetExchange().IsClosed(now.GetDate())) continue;
        const CHistDownloadJob* const job = FindJob(*group);
        const bool isInWindow = group->GetWindow().Contains(now);
        const bool isOwnJob = job && !job->IsManual();
        if (group->IsScheduled() && isInWindow) {
            // A run by hand holds the scheduled one back, and once complete it replaces it through
            // HasRun.
            if (group->HasRun() || job || IsQueued(*group)) continue;
            queue_.push_back(group.get());
            Pump();
            Tell(*group);
        } else if (isOwnJob) {
            // Reached outside the hours or once the policy is off; what was started by hand goes
            // on.
            StopJob(*group);
        } else if (IsQueued(*group)) {
            Dequeue(*group);
        } else if (group->GetWindow().start.GetTime() > 0 && now > group->GetWindow().GetEnd()) {
            // Groups that are not scheduled move on too, so the window they show stays current.
            // Each Tick takes one step.
            group->AdvanceWindow();
            Tell(*group);
        }
    }
}

void CHistScheduler::Pump()
{
    // A front that has a job, by hand or not, is already running, and the others wait for it.
    if (!queue_.empty() && !FindJob(*queue_.front())) StartJob(*queue_.front(), false);
}

void CHistScheduler::Dequeue(CHistSchGroup& group)
{
    // Erased before Tell, so that the listener sees the new status. The group need not be queued.
    std::erase(queue_, &group);
    Tell(group);
    Pump();
}

void CHistScheduler::StartJob(CHistSchGroup& group, bool isManual)
{
    // emplace would leave an existing entry alone, so an older job of the group has to go first.
    jobs_.erase(&group);
    jobs_.emplace(std::piecewise_construct,
                  std::forward_as_tuple(&group),
                  std::forward_as_tuple(++jobsSoFar_, group, isManual, owner_));
    Tell(group);
}

// A run that was broken off is that day's run.
void CHistScheduler::StopJob(CHistSchGroup& group)
{
    const CHistDownloadJob* const job = FindJob(group);
    if (!job) return;
    // Must precede the erase, which destroys the job. After a run by hand the window stays, so
    // Tick can still queue a group whose run was broken off.
    if (!job->IsManual()) group.AdvanceWindow();
    jobs_.erase(&group);
    Dequeue(group);
}

void CHistScheduler::OnProgress(const HistProgress& progress, CTime now)
{
    const auto job =
        std::ranges::find_if(jobs_, [&](const auto& each) { return each.second.GetNumber() == progress.job; });
    if (job == jobs_.end()) return; // it was stopped meanwhile
    CHistSchGroup& group = *job->first;
    job->second.done = progress.done;
    job->second.total = progress.total;
    // The last item's message comes before the one with isOver, so its run is stored by the time
    // StopJob moves the window on.
    if (progress.finishedItem >= 0) group.SetLastRun(progress.finishedItem, now);
    if (progress.isOver) StopJob(group);
    else Tell(group);
}
