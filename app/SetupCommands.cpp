/*
 * Carries out setup commands from the command line: each name is looked up in a table, and the
 * function beside it gets the value. Most of these functions write server settings, move settings
 * and version history from the machine to the user, or bring the user's files up to date. They
 * pass nothing to each other in memory, but meet in the stored settings, so the order of the
 * commands matters. Values written through SetIfEmpty keep what an earlier command stored, while
 * the others overwrite it.
 */
#include "app/SetupCommands.h"

#include "KYLog/KYLog.h"
#include "app/AppList.h"
#include "base/CommandLine.h"
#include "base/LoginInfo.h"
#include "base/UserFolders.h"
#include "core/File.h"
#include "core/Library.h"
#include "core/Xml.h"
#include "edition/Edition.h"
#include "kyRcFile/RcFile.h"
#include "ui/MessageBox.h"

#include <cstdio>

namespace
{
CSettingsKey GetServerSettings() { return GetMachineSettings("Kys"); }

void SetIfEmpty(const CString& name, const CString& value)
{
    CSettingsKey servers = GetServerSettings();
    // A stored but empty value counts as missing, so it is filled too.
    if (servers.GetText(name).empty()) servers.Set(name, value);
}

// The old one goes only when all of it has arrived.
void MoveTree(CSettingsKey from, const CSettingsKey& to)
{
    if (from.Exists() && CopySettings(from, to)) from.DeleteTree();
}

// Early versions kept the machine's settings under another name.
void CopyAppRegistry()
{
    // Once the move has succeeded the old key is gone, so running this again for a later command
    // does nothing.
    MoveTree({SettingsRoot::Machine, Format("Software\\%s\\%s\\KYW", kEdition.company, kEdition.product)},
             GetMachineSettings({}));
}

void SetKys(const CString& address)
{
    if (address.empty()) {
        std::printf("* Error *\nUsage: %s /SetKys <KysIP> or /SetUser <UserID>\n", kEdition.executable.data());
        return;
    }
    GetServerSettings().Set("Primary", address);
    // An emptied Backup can be filled again by a later Commit, because SetIfEmpty takes it as
    // missing.
    GetServerSettings().Set("Backup", CString());
}

void SetUser(const CString& user)
{
    GetServerSettings().Set("UserAuto", user);
    GetUserSettings("Kys").Set("UserAuto", user);
}

// "primary,backup,attribute,..."; what is set stays.
void Commit(const CString& value)
{
    // Comes first, so that values moved from the old key are in place when SetIfEmpty looks for
    // them.
    CopyAppRegistry();
    const std::vector<CString> items = Split(value, ",");
    // "a,b,x,y" offers a as Primary, b as Backup, x as Attribute1 and y as Attribute2.
    for (int place = 0; place < std::ssize(items); ++place)
        SetIfEmpty(place == 0 ? "Primary" : place == 1 ? "Backup" : Format("Attribute%d", place - 1), items[place]);
}

// "server,server,attribute?backup:2": the number tells how many of the items are servers.
void SetMultiKys(const CString& value)
{
    CopyAppRegistry();
    if (value.empty()) return;
    // The added colon makes the search succeed even when the value has none; everything then
    // belongs to the list, and the count text is empty.
    const int colon = Find(value + ":", ":");
    const CString all = Left(value, colon), countText = Mid(value, colon + 1);
    const int mark = Find(all + "?", "?");
    const std::vector<CString> items = Split(Left(all, mark), ",");
    // Without a positive number, all items are servers.
    const int count = ToInt(countText) > 0 ? ToInt(countText) : static_cast<int>(items.size());

    CSettingsKey servers = GetServerSettings();
    // Stored as it was given, so it can be empty although count was worked out from the items.
    servers.Set("PrimaryServerCnt", countText);
    // "a,b,x?c:2" sets Primary to a and Primary1 to b, and offers x as Attribute1. Servers replace
    // what is stored; attributes only fill gaps.
    for (int place = 0; place < std::ssize(items); ++place) {
        if (place >= count) SetIfEmpty(Format("Attribute%d", place - 1), items[place]);
        else servers.Set(place == 0 ? "Primary" : Format("Primary%d", place), items[place]);
    }
    // Without a question mark this part is empty, and the stored Backup stays.
    if (const CString backup = Mid(all, mark + 1); !backup.empty()) servers.Set("Backup", backup);
}

void SetEnableSelHost(const CString& value)
{
    if (!value.empty()) GetServerSettings().Set("EnableSelectHost", ToInt(value));
}

void CopyReg(const CString&)
{
    // Settings that the user already has win, and the machine's then stay where they are.
    if (!GetUserSettings("Settings").Exists()) MoveTree(GetMachineSettings("Settings"), GetUserSettings("Settings"));
}

void CopyVerHist(const CString&)
{
    const CSettingsKey history = GetAppListKey(SettingsRoot::User).GetKey("History");
    if (!history.Exists()) MoveTree(GetAppListKey(SettingsRoot::Machine).GetKey("History"), history);
}

void AddPrevVerToHist(const CString&)
{
    const CSettingsKey entry = GetAppListKey(SettingsRoot::Machine);
    // A history line joins all three values, so an incomplete entry adds none.
    for (const char* name : {"InstallDate", "Version", "Lang"})
        if (entry.GetText(name).empty()) return;
    // The line goes into the machine's history, from where CopyVerHist can move it to the user.
    // Install has to come later, since WriteAppList creates the user's entry and this check would
    // then fail.
    if (!GetAppListKey(SettingsRoot::User).Exists()) AddVersionToHistory(entry);
}

void SetApPath(const CString&)
{
    GetUserSettings("Setting").Set("ApPath", Format("%s/%s", GetProgramFolder(), kEdition.executable));
}

// A system page that the customer changed gives way to a shipped one that is at least as new.
void UpdateSysPage(const CString&)
{
    kyRCSetPath(GetUserDataFolder());
    std::vector<unsigned> ids;
    kyRcGetRWFileArr(ids);
    for (const unsigned id : ids) {
        CString shipped, changed;
        if (!kyRcLoadSysFile(id, shipped) || !kyRcLoadRWFile(id, changed)) continue;
        const int date = ReadXml(shipped).GetInt("FileDate");
        const CXmlNode copy = ReadXml(changed);
        // Equal dates also reset the page. A shipped date of zero or less, or a changed page that
        // can't be read as XML, leaves the customer's page alone.
        if (date > 0 && copy && date >= copy.GetInt("FileDate")) kyRcDoResetSysFileByName(kyRcMapIDToFileName(id));
    }
}

void BackUpLogin(const CString&)
{
    const CSettingsKey servers(SettingsRoot::Machine,
                               Format("Software\\Pellam\\%s\\%s\\Kys", kEdition.product, kEdition.id));
    CXmlNode backup = MakeXml("KysInfo");
    for (const CString& name : servers.GetValueNames()) {
        const std::optional<SettingValue> value = servers.Find(name);
        if (const int* const number = std::get_if<int>(&*value)) backup.SetAttribute(name, *number);
        const CString* const text = std::get_if<CString>(&*value);
        if (!text) continue;
        // Only values whose name contains "Attribute" are rewritten: "a=1&b=2" becomes "a:1_b:2".
        backup.SetAttribute(name, Find(name, "Attribute") < 0 ? *text : Replace(Replace(*text, "=", ":"), "&", "_"));
    }
    // With nothing to save, an existing Login.xml is left as it is.
    if (!backup.GetAttributes().empty() && !ReplaceFile("Login.xml", WriteXml(backup)))
        MainLog.Error("Login.xml can't be written");
}

// The last customer gets folders of his own, with what all shared so far.
void CopyDefToUser(const CString&)
{
    LoginSettings last;
    last.Load(GetUserSettings("Settings"));
    // An existing SysParam.xml or a missing UserIDFull ends this silently; only an empty loaded ID
    // brings up the message.
    if (FileExists(GetUserDataFolder() + "\\SysParam.xml") || !GetUserSettings("Settings").Find("UserIDFull")) return;
    if (last.fullUserID.empty()) {
        ShowMessage(nullptr, "User full ID is not exist !", "Warrnning", MB_YESNO);
        return;
    }
    SetUserName(last.fullUserID);
    if (!TakeSharedFolders()) MainLog.Error("Some files of the last customer can't be written");
    // Reached after a failure too, which is only logged, so the name is set just while the folders
    // are taken over.
    SetUserName({});
}

struct SetupCommand {
    const char* name;
    // Null marks a command that is recognised but has nothing to do; ProcessCmdLine tests for it
    // before the call.
    void (*carryOut)(const CString& value) = nullptr;
};
constexpr SetupCommand kCommands[] = {
    {"Install", [](const CString&) { WriteAppList(); }},
    {"SetKys", SetKys},
    {"SetUser", SetUser},
    {"Commit", Commit},
    {"SetEnableSelHost", SetEnableSelHost},
    {"SetMultiKys", SetMultiKys},
    {"CopyReg", CopyReg},
    {"CopyVerHist", CopyVerHist},
    {"AddPrevVerToHist", AddPrevVerToHist},
    {"SetApPath", SetApPath},
    {"UpdateSysPage", UpdateSysPage},
    {"BackUpLogin", BackUpLogin},
    {"CopyDefToUser", CopyDefToUser},
    // Installers give these too. They need nothing here, and must not bring up a window.
    {"Uninstall"},
    {"Rollback"},
    {"GetUser"},
    {"GetKys"},
    {"SetConnLimit"},
    {"SetTimeOut"},
    {"TransUserList"},
    {"CheckComponent"},
    {"MoveRWDLLs"},
    {"CopyDefFilesToUser"},
};
} // namespace

bool ProcessCmdLine(const std::vector<CString>& arguments)
{
    bool isSetup = false;
    for (const CommandLinePair& pair : ReadCommandLine(arguments)) {
        const SetupCommand* const command = std::ranges::find_if(
            kCommands, [&pair](const SetupCommand& each) { return CompareNoCase(each.name, pair.name) == 0; });
        // An unknown name is passed over, and the remaining arguments are still carried out.
        if (command == std::end(kCommands)) continue;
        MainLog.Info("--Kyw Cmd: %s--", command->name);
        if (command->carryOut) command->carryOut(pair.value);
        // Also set for commands without a function, so that the caller learns of them as setup
        // commands.
        isSetup = true;
    }
    return isSetup;
}
