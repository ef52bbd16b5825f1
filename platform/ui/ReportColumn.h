// The columns of a report. A column shows the item of its index in every record, wherever it stands.
#pragma once

#include "core/Text.h"
#include "ui/Bitmap.h"

#include <memory>
#include <vector>

struct ReportChoice {
    CString text;
    std::int64_t value = 0;
    bool isEnabled = true;
};

// How a cell is edited: a column's, unless the item has options of its own.
struct CXTPReportRecordItemEditOptions {
    void AddConstraint(CString text, std::int64_t value) { choices.push_back({std::move(text), value}); }

    std::vector<ReportChoice> choices; // drop down from the cell
    int maxLength = -1;
};

class CXTPReportColumn
{
public:
    CXTPReportColumn() = default;
    CXTPReportColumn(int index, CString title, int pixels) : itemIndex(index), caption(std::move(title)), width(pixels)
    {
    }
    virtual ~CXTPReportColumn() = default;

    // Changes show after the report's Populate.
    int itemIndex = 0;
    CString caption;
    CString groupCaption; // neighbours with the same one share a title above their own
    CString footer;
    CString longText; // for one like this it has room before that comes
    CBitmap icon;
    int width = 80;
    unsigned alignment = 0; // DT_LEFT, DT_CENTER or DT_RIGHT
    bool isVisible = true;
    bool isSortable = true;
    bool isSizable = true;
    bool isEditable = false; // its cells react to the user
    bool isAutoSize = true;  // takes part when widths are fitted, until the user gives it one
    CXTPReportRecordItemEditOptions editOptions;
};

class CXTPReportColumns
{
public:
    using Ptr = std::shared_ptr<CXTPReportColumn>;

    CXTPReportColumn& Add(Ptr column) { return *all_.emplace_back(std::move(column)); }
    CXTPReportColumn& Add(int itemIndex, CString caption, int width);
    void Clear() { all_.clear(); }

    int GetCount() const { return static_cast<int>(all_.size()); }
    CXTPReportColumn* Find(int itemIndex) const;            // null: none shows it
    const std::vector<Ptr>& GetAll() const { return all_; } // from left to right
    std::vector<Ptr> GetVisible() const;

private:
    std::vector<Ptr> all_;
};
