// Tells the log how long a step of the start or of the end has taken, when its scope ends.
#pragma once

#include "KYLog/KYLog.h"
#include "core/Thread.h"

class CTimeCostLog
{
public:
    explicit CTimeCostLog(const char* step) : step_(step) {}
    ~CTimeCostLog() { MainLog.Info("%s\t\tTimeCost: %d", step_, GetTickCount() - begin_); }
    CTimeCostLog(const CTimeCostLog&) = delete;
    CTimeCostLog& operator=(const CTimeCostLog&) = delete;

private:
    const char* step_;
    std::int64_t begin_ = GetTickCount();
};
