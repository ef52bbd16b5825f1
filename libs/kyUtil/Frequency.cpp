/*
 * Finds a period's place in kAll and derives its text, its command and the minute test from that
 * place, because the stored numbers do not follow the length of the periods.
 */
#include "kyUtil/Frequency.h"

#include "resources/texts/Periods.h"

namespace
{
// The order must match the texts that run on from PeriodTick and the commands from kFirstCommand:
// kMinute60 is at place 9, so its command is 8591.
constexpr std::array kAll{int{kTick},     int{kMinute1},     int{kMinute2},      int{kMinute3},       int{kMinute5},
                          int{kMinute10}, int{kMinute15},    int{kMinute20},     int{kMinute30},      int{kMinute60},
                          int{kMinute90}, int{kMinute120},   int{kMinute180},    int{kDay},           int{kWeek},
                          int{kMonth},    int{kAdjustedDay}, int{kAdjustedWeek}, int{kAdjustedMonth}, int{kQuarter},
                          int{kHalfYear}, int{kYear}};
constexpr int kFirstCommand = 8582;

// An unknown number gives 22, the size of kAll, which IsValid refuses.
int PlaceOf(int frequency) { return static_cast<int>(std::ranges::find(kAll, frequency) - kAll.begin()); }
} // namespace

std::span<const int> CFrequencyUtility::GetAll() { return kAll; }

bool CFrequencyUtility::IsValid(int frequency) { return PlaceOf(frequency) < std::ssize(kAll); }

bool CFrequencyUtility::IsMin(int frequency)
{
    return PlaceOf(frequency) > PlaceOf(kTick) && PlaceOf(frequency) < PlaceOf(kDay);
}

CString CFrequencyUtility::GetDlgString(int frequency)
{
    return IsValid(frequency) ? CString(TextId{text::PeriodTick.value + PlaceOf(frequency)}) : CString();
}

CommandId CFrequencyUtility::SwitchKChartPopupID(int frequency)
{
    return {IsValid(frequency) ? kFirstCommand + PlaceOf(frequency) : 0};
}
