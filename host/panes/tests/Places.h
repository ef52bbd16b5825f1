// What the tests of places share.
#pragma once

#include "core/testing/TestFolder.h"
#include "edition/Language.h"
#include "pages/PageTabBar.h"
#include "testing/TestPage.h"
#include "testing/TestPane.h"
#include "ui/testing/Steps.h"

using Texts = std::vector<CString>;

class PlaceTest : public testing::Test
{
    void SetUp() override { ASSERT_NE(LoadLanguageLibrary(0), ""); }

    const CTestFolder folder_;
};

inline CPaneFrame::Tabs MakeTabs(const Texts& symbols)
{
    CPaneFrame::Tabs tabs;
    for (const CString& symbol : symbols)
        tabs.emplace_back(MakeTestTab(symbol));
    return tabs;
}

inline CTestPaneWnd& PaneOf(const CPaneFrame& frame, int index)
{
    return dynamic_cast<CTestPaneWnd&>(*frame.GetPane(index));
}

// As the page would store them, after a look that the windows stand in the same order.
inline Texts SymbolsOf(const CPaneFrame& frame)
{
    Texts symbols;
    EXPECT_EQ(frame.GetTabBar().GetTabCount(), frame.GetTabCount());
    EXPECT_EQ(frame.GetTabBar().GetCurSel(), frame.GetCurrentMode());
    for (int index = 0; const auto& tab : frame.GetPlace().tabs) {
        EXPECT_EQ(frame.GetDescriptorAt(index), tab.get());
        EXPECT_EQ(frame.GetPane(index)->IsWindowVisible(), index == frame.GetCurrentMode());
        symbols.push_back(GetTestSettings(*tab).symbol);
        ++index;
    }
    return symbols;
}

// Of the dialog in front; on its pages too, where it can be seen.
template <class Control>
Control* FindControl(ControlId<Control> id, CWnd& within = *GetActiveWindow())
{
    for (CWnd* const child : within.GetChildren()) {
        if (!child->IsWindowVisible()) continue;
        if (child->GetDlgCtrlID() == id.value) return dynamic_cast<Control*>(child);
        if (Control* const found = FindControl(id, *child)) return found;
    }
    return nullptr;
}

inline void Press(ControlId<CButton> id)
{
    CButton* const button = FindControl(id);
    ASSERT_TRUE(button);
    input::Click(*button, button->GetClientRect().CenterPoint());
}

// Carries it out while the customer takes these steps.
inline void Execute(CWnd& target, CommandId command, std::vector<std::function<void()>> steps)
{
    input::During(std::move(steps), [&] {
        EXPECT_TRUE(target.ExecuteCommand(command));
        input::Settle();
    });
}
