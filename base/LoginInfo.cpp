#include "base/LoginInfo.h"

#include "base/SettingsFields.h"
#include "core/Cipher.h"
#include "resources/texts/Program.h"

namespace
{
template <class Login, class Fields>
void Visit(Login& login, Fields&& fields)
{
    fields("UserName", login.userName);
    fields.Secret("UserPwd", login.password);
    fields("DefExch", login.defaultExchanges);
    fields("DefExchPush", login.pushedExchanges);
    fields("DataSet", login.dataSet);
    fields("AutoPro", login.autoLogin);
    fields("ShowPopup", login.showNotices);

    fields("LoginKind", login.identityKind);
    fields("LoginID1", login.identities[IdentityKind::PersonalID]);
    fields("LoginID2", login.identities[IdentityKind::BranchAccount]);
    fields("LoginID4", login.identities[IdentityKind::Account]);
    fields("LoginID8", login.identities[IdentityKind::Test]);
    fields("LoginPrefix", login.identityPrefix);

    fields("AutoTrade", login.autoTrade);
    fields("ActReportAuto", login.reportOptions);
    fields("ActReportWarn", login.reportWarnings);
    fields("ActWarnOption", login.reportWindow);
    fields("ActReportSound", login.hasReportSound);
    fields("ActReportTimer", login.reportSeconds);
}

constexpr const char* kFullUserID = "UserIDFull"; // in Base64
} // namespace

void LoginSettings::Load(const CSettingsKey& settings)
{
    *this = {};
    // Whoever has not chosen is told of everything.
    reportOptions = kReportPopups;
    reportWarnings = kWarnOfFills | kWarningsFade | kWarnOfRefusals | kWarnOfAcceptance | kWarnOfFillsAndUnsolicited;
    hasReportSound = true;
    Visit(*this, CSettingsReader(settings));
    FromBase64(settings.GetText(kFullUserID), fullUserID);
    if (dataSet.empty()) dataSet = text::DefaultDataSet;
    proxy.Load(settings);
}

void LoginSettings::Save(const CSettingsKey& settings) const
{
    LoginSettings copy = *this; // a map makes the identities that are missing
    if (autoLogin == AutoLogin::Off) copy.password.clear();
    Visit(copy, CSettingsWriter(settings));
    CSettingsKey(settings).Set(kFullUserID, ToBase64(fullUserID));
    proxy.Save(settings);
}

CString CLoginInfo::GetLoginID() const
{
    const auto identity = identities.find(identityKind);
    return identity != identities.end() ? identity->second : CString();
}

CLoginInfo& GetLoginInfo()
{
    static CLoginInfo info;
    return info;
}
