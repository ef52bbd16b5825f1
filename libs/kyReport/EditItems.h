// The cells in which an order is entered. Each keeps its value for itself: the view hears of a change, and writes it
// into the row's order.
#pragma once

#include "kyReport/Items.h"
#include "kyTrade/DealTypes.h"

#include <set>

// Buy or sell; also by the keys B and S. RN_CONTROLCHANGED tells of it.
class CVazRecItemRadio : public CXTPReportRecordItem
{
public:
    explicit CVazRecItemRadio(Lm_BS side) : side_(side) {}
    Lm_BS GetValue() const { return side_; }
    void SetValue(Lm_BS side) { side_ = side; }
    void DisableRadio(bool disable) { isEditable = !disable; }

    CString GetCaption() const override;
    std::optional<double> GetNumber() const override { return static_cast<int>(side_); }
    void GetItemMetrics(const ReportCell&, ReportMetrics& metrics) override;
    void Draw(CDC& dc, const ReportCell& cell, const ReportMetrics& metrics) override;
    int GetExtraWidth(const ReportCell& cell) const override;
    int HitTest(const ReportCell& cell) const override
    {
        return cell.point && cell.point->x >= cell.rect.CenterPoint().x;
    }
    void OnClick(const ReportCell& cell) override;
    bool OnKeyDown(const ReportCell& cell, Key key) override;
    bool HasLetter(const CString& typed) const override;

private:
    void Choose(const ReportCell& cell, Lm_BS side);

    Lm_BS side_;
};

// One of its choices, or of its column's. RN_VALUECHANGED tells of it.
class CVazRecItemCombo : public CXTPReportRecordItem
{
public:
    explicit CVazRecItemCombo(std::int64_t value = 0) : value_(value) {}
    std::int64_t GetValue() const { return value_; }
    void SetValue(std::int64_t value) { value_ = value; }
    void Enable(bool enable) { isEnabled = enable; }

    std::optional<double> GetNumber() const override { return static_cast<double>(value_); }
    void GetItemMetrics(const ReportCell& cell, ReportMetrics& metrics) override;
    bool IsChosen(const ReportChoice& choice) const override { return choice.value == value_; }
    void OnChosen(const ReportCell& cell, const ReportChoice& choice) override;

private:
    std::int64_t value_;
};

// A code of the order, which has its name even when it is not among the choices.
template <class Code>
class CVazRecItemComboOf : public CVazRecItemCombo
{
public:
    explicit CVazRecItemComboOf(Code code) : CVazRecItemCombo(static_cast<int>(code)) {}
    Code GetCode() const { return static_cast<Code>(GetValue()); }
    void SetCode(Code code) { SetValue(static_cast<int>(code)); }
    void SetChoices(const std::vector<Code>& codes);
    CString GetCaption() const override;
};
using CVazRecItemComboTT = CVazRecItemComboOf<Lm_TT>;
using CVazRecItemComboOT = CVazRecItemComboOf<Lm_OT>;
using CVazRecItemComboCond = CVazRecItemComboOf<Lm_COND>;
using CVazRecItemComboOffset = CVazRecItemComboOf<Lm_OFFSET>;

// The broker who recommends an emerging stock.
class CVazRecItemComboBroke : public CXTPReportRecordItem
{
public:
    CVazRecItemComboBroke(CString id, CString name) : id_(std::move(id)), name_(std::move(name)) {}
    const CString& GetID() const { return id_; }
    const CString& GetName() const { return name_; }

    CString GetCaption() const override { return Trim(id_ + " " + name_); }
    std::vector<ReportChoice> GetChoices(const ReportCell& cell) const override;
    void OnChosen(const ReportCell& cell, const ReportChoice& choice) override;

protected:
    const CString& GetSortText() const override { return id_; }
    bool HasDropButton(const ReportCell&) const override { return true; }

private:
    CString id_;
    CString name_;
};

// A number that is typed.
class CVazRecItemEdit : public CXTPReportRecordItemNumber
{
public:
    explicit CVazRecItemEdit(double value = 0) : CXTPReportRecordItemNumber(value) {}
    void SetDP(int decimals) { SetFormatString(Format("%%.%df", decimals)); }
    void SetCanMinus(bool can) { canMinus_ = can; }
    void SetCanZero(bool can) { canZero_ = can; }

protected:
    CString CheckValue(const ReportCell& cell, double value) const override;

    bool canMinus_ = true;
    bool canZero_ = true;
};

enum class SpinKind { Price = 1, Volume = 2 };

// A volume or a price that is typed, stepped by arrows or by plus and minus, or picked. RN_VALUECHANGED tells of it.
class CVazRecItemComboSpin : public CVazRecItemEdit
{
public:
    CVazRecItemComboSpin(double value, SpinKind kind);
    void EnableCombo(bool enable) { hasCombo_ = enable; }

    enum Part { Text, Up, Down, Drop, Button };
    CRect GetPartRect(const ReportCell& cell, Part part) const; // empty where it has none

    void GetItemMetrics(const ReportCell& cell, ReportMetrics& metrics) override;
    void Draw(CDC& dc, const ReportCell& cell, const ReportMetrics& metrics) override;
    int GetExtraWidth(const ReportCell& cell) const override;
    int HitTest(const ReportCell& cell) const override;
    void OnClick(const ReportCell& cell) override;
    bool RepeatsClick(const ReportCell& cell) const override { return HitTest(cell) == Up || HitTest(cell) == Down; }
    bool Spin(const ReportCell& cell, int direction) override;
    std::vector<ReportChoice> GetChoices(const ReportCell& cell) const override;
    void OnChosen(const ReportCell& cell, const ReportChoice& choice) override;
    std::vector<CString> ListLongTexts(const ReportCell& cell) const override;

protected:
    CString CheckValue(const ReportCell& cell, double value) const override;
    bool HasDropButton(const ReportCell& cell) const override;
    virtual bool HasButton(const ReportCell&) const { return false; }

private:
    void Take(const ReportCell& cell, double value);

    SpinKind kind_;
    bool hasCombo_ = true;
};

// A price or a price type. Another type is told by RN_CONTROLCHANGED; a price that is entered makes it a limit.
class CVazRecItemComboSpinButton : public CVazRecItemComboSpin
{
public:
    CVazRecItemComboSpinButton(double price, Lm_PT type) : CVazRecItemComboSpin(price, SpinKind::Price), type_(type) {}
    Lm_PT GetPriceType() const { return type_; }
    void SetPriceType(Lm_PT type) { type_ = type; }
    bool IsPickerChoice() const { return isPickerChoice_; } // of the last type: else it came by the market button

    void EnableButton(bool enable) { hasButton_ = enable; }
    void SetEnablebyConstraintData(bool enable, Lm_PT type);

    CString GetCaption() const override;
    CString GetEditText() const override;
    CString OnEditChanged(const ReportCell& cell, const CString& text) override;
    void Draw(CDC& dc, const ReportCell& cell, const ReportMetrics& metrics) override;
    void OnClick(const ReportCell& cell) override;
    std::vector<ReportChoice> GetChoices(const ReportCell& cell) const override;
    void OnChosen(const ReportCell& cell, const ReportChoice& choice) override;

protected:
    bool HasButton(const ReportCell&) const override { return hasButton_ && !disabled_.contains(Lm_PT::Market); }

private:
    Lm_PT type_;
    std::set<Lm_PT> disabled_;
    bool hasButton_ = true;
    bool isPickerChoice_ = false;
};
