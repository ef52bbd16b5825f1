// The columns of order lists, and what drops down from their volumes and prices.
#pragma once

#include "kyTrade/DealTypes.h"
#include "ui/ReportRecord.h"

class CStockTradeRec;

enum class PickerMode {
    None = -1,
    BoardLot = 0,
    OddLot = 1,
    Futures = 2,
    Options = 4,
    HongKong = 6,
    Emerging = 9,
    SpecialFutures = 10,
    SpecialOptions = 12,
};

// The value of a choice is a number in millionths, or stands for a price type.
class CVazPicker
{
public:
    explicit CVazPicker(PickerMode mode) : mode_(mode) {}
    virtual ~CVazPicker() = default;

    PickerMode GetPickerType() const { return mode_; }
    virtual std::vector<ReportChoice> FillData(const CStockTradeRec* row, double value) const = 0;

    static ReportChoice MakeChoice(double number);
    static ReportChoice MakeChoice(Lm_PT type);
    static double GetNumber(const ReportChoice& choice);
    static std::optional<Lm_PT> GetPriceType(const ReportChoice& choice);

private:
    PickerMode mode_;
};

class CVazVolPicker : public CVazPicker
{
public:
    using CVazPicker::CVazPicker;
    std::vector<ReportChoice> FillData(const CStockTradeRec* row, double value) const override;
};

// Price types, and the valid prices around the cell's.
class CVazPricePicker2 : public CVazPicker
{
public:
    explicit CVazPricePicker2(PickerMode mode);
    std::vector<ReportChoice> FillData(const CStockTradeRec* row, double value) const override;

    std::vector<Lm_PT> priceTypes; // at first those that its mode knows
};

class CZuzEravevOze : public CXTPReportColumn
{
public:
    using CXTPReportColumn::CXTPReportColumn;
    void SetPicker(std::unique_ptr<CVazPicker> picker) { picker_ = std::move(picker); }
    CVazPicker* GetPicker() const { return picker_.get(); }

private:
    std::unique_ptr<CVazPicker> picker_;
};

// Of check boxes. A click on its title never sorts: views tick all rows there.
class CVuvAriZadUzove : public CZuzEravevOze
{
public:
    CVuvAriZadUzove();
};
