// Small tables beside a ladder: a caption for each row, and values that the panel writes.
#pragma once

#include "core/Ids.h"
#include "kyReport/ReportCtrl.h"

// A caption lies on a blue ground; the color of a value tells its side, or whether it is a gain or a loss.
class CCustomRecordItem5 : public CXTPReportRecordItemText
{
public:
    enum class Kind { Buy = 0, Sell = 1, Caption = 2, Plain = 3, Gain = 4 };
    CCustomRecordItem5(CString text, Kind kind, bool isLarge);

    void GetItemMetrics(const ReportCell& cell, ReportMetrics& metrics) override;
    void Draw(CDC& dc, const ReportCell& cell, const ReportMetrics& metrics) override;

private:
    const Kind kind_;
    const bool isLarge_;
};

class CSideTable : public CRevUvezudAzev
{
public:
    struct Column {
        TextId title{0};
        CCustomRecordItem5::Kind kind = CCustomRecordItem5::Kind::Plain;
    };
    struct Row {
        TextId caption;
        bool isLarge = false;
        std::optional<CCustomRecordItem5::Kind> kind = {}; // in place of its columns'
    };
    CSideTable(std::vector<Column> columns, std::vector<Row> rows); // the first column is that of the captions

    bool Create(CWnd& parent, int id);
    void SetValue(int row, int column, const CString& text); // columns count from 1
    CString GetValue(int row, int column) { return GetCellText(row, column); }
    void ClearValues();
    int GetBestHeight() const;

protected:
    void OnSize(CSize size) override;
    void OnLButtonDown(Keys, CPoint) override {} // nothing to choose here
    void OnLButtonDblClk(Keys, CPoint) override {}
    void OnRButtonDown(Keys, CPoint) override {}

private:
    void OnClickedAside() {}

    const int columns_;
};
