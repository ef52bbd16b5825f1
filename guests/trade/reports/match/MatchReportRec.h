// One report of a watched account, read from a pushed line of fixed places. Lines are bytes: they are cut first.
#pragma once

#include "core/Text.h"
#include "core/Time.h"

struct CMatchReportRec {
    enum Event { None, Order, Fill, Cancel, Change, Reprice };
    enum Side { NoSide, Bought, Sold, Buying, Selling }; // the first two are fills

    // False when the line tells of no such event; what was read stays.
    bool ParseStock(std::string_view line);
    bool ParseFutOptLeg(std::string_view line, int leg);
    bool ParseFutOptSpread(std::string_view line); // both legs in one record, as the ticker shows them

    CString BuildDuplicateKey() const; // the same report, pushed again, has the same one
    CString GetEventText() const;
    bool IsAtLimit(bool up) const;

    int date = 0;
    int time = 0; // hhmmss
    CTime moment; // by which they are in order
    Event event = None;
    Side side = NoSide;
    bool isSecondLeg = false;
    bool isContract = false;
    int price = 0; // in the symbol's decimals
    int limitUp = 0;
    int limitDown = 0;
    int quantity = 0;
    int sequence = 0;

    CString messageID; // of the channel that it came by, with the line's place there
    int line = 0;

    CString timeText;
    CString orderNo;
    CString account;
    CString sideText;
    CString symbol;
    CString name;
    CString priceText;
    CString quantityText;
    CString message; // in place of a report

private:
    bool ParseStart(std::string_view line);
    void SetSymbol(int exchange, std::string_view code);
    void SetSide(char letter);
};

// How a line tells what it is about.
enum class MatchLine { Other, TooShort, Stock, Contract, Broken };
MatchLine GetMatchLine(std::string_view line);
bool HasSecondLeg(std::string_view line);
