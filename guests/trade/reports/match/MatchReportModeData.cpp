/*
 * Keeps the accounts, channels and look of a report window and carries them between XML elements,
 * a user file and the registry. Save and Load handle the whole set, while the accounts have their
 * own pair of methods because the user file holds nothing else. Accounts belong to the branch that
 * was logged in when they were set, and GetAccounts gives them out just for that login. The
 * registry methods share accounts through the user file: loading falls back on it, and saving
 * fills it when it has none for this branch.
 */
#include "trade/reports/match/MatchReportModeData.h"

#include "KYSProxy/KYSProxy.h"
#include "base/UserFolders.h"
#include "core/Settings.h"
#include "kyUtil/SaveUserFile.h"

namespace
{
const RuntimeClass<CMatchReportModeData> record;

constexpr const char* kBranch = "BID";
constexpr const char* kAccounts = "Accounts";
constexpr std::size_t kMostAccounts = 1000;

CString GetFileName() { return GetUserDataFolder() + "\\MatchReport.xml"; }

bool IsIn(int value, int first, int last) { return value >= first && value <= last; }
} // namespace

std::vector<int> CMatchReportModeData::GetChannels() const
{
    return channels_.empty() ? std::vector<int>{Securities, Contracts} : channels_;
}

std::vector<CString> CMatchReportModeData::GetAccounts() const
{
    // Accounts of another branch are hidden, not dropped: a login at their branch brings them
    // back, as long as nothing has replaced them.
    return branch_ == KYSGetNelmInfo().branch ? accounts_ : std::vector<CString>();
}

void CMatchReportModeData::SetAccounts(std::vector<CString> accounts)
{
    accounts_ = std::move(accounts);
    // The minimum keeps resize from adding empty accounts to a short list; beyond 1000 the last
    // ones are cut off.
    accounts_.resize(std::min(accounts_.size(), kMostAccounts));
    branch_ = KYSGetNelmInfo().branch;
}

// Each account has its branch in front.
void CMatchReportModeData::SaveAccountAttrs(CAttrSet& element) const
{
    std::vector<CString> accounts;
    for (const CString& account : accounts_)
        accounts.push_back(branch_ + account);
    element.SetAttr(kBranch, branch_);
    element.SetAttr(kAccounts, Join(accounts, ","));
}

void CMatchReportModeData::LoadAccountAttrs(const CAttrSet& element)
{
    CString text;
    // The branch must be read before the list, since it is the prefix that is checked and cut off
    // below. An element without one counts as belonging to the current login.
    element.GetOptionalAttr(kBranch, branch_, KYSGetNelmInfo().branch);
    element.GetOptionalAttr(kAccounts, text, {});
    accounts_.clear();
    // With branch "9800" the entry "98001234567" becomes "1234567". An entry with another prefix,
    // or with nothing behind the branch, is left out.
    for (const CString& account : Split(text, ","))
        if (account.size() > branch_.size() && account.starts_with(branch_) && accounts_.size() < kMostAccounts)
            accounts_.push_back(account.substr(branch_.size()));
}

bool CMatchReportModeData::Save(CAttrSet& element, int) const
{
    SaveChoices(element);
    element.SetAttr("ShowType", static_cast<int>(showType));
    element.SetAttr("ShowTitle", showTitle);
    SaveAccountAttrs(element);
    element.SetAttr("Speed", static_cast<int>(speed));
    element.SetAttr("DisType", channels_);
    return true;
}

bool CMatchReportModeData::Load(CAttrSet& element, int)
{
    // Type and speed are read as plain numbers first, because a stored value may lie outside the
    // enums. An unknown type becomes Table, an unknown speed Medium.
    int type = 0, pace = 0;
    LoadChoices(element);
    element.GetOptionalAttr("ShowType", type, Table);
    element.GetOptionalAttr("ShowTitle", showTitle, true);
    element.GetOptionalAttr("Speed", pace, Medium);
    element.GetOptionalAttr("DisType", channels_, {});
    showType = type == Marquee ? Marquee : Table;
    speed = IsIn(pace, Fast, Slow) ? static_cast<Speed>(pace) : Medium;
    // If no valid channel is left, GetChannels gives both.
    std::erase_if(channels_, [](int channel) { return !IsIn(channel, Securities, Contracts); });
    LoadAccountAttrs(element);
    return true;
}

void CMatchReportModeData::LoadMatchReportSettings()
{
    FileTrouble trouble = FileTrouble::None;
    // Without a root the accounts in memory stay as they were.
    if (const CXmlNode root = LoadUserFile(GetFileName(), kPageVersion, trouble))
        LoadAccountAttrs(CAttrSet(root, CAttrSet::Use::Read));
}

bool CMatchReportModeData::SaveMatchReportSettings() const
{
    const CXmlNode root = MakeXml("Page");
    CAttrSet element(root, CAttrSet::Use::Write);
    SaveAccountAttrs(element);
    return SaveUserFile(GetFileName(), root, kPageVersion);
}

// --- The bar

void CMatchReportModeData::SaveToRegistry(CSettingsKey settings) const
{
    const CXmlNode root = MakeXml("Bar");
    CAttrSet element(root, CAttrSet::Use::Write);
    Save(element, kPageVersion);
    settings.Set("MatchReport", root.ToText());
    settings.Set("MatchRows", rows);
    // A second object reads the file, so the accounts of this one are not overwritten by the
    // check. Accounts that the file already has for this branch are kept; those of another branch
    // count as none and are replaced.
    CMatchReportModeData ofPages;
    ofPages.LoadMatchReportSettings();
    if (ofPages.GetAccounts().empty() && !GetAccounts().empty()) SaveMatchReportSettings();
}

void CMatchReportModeData::LoadFromRegistry(const CSettingsKey& settings)
{
    if (const CXmlNode root = ParseXml(settings.GetText("MatchReport"))) {
        CAttrSet element(root, CAttrSet::Use::Read);
        Load(element, kPageVersion);
    }
    if (GetAccounts().empty()) LoadMatchReportSettings();
    const int stored = settings.GetInt("MatchRows", kLeastRows);
    // A number out of range falls back to the least, not to the nearest bound: 12 gives 3 rows,
    // not 10.
    rows = IsIn(stored, kLeastRows, kMostRows) ? stored : kLeastRows;
    ApplyDefaultFonts();
}
