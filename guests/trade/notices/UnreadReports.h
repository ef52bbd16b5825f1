// Reports of orders that have gone wrong, on the disk until their owners have closed them. Each program has a file of
// its own there; what it leaves behind is told by the next one, however it has ended.
#pragma once

#include "core/OwnFile.h"
#include "kyTrade/Order.h"

#include <optional>

class CUnreadReports
{
public:
    void Store(const std::vector<COrder>& reports); // in place of those before
    bool AreStored() const { return areStored_; }   // else he has been told that the disk refuses them

    static std::vector<COrder> TakeLeft(); // of all owners; nobody else gets them

private:
    std::optional<COwnFile> file_;
    bool areStored_ = true;
};
