// The whole program with a customer, and in it the page of a symbol. Unless the test brings a feed of its own, the
// house market stands still in the middle of a trading day, until the test sets its clock.
#pragma once

#include "clock/Clock.h"
#include "exchange/Market.h"
#include "testing/TestProgram.h"
#include "tick/pane/TickModeData.h"
#include "tick/pane/TickPaneWnd.h"
#include "tick/views/TickChildWnd.h"

class CTickPage
{
public:
    static constexpr house::Time kMorning{.date = 20261224, .millisecond = (10 * 60 + 30) * 60'000};

    explicit CTickPage(house::Time time = kMorning, std::shared_ptr<IFeed> feed = nullptr);
    ~CTickPage();

    // The first one logs in. Each returns when the pane has the quote and the trades so far, if the market knows the
    // symbol.
    CTickPaneWnd& Open(const CString& symbol);                    // the usual page, also for stocks of Hong Kong
    void Show(const CString& symbol);                             // in the pane that is open
    void Change(const std::function<void(CTickModeData&)>& edit); // as its settings sheet does

    // Shows the view of this kind, also where the configuration does not offer it.
    template <class View>
    View& Choose(int kind)
    {
        return dynamic_cast<View&>(ChooseKind(kind));
    }

    CTickPaneWnd* FindPane() const; // the first that is seen
    CTickPaneWnd& GetPane() const { return *FindPane(); }
    CStockKey& GetKey() const { return *GetPane().GetStockKey(); }
    CMainFrame& GetFrame() const { return program_->GetFrame(); }
    CTestProgram& GetProgram() { return *program_; }
    house::Market& GetMarket() { return market_; }

    void AwaitData();
    void SavePicture(const CString& name);

private:
    CTickChildWnd& ChooseKind(int kind);

    house::Market market_;
    std::optional<CTestProgram> program_;
};
