// Whether a data line is good enough, by what was heard of it. Times are milliseconds in which the machine was awake.
#pragma once

#include <cstdint>
#include <deque>
#include <optional>

class CDataHealth
{
public:
    void Begin(std::int64_t now); // a new line
    void OnConnected();
    void OnError(std::int64_t now);
    void OnFailed(std::int64_t now); // nobody tries to mend it

    // Another server should be tried.
    bool IsBad(std::int64_t now) const;

private:
    bool mendsItself_ = false;
    std::optional<std::int64_t> downSince_;
    std::deque<std::int64_t> errors_; // the last ones
};
