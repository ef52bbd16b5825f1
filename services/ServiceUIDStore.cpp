/*
 * Keeps the list of users for one trading service, stores their ids and names in an encrypted
 * file, and writes the headers that identify the owner to web pages. The login's id must be set
 * before Load, which derives the file's path from it, and Save works only once that path is there.
 * The free functions at the end reach a store through the program's services, or ask the trading
 * accounts for their rights.
 */
#include "services/ServiceUIDStore.h"

#include "base/LoginInfo.h"
#include "core/Cipher.h"
#include "core/File.h"
#include "core/Secret.h"
#include "kyTrade/DealMgr.h"
#include "services/KywMgr.h"

namespace
{
// The id is captured as a copy, so that RemoveUID also works with a reference to the id of an
// entry, which erasing may move or destroy.
auto IsUser(const CString& id)
{
    return [id](const ServiceUser& user) { return CompareNoCase(user.id, id) == 0; };
}

std::vector<AccInfo> GetTradingAccounts() { return DealMgr() ? DealMgr()->GetAccounts() : std::vector<AccInfo>(); }
} // namespace

const ServiceUser* CServiceUIDStore::FindUID(const CString& id) const
{
    const auto found = std::ranges::find_if(users_, IsUser(id));
    // The pointer leads into the vector: adding or removing a user may invalidate it.
    return found != users_.end() ? &*found : nullptr;
}

ServiceUser& CServiceUIDStore::AddUID(const CString& id)
{
    const auto found = std::ranges::find_if(users_, IsUser(id));
    return found != users_.end() ? *found : users_.emplace_back(ServiceUser{.id = id});
}

void CServiceUIDStore::ClearUID(const CString& id)
{
    const auto found = std::ranges::find_if(users_, IsUser(id));
    // The whole entry is built anew from id and name, so a field added to ServiceUser is cleared
    // at logout as well.
    if (found != users_.end()) *found = {.id = found->id, .name = found->name};
}

void CServiceUIDStore::RemoveUID(const CString& id) { std::erase_if(users_, IsUser(id)); }

// The name does not tell whose file it is. Who trades for his customers on this machine leaves none of their names to
// the one among them who later logs in himself.
void CServiceUIDStore::Load(const CString& folder)
{
    const CString login = MakeUpper(login_), customer = MakeUpper(GetLoginInfo().userName);
    // Login "A1" of customer "a1" gives "A1", and of customer "B2" it gives "B2,A1", hence another
    // file.
    const CString whose = customer == login ? login : customer + "," + login;
    // The path is set before the file is read, so that Save can create one that does not exist
    // yet.
    path_ = folder + "\\" + Left(ToHex(Sha256(whose)), 32) + ".uid.enc";
    CString contents, xml;
    if (!ReadFile(path_, contents)) return;
    if (!RevealSecret(contents, xml)) KeepAside(path_);
    // An id that is already in the list keeps its entry and name, and of duplicates in the file
    // the first one counts.
    for (const CXmlNode& user : ParseXml(xml).GetChildren("User"))
        if (!FindUID(user.GetAttribute("ID"))) AddUID(user.GetAttribute("ID")).name = user.GetAttribute("Name");
}

bool CServiceUIDStore::Save() const
{
    CXmlNode root = MakeXml("Users");
    for (const ServiceUser& user : users_) {
        CXmlNode entry = root.AppendChild("User");
        entry.SetAttribute("ID", user.id);
        entry.SetAttribute("Name", user.name);
    }
    const CString contents = ProtectSecret(root.ToText());
    return !path_.empty() && !contents.empty() && ReplaceFile(path_, contents);
}

CString CServiceUIDStore::BuildIdentityHeaders(const CString& account, const CString& symbol) const
{
    const ServiceUser* const owner = FindUID(owner_);
    if (!owner || !owner->isLoggedIn) return {};
    const auto found = std::ranges::find(owner->accounts, account, &AccInfo::tradeID);
    const std::pair<const char*, CString> headers[] = {{"UIDMAIN", login_},
                                                       {"UID", owner_},
                                                       {"AID", account},
                                                       {"AUTHKEY", owner->authKey},
                                                       {"BID", found != owner->accounts.end() ? found->secondID : ""},
                                                       {"STKID", symbol}};
    CString lines;
    // A value ends at its first line break, or its rest would become a header line of its own:
    // "A1\r\nB" is sent as "A1".
    for (const auto& [name, value] : headers)
        lines += Format("X-ZT-%s: %s\r\n", name, value.substr(0, value.find_first_of("\r\n")));
    return lines;
}

CServiceUIDStore* FindServiceUIDStore(const CString& service)
{
    if (!GetServices() || !DealMgr()) return nullptr;
    const CMgrLm& trading = GetServices()->GetMgrLm();
    return trading.GetUIDStore(trading.FindServiceIndex(service.empty() ? DealMgr()->GetActServiceTSID() : service));
}

bool MatchAnyServiceUID(const CString& target, WhichUsers which)
{
    const std::vector<CString> parts = Split(target, ",");
    if (parts.size() != 2 || !GetServices()) return false;
    const CServiceUIDStore* const store = GetServices()->GetMgrLm().GetUIDStore(ToInt(parts[0]));
    const ServiceUser* const user = store ? store->FindUID(Trim(parts[1])) : nullptr;
    return user && user->isLoggedIn && (which == WhichUsers::All || user->id == store->GetOwnerUID());
}

bool HasAccountRight(AccountRight right)
{
    return std::ranges::any_of(GetTradingAccounts(), [right](const AccInfo& account) {
        return std::ranges::count(account.rights, static_cast<int>(right)) > 0;
    });
}

bool HasChangeVolumeAccount() { return std::ranges::any_of(GetTradingAccounts(), &AccInfo::mayChangeVolume); }
