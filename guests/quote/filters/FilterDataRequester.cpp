/*
 * Sends a query on a worker and posts what was read from the reply to a window. Each Fetch cancels
 * the request before it, drops the waiting jobs and gives the new one the next number, which the
 * receiver checks with IsCurrent. A failed transfer, a status other than 200 and a foreign
 * document all arrive as an empty optional.
 */
#include "quote/filters/FilterDataRequester.h"

#include "KYLog/KYLog.h"
#include "base/LoginValues.h"
#include "core/Http.h"
#include "core/Xml.h"

namespace
{
constexpr int kPatience = 15'000; // milliseconds

// "2024/05/31 13:30:00". Anything else is no time.
CTime ReadExpireTime(const CString& text)
{
    const std::vector<CString> parts = Split(Replace(Replace(text, "/", " "), ":", " "), " ");
    // Date and time must give exactly six numbers, so a date alone is refused.
    if (parts.size() != 6) return {};
    std::array<int, 6> numbers{};
    std::ranges::transform(parts, numbers.begin(), [](const CString& part) { return ToInt(part); });
    const auto [year, month, day, hour, minute, second] = numbers;
    // 2024, 5 and 31 become 20240531, the form in which IsValidDate checks the calendar.
    const int date = year * 10'000 + month * 100 + day;
    const bool isTime = hour >= 0 && hour < 24 && minute >= 0 && minute < 60 && second >= 0 && second < 60;
    return isTime && IsValidDate(date) ? CTime(year, month, day, hour, minute, second) : CTime();
}

// These characters separate symbols or their parts later on. An ID "C,D" would turn into two
// entries in the joined list.
bool IsPartOfID(const CString& text) { return !text.empty() && text.find_first_of(",.; ") == CString::npos; }
} // namespace

std::optional<FilterAnswer> FilterAnswer::Read(const CString& xml)
{
    const CXmlNode result = ReadXml(xml);
    // The root's name decides. A Result without rows is still an answer, one that found nothing.
    if (result.GetName() != "Result") return {};
    FilterAnswer answer{.expireTime = ReadExpireTime(result.GetAttribute("ExpireTime"))};
    for (const CXmlNode& row : result.GetChildren("Row")) {
        const CString code = row.GetAttribute("ID"), market = row.GetAttribute("Market");
        if (IsPartOfID(code) && IsPartOfID(market)) answer.symbols.push_back(code + "." + market);
    }
    return answer;
}

CFilterDataRequester::CFilterDataRequester() { worker_.Start(); }

CFilterDataRequester::~CFilterDataRequester()
{
    // Cancelled first, so that a running job can end early and does not use up its 15 seconds
    // while the worker stops.
    if (client_) client_->Cancel();
    worker_.Stop();
}

int CFilterDataRequester::Fetch(HWND window, const CString& address)
{
    if (client_) client_->Cancel();
    worker_.Clear();
    client_ = std::make_shared<CHttpClient>();
    HttpRequest request{.address = address, .timeout = kPatience};
    request.headers.Set("Rv-COOKIE", GetUserInfoValue("RvKEY"));
    request.headers.Set("Ver", "1");
    // The job takes copies and shares the client, so it needs nothing of this object, and a
    // replaced client lives until its Send returns.
    worker_.Post([client = client_, request = std::move(request), window, query = ++query_] {
        const HttpReply reply = client->Send(request);
        // A cancelled request posts nothing, as a newer one or the destructor has taken its place.
        if (reply.error == HttpError::Cancelled) return;
        constexpr int kFine = 200;
        std::optional<FilterAnswer> answer;
        if (reply.error == HttpError::None && reply.status == kFine) answer = FilterAnswer::Read(reply.body);
        if (!answer)
            MainLog.Warn("The contracts of a filter were not found: error %d, status %d",
                         static_cast<int>(reply.error),
                         reply.status);
        PostMessage(window, WM_FILTERRESULT(query, std::move(answer)));
    });
    return query_;
}
