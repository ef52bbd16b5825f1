// Cells that show something, and those that are ticked or pressed.
#pragma once

#include "kyReport/ReportCtrl.h"

// Shows the product's text, and sorts by its id.
class CReportRecordItemProdID : public CXTPReportRecordItemText
{
public:
    explicit CReportRecordItemProdID(CString text, CString id = {})
        : CXTPReportRecordItemText(std::move(text)), id_(std::move(id))
    {
    }
    const CString& GetID() const { return id_; }

protected:
    const CString& GetSortText() const override { return id_.empty() ? GetValue() : id_; }

private:
    CString id_;
};

// With its thousands apart; a missing one is "--".
class CReportRecordItemNumber : public CXTPReportRecordItemNumber
{
public:
    static constexpr int kAsNeeded = -1;
    explicit CReportRecordItemNumber(double value = 0, int decimals = kAsNeeded, CString suffix = {},
                                     CString prefix = {});

    void SetInvalidValueShowSpace(bool blank) { blanksInvalid_ = blank; } // 0 too
    CString GetCaption() const override;

private:
    CString suffix_;
    CString prefix_;
    bool blanksInvalid_ = false;
};

class CQuickRecordItemNumber : public CXTPReportRecordItemNumber
{
public:
    explicit CQuickRecordItemNumber(double value = 0, bool trims = true)
        : CXTPReportRecordItemNumber(value), trims_(trims)
    {
    }
    void GetItemMetrics(const ReportCell& cell, ReportMetrics& metrics) override;

private:
    bool trims_;
};

class CVazRecItemCheck : public CXTPReportRecordItem
{
public:
    explicit CVazRecItemCheck(bool checked = false, CString text = {});
    std::optional<double> GetNumber() const override { return isChecked; }

protected:
    void OnCheckClicked(const ReportCell& cell) override;
};

// Changes nothing by itself: the list hears RN_BUTTONCLICK, and flips its own flag.
class CRecordItemVirtualCheck : public CVazRecItemCheck
{
public:
    using CVazRecItemCheck::CVazRecItemCheck;

protected:
    void OnCheckClicked(const ReportCell& cell) override { cell.control->Notify(RN_BUTTONCLICK, cell); }
};

// The list makes it a link for the rows that have more to tell.
class CRecordItemVirtualText : public CXTPReportRecordItemText
{
public:
    using CXTPReportRecordItemText::CXTPReportRecordItemText;
};

namespace rowcommand
{
inline constexpr int CancelTouched = 6900;
inline constexpr int CancelOrder = 6901;
inline constexpr int ChangeVolume = 6902;
inline constexpr int ChasePrice = 6903;
inline constexpr int Delete = 6905;
inline constexpr int Send = 6907; // with the look of a direction: reverse
inline constexpr int SameWay = 6908;
inline constexpr int Details = 6914;
inline constexpr int Edit = 6917;
inline constexpr int KeepOrder = 6918;
inline constexpr int Product = 6952;
} // namespace rowcommand

struct RowAction {
    static constexpr int kDirectionLook = 8;

    int command = 0;
    int look = 0;
    bool isEnabled = true;
    CString caption; // none: the command's own
};
using CActionArgs = std::vector<RowAction>;

// Buttons side by side; one that is narrow shows a single character. From the keyboard several of them are a menu.
class CVazRecItemButton : public CXTPReportRecordItem
{
public:
    explicit CVazRecItemButton(CActionArgs list) : actions(std::move(list)) {}

    CActionArgs actions;

    CRect GetButtonRect(const ReportCell& cell, int index) const;
    bool ReactsToUser(const ReportCell&) const override { return isEnabled; }
    void Draw(CDC& dc, const ReportCell& cell, const ReportMetrics& metrics) override;
    int GetExtraWidth(const ReportCell& cell) const override;
    std::optional<ToolTip> GetToolTip(const ReportCell& cell) const override;
    int HitTest(const ReportCell& cell) const override; // -1: none
    void OnClick(const ReportCell& cell) override;
    std::vector<ReportChoice> GetChoices(const ReportCell& cell) const override;
    bool IsChosen(const ReportChoice&) const override { return false; }
    void OnChosen(const ReportCell& cell, const ReportChoice& choice) override;
};

class CVazRecItemSingleButton : public CVazRecItemButton
{
public:
    CVazRecItemSingleButton(CString text, int command)
        : CVazRecItemButton({{.command = command, .caption = std::move(text)}})
    {
    }
};

// The list sets its actions at RN_BEFOREDRAW.
class CRecordItemVirtualButton : public CVazRecItemButton
{
public:
    using CVazRecItemButton::CVazRecItemButton;
};

// Of a ladder: it is there only while its first action is enabled.
class CQTReportItemButton : public CVazRecItemButton
{
public:
    using CVazRecItemButton::CVazRecItemButton;
    bool IsShown() const { return !actions.empty() && actions.front().isEnabled; }
    void Draw(CDC& dc, const ReportCell& cell, const ReportMetrics& metrics) override;
    std::optional<ToolTip> GetToolTip(const ReportCell& cell) const override;
};

// Of a ladder, which says how it stands to the mouse.
class CQTReportItemText : public CXTPReportRecordItem
{
public:
    CQTReportItemText(COLORREF color, COLORREF ground, COLORREF frame, CString text = {});

    double value = 0;
    bool isHovered = false;    // framed
    bool isPressed = false;    // its colors change places
    bool isEmphasized = false; // bold, in a thick frame
    bool isClickable = true;

    std::optional<double> GetNumber() const override { return value; }
    bool ShowsHand(const ReportCell&) const override { return isClickable; }
    void GetItemMetrics(const ReportCell& cell, ReportMetrics& metrics) override;
    void Draw(CDC& dc, const ReportCell& cell, const ReportMetrics& metrics) override;

private:
    COLORREF frame_;
};
