// Who writes the house market's news, and what about.
#pragma once

#include <span>
#include <string_view>

namespace house
{
// News about a company's sales. Its source begins with two forms of them, for a rise and for a fall.
inline constexpr std::string_view kSales = "CMP1";

// News about the days on which foreign investors went on buying or selling a company's shares. The third %s is which.
inline constexpr std::string_view kForeigners = "MKT2";

// News about what a company will pay this summer.
inline constexpr std::string_view kDividends = "CMP2";

// The first %s is a company, the second a figure between the two.
struct NewsForm {
    std::string_view category;
    const char* title;
    const char* text;
    int low = 0;
    int high = 0;
};

enum class NewsSubject { Taiwan, HongKong };

// Its headlines come at even intervals through the day.
struct NewsSource {
    const char* code; // at most four letters
    const char* name;
    int firstMinute = 0;
    int minutesBetween = 0;
    int headlines = 0;  // a day
    double leaning = 1; // towards large companies; 1 is none
    NewsSubject subject = NewsSubject::Taiwan;
    std::span<const NewsForm> forms;
};
std::span<const NewsSource> GetNewsSources();
const NewsSource* FindNewsSource(std::string_view code);

struct NewsTopic {
    const char* parent; // empty at the top
    const char* code;
    const char* name;
};
std::span<const NewsTopic> GetNewsTopics();
} // namespace house
