#include "program/ProcessWatch.h"

#include "KYLog/KYLog.h"
#include "base/AppSettings.h"
#include "core/Machine.h"
#include "core/Thread.h"
#include "program/StoreNotice.h"

namespace
{
constexpr int kMinute = 60'000;

void TrimWorkingSet()
{
    constexpr double kMostOfMachine = 0.33;
    const MemoryStatus memory = GetMemoryStatus();
    const int limit = GetAppSettings().limitsMemory ? 0 : static_cast<int>(memory.total * kMostOfMachine);
    if (memory.ownUse <= limit) return;
    MainLog.Info("nCurProcessMem(%d) > nLimitMemMB(%d)", memory.ownUse, limit);
    ReleaseFreeMemory();
}
} // namespace

std::vector<CString> CTimerShift::Beat(std::int64_t now)
{
    constexpr int kLate = 250, kFrozen = 2'000;
    constexpr int kFewestBeats = 100;
    constexpr double kMostLate = 0.3;
    if (!lastBeat_) lastBeat_ = lastReport_ = now;
    const std::int64_t gap = now - *std::exchange(lastBeat_, now);
    ++beats_;
    if (gap > kLate) ++lateBeats_;

    std::vector<CString> lines;
    if (gap >= kFrozen) lines.push_back(Format("TimerShift equal %d ms (record when more than 2 seconds)", gap));
    if (now - lastReport_ < 5 * kMinute) return lines;
    if (beats_ < kFewestBeats || lateBeats_ > kMostLate * beats_)
        lines.push_back(Format("TimerShift WM_TIMER count : %d , WM_TIMER busy count : %d", beats_, lateBeats_));
    lastReport_ = now;
    beats_ = lateBeats_ = 0;
    return lines;
}

void CProcessWatch::Start()
{
    if (GetAppSettings().systemTimeInterval > 0) beat_.Start(GetAppSettings().systemTimeInterval);
    minute_.Start(kMinute);
}

void CProcessWatch::OnBeat()
{
    for (const CString& line : shift_.Beat(GetTickCount()))
        MainLog.Info("%s", line);
}

void CProcessWatch::OnMinute()
{
    ++minutes_;
    if (minutes_ % 2 == 0) LogMemoryStatus();
    StoreWaiting();
    if (const int period = GetAppSettings().reuseMemoryTimer; period > 0 && minutes_ % period == 0) TrimWorkingSet();
}

void LogMemoryStatus()
{
    const MemoryStatus memory = GetMemoryStatus();
    MainLog.Info("Total Physical Mem: %d MB, MemoryLoad: %d%%, Total Physical Available Mem: %d MB, own: %d MB",
                 memory.total,
                 memory.load,
                 memory.available,
                 memory.ownUse);
}
