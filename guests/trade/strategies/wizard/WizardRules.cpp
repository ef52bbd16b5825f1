// The cards that lead to a wizard.
#include "resources/dialogs/Strategies.h"
#include "trade/strategies/wizard/WizardPages.h"

namespace
{
using Control = dialog::StrategyWizard;

class C3VPropertySheet : public CDialog
{
public:
    explicit C3VPropertySheet(CWnd* owner)
        : CDialog(Control::Id, owner), back_(this, Control::Back), next_(this, Control::Next), order_(this, Control::Ok)
    {
        using Me = C3VPropertySheet;
        On(Control::Back, [this] { ShowPage(shown_ - 1); });
        On(Control::Next, [this] { ShowPage(shown_ + 1); });
        On(WM_WIZARDPAGECHANGED, &Me::UpdateButtons);
        On(indexoptions::WM_INDEXNEWS, &Me::OnIndexNews);
    }

    const CStrategyPack& GetPack() const { return data_.pack; }

protected:
    bool OnInitDialog() override
    {
        CWnd& area = *GetDlgItem(Control::Area);
        quotes_.Create(*this);
        pages_.push_back(std::make_unique<CTrendPropertyPage>(&area, data_));
        pages_.push_back(std::make_unique<CTDetailPropertyPage>(&area, data_));
        pages_.push_back(std::make_unique<C3VResultPropertyPage>(&area, data_));
        for (const auto& page : pages_)
            page->CreateModeless();
        ShowPage(0);
        return false;
    }

    // Also Enter in a field.
    void OnOK() override
    {
        if (!pages_[shown_]->CanGoOn()) return;
        if (shown_ + 1 == std::ssize(pages_)) CDialog::OnOK();
        else ShowPage(shown_ + 1);
    }

private:
    void ShowPage(int place)
    {
        shown_ = place;
        pages_[shown_]->OnSetActive();
        for (int page = 0; page < std::ssize(pages_); ++page)
            pages_[page]->ShowWindow(page == shown_);
        UpdateButtons();
        (shown_ + 1 == std::ssize(pages_) ? order_ : next_).SetFocus(); // Enter goes on
    }

    // Once there is a strategy it stays until he changes something.
    void OnIndexNews()
    {
        if (shown_ + 1 == std::ssize(pages_) && !pages_[shown_]->CanGoOn()) pages_[shown_]->OnSetActive();
    }

    void UpdateButtons()
    {
        if (pages_.empty()) return;
        const bool isLast = shown_ + 1 == std::ssize(pages_), canGoOn = pages_[shown_]->CanGoOn();
        back_.EnableWindow(shown_ > 0);
        next_.EnableWindow(!isLast && canGoOn);
        order_.EnableWindow(isLast && canGoOn);
    }

    C3VWizardData data_;
    indexoptions::CQuotes quotes_;
    std::vector<std::unique_ptr<CWizardPage>> pages_;
    int shown_ = 0;
    CButton back_;
    CButton next_;
    CButton order_;
};

template <class Wizard>
class CWizardRule : public CRuleBase
{
public:
    bool IsWizard() const override { return true; }
    bool RunWizard(CWnd& owner) override
    {
        Wizard wizard(owner.GetTopLevel());
        const bool isFinished = wizard.DoModal() == DialogResult::Ok;
        if (isFinished) recommended_ = wizard.GetPack();
        return isFinished;
    }
};

class CRule33 : public CWizardRule<C3VPropertySheet>
{
};
class CRule34 : public CWizardRule<C3VStrategySetting>
{
};
const RuntimeClass<CRule33> recordOfOutlook;
const RuntimeClass<CRule34> recordOfQuickPick;
} // namespace
