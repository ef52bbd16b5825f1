// A company in the page of its symbol: its profile in short, and its basic data.
#pragma once

#include "tick/web/TickHtmlSink.h"
#include "web/company/F10ProfileView.h"

// The profile within a view: the keyboard stays with the pane.
class CTickF10ProfileView : public CF10ProfileView
{
public:
    CTickF10ProfileView();

protected:
    void OnSetFocus() override;

private:
    CTickPaneWnd* FindPane() const;
    void OnActivated();
};

class CF10QuickWatchWnd : public CTickChildWnd
{
public:
    static constexpr ControlId<CTickF10ProfileView> kProfile{7542};

    CF10QuickWatchWnd();
    ~CF10QuickWatchWnd() override;

    CTickF10ProfileView& GetProfile() { return profile_; }

    void OnShowView(bool shown) override;
    void OnSymbolChanged() override;
    void OnRvDataNotify(const RvNotify&, bool) override {} // no quote is in it
    void OnDataReload() override { OnSymbolChanged(); }
    void OnSettingsChanged() override;

protected:
    bool OnCreate() override;
    void OnSize(CSize) override { profile_.MoveWindow(GetClientRect()); }
    void OnKeyDown(Key key) override { profile_.ScrollByKey(key); }

private:
    void OnVScroll(ScrollCode code, int);

    CTickF10ProfileView profile_;
    bool isShown_ = false;
};

class CTickBasicInfoWnd : public CTickHtmlSinkBaseWnd
{
public:
    bool IsViewAvailable() const override; // not for what has no company behind it
};
