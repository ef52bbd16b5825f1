// The two tool bars whose buttons the customer chooses, and the dialog in which he does it.
#pragma once

#include "ui/CommandBars.h"
#include "ui/Dialog.h"
#include "ui/Lists.h"

class CSettingsKey;

inline constexpr int kCustomBarCount = 2;

struct CustomBar {
    static CustomBar Load(const CSettingsKey& window, int index);
    bool Save(const CSettingsKey& window, int index) const;

    std::vector<int> commands; // 0 is a line between groups
    CToolBar::Texts texts = CToolBar::Texts::None;
    friend bool operator==(const CustomBar&, const CustomBar&) = default;
};

class CCustomizeToolBarSheet : public CDialog
{
public:
    CCustomizeToolBarSheet(CWnd* owner, const std::vector<int>& offered, std::array<CustomBar, kCustomBarCount> bars);
    ~CCustomizeToolBarSheet() override;

    const CustomBar& GetBar(int index) const; // after OK, as he left it

protected:
    bool OnInitDialog() override;
    void OnOK() override;

private:
    class Page;

    CTabCtrl tabs_;
    std::vector<std::unique_ptr<Page>> pages_;
};
