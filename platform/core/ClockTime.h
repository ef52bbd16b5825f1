// Times of a day as exchanges write them: 93015 is 9:30:15.
#pragma once

constexpr int ToClock(int second) { return second / 3600 * 10'000 + second / 60 % 60 * 100 + second % 60; }
constexpr int ToSecondOfDay(int clock) { return clock / 10'000 * 3600 + clock / 100 % 100 * 60 + clock % 100; }
