#include "trade/login/Certificates.h"

#include "LmProxy2/Plugins.h"
#include "LmProxy2/border/CAPlugin.h"
#include "kyUI/SmallEdits.h"
#include "resources/texts/TradeLogin.h"

namespace
{
std::optional<CAInfoData> AskPlugin(const CString& name, const CString& parameter, CAInfoData question)
{
    const std::shared_ptr<ICAPlugin> plugin = LmpGetCAObject(name);
    if (!plugin || !plugin->Init(parameter) || !plugin->GetCertInfo(question)) return std::nullopt;
    return question;
}

CString GetCAExpiry(CAState state, const CAInfo& record)
{
    if (state == CAState::EndsSoon || state == CAState::Ended) {
        const CAInfoData question{CAInfoData::FindCertificate, record.signer, record.signer};
        const std::optional<CAInfoData> answer = AskPlugin(record.plugin, record.parameter, question);
        if (answer && answer->value == 1) return answer->text2;
    }
    return CTime::FromDate(record.endDate).Format("%Y/%m/%d 23:59:59");
}

TextId GetHeading(CAState state)
{
    switch (state) {
    case CAState::Missing: return text::CertificateMissing;
    case CAState::EndsSoon:
    case CAState::EndsSoonAtServer: return text::CertificateEndsSoon;
    case CAState::Ended:
    case CAState::EndedAtServer: return text::CertificateHasEnded;
    case CAState::Wrong: return text::CertificateIsWrong;
    default: return text::CertificateFault;
    }
}
} // namespace

CString VerifyCAInfo(const CString& identity)
{
    const auto answer = AskPlugin("caBrux.dll", {}, {CAInfoData::CheckIdentity, identity, identity});
    return answer && answer->value == 1 ? answer->text1 : CString();
}

CAState GetCAStatus(const CAInfo& record, int warningDays)
{
    const CAInfoData question{CAInfoData::CheckExpiry, record.signer, record.signerKey, warningDays};
    const std::optional<CAInfoData> answer = AskPlugin(record.plugin, record.parameter, question);
    return answer ? static_cast<CAState>(answer->value) : CAState::Fault;
}

CAState VerifyServerCADate(CAState state, const CAInfo& record, CTime now)
{
    constexpr int kNoDate = 20010100;
    if (!CanSign(state) || record.endDate <= kNoDate || record.warningDate <= kNoDate) return state;
    if (now.GetDate() > record.endDate) return CAState::EndedAtServer;
    return state == CAState::Valid && now.GetDate() >= record.warningDate ? CAState::EndsSoonAtServer : state;
}

CString DescribeCAState(CAState state, const CAInfo& record, const CString& userID)
{
    if (state == CAState::Valid) return {};
    std::vector<CString> paragraphs{
        GetHeading(state),
        Format("%s: %s(%s)", CString(text::CertificateOwner), MaskAccount(userID), MaskAccount(record.tradeID))};
    if (CanSign(state) || state == CAState::Ended || state == CAState::EndedAtServer)
        paragraphs.push_back(Format("%s: %s", CString(text::CertificateEnd), GetCAExpiry(state, record)));
    paragraphs.push_back(CanSign(state) ? text::RenewCertificate : text::GetCertificate);
    return Join(paragraphs, "\n\n");
}

std::vector<CAInfo> GetDistinctCAInfo(const std::vector<CAInfo>& records)
{
    const auto name = [](const CAInfo& record) { return std::tie(record.signer, record.signerKey, record.plugin); };
    std::vector<CAInfo> distinct;
    for (const CAInfo& record : records)
        if (record.MustSign() && std::ranges::count(distinct, name(record), name) == 0) distinct.push_back(record);
    return distinct;
}

bool CheckCAReminders(const std::vector<CAInfo>& records, const CString& userID, const CString& reminder)
{
    constexpr int kKeep = 1;
    bool isKept = false;
    if (reminder.empty()) return false;
    for (const CAInfo& record : GetDistinctCAInfo(records))
        if (AskPlugin(record.plugin, record.parameter, {CAInfoData::RememberText, userID, reminder, kKeep}))
            isKept = true;
    return isKept;
}

void ResetCA(const std::vector<CAInfo>& records)
{
    for (const CAInfo& record : GetDistinctCAInfo(records))
        if (const std::shared_ptr<ICAPlugin> plugin = LmpGetCAObject(record.plugin)) plugin->Reset();
}

CString MaskAccount(const CString& account)
{
    constexpr int kHidden = 4;
    return CBruxMaskEdit::FormatText(account, kHidden);
}
