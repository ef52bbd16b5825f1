// Gives a tab its content step by step: first the kind of pane, then the pages of that kind's settings sheet.
#pragma once

#include "model/PaneDescriptor.h"
#include "panes/StretchedTemplate.h"
#include "ui/Dialog.h"
#include "ui/DialogKeys.h"
#include "ui/Lists.h"

class CModePropertyPage;
class CModePropertySheet;

inline constexpr Message<void()> WZN_KINDCHANGED{1};
inline constexpr Message<void()> WZN_KINDCHOSEN{2}; // by a double click

// The first page: the kinds that the program has, each with a picture and a few words.
class CPaneKindPage : public CDialog
{
public:
    explicit CPaneKindPage(int kind); // one that is not offered: the first that is

    int GetKind() const { return kind_; }

protected:
    bool OnInitDialog() override;
    void OnSize(CSize size) override;

private:
    void ShowKind();
    void OnSelChange(int row);
    void OnDoubleClick(int) { NotifyParent(WZN_KINDCHOSEN()); }

    int kind_;
    CListBox kinds_;
};

class CWizardPropertySheet : public CDialog, public ITakesEnter
{
public:
    // It starts from the settings that the tab has, and works on a copy of them.
    CWizardPropertySheet(CWnd* owner, const CPaneDescriptor& tab);
    // The kind is chosen already: it begins with that one's pages.
    CWizardPropertySheet(CWnd* owner, const CPaneDescriptor& tab, int kind);
    ~CWizardPropertySheet() override;

    // After it has ended with Ok.
    const CModeData& GetSettings() { return *tab_.NeedModeData(kindPage_.GetKind()); }

    bool OnEnter() override; // leads to the next step

protected:
    const DialogTemplate* FindTemplate() const override { return template_; }
    bool OnInitDialog() override;
    void OnOK() override;

private:
    static constexpr int kKindStep = -1;

    const std::vector<CModePropertyPage*>& GetPages() const;
    bool HasNextStep() const { return step_ + 1 < std::ssize(GetPages()); }
    bool ApplyStep();
    void Go(int steps);
    void ShowStep(int step);
    void UpdateButtons();
    void Proceed();

    CPaneDescriptor tab_;
    std::map<int, std::unique_ptr<CModePropertySheet>> sheets_; // by kind; they only lend their pages
    CPaneKindPage kindPage_;
    int step_ = 0; // the index of a page of the chosen kind, or kKindStep
    CStretchedTemplate stretched_;
    const DialogTemplate* template_ = nullptr;
};
