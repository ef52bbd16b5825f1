// Symbols that change by the clock or with the market, and not because the customer has chosen them. Panes follow each
// other then too. An order form doesn't: he may be about to send what it shows.
#pragma once

class CAutomaticChange
{
public:
    CAutomaticChange() { ++running_; }
    ~CAutomaticChange() { --running_; }
    CAutomaticChange(const CAutomaticChange&) = delete;
    CAutomaticChange& operator=(const CAutomaticChange&) = delete;

    static bool IsRunning() { return running_ > 0; }

private:
    inline static int running_ = 0;
};
