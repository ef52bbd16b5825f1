/*
 * Checks the table that gives pages their numbers. It holds the customer's entries, which are
 * stored in a folder, and those of the system and of a second source, which are set and cleared
 * apart from each other. GetEntry looks a number up across them, while GetCompanionKey finds a
 * page by its link. Save is given no folder, so the tests load one first, even when it is still
 * empty.
 */
#include "model/PageNumbers.h"
#include "base/UserFolders.h"
#include "core/File.h"
#include "core/testing/TestFolder.h"

namespace
{
constexpr const char* kFolder = "User\\Data";

TEST(PageNumbers, PagesOfTheCustomerComeBackWhateverTheirName)
{
    const CTestFolder folder;
    CPageNoTable numbers;
    // Nothing is stored yet: the load reports failure, but the table can be filled and saved all
    // the same.
    EXPECT_FALSE(numbers.LoadFromFolder(kFolder));
    numbers.SetUserEntry(500, "C:\\O'Neil & <自选>\\Page\\Stocks.2.kyp");
    numbers.SetUserEntry(501, "C:\\U\\Page\\A.kyp");
    // The customer's numbers run from 500 to 999. The calls for 499 and 1000 below are passed over
    // and must not spoil the save.
    numbers.SetUserEntry(999, "module://4");
    // An empty link takes the entry out again, which makes 501 the first free number after
    // loading.
    numbers.SetUserEntry(501, "");
    numbers.SetUserEntry(499, "x");
    numbers.SetUserEntry(1000, "x");
    ASSERT_TRUE(numbers.Save());

    CPageNoTable next;
    CString link;
    CString title;
    ASSERT_TRUE(next.LoadFromFolder(kFolder));
    ASSERT_TRUE(next.GetEntry(500, link, title));
    EXPECT_EQ(link, "C:\\O'Neil & <自选>\\Page\\Stocks.2.kyp");
    // The title is the file name up to its first dot, not its last: Stocks.2.kyp gives Stocks.
    EXPECT_EQ(title, "Stocks");
    EXPECT_EQ(next.FirstFreeUserNumber(), 501);
    for (const int free : {-1, 499, 501, 1000})
        EXPECT_FALSE(next.GetEntry(free, link, title)) << free;
}

TEST(PageNumbers, TwoProgramsOnOneFolderKeepEachOthers)
{
    const CTestFolder folder;
    CPageNoTable here, there;
    for (CPageNoTable* const numbers : {&here, &there})
        numbers->LoadFromFolder(kFolder);
    here.SetUserEntry(500, "module://4");
    here.SetUserEntry(501, "module://5");
    ASSERT_TRUE(here.Save());
    there.Reload();
    EXPECT_EQ(there.FirstFreeUserNumber(), 502);
    there.SetUserEntry(501, "");
    there.SetUserEntry(502, "module://7");
    ASSERT_TRUE(there.Save());
    // This table has not reloaded since the other one saved. Its save must add 503 without
    // bringing back 501 or losing 502, so it can't simply write out all that it holds.
    here.SetUserEntry(503, "module://8");
    ASSERT_TRUE(here.Save() && there.LoadFromFolder(kFolder));
    for (const auto& [number, link] :
         {std::pair(500, "module://4"), {501, ""}, {502, "module://7"}, {503, "module://8"}})
        EXPECT_EQ(there.GetLink(number), link) << number;
}

TEST(PageNumbers, FollowThePagesIntoFoldersOfACustomersOwn)
{
    const CTestFolder folder;
    CPageNoTable numbers;
    numbers.LoadFromFolder(kFolder);
    numbers.SetUserEntry(500, "User\\Page\\A.kyp");
    ASSERT_TRUE(numbers.Save() && ReplaceFile("User\\Page\\A.kyp", "page"));
    SetUserName("A123");
    EXPECT_TRUE(TakeSharedFolders());
    CString link, title, page;
    EXPECT_TRUE(numbers.LoadFromFolder(GetUserDataFolder()) && numbers.GetEntry(500, link, title));
    // The stored link named User\Page. Loading from the customer's own folder makes it follow the
    // file.
    EXPECT_EQ(link, "User\\A123\\Page\\A.kyp");
    EXPECT_TRUE(ReadFile(link, page));
    // The user name outlives this test and would move the folders of later ones.
    SetUserName({});
}

TEST(PageNumbers, TheMainMenuGoesBeforeOtherMenus)
{
    CPageNoTable numbers;
    numbers.SetSecondEntry(7, "page://second", "2");
    numbers.SetSecondEntry(891, "page://reserved", "3");
    numbers.SetSecondEntry(1200, "page://none", "4");
    numbers.SetSystemEntry(7, "page://first", "1");
    CString link;
    CString title;
    ASSERT_TRUE(numbers.GetEntry(7, link, title));
    EXPECT_EQ(link, "page://first");
    numbers.ClearSystemEntries();
    // The entry of the second source was hidden by the system's, not overwritten, so it shows
    // again.
    ASSERT_TRUE(numbers.GetEntry(7, link, title));
    EXPECT_EQ(title, "2");
    EXPECT_FALSE(numbers.GetEntry(1200, link, title));
    numbers.ClearSecondSource();
    EXPECT_FALSE(numbers.GetEntry(7, link, title));
    EXPECT_FALSE(numbers.GetEntry(891, link, title));
}

TEST(PageNumbers, ACompanionsPageIsFoundWhateverSymbolTheLinkIsOpenedWith)
{
    CPageNoTable numbers;
    numbers.SetCompanionKey("https://[Kyro.HTMLSERVER]/x?a=1&b=[Kyro.MENUSYMBOL];ZelkHELP", "news");
    numbers.SetCompanionKey("page://US;HELP", "quotes");
    numbers.SetCompanionKey("module://7", "company");
    // Placeholders in a key fit the real server and symbol, http passes for https, and the part
    // after the semicolon may be missing or in other case. What is left must fit to its end: a
    // further &c=2, or USA where the key has US, finds nothing.
    for (const auto& [link, page] : {std::pair("https://10.0.0.1/x?a=1&b=AAPL.US", "news"),
                                     {"http://10.0.0.1/x?a=1&b=AAPL.US;ZELKHELP", "news"},
                                     {"https://10.0.0.1/x?a=1&b=AAPL.US&c=2", ""},
                                     {"https://10.0.0.1/x?a=12", ""},
                                     {"page://US?;PG,AAPL.US", "quotes"},
                                     {"page://USA", ""},
                                     {"module://7", "company"}})
        EXPECT_EQ(numbers.GetCompanionKey(link), page) << link;
    // The companion keys belong to the second source and go with it.
    numbers.ClearSecondSource();
    EXPECT_EQ(numbers.GetCompanionKey("module://7"), "");
}
} // namespace
