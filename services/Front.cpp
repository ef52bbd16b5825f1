/*
 * Turns connection states and data warnings into the texts that the customer reads.
 */
#include "services/Front.h"

#include "resources/texts/Login.h"
#include "resources/texts/Notices.h"

CString GetConnectionStateText(ConnectState state)
{
    // The state's number is the index, so this order must be that of ConnectState, and a new state
    // needs its text here.
    constexpr TextId kTexts[] = {
        text::LoggedOut, text::LoggingIn, text::LoggedIn, text::Online, text::ConnectingQuotes, text::Offline};
    return Trim(CString(kTexts[static_cast<int>(state)]));
}

TextId GetWarningText(const DataWarning& warning)
{
    switch (warning.kind) {
    case DataWarning::Kind::Delay: return warning.isRaised ? text::DelayWarning : text::DelayIsOver;
    case DataWarning::Kind::Gap: return warning.isRaised ? text::GapWarning : text::GapIsOver;
    case DataWarning::Kind::Server: return warning.isRaised ? text::ServerWarning : text::ServerIsBack;
    case DataWarning::Kind::Machine: return warning.isRaised ? text::MachineWarning : text::MachineKeepsUp;
    }
    // Reached only by a kind outside the four.
    return text::OtherWarning;
}
