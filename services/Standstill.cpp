/*
 * Turns the state of the connection into the words that windows show in place of live data.
 * GetWaitingText builds on GetReasonOfStandstill: without a reason it returns the caller's own
 * text.
 */
#include "services/Standstill.h"

#include "resources/texts/Services.h"
#include "services/Front.h"
#include "services/KywMgr.h"

// A login may have its data before the customer is let in.
CString GetReasonOfStandstill()
{
    // The services must exist here; GetWaitingText tests for them before it calls.
    const CMgrRv& data = GetServices()->GetMgrRv();
    const bool hasData = data.GetState() == ConnectState::DataConnected;
    switch (data.GetFront().GetConnectionState()) {
    case ConnectState::LoggedOut: return text::PricesAfterLogout;
    case ConnectState::LoggingIn: return hasData ? CString() : CString(text::PricesDuringLogin);
    case ConnectState::DataConnecting:
    case ConnectState::DataLost: return text::LineDown;
    default: return {};
    }
}

CString GetWaitingText(TextId reading)
{
    if (!GetServices() || GetReasonOfStandstill().empty()) return reading;
    // This relies on the order of the values in ConnectState.
    const bool isLoggedIn = GetServices()->GetMgrRv().GetFront().GetConnectionState() >= ConnectState::LoggedIn;
    return isLoggedIn ? text::DataAfterBreak : text::DataAfterLogin;
}
