// Why a page's symbol changes. Panes follow each other whatever the cause; a window that orders asks for it first,
// because the customer may be about to send what it shows.
#pragma once

#include <algorithm>
#include <utility>

enum class SymbolCause {
    Chosen,    // by the customer
    Ordered,   // by him, in a window that orders or for one: the others keep what he has begun there
    Automatic, // by the clock or the market: no window that orders follows
};

// All that changes while it exists has this cause, unless a stronger one is behind it.
class CSymbolChange
{
public:
    explicit CSymbolChange(SymbolCause cause) : former_(std::exchange(cause_, std::max(cause_, cause))) {}
    ~CSymbolChange() { cause_ = former_; }
    CSymbolChange(const CSymbolChange&) = delete;
    CSymbolChange& operator=(const CSymbolChange&) = delete;

    static SymbolCause GetCause() { return cause_; }

private:
    inline static SymbolCause cause_ = SymbolCause::Chosen;
    const SymbolCause former_;
};
