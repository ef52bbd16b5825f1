#include "services/LoginServerConfig.h"

#include "KYLog/KYLog.h"
#include "base/UserFolders.h"
#include "core/File.h"
#include "core/Xml.h"
#include "resources/texts/Program.h"

namespace
{
constexpr const char* kFile = "Kys.cfg";
}

void CLoginServerConfig::Load()
{
    *this = {};
    const bool isRead = ReadFile() || ReadFile(); // where a damaged file was put aside, the installed one shows again
    const std::vector<LoginServerRecord> former = std::exchange(servers_, {});
    CSettingsKey installed = GetMachineSettings("Kys");
    AddServer(installed.GetText("Primary"), false);
    AddServer(installed.GetText("Backup"), true);
    if (servers_.empty() && isRead) {
        servers_ = former;
        return;
    }
    if (servers_.empty()) {
        AddServer(text::PrimaryLoginServer, false);
        AddServer(text::BackupLoginServer, true);
    }
    if (servers_.empty()) return;
    if (!Write()) return MainLog.Warn("The login servers can't be written to %s", kFile);
    installed.DeleteValue("Primary");
    installed.DeleteValue("Backup");
}

bool CLoginServerConfig::ReadFile()
{
    CString contents;
    if (!::ReadFile(kFile, contents)) return false;
    const CXmlNode server = ReadXml(contents).SelectSingleNode("/Config/Server");
    if (!server) {
        MainLog.Warn("%s is damaged; it was kept as %s", kFile, KeepAside(kFile));
        return false;
    }
    mayChoose_ = server.GetInt("EnableHostSel") != 0;
    for (const CXmlNode& each : server.GetChildren()) {
        LoginServerRecord record{.name = each.GetAttribute("Name"),
                                 .host = each.GetAttribute("IP"),
                                 .path = each.GetAttribute("Path"),
                                 .isBackup = each.GetAttribute("Backup").starts_with('1')};
        if (!record.host.empty() && !record.path.empty()) servers_.push_back(std::move(record));
    }
    return true;
}

void CLoginServerConfig::AddServer(const CString& hostAndPath, bool isBackup)
{
    const int slash = Find(hostAndPath, "/");
    if (slash < 0) return;
    servers_.push_back({.host = Left(hostAndPath, slash), .path = Mid(hostAndPath, slash + 1), .isBackup = isBackup});
}

bool CLoginServerConfig::Write() const
{
    const CXmlNode root = MakeXml("Config");
    CXmlNode server = CXmlNode(root).AppendChild("Server");
    server.SetAttribute("EnableSSL", 1);
    server.SetAttribute("EnableHostSel", int{mayChoose_});
    for (const LoginServerRecord& record : servers_) {
        CXmlNode item = server.AppendChild("Kys");
        item.SetAttribute("Name", record.name);
        item.SetAttribute("IP", record.host);
        item.SetAttribute("Path", record.path);
        item.SetAttribute("Backup", int{record.isBackup});
    }
    return ReplaceFile(kFile, WriteXml(root));
}
