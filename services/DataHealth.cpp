#include "services/DataHealth.h"

namespace
{
constexpr std::int64_t kFirstWait = 10'000; // for a new line, or one that is given up
constexpr std::int64_t kWait = 30'000;      // after a loss, which most lines mend by themselves
constexpr std::size_t kMostErrors = 15;     // within that time
} // namespace

void CDataHealth::Begin(std::int64_t now)
{
    *this = {};
    downSince_ = now;
}

void CDataHealth::OnConnected()
{
    mendsItself_ = true;
    downSince_.reset();
}

void CDataHealth::OnError(std::int64_t now)
{
    if (!downSince_) downSince_ = now;
    errors_.push_back(now);
    if (errors_.size() > kMostErrors) errors_.pop_front();
}

void CDataHealth::OnFailed(std::int64_t now)
{
    OnError(now);
    mendsItself_ = false;
}

bool CDataHealth::IsBad(std::int64_t now) const
{
    if (downSince_ && now - *downSince_ > (mendsItself_ ? kWait : kFirstWait)) return true;
    return errors_.size() == kMostErrors && now - errors_.front() < kWait;
}
