/*
 * Checks what the setup arguments do to the settings and to the saved pages, and what the list of
 * installed versions remembers. The tests call the functions directly, in the process of the test,
 * and read the result back from the settings or the page files. Each case has a CTestFolder of its
 * own, so that values written by one do not reach the next.
 */
#include "app/AppList.h"
#include "app/SetupCommands.h"
#include "base/UserFolders.h"
#include "core/testing/TestFolder.h"
#include "edition/Edition.h"
#include "edition/Language.h"
#include "kyRcFile/RcFile.h"

namespace
{
// "Primary=a Backup=b"
CString ToText(const CSettingsKey& key)
{
    // Values appear in the order in which the key lists them, and the expected texts depend on it.
    // A value that exists but is empty shows as "Backup=", one that is not there does not show at
    // all.
    std::vector<CString> values;
    for (const CString& name : key.GetValueNames())
        values.push_back(name + "=" + key.GetText(name));
    return Join(values, " ");
}

TEST(SetupCommands, NameTheLoginServers)
{
    // In "a,b,c?d:2" the 2 becomes the count, a and b the primary servers, c the attribute and d
    // the backup. Without the part from "?" on, the count is written but empty. A /Commit after
    // /SetKys leaves Primary as it was: "old" stays, while b and c are taken from its list.
    constexpr struct {
        const char* arguments;
        bool isSetup;
        const char* servers;
    } kCases[] = {
        {"/Embedding", false, ""},
        {"web k 2330.TW", false, ""},
        {"-setkys a/p", true, "Primary=a/p Backup="},
        {"/SetKys old /Commit a,b,c", true, "Primary=old Backup=b Attribute1=c"},
        {"/SetMultiKys a,b,c?d:2", true, "PrimaryServerCnt=2 Primary=a Primary1=b Attribute1=c Backup=d"},
        {"/SetMultiKys a,b", true, "PrimaryServerCnt= Primary=a Primary1=b"},
        {"/Rollback", true, ""},
    };
    for (const auto& each : kCases) {
        const CTestFolder folder;
        EXPECT_EQ(ProcessCmdLine(Split(each.arguments, " ")), each.isSetup) << each.arguments;
        EXPECT_EQ(ToText(GetMachineSettings("Kys")), each.servers) << each.arguments;
    }
}

TEST(SetupCommands, MoveSettingsOfEveryKindAndNeverOverTheUsersOwn)
{
    const CTestFolder folder;
    GetMachineSettings("Settings").Set("UserPwd", SettingSecret("secret"));
    GetMachineSettings("Settings\\Bars\\Top").Set("State", SettingBytes(CString(2'000, '\xFF')));
    ProcessCmdLine({"/CopyReg"});
    EXPECT_FALSE(GetMachineSettings("Settings").Exists());
    EXPECT_EQ(GetUserSettings("Settings\\Bars\\Top").GetBytes("State").size(), 2'000u);

    // The user has a password from the first copy by now, so the second one must leave "secret" in
    // place.
    GetMachineSettings("Settings").Set("UserPwd", SettingSecret("other"));
    ProcessCmdLine({"/CopyReg"});
    EXPECT_EQ(GetUserSettings("Settings").GetSecret("UserPwd"), "secret");
}

TEST(SetupCommands, ReplaceOnlyChangedPagesThatAreOlderThanTheShippedOnes)
{
    // The date of the shipped page lies between these two: the page of 2020 gives way to it, the
    // one of 2099 stays.
    for (const auto& [date, stays] : {std::pair{20200101, false}, {20990101, true}}) {
        const CTestFolder folder;
        kyRCFileInit("CN");
        kyRCSetPath(GetUserDataFolder());
        const CString changed = Format("<Page FileDate='%d'/>", date);
        CString contents;
        ASSERT_TRUE(kyRcSaveSysFile("HOME", changed, contents));
        ProcessCmdLine({"/UpdateSysPage"});
        ASSERT_TRUE(kyRcLoadFile("HOME", contents));
        EXPECT_EQ(contents == changed, stays) << date;
        // The path is global to the page functions and would otherwise still name this folder
        // after it is gone.
        kyRCSetPath({});
    }
}

TEST(AppList, RemembersEachVersionOnce)
{
    const CTestFolder folder;
    LoadLanguageLibrary(0);
    CSettingsKey entry = GetAppListKey(SettingsRoot::User);
    WriteAppList();
    EXPECT_FALSE(entry.GetKey("History").Exists());

    entry.Set("Version", CString("0.9"));
    entry.Set("InstallDate", CString("20250301"));
    // The first call moves version 0.9 into the history. The second finds the present version
    // already written and must not add a Hist1.
    WriteAppList();
    WriteAppList();
    EXPECT_EQ(ToText(entry.GetKey("History")), "Hist0=20250301,0.9,简体中文");
    EXPECT_EQ(entry.GetText("Version"), kEdition.version);
    EXPECT_NE(entry.GetText("InstallDate"), "20250301");
}
} // namespace
