// The periods of charts, by the numbers that settings store.
#pragma once

#include "core/Ids.h"

#include <span>

enum Frequency : int {
    kTick = 1,
    kMinute1 = 2,
    kMinute2 = 18,
    kMinute3 = 19,
    kMinute5 = 3,
    kMinute10 = 4,
    kMinute15 = 5,
    kMinute20 = 17,
    kMinute30 = 6,
    kMinute60 = 7,
    kMinute90 = 20,
    kMinute120 = 21,
    kMinute180 = 22,
    kDay = 8,
    kWeek = 9,
    kMonth = 10,
    kAdjustedDay = 11, // an adjusted period is its plain one and 3
    kAdjustedWeek = 12,
    kAdjustedMonth = 13,
    kQuarter = 14,
    kHalfYear = 15,
    kYear = 16,
};

class CFrequencyUtility
{
public:
    static std::span<const int> GetAll(); // in the order of every menu and list
    static bool IsValid(int frequency);

    static bool IsTick(int frequency) { return frequency == kTick; }
    static bool IsMin(int frequency); // one minute to three hours
    static bool IsDAdjustD(int frequency) { return frequency == kDay || frequency == kAdjustedDay; }
    static bool IsWAdjustW(int frequency) { return frequency == kWeek || frequency == kAdjustedWeek; }
    static bool IsMAdjustM(int frequency) { return frequency == kMonth || frequency == kAdjustedMonth; }
    static bool IsAdjustDWM(int frequency) { return frequency >= kAdjustedDay && frequency <= kAdjustedMonth; }

    static CString GetDlgString(int frequency);

    // The command of the period menus.
    static CommandId SwitchKChartPopupID(int frequency);
};
