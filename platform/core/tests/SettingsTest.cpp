/*
 * Writes and reads settings through CSettingsKey and compares what a key answers with what lies in
 * the files under "Settings". The database takes new writes into a "-wal" file beside User.db
 * first, so several tests copy, measure or put back the two separately. EndProgram makes the next
 * access open the file anew, which tells stored values from those merely held in memory. Flushes
 * are counted by a replacement of fdatasync, and log lines are gathered by LogReader. The last
 * test reads an ini file.
 */
#include "core/Settings.h"
#include "core/File.h"
#include "core/IniFile.h"
#include "core/Log.h"
#include "core/WaitingFiles.h"
#include "core/testing/FullDisk.h"
#include "core/testing/ReadOnlyFolder.h"
#include "core/testing/TestFolder.h"

#include <atomic>
#include <filesystem>
#include <sys/stat.h>
#include <sys/syscall.h>
#include <unistd.h>

namespace
{
std::atomic<int> flushes = 0;
}

// In place of the system's, also for the database.
int fdatasync(int file)
{
    ++flushes;
    // Goes to the kernel directly, as a call by name would come back here. The flush is still
    // carried out, so counting changes nothing for the database.
    return static_cast<int>(::syscall(SYS_fdatasync, file));
}

namespace
{
CString logged;

// Gathers log lines while it lives. The sink is one for the process, so two readers must not
// overlap; `logged` is emptied at the start and stays readable after the end.
struct LogReader {
    LogReader()
    {
        logged.clear();
        SetLogSink([](const CString& line) { logged += line; });
    }
    ~LogReader() { SetLogSink(nullptr); }
};

// Joins the raw contents of the files that match, with nothing between them. If none matches the
// result is empty, so a check that a text is absent needs another that finds something.
CString ReadAll(const CString& pattern)
{
    CString all;
    for (const FileInfo& file : ListFiles("Settings\\" + pattern)) {
        CString contents;
        ReadFile("Settings\\" + file.name, contents);
        all += contents;
    }
    return all;
}

// The next one who asks opens the file anew.
void EndProgram()
{
    // Using a key in another folder makes the settings let go of the file they had open. The path
    // has to be saved before `other` changes it, and is set again once `other` is gone.
    const CString place = GetWritableFolder();
    {
        const CTestFolder other;
        CSettingsKey(SettingsRoot::User, "Software").Exists();
    }
    SetWritableFolder(place);
}

TEST(Settings, EveryKindOfValueKeepsItsKind)
{
    const CTestFolder folder;
    CSettingsKey key(SettingsRoot::User, "Software\\Brux\\Kyro");
    EXPECT_FALSE(key.Exists());
    const std::pair<const char*, SettingValue> values[] = {
        {"Count", -7},
        {"O'Neil & <台>", CString("國泰\n\"x\"")},
        {"Empty", CString()},
        {"Bytes", SettingBytes(CString("a\0b\xFF", 4))},
        {"Password", SettingSecret("geheim 密")},
        {"", CString("the key's own")},
    };
    for (const auto& [name, value] : values)
        EXPECT_TRUE(key.Set(name, value));
    // Read only after the last one is written, so a value that had overwritten another would show.
    // The key is asked for in other letters than it was written with.
    for (const auto& [name, value] : values)
        EXPECT_EQ(CSettingsKey(SettingsRoot::User, "SOFTWARE\\brux\\KYRO").Find(name), value) << name;

    EXPECT_EQ(key.GetInt("Empty", 5), 5) << "another kind";
    // Other letters, same value: it is changed in place, and the count of names below does not
    // grow.
    EXPECT_TRUE(key.Set("count", 8));
    EXPECT_EQ(key.GetInt("Count"), 8);
    EXPECT_EQ(key.GetValueNames().size(), std::size(values));
    EXPECT_FALSE(CSettingsKey(SettingsRoot::Machine, "Software").Exists());
}

TEST(Settings, AValueThatStandsThereAlreadyIsNotWrittenAgain)
{
    const CTestFolder folder;
    CSettingsKey key(SettingsRoot::User, "Software");
    const auto writeAll = [&key] {
        EXPECT_TRUE(key.Set("Count", 7) && key.Set("Password", SettingSecret("geheim")));
        // Written pages are appended to this file, so an equal size after the second round means
        // that nothing was written.
        return ReadAll("User.db-wal").size();
    };
    const std::size_t written = writeAll();
    EXPECT_EQ(writeAll(), written);
    EXPECT_TRUE(key.Set("Count", CString("7"))) << "another kind";
    EXPECT_EQ(key.GetText("Count"), "7");
}

// It comes while he works, and a stop that the market touches would wait with it.
TEST(Settings, TheFirstChangeOfARunWaitsForNoDisk)
{
    const CTestFolder folder;
    CSettingsKey key(SettingsRoot::User, "Software");
    key.Set("Count", 1);
    EndProgram();
    // Reading opens the file before the counter is set to 0, so only flushes of the Set itself are
    // counted.
    EXPECT_EQ(key.GetInt("Count"), 1);
    flushes = 0;
    EXPECT_TRUE(key.Set("Count", 2));
    EXPECT_EQ(flushes, 0);
}

TEST(Settings, KeysAreListedAndDeletedWithAllBelow)
{
    const CTestFolder folder;
    CSettingsKey key(SettingsRoot::User, "Software\\Brux");
    // As text the order would be 1, 10, 2 and as numbers 1, 2, 10, so the list below can only come
    // from the order of creation.
    for (const char* name : {"2", "10", "1"})
        key.GetKey(name).GetKey("Sub").Set("Value", 1);
    EXPECT_EQ(key.GetKeyNames(), (std::vector<CString>{"2", "10", "1"}));
    EXPECT_TRUE(key.GetKey("2").DeleteTree());
    // The second deletion finds nothing and says so.
    EXPECT_FALSE(key.GetKey("2").DeleteTree());
    EXPECT_EQ(key.GetKey("2\\Sub").GetInt("Value"), 0);
    EXPECT_TRUE(key.GetKey("1\\Sub").DeleteValue("value"));
    EXPECT_FALSE(key.GetKey("1\\Sub").DeleteValue("value"));
    // A key stays when its last value is deleted.
    EXPECT_TRUE(key.GetKey("1\\Sub").Exists());
}

TEST(Settings, SecretsAreNeverInClearAndReadableByTheUserAlone)
{
    const CTestFolder folder;
    CSettingsKey key(SettingsRoot::User, "Login");
    key.Set("Account", CString("A123456789"));
    key.Set("Password", SettingSecret("0pen-sesame"));
    // The account is stored in clear and must be found; that shows the search works, and gives the
    // missing password in the next line its meaning.
    EXPECT_NE(ReadAll("User.db*").find("A123456789"), CString::npos);
    EXPECT_EQ(ReadAll("*").find("0pen-sesame"), CString::npos);

    struct stat status {
    };
    ASSERT_EQ(::stat(FindPath("Settings\\Secret.key").c_str(), &status), 0);
    // The mask leaves the permission bits: reading and writing for the owner, nothing for others.
    EXPECT_EQ(status.st_mode & 0777, 0600u);

    ReplaceFile("Settings\\Secret.key", CString(32, 'k'));
    EXPECT_EQ(key.GetSecret("Password"), "") << "another key gives nothing, not rubbish";
}

TEST(Settings, ADamagedFileIsKeptAndTheProgramStartsWithDefaults)
{
    const CTestFolder folder;
    const LogReader reader;
    const CString damaged = "not a database at all, but somebody's settings";
    ReplaceFile("Settings\\User.db", damaged);
    CSettingsKey key(SettingsRoot::User, "Software");
    EXPECT_EQ(key.GetInt("Count", 5), 5);
    EXPECT_TRUE(key.Set("Count", 6));
    EXPECT_EQ(key.GetInt("Count"), 6);
    // The old file is kept byte for byte under a new name, and the log names it so that somebody
    // can find it.
    EXPECT_EQ(ReadAll("User.db.kept*"), damaged);
    EXPECT_NE(logged.find("User.db.kept"), CString::npos);
}

// What was last written after the backup was made lies beside the file, and belongs to another state of it.
TEST(Settings, ABackupThatIsCopiedBackAfterACrashIsWhole)
{
    const LogReader reader;
    const CString file = "Settings\\User.db";
    constexpr int kOnlyIndicesDiffer = 5;
    // With 5, the backup holds value 0, values 1 to 4 follow and are closed into the file, and
    // value 5 stands in the "-wal" file alone.
    for (const int closed : {100, kOnlyIndicesDiffer}) {
        const CTestFolder folder;
        CSettingsKey key(SettingsRoot::User, "Software");
        const auto fill = [&key](int from, int to) {
            for (int number = from; number < to; ++number)
                key.Set(std::to_string(number), CString(1000, 'x'));
        };
        CString backup, ahead;
        fill(0, 1);
        EndProgram();
        ASSERT_TRUE(ReadFile(file, backup));
        fill(1, closed);
        EndProgram();
        fill(closed, closed + 1);
        // Read while the database is still open, since closing moves these contents into the main
        // file.
        ASSERT_TRUE(ReadFile(file + "-wal", ahead));
        EndProgram();

        ASSERT_TRUE(ReplaceFile(file, backup) && ReplaceFile(file + "-wal", ahead));
        // Just value 0 of the backup may show. Pages of the later "-wal" file mixed into it would
        // give other names or a damaged file, which would have been kept aside.
        EXPECT_EQ(key.GetValueNames().size(), 1u) << closed;
        EXPECT_EQ(ListFiles(file + ".kept*").size(), 0u) << logged;
    }
}

TEST(Settings, HoldOnAFullDiskAndAreWrittenOnceThereIsRoom)
{
    const CTestFolder folder;
    const LogReader reader;
    CSettingsKey key(SettingsRoot::User, "Software");
    EXPECT_TRUE(key.Set("Old", "stays") && key.Set("Gone", 1));
    EXPECT_TRUE(WriteWaitingSettings());
    // The first round meets the full disk with the file already open, the second opens it only
    // then.
    for (const bool isStart : {false, true}) {
        if (isStart) EndProgram();
        {
            const CFullDisk full;
            EXPECT_EQ(key.GetText("Old"), "stays") << "a start finds what is stored";
            // Set succeeds though nothing can be stored: the value waits in memory. It is 0 in the
            // first round and 1 in the second, so each round has a change to write.
            EXPECT_TRUE(key.Set("New", isStart) && key.GetKey("Sub").Set("New", 1));
            // "Gone" is there to be deleted in the first round only; in the second the answer is
            // false.
            EXPECT_NE(key.DeleteValue("Gone"), isStart);
            EXPECT_FALSE(WriteWaitingSettings());
        }
        EXPECT_TRUE(WriteWaitingSettings());
        EndProgram();
        EXPECT_EQ(key.GetText("Old"), "stays");
        // Read after EndProgram, so it comes from the file. The default 7 differs from both values
        // written.
        EXPECT_EQ(key.GetInt("New", 7), isStart);
        EXPECT_TRUE(key.GetKey("Sub").Exists() && !key.Find("Gone"));
    }
}

// As after a crash, with a backup that leaves out the file through which the rest is read.
TEST(Settings, WhatWasWrittenLastIsReadInAReadOnlyFolderToo)
{
    const CTestFolder folder;
    const LogReader reader;
    const CString file = "Settings\\User.db";
    CSettingsKey key(SettingsRoot::User, "Software");
    key.Set("Colour", 1);
    EndProgram();
    key.Set("Colour", 2);
    CString stored, ahead;
    // The main file holds 1 and the "-wal" file 2, so a reader that passed over the second file
    // would answer 1.
    ASSERT_TRUE(ReadFile(file, stored) && ReadFile(file + "-wal", ahead));
    EndProgram();
    ASSERT_TRUE(ReplaceFile(file, stored) && ReplaceFile(file + "-wal", ahead));
    // Must come after the files are put back, which needs a writable folder.
    const CReadOnlyFolder still(folder.GetPath());
    EXPECT_EQ(key.GetInt("Colour"), 2);
}

TEST(Settings, CannotLastWhereTheirFileCannotBeOpened)
{
    const CTestFolder folder;
    const LogReader reader;
    // A folder in place of the file cannot be opened as one, whatever rights the user has. Values
    // are then held in memory, and WriteWaitingSettings reports that they are not stored.
    ASSERT_TRUE(CreateDirectory("Settings\\User.db"));
    CSettingsKey key(SettingsRoot::User, "Software");
    EXPECT_TRUE(key.Set("Count", 6));
    EXPECT_EQ(key.GetInt("Count"), 6);
    EXPECT_FALSE(WriteWaitingSettings());
}

TEST(Settings, TheProfileIsTheApplicationsOwnKey)
{
    const CTestFolder folder;
    SetProfileKey("Software\\Brux\\Kyro\\App");
    EXPECT_TRUE(WriteProfileInt("Setting", "X", 3));
    // An empty section means the profile key itself; a named one is a key below it.
    EXPECT_TRUE(WriteProfileString("", "Name", "n"));
    EXPECT_EQ(CSettingsKey(SettingsRoot::User, "Software\\Brux\\Kyro\\App\\Setting").GetInt("X"), 3);
    EXPECT_EQ(GetProfileInt("Settings", "X", -1), -1);
    EXPECT_EQ(GetProfileString("", "Name"), "n");
}

TEST(IniFile, SectionsAndKeysHaveNoCase)
{
    const CTestFolder folder;
    // Mixes a byte order mark, a comment, both kinds of line end and a last line without one. The
    // "Lang" in the comment must not count, and of two equal keys the first wins.
    ReplaceFile("ky.ini",
                "\xEF\xBB\xBF; Lang=9\r\n[APP]\r\nLang = 2 \r\nlang=3\r\nName=\" a;b \"\r\nEmpty=\r\n[rt]\nLang=7x");
    const CIniFile file("KY.INI");
    EXPECT_EQ(file.GetInt("App", "lang", 0), 2);
    EXPECT_EQ(file.GetInt("RT", "Lang", 0), 7);
    // A key without a value gives 0; the default is for a missing key.
    EXPECT_EQ(file.GetInt("App", "Empty", 4), 0);
    EXPECT_EQ(file.GetInt("App", "Missing", 4), 4);
    EXPECT_EQ(file.GetString("App", "Name"), " a;b ");
    EXPECT_EQ(CIniFile("missing.ini").GetString("App", "Lang", "x"), "x");
}
} // namespace
