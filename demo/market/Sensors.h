// The strategies that watch the house market for everybody. Their alerts are pushed: the last ones
// when the line begins to stand, then each one as it comes.
#pragma once

#include "RvProxy/Feed.h"
#include "market/Alerts.h"

namespace house
{
struct Sensor {
    const char* id; // 36 characters
    const char* name;
    const char* list; // of the house's alert lists
    const char* message;
};
std::span<const Sensor> ListSensors();

class Sensors
{
public:
    void Begin(IFeedReceiver& receiver); // names them; the last alerts follow again
    void Tell(const Model& model, Time now, IFeedReceiver& receiver);

private:
    std::map<CString, AlertPlace> told_; // by list
};
} // namespace house
