/*
 * Starts the whole program for a test on a made-up market. The clock is set before the feed and
 * the program exist, and the login values are filled in before LogIn uses them. The end runs the
 * other way: first the program goes, then the clock is reset.
 */
#include "web/testing/WebProgram.h"

#include "exchange/HouseFeed.h"
#include "kyUI/HtmlCtrl.h"

CWebProgram::CWebProgram()
{
    house::SetClock(kMorning, 0);
    program_.emplace(house::MakeFeed(market_));
    LoginData& login = program_->GetLoginData();
    login.groups.front().servers.html = server_.GetHost();
    login.values[{LoginValue::RealTimeKey, ""}] = "secret";
    login.values[{LoginValue::UserID, ""}] = "guest";
    login.values[{LoginValue::Exchanges, ""}] += Format(",%d", int{kExchFX});
    GetFrame().SetWindowPlacement({.normal = {0, 0, 1100, 750}});
    program_->LogIn("9999.HK");
    GetFrame().SetForegroundWindow();
}

CWebProgram::~CWebProgram()
{
    program_.reset();
    house::ResetClock();
}

bool AwaitText(CKYHtmlCtrl& page, const CString& text)
{
    // The next page may answer before its own script has told the program what it shows.
    return Await([&] { return Find(page.Evaluate("document.body.innerText"), text) >= 0 && page.IsComplete(); });
}
