// The dialog in which the customer sets up the page of a symbol; the wizard shows the same pages.
#pragma once

#include "draw/FontFaceCombo.h"
#include "draw/FontSizeCombo.h"
#include "panes/ModePropertySheet.h"
#include "tick/pane/TickModeData.h"
#include "ui/Lists.h"

// Symbol and list, layout and tabs, fonts.
class CTickGeneralPage : public CModePropertyPage
{
public:
    CTickGeneralPage();
    ~CTickGeneralPage() override;

    // Catches the keys for the symbol search before the sheet sees them.
    bool PreTranslateMessage(const Msg& msg) override;

private:
    void InitControls() override;
    void DoDataExchange(CDataExchange& dx) override;
    void ReadFrom(const CModeData& settings) override;
    void WriteTo(CModeData& settings) override;

    void ShowSymbol(const CString& symbol);
    bool HasTypedSymbol() const;
    bool ValidateSymbol(const CString& text);
    void OnSearch();
    void OnChooseList();
    void ShowList();
    void SelectLayout(int place);
    void FillRelatedViews(int wanted);
    void EnableControls();

    // The working copy. Handlers and the exchange change it, and the caller's settings follow only
    // in WriteTo.
    CTickModeData edited_;
    CString symbolText_; // of the symbol in these settings
    CEdit symbol_;
    CComboBox views_;
    CFontSizeCombo sizes_;
    CFontFaceCombo textFaces_;
    CFontFaceCombo digitFaces_;
};

// Style, scale, lines and volume of the chart; which options are offered depends on the type of
// the symbol.
class CTickChartPage : public CModePropertyPage
{
public:
    CTickChartPage();

private:
    void DoDataExchange(CDataExchange& dx) override;
    void ReadFrom(const CModeData& settings) override;
    void WriteTo(CModeData& settings) override;
    void EnableVolumeOptions();
    void ChooseFixedScale();

    // Its volume is out of date while the page is edited; the two flags below hold the choice
    // until WriteTo.
    TickChartOptions options_;
    bool hasVolume_ = true;
    bool isOverlaid_ = false;
};

// Which views have tabs, and in which order.
class CTickAdvancedPage : public CModePropertyPage
{
public:
    CTickAdvancedPage();
    ~CTickAdvancedPage() override;

private:
    void InitControls() override;
    void ReadFrom(const CModeData& settings) override;
    void WriteTo(CModeData& settings) override;

    std::vector<int> GetSelectedKinds() const;
    void FillAvailable();
    // A row equal to the number of rows appends. The cursor moves to the new row.
    void Insert(int row, int kind, bool isTicked);
    void OnAdd();
    void OnRemove();
    void Move(int step);
    void UpdateButtons();
    void OnRowChosen(int) { UpdateButtons(); }
    void OnRowOpened(int) { OnAdd(); }

    // Offers the kinds that selected_ lacks, so FillAvailable has to follow each change of what
    // selected_ contains.
    CListBox available_;
    // The order of the rows is the order of the tabs; the ticks are stored as a list of their own.
    CCheckListBox selected_;
};

// Owns its pages as members, so they last as long as the sheet.
class CTickSettingSheet : public CModePropertySheet
{
public:
    CTickSettingSheet();

private:
    CTickGeneralPage general_;
    CTickChartPage chart_;
    CTickAdvancedPage advanced_;
};
