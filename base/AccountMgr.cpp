#include "base/AccountMgr.h"

#include "core/Cipher.h"
#include "core/File.h"
#include "core/Secret.h"
#include "core/Xml.h"

namespace
{
// The name does not tell whose file it is.
CString GetFilePath(const CString& folder, const CString& userID)
{
    return folder + "\\" + Left(ToHex(Sha256(MakeUpper(userID))), 32) + "-AccountMgr.enc";
}

CString MakeKey(const AccountFunction& function)
{
    constexpr std::array kMarkets{"", "S", "F", "H"};
    const std::size_t kind = static_cast<std::size_t>(std::clamp(function.kind, 0, 3));
    return Format("%s_%s%s_%d", function.branch, function.account, kMarkets[kind], function.code);
}

template <class Items>
auto FindItem(Items& items, const CString& userID)
{
    return std::ranges::find_if(items, [&](const CAccountItem& item) { return CompareNoCase(item.id, userID) == 0; });
}
} // namespace

bool CAccountMgr::Load(const CString& folder, const CString& userID)
{
    path_ = GetFilePath(folder, userID);
    items_.clear();
    CString contents;
    FileError error = FileError::None;
    if (!ReadFile(path_, contents, &error)) return error == FileError::NotFound;
    CString xml;
    if (!RevealSecret(contents, xml)) {
        KeepAside(path_);
        return false;
    }
    for (const CXmlNode& user : ParseXml(xml).GetChildren("User")) {
        CAccountItem& item = items_.emplace_back();
        item.id = user.GetAttribute("ID");
        item.mustChangePassword = user.GetInt("ChangePwd") != 0;
        for (const CXmlNode& account : user.GetChildren("Account"))
            item.statuses[account.GetAttribute("ID")] = account.GetInt("Status");
    }
    return true;
}

bool CAccountMgr::Save() const
{
    if (path_.empty()) return false;
    const CXmlNode root = MakeXml("Accounts");
    for (const CAccountItem& item : items_) {
        CXmlNode user = CXmlNode(root).AppendChild("User");
        user.SetAttribute("ID", item.id);
        user.SetAttribute("ChangePwd", int{item.mustChangePassword});
        for (const auto& [id, status] : item.statuses) {
            CXmlNode account = user.AppendChild("Account");
            account.SetAttribute("ID", id);
            account.SetAttribute("Status", status);
        }
    }
    const CString contents = ProtectSecret(root.ToText());
    return !contents.empty() && ReplaceFile(path_, contents);
}

CAccountItem& CAccountMgr::GetItem(const CString& userID)
{
    const auto item = FindItem(items_, userID);
    if (item != items_.end()) return *item;
    return items_.emplace_back(CAccountItem{.id = userID});
}

int CAccountMgr::GetStatus(const CString& userID, const AccountFunction& function) const
{
    const auto item = FindItem(items_, userID);
    if (item == items_.end() || item->mustChangePassword) return -1;
    const auto status = item->statuses.find(MakeKey(function));
    return status != item->statuses.end() ? status->second : -1;
}

void CAccountMgr::SetStatus(const CString& userID, const AccountFunction& function, int status)
{
    GetItem(userID).statuses[MakeKey(function)] = status;
}
