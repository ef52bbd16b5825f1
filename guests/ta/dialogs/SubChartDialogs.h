// The small dialogs of the K chart's commands. Each works on settings that its opener has copied, and changes them only
// when it ends with OK.
#pragma once

#include "ta/dialogs/SubChartParamPages.h"
#include "ta/settings/KChartModeData.h"
#include "ui/Lists.h"

// Its items are numbered, and typing a number selects one.
class CSubChartIndexListBox : public CListBox
{
public:
    using CListBox::CListBox;

    void AddNumbered(const CString& text, int value) { AddString(Format("%-3d  %s", GetCount() + 1, text), value); }
    void SelectValue(int value); // the first item when none has it
    int GetValue() const { return static_cast<int>(GetItemData(std::max(GetCurSel(), 0))); }

    bool PreTranslateMessage(const Msg& msg) override;

private:
    CString typed_;
    std::int64_t typingSince_ = 0;
};

class CListChoiceDlg : public CDialog
{
public:
    struct Item {
        CString text;
        int value = 0;
    };
    CListChoiceDlg(CWnd* owner, CString title, std::vector<Item> items, int value);
    int GetValue() const { return value_; }

private:
    static constexpr std::size_t kFewItems = 7; // for these it has a lower form

    bool OnInitDialog() override;
    void OnOK() override;
    void OnDoubleClick(int) { OnOK(); }

    const CString title_;
    const std::vector<Item> items_;
    int value_;
    CSubChartIndexListBox list_;
};

// The parameters of a sub-chart's indicator.
class CKChartSubParamDlg : public CDialog
{
public:
    CKChartSubParamDlg(CWnd* owner, CKChartModeData& settings, int slot);

protected:
    CKChartSubParamDlg(DialogId id, CWnd* owner, CKChartModeData& settings, int slot);
    void CreateParameters();
    bool OnInitDialog() override;
    void DoDataExchange(CDataExchange& dx) override;
    void OnOK() override;

    CKChartModeData& settings_;
    CKChartSubSetting& sub_;
    IndicatorSetting edited_;
    CSubChartParamPages parameters_;
};

// The indicator too, out of the whole catalog. What he sets for one is kept while he looks at others.
class CKChartSubSetDlg : public CKChartSubParamDlg
{
public:
    CKChartSubSetDlg(CWnd* owner, CKChartModeData& settings, int slot);

private:
    bool OnInitDialog() override;
    void OnSelected(int row);

    CSubChartIndexListBox list_;
    std::map<int, IndicatorSetting> visited_;
};
