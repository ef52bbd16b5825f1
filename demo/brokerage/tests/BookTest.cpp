#include "brokerage/Book.h"
#include "core/testing/TestFolder.h"

#include <csignal>
#include <sys/resource.h>

namespace
{
constexpr const char* kFile = "Book.txt";

TEST(Book, AnEventThatFilledTheDiskDoesNotSwallowTheNext)
{
    const CTestFolder folder;
    CBook book(kFile);
    std::signal(SIGXFSZ, SIG_IGN);
    rlimit usual{};
    getrlimit(RLIMIT_FSIZE, &usual);
    const rlimit small{16, usual.rlim_max};
    setrlimit(RLIMIT_FSIZE, &small);
    const bool opened = book.OpenAccount("lost", 1'000'000);
    setrlimit(RLIMIT_FSIZE, &usual);
    EXPECT_FALSE(opened);
    EXPECT_TRUE(book.OpenAccount("next", 5));

    CBook again(kFile);
    EXPECT_FALSE(again.FindAccount("lost"));
    EXPECT_TRUE(again.FindAccount("next"));
}

TEST(Book, ALineThatWasNeverFinishedDidNotHappen)
{
    const CTestFolder folder;
    for (const CString fragment : {"order\t2026", "account\tfirst\t9"}) {
        ReplaceFile(kFile, "account\tfirst\t100\n" + fragment);
        EXPECT_TRUE(CBook(kFile).OpenAccount("next", 5));

        CBook book(kFile);
        EXPECT_TRUE(book.GetOrders().empty());
        EXPECT_EQ(book.FindAccount("first")->money, 100);
        EXPECT_TRUE(book.FindAccount("next"));
    }
}
} // namespace
