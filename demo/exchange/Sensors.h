// The strategies that watch the house market for everybody. Their alerts are pushed: the last ones
// when the line begins to stand, then each one as it comes.
#pragma once

#include "RvProxy/Feed.h"
#include "exchange/Model.h"

namespace house
{
struct Sensor {
    const char* id; // 36 characters
    const char* name;
    const char* message;
    int exchange;
    bool (*notices)(const Tape& tape, int minute); // which is over
};
std::span<const Sensor> ListSensors();

class Sensors
{
public:
    void Begin(IFeedReceiver& receiver); // names them; the last alerts follow again
    void Tell(const Model& model, Time now, IFeedReceiver& receiver);

private:
    std::map<const Sensor*, int> told_; // how many minutes
};
} // namespace house
