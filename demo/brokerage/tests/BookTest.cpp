#include "brokerage/Book.h"
#include "core/File.h"
#include "core/testing/TestFolder.h"

#include <csignal>
#include <sys/resource.h>

namespace
{
using namespace brokerage;

constexpr const char* kFile = "Journal.txt";

TEST(Book, AnEventThatFilledTheDiskDoesNotSwallowTheNext)
{
    const CTestFolder folder;
    CBook book(kFile);
    std::signal(SIGXFSZ, SIG_IGN);
    rlimit usual{};
    getrlimit(RLIMIT_FSIZE, &usual);
    const rlimit small{16, usual.rlim_max};
    setrlimit(RLIMIT_FSIZE, &small);
    const bool opened = book.OpenAccount("lost", Venue::Taiwan, 20261228, 1'000'000);
    setrlimit(RLIMIT_FSIZE, &usual);
    EXPECT_FALSE(opened);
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
