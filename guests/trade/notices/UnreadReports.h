// Reports that their owners have not read yet, on the disk until they have. Each object has a file of its own there.
// What it leaves behind, however its program has ended, is told by the one in which their owner logs in next.
#pragma once

#include "core/OwnFile.h"
#include "kyTrade/Order.h"

#include <functional>
#include <optional>

// The ReportFlags of what is no report: its owner may have missed rows.
inline constexpr unsigned kMissedRows = 0x10000;

class CUnreadReports
{
public:
    void Store(const std::vector<COrder>& reports); // in place of those before
    bool AreStored() const { return areStored_; }   // else he has been told that the disk refuses them

    // Nobody else gets them. They are in its own file until the next Store.
    std::vector<COrder> TakeLeft(const std::function<bool(const COrder& report)>& isMeant);

private:
    void Add(const std::vector<COrder>& reports);

    std::optional<COwnFile> file_;
    bool areStored_ = true;
};
