#include "LmProxy2/ListLine.h"

#include "LmProxy2/Inside.h"

#include <condition_variable>

using Clock = CListPace::Clock;

namespace
{
using namespace std::chrono_literals;
constexpr auto kGathering = 5ms; // until the message that makes windows ask has reached them all
constexpr auto kPatience = 1s;   // then the next question leaves beside the only one that is open
// The more orders, the longer is he left in peace before the next list: so many times as long as it took to make this.
constexpr int kRest = 3;
constexpr Clock::duration kLongestRest = 500ms;
} // namespace

void CListPace::OnLeave(Clock::time_point now)
{
    ++open_;
    next_ = now + GetPatience();
}

void CListPace::OnAnswer(Clock::time_point now, Clock::duration making)
{
    --open_;
    next_ = now + (open_ > 0 ? GetPatience() : std::min(kRest * making, kLongestRest));
}

Clock::duration CListPace::GetPatience() const { return kPatience * (1 << (open_ - 1)); }

struct CListLine::Line {
    std::vector<std::pair<RequestPtr, ITSRequest::Caller>> waiting; // a thread serves them
    CListPace pace;

    static inline std::mutex gate; // guards what follows
    static inline std::map<CString, Line> all;
    static inline std::condition_variable answered;
};

CString CListLine::Describe(const ITSRequest& request, const ITSRequest::Caller& caller)
{
    const TSCommand& command = request.command_;
    CString question = Format(
        "%s %d %d %d", request.object_->GetConfig().GetID(), caller.session, command.id.group, command.id.number);
    for (const DUDAccountRecord& account : request.accounts_)
        question += Format("\n%d %s", static_cast<int>(account.market), account.accountId);
    for (const DUDParamRow& row : command.rows)
        question += "\n" + Join(row, ",");
    return question;
}

// A line that has nobody, no open question and no rest before it says nothing, and is forgotten.
void CListLine::Enter(ITSRequest& request, const ITSRequest::Caller& caller)
{
    const CString question = Describe(request, caller);
    const std::scoped_lock guard(Line::gate);
    std::erase_if(Line::all, [now = Clock::now()](const auto& entry) {
        return entry.second.waiting.empty() && entry.second.pace.IsAtRest(now);
    });
    Line& line = Line::all[question];
    line.waiting.emplace_back(request.shared_from_this(), caller);
    if (line.waiting.size() == 1) RunInBackground([question] { Serve(question); });
}

void CListLine::Serve(const CString& question)
{
    const CEvent never;
    const Clock::time_point gathered = Clock::now() + kGathering;
    std::unique_lock guard(Line::gate);
    Line* const line = &Line::all[question]; // it stays as long as a question is open
    while (Clock::now() < std::max(gathered, line->pace.GetNext()))
        Line::answered.wait_until(guard, std::max(gathered, line->pace.GetNext()));
    auto callers = std::exchange(line->waiting, {});
    line->pace.OnLeave(Clock::now());
    guard.unlock();

    std::erase_if(callers, [](const auto& caller) { return !caller.first->IsRunning(); });
    Clock::duration making{};
    if (!callers.empty()) {
        const ITSRequest& first = *callers.front().first;
        const std::shared_ptr<ITSResult> result = first.Execute(never);
        const Clock::time_point began = Clock::now();
        first.MakeList(*result);
        making = Clock::now() - began;
        for (const auto& [request, caller] : callers)
            request->Take(result, caller);
    }

    guard.lock();
    line->pace.OnAnswer(Clock::now(), making);
    Line::answered.notify_all();
}
