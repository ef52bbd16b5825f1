/*
 * Picks the fixed notices of a trading day whose minute falls between two moments and writes each
 * as an XML message.
 */
#include "exchange/Messages.h"

#include "clock/Calendar.h"

namespace house
{
namespace
{
struct Announcement {
    int minute;
    const char* title;
    const char* text;
};
constexpr Announcement kAnnouncements[] = {
    {12 * 60, "盘後定价交易", "今日盘後定价交易时间为下午二时至二时三十分，以收盘价撮合。"},
    {17 * 60, "系统维护", "本周六 08:00 至 12:00 进行系统维护，期间无法登入。"},
};
} // namespace

std::vector<CString> ListMessages(Time after, Time until)
{
    constexpr const char* kForm =
        "<RTMsg2 Type='3' Lang='CN'><AppID>KYROBRUXAP</AppID><ID Type='1'/>"
        "<Date>%08d-%02d%02d00</Date><SeqNo>%d</SeqNo><Title>%s</Title><Text>%s</Text></RTMsg2>";
    std::vector<CString> messages;
    if (after.date != until.date || !IsTradingDay(until.date)) return messages;
    for (int number = 0; const auto& [minute, title, text] : kAnnouncements) {
        // Counted before the filter, so a notice keeps its number whichever span is asked for: on
        // 20240315 the second gets 403150 + 2 = 403152.
        ++number;
        // Whole minutes, start excluded and end included, so spans that join end to end yield each
        // notice once.
        if (after.Second() / 60 >= minute || until.Second() / 60 < minute) continue;
        messages.push_back(
            Format(kForm, until.date, minute / 60, minute % 60, until.date * 10 % 1'000'000 + number, title, text));
    }
    return messages;
}
} // namespace house
