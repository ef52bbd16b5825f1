// The grid of account reports: rows in two grounds that are never selected, cells in the colors of their record, and
// keys that scroll.
#pragma once

#include "kyReport/ReportCtrl.h"

class CKyroReportPaintManager : public CRirEdiDodirAvi
{
public:
    CKyroReportPaintManager();

    void DrawColumn(CDC& dc, const CXTPReportColumn& column, const CRect& rect, int sortOrder) const override;
};

class CAuthMatchReportCtrl : public CRevUvezudAzev
{
public:
    CAuthMatchReportCtrl();

protected:
    void OnKeyDown(Key key) override;
};

class CAuthMatchReportRecordItemText : public CXTPReportRecordItemText
{
public:
    using CXTPReportRecordItemText::CXTPReportRecordItemText;
};

// Shows the product's name, and sorts by its id.
class CAuthMatchReportRecordItemProdID : public CXTPReportRecordItemText
{
public:
    CAuthMatchReportRecordItemProdID(CString text, CString id) : CXTPReportRecordItemText(std::move(text)), id_(id)
    {
        toolTip = std::move(id);
    }

protected:
    const CString& GetSortText() const override { return id_; }

private:
    const CString id_;
};

class CAuthMatchReportRecordItemNumber : public CXTPReportRecordItemNumber
{
public:
    enum class Zero { Shown, Hidden };
    explicit CAuthMatchReportRecordItemNumber(double value, Zero zero = Zero::Shown, CString suffix = {},
                                              int decimals = 0);
    CString GetCaption() const override;

private:
    const Zero zero_;
    const CString suffix_;
    const int decimals_;
};

// What the market says, as it was when the item last followed it.
class CAuthMatchReportRecordItemQuote : public CAuthMatchReportRecordItemNumber
{
public:
    using Read = std::function<std::pair<double, CString>()>; // the value and its text
    explicit CAuthMatchReportRecordItemQuote(Read read);
    void Follow();

private:
    const Read read_;
};
