// Modules of the Hong Kong page behind tabs. Which one is shown belongs to the window, not to the pane's settings.
#pragma once

#include "tick/hongkong/HKModule.h"
#include "tick/hosted/MQTabContainerWnd.h"

class CTabContainerWnd : public CHKModuleOf<CMQTabContainerWnd>
{
public:
    int GetTab() const { return tab_; } // counted over all classes, from 0
    void SetTab(int tab);               // nothing for one that there is not

    CTickChildWnd* GetToolView() override;

protected:
    int GetWantedKind() const override;
    void KeepWantedKind(int kind) override;
    bool WantsTabs() const override { return true; }
    bool IsSplit() const override { return false; }

private:
    int tab_ = 1;
};
