/*
 * Tells why prices stand still and picks the text that takes the place of a reading. An empty
 * reason means that nothing holds the prices up, and the reading is then shown as it is.
 */
#include "services/Standstill.h"

#include "program/FrameMgr.h"
#include "resources/texts/Login.h"
#include "resources/texts/Services.h"
#include "services/KywMgr.h"

// A login may have its data before the customer is let in.
CString GetReasonOfStandstill()
{
    const CFrameMgr& frames = *GetFrameMgr();
    const bool hasData = frames.GetServices().GetMgrRv().GetState() == ConnectState::DataConnected;
    switch (frames.GetConnectionState()) {
    case ConnectState::LoggedOut: return text::PricesAfterLogout;
    case ConnectState::LoggingIn: return hasData ? CString() : CString(text::PricesDuringLogin);
    case ConnectState::DataConnecting: return text::LineDown;
    case ConnectState::DataLost: return text::QuoteServerFailed;
    default: return {};
    }
}

CString GetWaitingText(TextId reading)
{
    if (!GetFrameMgr() || GetReasonOfStandstill().empty()) return reading;
    // Relies on the enum's order: states below LoggedIn get the text about logging in.
    const bool isLoggedIn = GetFrameMgr()->GetConnectionState() >= ConnectState::LoggedIn;
    return isLoggedIn ? text::DataAfterBreak : text::DataAfterLogin;
}
