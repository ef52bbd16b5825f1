#include "kyReportBase/ReportHeader.h"

CCustomReportHeader::CCustomReportHeader(CXTPReportControl& report) : report_(report)
{
    CXTPReportControl::Options options = report.GetOptions();
    options.canBeUnsorted = true;
    report.SetOptions(options);
}

void CCustomReportHeader::InitHeader(CXTPReportControl& report, std::span<const KyroFieldReport> table)
{
    report.GetColumns().Clear();
    for (const KyroFieldReport& field : table) {
        CXTPReportColumn& column = report.GetColumns().Add(field.make());
        if (const CString title = field.title; !title.empty()) column.caption = title;
        column.itemIndex = field.itemIndex;
        column.width = field.width;
        column.alignment = field.alignment;
        column.isSortable &= field.isSortable;
        column.isEditable = field.isEditable;
        column.isVisible = field.isVisible;
        column.isAutoSize = field.fits;
    }
    report.Populate();
}

void CTreeReportHeader::InitTreeReportHeader(CXTPReportControl& report, std::span<const TreeReportHeaderField> groups,
                                             std::span<const KyroFieldReport> table)
{
    CCustomReportHeader::InitHeader(report, table);
    for (const auto& [title, firstItem, lastItem] : groups) {
        for (int item = firstItem; item <= lastItem; ++item) {
            if (CXTPReportColumn* const column = report.GetColumns().Find(item)) column->groupCaption = title;
        }
    }
    report.Populate();
}
