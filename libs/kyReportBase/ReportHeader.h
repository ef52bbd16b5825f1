// The columns of a report, out of a table.
#pragma once

#include "core/Ids.h"
#include "ui/ReportControl.h"

#include <span>

template <class Column>
std::shared_ptr<CXTPReportColumn> MakeColumn()
{
    return std::make_shared<Column>();
}

struct KyroFieldReport {
    std::shared_ptr<CXTPReportColumn> (*make)() = MakeColumn<CXTPReportColumn>;
    int itemIndex = 0;
    TextId title{0};
    int width = 0;
    unsigned alignment = 0; // DT_LEFT, DT_CENTER or DT_RIGHT
    bool isSortable = true;
    bool isEditable = false; // its cells react to the user
    bool isVisible = true;
    bool fits = true; // takes part when widths are fitted
};

class CCustomReportHeader
{
public:
    explicit CCustomReportHeader(CXTPReportControl& report); // from now on a third click on a title unsorts

    static void InitHeader(CXTPReportControl& report,
                           std::span<const KyroFieldReport> table); // in place of its columns

    void DoSortReset() { report_.SetSortOrder(-1, 0); } // nobody is told

private:
    CXTPReportControl& report_;
};
