// The whole program with a customer, on the page that tells how the market stands. The house market stands still in the
// middle of a trading day, until the test sets its clock.
#pragma once

#include "clock/Clock.h"
#include "exchange/Market.h"
#include "frame/MainFrame.h"
#include "testing/TestProgram.h"

class CModeData;
class CPaneWnd;

class CMarketPage
{
public:
    static constexpr house::Time kMorning{.date = 20261224, .millisecond = (10 * 60 + 30) * 60'000};

    explicit CMarketPage(house::Time time = kMorning);
    ~CMarketPage();

    CMainFrame& GetFrame() const { return program_->GetFrame(); }
    house::Market& GetMarket() { return market_; }
    static void PassSeconds(int seconds); // since the morning

    static std::vector<CWnd*> ListWindows(CWnd& top); // it and all in it

    template <class Window>
    Window& Find() const
    {
        for (CWnd* const window : ListWindows(GetFrame())) {
            if (auto* const found = dynamic_cast<Window*>(window)) return *found;
        }
        throw std::runtime_error("no such window");
    }

    // As its settings sheet does.
    template <class Settings, class Edit>
    void Change(CPaneWnd& pane, const Edit& edit)
    {
        Settings settings = dynamic_cast<const Settings&>(*GetSettings(pane));
        edit(settings);
        Apply(pane, settings);
    }

    // Of the pane at that size, on black and on white.
    void SavePictures(CPaneWnd& pane, CSize size, const CString& name);
    void SavePicture(const CString& name); // of all

private:
    static const CModeData* GetSettings(const CPaneWnd& pane);
    static void Apply(CPaneWnd& pane, const CModeData& settings);

    house::Market market_;
    std::optional<CTestProgram> program_;
};
