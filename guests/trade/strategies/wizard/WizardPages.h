// The pages of the wizard that asks for his view of the market in detail.
#pragma once

#include "trade/strategies/wizard/StrategySetting.h"
#include "ui/Edits.h"
#include "ui/Lists.h"

struct C3VWizardData {
    Outlook outlook = Outlook::Bullish;
    int detail = 0;
    OutlookNumbers numbers;
    CStrategyPack pack; // what it comes to
};

// To the sheet: whether he can go on has changed.
inline constexpr Message<void()> WM_WIZARDPAGECHANGED{0x573};

class CWizardPage : public CDialog
{
public:
    CWizardPage(DialogId id, CWnd* sheet, C3VWizardData& data) : CDialog(id, sheet), data_(data) {}
    virtual void OnSetActive() = 0; // each time it is shown
    virtual bool CanGoOn() const { return true; }

protected:
    void OnOK() override {}
    void OnCancel() override {}
    void TellSheet();

    C3VWizardData& data_;
};

// Rising, falling, sideways ...
class CTrendPropertyPage : public CWizardPage
{
public:
    CTrendPropertyPage(CWnd* sheet, C3VWizardData& data);
    void OnSetActive() override {}

protected:
    bool OnInitDialog() override;

private:
    void OnChosen();
};

// Each with its picture.
class CTDetailListCtrl : public CListBox
{
public:
    using CListBox::CListBox;
    void Fill(Outlook outlook);

protected:
    int GetItemHeight(int) const override;
    void DrawItem(CDC& dc, const DrawnItem& item) override;

private:
    Outlook outlook_{};
};

// ... how exactly, and with which numbers.
class CTDetailPropertyPage : public CWizardPage
{
public:
    CTDetailPropertyPage(CWnd* sheet, C3VWizardData& data);
    ~CTDetailPropertyPage() override;
    void OnSetActive() override;
    bool CanGoOn() const override;

protected:
    bool OnInitDialog() override;

private:
    void OnDetail(int row);
    void OnNumber();
    void SetUsualNumbers();
    void LayoutParams();

    std::optional<Outlook> shown_;
    CTDetailListCtrl details_;
    CNumEdit level_;
    CNumEdit days_;
    CNumEdit low_;
    CNumEdit high_;
};

// What follows from it.
class C3VResultPropertyPage : public CWizardPage
{
public:
    C3VResultPropertyPage(CWnd* sheet, C3VWizardData& data);
    ~C3VResultPropertyPage() override;
    void OnSetActive() override;
    bool CanGoOn() const override { return !data_.pack.legs.empty(); }

protected:
    bool OnInitDialog() override;

private:
    void Recommend();
    StrategyMonth GetCheckedMonth() const;

    CButton rises_;
    CButton falls_;
    CAdvicePane pane_;
};
