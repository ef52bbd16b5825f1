// The page of a Hong Kong stock as one of the views of a symbol's page. It follows the pane's symbol and fonts.
#pragma once

#include "tick/views/TickChildWnd.h"

class CHKModuleViewWnd;

class CTickHKWnd : public CTickChildWnd
{
public:
    ~CTickHKWnd() override;

    CHKModuleViewWnd* GetModuleView() const { return view_.get(); } // null until it is first shown

    void OnShowView(bool shown) override;
    void OnSymbolChanged() override;
    void OnDataReload() override {} // its page hears of it by itself; so also of news and colors
    void OnRvDataNotify(const RvNotify&, bool) override {}
    void OnColorSetChanged() override {}
    void OnSettingsChanged() override;
    void OnResumeUpdate() override;
    void OnPaneActivate(bool active) override;
    CTickChildWnd* GetToolView() override;

protected:
    void OnSize(CSize) override;
    void OnKeyDown(Key key) override;

private:
    bool EnsureModuleView();

    std::unique_ptr<CHKModuleViewWnd> view_;
};
