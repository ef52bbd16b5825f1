#include "brokerage/Book.h"
#include "core/File.h"
#include "core/testing/FullDisk.h"
#include "core/testing/TestFolder.h"

namespace
{
using namespace brokerage;

constexpr const char* kFile = "Journal.txt";

TEST(Book, AnEventThatFilledTheDiskDoesNotSwallowTheNext)
{
    const CTestFolder folder;
    CBook book(kFile);
    {
        const CFullDisk full;
        EXPECT_FALSE(book.OpenAccount("lost", Venue::Taiwan, 20261228, 1'000'000));
    }
    EXPECT_TRUE(book.OpenAccount("next", Venue::Taiwan, 20261228, 5));

    CBook again(kFile);
    EXPECT_FALSE(again.FindAccount("lost"));
    EXPECT_TRUE(again.FindAccount("next"));
}

TEST(Book, ALineThatWasNeverFinishedDidNotHappen)
{
    const CTestFolder folder;
    for (const CString fragment : {"<order number='", "<account account='half'/>"}) {
        ReplaceFile(kFile, "<account account='first' venue='1' deposit='100'/>\n<damaged\n" + fragment);
        EXPECT_TRUE(CBook(kFile).OpenAccount("next", Venue::Taiwan, 20261228, 5));

        CBook book(kFile);
        EXPECT_FALSE(book.FindAccount("half"));
        EXPECT_EQ(book.FindAccount("first")->money, 100);
        EXPECT_TRUE(book.FindAccount("next"));
    }
}
} // namespace
