// A cell of a query's list.
#pragma once

#include "LmProxy2/TradeCodes.h"
#include "core/Ids.h"
#include "ui/ReportRecord.h"

struct QueryCell {
    CString text;
    std::optional<double> number; // by which it sorts
};

class CQueryItem : public CXTPReportRecordItem
{
public:
    explicit CQueryItem(QueryCell cell) { Show(std::move(cell)); }
    void Show(QueryCell cell);
    void ColorGain(); // a gain and a loss are told apart by more than a sign
    void ColorSide(Lm_BS side);
    std::optional<double> GetNumber() const override { return number_; }

private:
    std::optional<double> number_;
};
