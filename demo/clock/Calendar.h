// The days on which the house market trades. Its Taiwan and Hong Kong exchanges rest on the same days.
#pragma once

namespace house
{
// 0 Sunday to 6 Saturday.
int Weekday(int date);

// Trading days are counted, so that histories can step over weekends and holidays.
// A day without trading has the number of the last trading day before it.
int ToTradingDay(int date);
int TradingDayDate(int tradingDay);

bool IsTradingDay(int date);
} // namespace house
