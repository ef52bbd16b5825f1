/*
 * Checks that login data, program parameters and account permissions survive being saved and
 * loaded by a second object, which stands for a restarted program. Each test works in a
 * CTestFolder of its own, created before anything is written. Beyond the plain round trip they
 * cover damaged files, two programs writing to one folder, and secrets or account numbers that
 * must not be readable on disk.
 */
#include "base/AccountMgr.h"
#include "base/LoginInfo.h"
#include "base/SysParam.h"
#include "core/File.h"
#include "core/testing/TestFolder.h"
#include "kyUtil/RescuedFiles.h"

namespace
{
const CSettingsKey kSettings(SettingsRoot::User, "App\\Settings");

TEST(LoginInfo, ComesBackAfterARestartAndSecretsAreNotInTheFile)
{
    const CTestFolder folder;
    CLoginInfo login;
    login.userName = "demo";
    // Both passwords contain "Geheim", so the single search at the end finds either of them in
    // clear text.
    login.password = "Geheim-1";
    login.fullUserID = "01,demo";
    login.autoLogin = AutoLogin::Fixed;
    login.identityKind = IdentityKind::Account;
    login.identities[IdentityKind::Account] = "9800-1234567";
    login.proxy.password = "Geheim-2";
    login.proxy.isDataAutomatic = false;
    login.proxy.httpMethod = HttpMethod::Stream;
    login.Save(kSettings);

    CLoginInfo next;
    // Left over on purpose: Load must clear identities that were not saved, not merely add the
    // saved ones.
    next.identities[IdentityKind::Test] = "of another user";
    next.Load(kSettings);
    EXPECT_EQ(next.password, "Geheim-1");
    EXPECT_EQ(next.fullUserID, "01,demo");
    EXPECT_EQ(next.autoLogin, AutoLogin::Fixed);
    // The login ID follows identityKind, so it is the account here and not the user name "demo".
    EXPECT_EQ(next.GetLoginID(), "9800-1234567");
    EXPECT_EQ(next.identities[IdentityKind::Test], "");
    EXPECT_EQ(next.proxy.password, "Geheim-2");
    EXPECT_EQ(next.proxy.GetDataMode(), DataMode::Http);
    EXPECT_EQ(next.proxy.httpMethod, HttpMethod::Stream);
    EXPECT_TRUE(next.showNotices);

    for (const FileInfo& file : ListFiles(folder.GetPath() + "/*")) {
        CString contents;
        ReadFile(folder.GetPath() + "/" + file.name, contents);
        EXPECT_EQ(Find(contents, "Geheim"), -1) << file.name;
    }
}

TEST(SysParam, ComesBackAndKeepsWhatWasThereWhenTheFileIsDamaged)
{
    const CTestFolder folder;
    CSysParam parameters;
    // A folder without a file is no error; the parameters keep their defaults.
    EXPECT_TRUE(parameters.LoadFromFolder("User\\Data"));
    parameters.textFont = "新細明體";
    parameters.fieldColors = {4294967295U, 255};
    parameters.unknownSymbol = UnknownSymbol::AnalysisPage;
    parameters.startPages[8] = StartPage::Own;
    parameters.startLinks[8] = "首頁@page://a";
    parameters.savesPages = false;
    EXPECT_TRUE(parameters.Save());

    CSysParam next;
    // Differs from the saved value, so the check below fails if Load skips this field.
    next.keepsFirstRow = true;
    EXPECT_TRUE(next.LoadFromFolder("User\\Data"));
    EXPECT_EQ(next.textFont, "新細明體");
    EXPECT_EQ(next.fieldColors, (std::vector{4294967295U, 255U}));
    EXPECT_EQ(next.unknownSymbol, UnknownSymbol::AnalysisPage);
    EXPECT_EQ(next.startPages[8], StartPage::Own);
    EXPECT_EQ(next.startLinks[8], "首頁@page://a");
    EXPECT_FALSE(next.savesPages || next.keepsFirstRow);

    ReplaceFile("User\\Data\\SysParam.xml", "<SysParam");
    // A failed Reload must leave the values in memory untouched, as the font shows.
    EXPECT_FALSE(next.Reload());
    EXPECT_EQ(next.textFont, "新細明體");
    EXPECT_EQ(ListFiles("User\\Data\\*").size(), 1); // kept for whoever wants to repair it
}

TEST(SysParam, TwoProgramsOnOneFolderKeepEachOthersChanges)
{
    const CTestFolder folder;
    CSysParam here, there;
    EXPECT_TRUE(here.LoadFromFolder("User\\Data") && there.LoadFromFolder("User\\Data"));
    here.remembersSymbols = false;
    EXPECT_TRUE(here.Save());
    there.showsTrialQuotes = false;
    // This object still holds the old remembersSymbols and has changed only showsTrialQuotes. Save
    // must therefore take in the other's change first, or it would write the old value back.
    EXPECT_TRUE(there.Save());
    EXPECT_FALSE(there.remembersSymbols);
    here.remembersSymbols = true;
    EXPECT_TRUE(here.Save() && there.Reload());
    EXPECT_TRUE(there.remembersSymbols);
    // It holds although "here" saved in between without a Reload: that Save kept the change made
    // by "there".
    EXPECT_FALSE(there.showsTrialQuotes);

    ReplaceFile("User\\Data\\SysParam.xml", "<SysParam");
    // The call reports the damage but also leaves a readable file behind, so the Reload after it
    // succeeds, unlike in the test before.
    EXPECT_FALSE(there.TakeOthersEdits());
    EXPECT_EQ(TakeRescued().size(), 1U);
    EXPECT_TRUE(here.Reload());
    EXPECT_FALSE(here.showsTrialQuotes) << "a program that runs restores what was damaged";
}

TEST(AccountMgr, KeepsWhatAccountsMayDoForTheirUserAlone)
{
    const CTestFolder folder;
    const AccountFunction warrants{.branch = "9800", .account = "1234567", .kind = 1, .code = 12};
    CAccountMgr accounts;
    EXPECT_TRUE(accounts.Load("User\\Data", "a123"));
    accounts.SetStatus("A123", warrants, 1);
    // The object was loaded for A123, so what is set for B456 must be gone after the restart. The
    // case of a user's name does not matter, hence the mixed spellings.
    accounts.SetStatus("B456", warrants, 1);
    accounts.GetItem("b456").mustChangePassword = true;
    EXPECT_TRUE(accounts.Save());

    CAccountMgr next;
    EXPECT_TRUE(next.Load("User\\Data", "A123"));
    EXPECT_EQ(next.GetStatus("a123", warrants), 1);
    EXPECT_EQ(next.GetStatus("B456", warrants), -1);
    // The kind is part of what identifies a permission: the same account with kind 2 has no
    // status, which is -1.
    EXPECT_EQ(next.GetStatus("A123", {.branch = "9800", .account = "1234567", .kind = 2, .code = 12}), -1);
    // Loading for another user must drop the items of the one before.
    EXPECT_TRUE(next.Load("User\\Data", "C789"));
    EXPECT_TRUE(next.GetItems().empty());

    const std::vector<FileInfo> files = ListFiles("User\\Data\\*");
    ASSERT_EQ(files.size(), 1);
    CString contents;
    ReadFile("User\\Data\\" + files[0].name, contents);
    // Contents and file name are joined so that one search covers both.
    EXPECT_EQ(Find(contents + files[0].name, "1234567"), -1);
}
} // namespace
