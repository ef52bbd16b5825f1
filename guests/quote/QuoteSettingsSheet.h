// The dialog in which the customer sets up a quote table; the wizard shows the same pages.
#pragma once

#include "draw/FontFaceCombo.h"
#include "draw/FontSizeCombo.h"
#include "panes/ModePropertySheet.h"
#include "panes/SymbolListPicker.h"
#include "quote/ListChoices.h"
#include "quote/QuoteSignalRows.h"
#include "quote/TitleChoice.h"
#include "resources/texts/Signals.h"

// Which list, under which columns.
class CQuoteContentPage : public CModePropertyPage
{
public:
    CQuoteContentPage();
    ~CQuoteContentPage() override;

private:
    void InitControls() override { picker_.Attach(categories_, lists_); }
    void DoDataExchange(CDataExchange& dx) override;
    void ReadFrom(const CModeData& settings) override;
    void WriteTo(CModeData& settings) override;

    void OnCategoryChanged() { picker_.OnCategoryChanged(); }
    void OnTitleChanged() { titles_.ShowFields(); }

    CComboBox categories_;
    CComboBox lists_;
    CTitleChoice titles_;
    CSymbolListPicker picker_;
    bool lockSymbol_ = false;
    bool lockGroup_ = false;
};

// Grids, turning of pages, and what is shown beside the values.
class CQuoteLayoutPage : public CModePropertyPage
{
public:
    CQuoteLayoutPage();

private:
    void DoDataExchange(CDataExchange& dx) override;
    void ReadFrom(const CModeData& settings) override;
    void WriteTo(CModeData& settings) override;
    void EnableControls();

    int columns_ = 1;
    int rows_ = 1;
    int cycleTime_ = 0;
    int sortScope_ = 0;
    bool hasSections_ = false;
};

// The categories of lists that the box in the table's title offers.
class CQuoteGroupsPage : public CModePropertyPage
{
public:
    CQuoteGroupsPage();
    ~CQuoteGroupsPage() override;

private:
    void ReadFrom(const CModeData& settings) override;
    void WriteTo(CModeData& settings) override;

    CCheckListBox box_;
    std::vector<ListGroup> groups_; // side by side with its rows
};

class CQuoteFontPage : public CModePropertyPage
{
public:
    CQuoteFontPage();
    ~CQuoteFontPage() override;

private:
    void InitControls() override;
    void ReadFrom(const CModeData& settings) override;
    void WriteTo(CModeData& settings) override;
    void ShowSamples();

    CFontSizeCombo sizes_;
    CFontFaceCombo textFaces_;
    CFontFaceCombo digitFaces_;
};

class CQuoteSettingsSheet : public CModePropertySheet
{
public:
    CQuoteSettingsSheet();

private:
    CQuoteContentPage content_;
    CQuoteLayoutPage layout_;
    CQuoteGroupsPage groups_;
    CQuoteFontPage fonts_;
    CSettingsPage signals_{text::SignalMarkPage, ListSignalRows()};
};
