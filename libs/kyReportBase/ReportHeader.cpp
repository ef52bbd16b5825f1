/*
 * Fills a report's columns from a table of field descriptions, and sets the report up so that its
 * sorting can be undone.
 */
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
        // The column made by the table's function has its say too: the table can take sorting
        // away, but cannot give it to a column that refuses it.
        column.isSortable &= field.isSortable;
        column.isEditable = field.isEditable;
        column.isVisible = field.isVisible;
        column.isAutoSize = field.fits;
    }
    report.Populate();
}
