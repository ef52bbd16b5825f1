#include "program/PageLauncher.h"

#include "RvProxy/Notify.h"
#include "RvProxy/RvProxy.h"
#include "base/Placeholders.h"
#include "frame/LinkOpener.h"
#include "frame/LinkTexts.h"
#include "frame/MainFrame.h"
#include "kyStock/StockAttr.h"
#include "program/FrameMgr.h"
#include "resources/texts/Lists.h"
#include "symbols/SymbolResolution.h"
#include "ui/OpenMenu.h"

namespace
{
// Posted, so that the panes have heard of the symbols before one of them is given one.
constexpr Message<void()> WM_OPENLAUNCHEDPAGE{0x5BB};

constexpr int kNextTry = 500, kPatience = 3'000;

// Empty when the configuration has no such page.
CString GetWebPage(CMenuConfig& config, const PageLaunch& launch)
{
    if (launch.page == PageLaunch::Page::Industry)
        return FillLink(config.GetMenuUrlByType(urltype::Industry), {launch.symbol});
    const std::optional<CString> area = GetSymbolArea(launch.symbol);
    if (!area) return {};
    const CString link = Replace(Replace(config.GetMenuUrlByType(urltype::Company), "&amp;c=%s", ""), "&c=%s", "");
    return FillLink(link, {*area, launch.symbol});
}
} // namespace

CPageLauncher::CPageLauncher(CMainFrame& frame) : frame_(frame)
{
    On(WM_RVNOTIFY, &CPageLauncher::OnRvNotify);
    On(WM_OPENLAUNCHEDPAGE, &CPageLauncher::OpenIfKnown);
}

void CPageLauncher::TakeRequest()
{
    if (!frame_.IsLoggedIn()) return;
    if (const std::optional<PageLaunch> launch = frame_.GetFrameManager().TakePageLaunch()) waiting_ = launch;
    if (waiting_) PostMessage(frame_.GetSafeHwnd(), WM_OPENLAUNCHEDPAGE());
}

int CPageLauncher::OnRvNotify(const RvNotify& notify)
{
    if (waiting_ && notify.ConcernsSymbols()) PostMessage(frame_.GetSafeHwnd(), WM_OPENLAUNCHEDPAGE());
    return 0;
}

void CPageLauncher::OpenIfKnown()
{
    if (!waiting_) return;
    // The page beneath an open dialog stays: the dialog may be working on it. So do the pages that a menu counts.
    if (!frame_.IsWindowEnabled() || IsMenuOpen()) {
        patience_.Stop(); // the symbol may be known by now
        return nextTry_.StartOnce(kNextTry);
    }
    const std::optional<CString> symbol =
        CStaticKey(waiting_->symbol).IsKnown() ? waiting_->symbol : LookUpTypedSymbol(waiting_->symbol);
    if (!symbol) {
        if (!RvGetExch().empty()) patience_.StartOnce(kPatience); // from the last news of symbols on
        return;
    }
    waiting_->symbol = *symbol;
    const PageLaunch launch = *std::exchange(waiting_, std::nullopt);
    if (Open(launch)) frame_.GetSymbolInput().ShowSymbol(launch.symbol);
}

void CPageLauncher::GiveUp()
{
    if (const std::optional<PageLaunch> launch = std::exchange(waiting_, std::nullopt))
        frame_.SetMessageText(Format(text::UnknownSymbol, launch->symbol));
}

// Where there is no page of that kind, the one that is shown gets the symbol.
bool CPageLauncher::Open(const PageLaunch& launch)
{
    CSymbolInput& input = frame_.GetSymbolInput();
    if (launch.page == PageLaunch::Page::Ticks || launch.page == PageLaunch::Page::Chart) {
        const SymbolPage page = launch.page == PageLaunch::Page::Ticks ? SymbolPage::Trend : SymbolPage::Analysis;
        return input.HasSymbolPage(page, launch.symbol) ? input.OpenSymbolPage(launch.symbol, page)
                                                        : input.SetSymbolOnPage(launch.symbol);
    }
    const CString link = ExpandPlaceholders(GetWebPage(frame_.GetFrameManager().GetMenuConfig(), launch));
    return frame_.GetLinks().CanOpenLink(link) ? frame_.OpenLink(link) : input.SetSymbolOnPage(launch.symbol);
}
