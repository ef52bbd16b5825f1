// Views of a symbol's page in a small window: one at a time behind tabs or, in the stacked layout, the first of them
// above the chosen one. Symbol, settings and news come from the pane around it, as for any view.
#pragma once

#include "tick/pane/TickViewTabCtrl.h"
#include "tick/views/TickGroupWnd.h"
#include "ui/ScrollBar.h"

class CMQTabContainerWnd : public CTickGroupWnd
{
public:
    struct ViewClass {
        int kind; // its tab has the name of this view
        std::string_view className;
    };

    CMQTabContainerWnd();
    ~CMQTabContainerWnd() override;

    // Before it has its window. Classes that the program lacks get no tab.
    void SetViewClasses(std::vector<ViewClass> classes) { classes_ = std::move(classes); }
    const std::vector<ViewClass>& GetViewClasses() const { return classes_; }

    CTickChildWnd* GetView(int kind) const; // null: there is none
    std::vector<CTickChildWnd*> GetShownViews() override { return shown_; }
    std::vector<int> GetOfferedKinds() const; // those behind tabs, for the current symbol
    bool SelectTab(int kind);                 // false: it is not offered

    void OnShowView(bool shown) override;
    void OnSymbolChanged() override;
    void OnSettingsChanged() override;
    void OnColorSetChanged() override;

protected:
    // Where the customer's choice is kept, and whether he sees the tabs. The base asks the pane's settings.
    virtual int GetWantedKind() const;
    virtual void KeepWantedKind(int kind);
    virtual bool WantsTabs() const;
    virtual bool IsSplit() const; // the first view stands above the chosen one
    void Refresh();               // tabs and views

    bool OnCreate() override;
    void OnSize(CSize) override { LayoutViews(); }

private:
    bool IsOffered(const CTickChildWnd& view) const;
    int GetChosenKind() const;
    std::vector<CTickChildWnd*> GetWantedViews() const;
    void ShowViews(std::vector<CTickChildWnd*> wanted);
    void LayoutViews();
    void OnTabChange(int tab);
    void OnVScroll(ScrollCode code, int position);

    std::vector<ViewClass> classes_;
    std::vector<std::unique_ptr<CTickChildWnd>> views_; // in the order of their tabs
    std::vector<CTickChildWnd*> shown_;
    CTickViewTabCtrl tabs_;
};
