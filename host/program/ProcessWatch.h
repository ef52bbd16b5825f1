// Keeps an eye on the program itself: the log tells when its windows did not answer and how memory stands, and memory
// that it no longer needs goes back to the system.
#pragma once

#include "ui/Timer.h"

// Finds out from the beats of a timer when the thread that serves it was busy.
class CTimerShift
{
public:
    // What the log should say after a beat at this time, in milliseconds; mostly nothing.
    std::vector<CString> Beat(std::int64_t now);

private:
    std::optional<std::int64_t> lastBeat_;
    std::int64_t lastReport_ = 0;
    int beats_ = 0;
    int lateBeats_ = 0;
};

class CProcessWatch : public CCmdTarget
{
public:
    void Start();

private:
    void OnBeat();
    void OnMinute();

    CTimerShift shift_;
    CTimer beat_{this, &CProcessWatch::OnBeat};
    CTimer minute_{this, &CProcessWatch::OnMinute};
    int minutes_ = 0;
};

void LogMemoryStatus();
