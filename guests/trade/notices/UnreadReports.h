// Reports that their owners have not read yet, on the disk until they have. Each program has a file of its own there;
// what it leaves behind is told by the next one, however it has ended.
#pragma once

#include "core/OwnFile.h"
#include "kyTrade/Order.h"

#include <functional>
#include <optional>

class CUnreadReports
{
public:
    void Store(const std::vector<COrder>& reports); // in place of those before
    bool AreStored() const { return areStored_; }   // else he has been told that the disk refuses them

    // Of all owners, and nobody else gets them: they are to be stored before that returns.
    static void TakeLeft(const std::function<void(std::vector<COrder> reports)>& keep);

private:
    std::optional<COwnFile> file_;
    bool areStored_ = true;
};
