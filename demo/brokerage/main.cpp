// The house brokerage as a program of its own: house_brokerage FOLDER [yyyymmdd hhmmss]
// It ends with its input. The first line of its output are the settings with which the trading plug-in reaches it.
#include "brokerage/Brokerage.h"
#include "clock/Clock.h"
#include "core/File.h"
#include "exchange/MarketPrices.h"

#include <iostream>

namespace
{
// hhmmss as milliseconds since midnight.
int ReadClock(const CString& text)
{
    const int clock = ToInt(text);
    return ((clock / 10000 * 60 + clock / 100 % 100) * 60 + clock % 100) * 1000;
}
} // namespace

int main(int count, char** arguments)
{
    if (count != 2 && count != 4) {
        std::cerr << "house_brokerage FOLDER [yyyymmdd hhmmss]\n";
        return 2;
    }
    SetWritableFolder(arguments[1]);
    if (count == 4) house::SetClock({ToInt(arguments[2]), ReadClock(arguments[3])});
    house::Market market;
    house::MarketPrices prices(market);
    market.GetModel(); // so that no customer waits until the market is made
    const CBrokerage brokerage("User/Brokerage", prices);
    std::cout << brokerage.GetConfiguration() << std::endl;
    std::cin.ignore(std::numeric_limits<std::streamsize>::max());
}
