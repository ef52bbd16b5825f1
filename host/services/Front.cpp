/*
 * Looks up a connection state's text by its number, so the table must keep the enum's order.
 */
#include "services/Front.h"

#include "resources/texts/Frame.h"
#include "resources/texts/Login.h"

CString GetConnectionStateText(ConnectState state)
{
    constexpr TextId kTexts[] = {
        text::LoggedOut, text::LoggingIn, text::LoggedIn, text::Online, text::ConnectingQuotes, text::Offline};
    return Trim(CString(kTexts[static_cast<int>(state)]));
}
