// A market with a test's feed, and the window that fetches its notifications and passes them on, as in the program.
#pragma once

#include "RvProxy/Market.h"
#include "RvProxy/testing/TestFeed.h"
#include "ui/Wnd.h"

#include <functional>

class MarketHost : public CWnd
{
public:
    // Connects and opens the exchanges. Returns when all symbols are known.
    explicit MarketHost(std::vector<FeedSymbol> symbols, std::vector<SpreadRule> rules = {});
    explicit MarketHost(std::shared_ptr<TestFeed> feed);
    ~MarketHost() override;

    TestFeed& feed;
    std::vector<RvNotify> told;
    std::function<void(const RvNotify&)> onNotify;

    // Runs the program until it is true; gives up after 10 seconds.
    bool WaitFor(const std::function<bool()>& isTrue);
    // Waits for that notification and forgets all up to it.
    bool WaitFor(RvCode code, std::string_view symbol = {});
    // Runs the program until nothing more can come.
    void Settle();
    int Count(RvCode code, std::string_view symbol = {}) const;

private:
    void OnPosted(RvCode code, int id);
};
