#include "services/LoginErrors.h"

#include "KYSProxy/KYSProxy.h"
#include "resources/texts/Login.h"
#include "resources/texts/Program.h"

namespace
{
struct LoginError {
    LoginStatus status;
    TextId text;
    bool isOfServer = false;
};
constexpr LoginError kErrors[] = {
    {LoginStatus::WrongPassword, text::WrongPassword},
    {LoginStatus::Expired, text::RightsExpired},
    {LoginStatus::LoggedInTwice, text::LoggedInTwice},
    {LoginStatus::RightsChanged, text::RightsChanged},
    {LoginStatus::WrongKey, text::WrongKey},
    {LoginStatus::SessionRenewed, text::SessionKeyChanged},
    {LoginStatus::Told, text::Maintenance}, // unless the service has said more
    {LoginStatus::UpdateNeeded, text::VersionError},
    {LoginStatus::EndedBySystem, text::LoggedOutBySystem},
    {LoginStatus::NoRights, text::NoRights, true},
    {LoginStatus::ServerError, text::ServerError, true},
    {LoginStatus::NetworkError, text::NetworkError, true},
};

LoginError Find(LoginStatus status)
{
    const auto* const found = std::ranges::find(kErrors, status, &LoginError::status);
    return found != std::end(kErrors) ? *found : LoginError{status, text::LoginFailed, true};
}
} // namespace

CString GetLoginErrorText(LoginStatus status)
{
    const CString told = status == LoginStatus::Told ? KYSLastError() : CString();
    return told.empty() ? CString(Find(status).text) : told;
}

bool IsServerError(LoginStatus status) { return Find(status).isOfServer; }
