// The page of a Hong Kong stock in the running program, on the house market.
#pragma once

#include "frame/MainFrame.h"
#include "pages/Doc.h"
#include "tick/hongkong/HKModuleViewWnd.h"
#include "tick/hongkong/TabContainerWnd.h"
#include "tick/testing/TickPage.h"

#include <gtest/gtest.h>

// Drives the whole program through CTickPage; the helpers look views up anew at each call, so they
// follow the document in front.
class HKPage : public testing::Test
{
protected:
    CHKModuleViewWnd& Open(const CString& query)
    {
        // A test may open several pages but logs in once.
        if (!page_.GetFrame().IsLoggedIn()) page_.GetProgram().LogIn("00005.HK");
        EXPECT_TRUE(page_.GetFrame().OpenLink("module://16?" + query));
        page_.GetFrame().SetForegroundWindow();
        page_.AwaitData();
        return GetView();
    }
    CHKModuleViewWnd& GetView()
    {
        // Throws if the document in front isn't a Hong Kong page, which ends the test there.
        return dynamic_cast<CHKModuleViewWnd&>(*page_.GetFrame().GetActiveChildDocument()->GetContentWindow());
    }
    template <class Module>
    Module& Get(int module)
    {
        return dynamic_cast<Module&>(*GetView().GetPage().GetView(module));
    }
    CTabContainerWnd& GetTabs(int module) { return Get<CTabContainerWnd>(module); }
    void ShowTab(int module, int tab)
    {
        GetTabs(module).SetTab(tab);
        // A newly shown tab may still have to load its data.
        page_.AwaitData();
    }

    CTickPage page_;
};
