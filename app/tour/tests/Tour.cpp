#include "Tour.h"

#include "app/App.h"
#include "base/SysParam.h"
#include "core/File.h"
#include "core/testing/TestFolder.h"
#include "customer/Customer.h"
#include "frame/MainFrame.h"
#include "frame/Workspaces.h"
#include "kyTrade/DealMgr.h"
#include "kyTrade/OrderUtil.h"
#include "kyTrade/StockMgr2.h"
#include "kyUI/HtmlCtrl.h"
#include "pages/ChildViewWnd.h"
#include "panes/PaneWnd.h"
#include "program/FrameMgr.h"
#include "resources/commands/Frame.h"
#include "resources/dialogs/Login.h"
#include "testing/Content.h"
#include "testing/Steps.h"
#include "testing/TestProgram.h"
#include "tick/pane/TickPaneWnd.h"
#include "tick/pane/ViewKinds.h"
#include "tick/views/TickChildWnd.h"
#include "trade/frame/FrameTrading.h"
#include "ui/Wait.h"

namespace
{
struct Ground {
    CommandId scheme;
    const char* name;
};
const Ground kGrounds[] = {{cmd::BlackScheme, "black"}, {cmd::WhiteScheme, "white"}};
constexpr CSize kSizes[] = {{1280, 720}, {1920, 1080}};
constexpr int kUsualSize = 16; // of letters on monitors of these sizes; the tour's own is smaller

// Headings and a line that says why there is nothing are not yet something.
constexpr int kLittle = 60;
constexpr int kOneRow = 20;      // with its headings, where there is never more
constexpr int kLeastHeight = 48; // what is lower is a bar between others

// Panes and the web pages in them, and in place of a symbol's page its views, unless these are many small ones.
void FindParts(const CWnd& window, std::vector<const CWnd*>& parts)
{
    constexpr int kFewViews = 4;
    for (CWnd* const child : window.GetChildren()) {
        if (!child->IsWindowVisible() || child->GetTopLevel() == child) continue;
        const auto* const page = dynamic_cast<const CTickPaneWnd*>(child);
        if (page && std::ssize(page->GetShownViews()) <= kFewViews)
            std::ranges::copy_if(page->GetShownViews(), std::back_inserter(parts), &CWnd::IsWindowVisible);
        else if (dynamic_cast<const CPaneWnd*>(child) || dynamic_cast<const CKYHtmlCtrl*>(child))
            parts.push_back(child);
        if (!page) FindParts(*child, parts);
    }
}

// Without any, a page is looked at as a whole.
std::vector<const CWnd*> FindParts(const CMainFrame& frame)
{
    std::vector<const CWnd*> parts;
    if (const CWnd* const page = frame.GetWorkspaces().GetActiveContent()) FindParts(*page, parts);
    if (parts.empty()) parts.push_back(frame.GetWorkspaces().GetActiveContent());
    return parts;
}

bool ShowsSomething(const CWnd* window)
{
    if (window && window->GetClientRect().Height() < kLeastHeight) return true;
    const auto* const view = dynamic_cast<const CTickChildWnd*>(window);
    const int little = view && view->GetViewKind() == tickview::DerivedOrders ? kOneRow : kLittle;
    return window && input::MeasureContent(*window) > std::min(little, window->GetClientRect().Height() / 4);
}

// To look takes long. In between the program does its own work and comes to rest, when its bars show what can be done.
bool AwaitAtRest(const std::function<bool()>& isSo)
{
    constexpr int kPause = 100;
    return Await([&isSo] {
        WaitWithMessages({CEvent()}, kPause);
        return isSo();
    });
}

// Until there is something to see and, if that is soon, until no more comes.
bool AwaitContent(const std::function<std::vector<const CWnd*>()>& findParts)
{
    constexpr int kCalm = 300, kSoon = 1'000;
    if (!AwaitAtRest([&] { return std::ranges::all_of(findParts(), ShowsSomething); })) return false;
    int former = 0;
    const std::int64_t begin = GetTickCount();
    std::int64_t changed = begin;
    return AwaitAtRest([&] {
        int content = 0;
        for (const CWnd* const part : findParts())
            content += part ? input::MeasureContent(*part) : 0;
        if (std::exchange(former, content) != content) changed = GetTickCount();
        return GetTickCount() > std::min(changed + kCalm, begin + kSoon);
    });
}

// The engine draws in a process of its own: until it has done so a few times since its page has the size and colors
// that it has now.
bool AwaitDrawn(CKYHtmlCtrl& page)
{
    constexpr const char* kScript = R"((look => {
        if (window.look !== look) {
            window.look = look;
            window.drawn = 0;
            const count = () => ++drawn < 3 && requestAnimationFrame(count);
            requestAnimationFrame(count);
        }
        return drawn >= 3 ? innerWidth + ' ' + innerHeight : '';
    })(%s + ' ' + innerWidth + ' ' + innerHeight))";
    static int looks = 0;
    const CString script = Format(kScript, std::to_string(++looks));
    return Await([&] {
        const CSize size = page.GetClientRect().Size();
        return !page.GetFaultText().empty() || page.Evaluate(script) == Format("%d %d", size.cx, size.cy);
    });
}

// The dialog offers the usual customer.
void LogIn(const char* account)
{
    auto& login = dynamic_cast<CDialog&>(*GetActiveWindow());
    login.GetDlgItem(dialog::Login::Account)->SetWindowText(account);
    customer::LogIn();
}
} // namespace

void CTour::Take(const std::function<void(CTour&)>& way, const char* account)
{
    const CTestFolder folder;
    ReplaceFile("ky.ini", "[App]\nLang=2\nPageMode=1\n[Demo]\nTime=20261228-103000\n");
    CkyApp app;
    const auto walk = [&way] {
        customer::AwaitMarket();
        GetSysParam().fontSize = kUsualSize;
        CTour tour;
        way(tour);
        GetFrameMgr()->CloseAllMainFrames();
    };
    EXPECT_EQ(input::Run(app, {[account] { LogIn(account); }, walk}), 0);
}

CMainFrame& CTour::GetFrame() const { return *GetFrameMgr()->GetMainFrame(0); }

std::vector<CWnd*> CTour::GetWindows() const
{
    std::vector<CWnd*> windows{GetFrameMgr()};
    for (int place = 0; place < GetFrameMgr()->GetMainFrameCount(); ++place)
        windows.push_back(GetFrameMgr()->GetMainFrame(place));
    for (std::size_t place = 0; place < windows.size(); ++place)
        std::ranges::copy(windows[place]->GetChildren(), std::back_inserter(windows));
    return windows;
}

void CTour::OpenPage(const CString& link)
{
    EXPECT_TRUE(GetFrame().OpenLink(link)) << link;
    input::Settle();
}

bool CTour::AwaitWebPages() const
{
    return std::ranges::all_of(GetWindows(), [](CWnd* window) {
        auto* const page = dynamic_cast<CKYHtmlCtrl*>(window);
        return !page || !page->IsWindowVisible() || AwaitDrawn(*page);
    });
}

void CTour::Look(const CString& name)
{
    CMainFrame& frame = GetFrame();
    const auto findParts = [&frame] { return FindParts(frame); };
    EXPECT_TRUE(AwaitContent(findParts)) << name;
    for (const CSize& size : kSizes) {
        frame.SetWindowPlacement({ShowState::Normal, {0, 0, size.cx, size.cy}});
        // As it is at first on a monitor of that size.
        CFrameTrading::Of(frame)->GetTradePaneManager().ShowBar(CTradePaneManager::Bar::Report, &size != kSizes);
        for (const Ground& ground : kGrounds) {
            frame.ExecuteCommand(ground.scheme);
            EXPECT_TRUE(AwaitWebPages() && AwaitContent(findParts)) << name;
            input::SavePicture(frame, Format("tour-%s %d %s", name, size.cx, ground.name));
        }
    }
}

void CTour::LookAt(CWnd& window, const CString& name)
{
    EXPECT_TRUE(AwaitContent([&window] { return std::vector<const CWnd*>{&window}; })) << name;
    for (const Ground& ground : kGrounds) {
        GetFrame().ExecuteCommand(ground.scheme);
        input::Settle();
        EXPECT_TRUE(AwaitWebPages()) << name;
        input::SavePicture(window, Format("tour-%s %s", name, ground.name));
    }
}

// One that fills and one that waits.
void CTour::SendOrders()
{
    constexpr std::pair<const char*, int> kVolumes[] = {
        {"2330.TW", 1000}, {"2317.TW", 1000}, {"FITX*1.TF", 1}, {"00001.HK", 1000}};
    for (const auto& [symbol, volume] : kVolumes) {
        ASSERT_TRUE(Await([&] { return StockMgr()->AddPoolStockKey(symbol); })) << symbol;
        const CStockKey& key = *StockMgr()->GetPoolStockKey(symbol);
        ASSERT_TRUE(Await([&key] { return key.IsQuoteValid(); })) << symbol;
        for (const Lm_BS priceOf : {Lm_BS::Buy, Lm_BS::Sell}) {
            const auto order = std::make_shared<COrder>(COrder{.BS = Lm_BS::Buy, .Vol = volume});
            order->Price = COrderUtil::GetFitPrice(key, priceOf);
            EXPECT_TRUE(order->SetSymbol(symbol)) << symbol;
            order->SetAccount(DealMgr()->GetActServiceTSID(),
                              DealMgr()->GetLastAccount(GetAccountKind(order->TT)).value_or(AccInfo()));
            const SendWay unasked{.confirm = SendWay::Confirm::Never};
            EXPECT_EQ(DealMgr()->SendOrder({order}, AUTH_OPTION::New, unasked).trouble, "") << symbol;
        }
    }
}
