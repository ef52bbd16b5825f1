// The order bar of a main window, and the bar of reports beside it. The order bar's forms follow the active service, so
// one pane serves all services.
#pragma once

#include "core/Settings.h"
#include "kyTrade/TradeBar.h"
#include "ui/Docking.h"

class CMainFrame;
class CWebTradeMsgWnd;

class CTradePane : public CXTPDockingPane
{
public:
    CTradePane(CXTPDockingPaneManager& manager, CMainFrame& frame);
    ~CTradePane() override;

    CTradeBar* GetTradeBar() const { return bar_.get(); }       // null before it is first shown
    CWebTradeMsgWnd* GetWebTrade() const { return web_.get(); } // in its place, where orders are taken by a page
    bool IsQuickBar() const { return bar_ && bar_->IsByKeys(); }
    void CreateTradeBar(); // of the kind that he has chosen; what he has entered stays
    void DestroyTradeBar();

    bool PreTranslateMessage(const Msg& msg) override;

protected:
    void OnSize(CSize size) override;

private:
    void CreateWebTrade();
    void FitBar();

    CXTPDockingPaneManager& panes_;
    CMainFrame& frame_;
    std::unique_ptr<CKBTradeBar> bar_;
    std::unique_ptr<CWebTradeMsgWnd> web_;
};

class CTradePaneManager : public CXTPDockingPaneManager
{
public:
    enum class Bar { Order, Report };
    static constexpr int kOrderPane = 6600, kReportPane = 6703;
    // The window in the bar of reports; a program without that class has no such bar.
    static constexpr const char* kReportClass = "CTradeReportPane";

    explicit CTradePaneManager(CMainFrame& frame) : frame_(frame) {}
    ~CTradePaneManager() override;

    bool Install();
    void LoadTradePanes(const CSettingsKey& settings);
    void SaveTradePanes(CSettingsKey settings) const;

    void NameService(const CString& name, bool hasPage); // over the order bar, with a button for its page
    CTradePane& GetTradePane() const { return static_cast<CTradePane&>(*GetPane(Bar::Order)); }
    CXTPDockingPane* GetPane(Bar bar) const { return FindPane(bar == Bar::Order ? kOrderPane : kReportPane); }

    // A bar is seen while he wants it and it is offered. Where it is not, his wish waits.
    void Offer(bool offers);
    void SetOnOrderPage(bool isThere); // it has a form of its own, so the order bar waits until he asks for it there
    bool IsOffered() const { return isOffered_; }
    void ShowBar(Bar bar, bool show);
    // If he has called it up himself. One that stood there from the login on stays, and this is false.
    bool PutOrderBarAway();
    bool IsBarShown(Bar bar) const { return GetPane(bar) && !GetPane(bar)->IsClosed(); }

    void DockTradePane(Bar bar, std::optional<DockSide> side); // none: it floats
    bool IsAt(Bar bar, std::optional<DockSide> side) const;
    void OnPaneAction(CXTPDockingPane& pane, PaneAction action); // of the customer

protected:
    std::unique_ptr<CXTPDockingPane> CreatePaneObject(int id) override;
    bool CanDock(const CXTPDockingPane& pane, std::optional<DockSide> side, const CXTPDockingPane*) const override;

private:
    struct Wish {
        bool isWanted = true;
        std::optional<DockSide> side = DockSide::Bottom;
        DockSide home = DockSide::Bottom; // where it docks again after it has floated
        CRect floating;
        bool isPlaced = false;
        bool isCalledUp = false;
    };
    Wish& GetWish(Bar bar) { return wishes_[static_cast<std::size_t>(bar)]; }
    bool& GetWanted(Bar bar) { return bar == Bar::Order && isOnOrderPage_ ? wantsBothForms_ : GetWish(bar).isWanted; }
    void Apply(Bar bar);
    void Dock(Bar bar, DockSide side);
    void Fill(Bar bar);

    CMainFrame& frame_;
    std::array<Wish, 2> wishes_;
    std::unique_ptr<CWnd> reports_;
    bool isOffered_ = false;
    bool owesKeyboard_ = false; // to the bar that is worked by it, and was put away with it
    bool hasInfoButton_ = false;
    bool isOnOrderPage_ = false;
    bool wantsBothForms_ = false;
};
