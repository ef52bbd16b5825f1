#include "LmProxy2/ContractTime.h"

#include "LmProxy2/Inside.h"

CTime ReadContractTime(int tradingDay, int time)
{
    constexpr int kEvening = 14'50'00, kMorning = 8'00'00, kSunday = 1, kSaturday = 7;
    if (tradingDay <= 0 || (time >= kMorning && time < kEvening)) return ReadMoment(tradingDay, time);
    const auto rests = [](int day) {
        const int weekday = CTime::FromDate(day).GetDayOfWeek();
        return weekday == kSaturday || weekday == kSunday;
    };
    int evening = AddDays(tradingDay, -1);
    while (rests(evening))
        evening = AddDays(evening, -1);
    return ReadMoment(time >= kEvening ? evening : AddDays(evening, 1), time);
}
