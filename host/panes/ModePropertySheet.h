// The dialog with the settings of a kind of pane. A kind's sheet holds its pages as members and has a record, by which
// the command for the settings and the wizard find it (its name stands in PaneKinds.cpp):
//
//     CQuoteSettingsSheet::CQuoteSettingsSheet() : CModePropertySheet(pane::Quote) { AddPage(content_); }
//     static const RuntimeClass<CQuoteSettingsSheet> record;
#pragma once

#include "panes/StretchedTemplate.h"
#include "ui/Dialog.h"
#include "ui/Lists.h"

class CModeData;

// Its template is a child's, and its title stands on the tab. It has a window from when it is first shown.
class CModePropertyPage : public CDialog
{
public:
    explicit CModePropertyPage(DialogId id) : CDialog(id) {}

    CString GetTitle() const;
    CSize GetSize() const;
    bool IsInitialized() const { return static_cast<bool>(GetSafeHwnd()); }

    // Over all of the parent, with the settings as they are now. They must outlive the window.
    bool Show(CWnd& parent, CModeData& settings);
    void LoadFromModeData();
    bool ApplyChanges(Refusing how = Refusing::Aloud); // false: a value was refused

protected:
    // Once, before it first reads: fills its lists.
    virtual void InitControls() {}
    // The settings are of its kind. DoDataExchange runs after the one and before the other.
    virtual void ReadFrom(const CModeData& settings) = 0;
    virtual void WriteTo(CModeData& settings) = 0;

    bool OnInitDialog() final;
    void OnOK() final {}
    void OnCancel() final {}

private:
    CModeData* settings_ = nullptr;
};

class CModePropertySheet : public CDialog
{
public:
    ~CModePropertySheet() override;

    // Works on a copy, and answers with it. Empty: the customer has cancelled.
    std::unique_ptr<CModeData> Edit(CWnd& owner, const CModeData& settings);

    const std::vector<CModePropertyPage*>& GetPages() const { return pages_; }
    CSize GetPageSize() const; // for the largest of them

protected:
    explicit CModePropertySheet(int kind);
    void AddPage(CModePropertyPage& page) { pages_.push_back(&page); }

    virtual void SetAsDefaults(); // the customer's defaults take the copy

    const DialogTemplate* FindTemplate() const override { return template_; }
    bool OnInitDialog() override;
    void OnOK() override;

private:
    void OnTabChosen(int tab);
    void ShowPage(int index);
    bool ApplyShownPage();
    bool Confirm(ControlId<CButton> button);
    void UseDefaults();                           // the copy takes them
    void TakeDefaults(const CModeData& defaults); // but keeps its symbol

    const int kind_;
    std::vector<CModePropertyPage*> pages_;
    int shown_ = 0; // only this page may hold values that the copy lacks
    std::unique_ptr<CModeData> settings_;
    CStretchedTemplate stretched_;
    const DialogTemplate* template_ = nullptr;
    CTabCtrl tabs_;
};
