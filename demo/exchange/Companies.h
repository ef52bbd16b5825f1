// What there is to read about a symbol beside its quote. Prices, shares and earnings are those of this market; the
// accounts, owners and dealings around them are made up, and the same each time.
#pragma once

#include "exchange/Model.h"

#include <span>

namespace house
{
// In HTML, with the classes of the program's style: a cell with a sign has the color of a rise or a fall.
struct Sheet {
    CString title;
    std::vector<CString> header; // none: each row is a name and its value
    std::vector<std::vector<CString>> rows;
    int words = 1; // the columns of words; those of figures follow

    CString ToHtml() const;
};

enum class Topic {
    Facts,
    Performance,
    Earnings,
    Revenue,
    Dividends,
    Capital,
    Owners,
    Distribution,
    Institutions,
    Margin,
    Brokers,
    Calendar,
    Valuation,
    Forecast,
    Ratings,
    Holdings,
    NetValue,
};

int GetToday(const Security& security);                   // the trading day that is on, or was on last
double GetSales(const Security& company, int date);       // of the month before, in whole money
double GetSalesGrowth(const Security& company, int date); // the same within a year, in percent
CString WriteDay(int tradingDay);
CString WritePrice(const Security& security, int price);

Sheet MakeSheet(const Model& model, int security, Topic topic); // without rows: there is nothing to tell
// Side by side, as far as there is room. Empty: there is nothing to tell.
CString WriteSheets(const Model& model, int security, std::span<const Topic> topics);
CString WriteBasicAnalysis(const Model& model, int security);
} // namespace house
