#include "clock/Calendar.h"

#include "core/Time.h"

#include <algorithm>
#include <array>
#include <vector>

namespace house
{
namespace
{
constexpr int kFirstYear = 2000;
constexpr int kLastYear = 2060;

// Month and day of the holidays that keep their date.
constexpr std::array kFixedHolidays = {101, 228, 404, 405, 501, 1010};

// First day of the lunar year, dragon boat and mid-autumn festival. From 2036 on, only the fixed holidays are known.
struct LunarYear {
    int year, newYear, dragonBoat, midAutumn;
};
constexpr std::array kLunarYears = {
    LunarYear{2015, 219, 620, 927}, LunarYear{2016, 208, 609, 915},  LunarYear{2017, 128, 530, 1004},
    LunarYear{2018, 216, 618, 924}, LunarYear{2019, 205, 607, 913},  LunarYear{2020, 125, 625, 1001},
    LunarYear{2021, 212, 614, 921}, LunarYear{2022, 201, 603, 910},  LunarYear{2023, 122, 622, 929},
    LunarYear{2024, 210, 610, 917}, LunarYear{2025, 129, 531, 1006}, LunarYear{2026, 217, 619, 925},
    LunarYear{2027, 206, 609, 915}, LunarYear{2028, 126, 528, 1003}, LunarYear{2029, 213, 616, 922},
    LunarYear{2030, 203, 605, 912}, LunarYear{2031, 123, 624, 1001}, LunarYear{2032, 211, 612, 919},
    LunarYear{2033, 131, 601, 908}, LunarYear{2034, 219, 620, 927},  LunarYear{2035, 208, 610, 916},
};

// The new year's holidays begin two days before it and end four days after it.
constexpr int kDaysBeforeNewYear = 2;
constexpr int kDaysAfterNewYear = 4;

bool IsHoliday(int date)
{
    const int monthDay = date % 10000;
    if (std::ranges::find(kFixedHolidays, monthDay) != kFixedHolidays.end()) return true;
    const auto lunar = std::ranges::find(kLunarYears, date / 10000, &LunarYear::year);
    if (lunar == kLunarYears.end()) return false;
    const int sinceNewYear = CountDays(lunar->year * 10000 + lunar->newYear, date);
    return monthDay == lunar->dragonBoat || monthDay == lunar->midAutumn ||
           (sinceNewYear >= -kDaysBeforeNewYear && sinceNewYear <= kDaysAfterNewYear);
}

const std::vector<int>& TradingDays()
{
    static const std::vector<int> days = [] {
        std::vector<int> found;
        for (int date = kFirstYear * 10000 + 101; date / 10000 <= kLastYear; date = AddDays(date, 1)) {
            if (Weekday(date) % 6 != 0 && !IsHoliday(date)) found.push_back(date);
        }
        return found;
    }();
    return days;
}
} // namespace

int Weekday(int date) { return CTime::FromDate(date).GetDayOfWeek() - 1; }

int ToTradingDay(int date)
{
    const auto& all = TradingDays();
    const auto after = std::ranges::upper_bound(all, date);
    return std::max(static_cast<int>(after - all.begin()) - 1, 0);
}

int TradingDayDate(int tradingDay)
{
    const auto& all = TradingDays();
    return all[static_cast<std::size_t>(std::clamp(tradingDay, 0, static_cast<int>(all.size()) - 1))];
}

bool IsTradingDay(int date) { return TradingDayDate(ToTradingDay(date)) == date; }
} // namespace house
