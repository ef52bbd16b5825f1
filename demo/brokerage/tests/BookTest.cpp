/*
 * Checks what a CBook keeps on disk: each test writes or spoils the journal and then opens a new
 * CBook on the same name, which has nothing but the file to learn from. A CTestFolder stands first
 * in each test, before the journal is touched.
 */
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

    // The first book could answer from memory, so a second one shows what reached the file.
    CBook again(kFile);
    EXPECT_FALSE(again.FindAccount("lost"));
    EXPECT_TRUE(again.FindAccount("next"));
}

TEST(Book, ALineThatWasNeverFinishedDidNotHappen)
{
    const CTestFolder folder;
    for (const CString fragment : {"<order number='", "<account account='half'/>"}) {
        // Both fragments lack the line end, so even the complete element for 'half' does not
        // count, and the next account must not be glued to it.
        ReplaceFile(kFile, "<account account='first' venue='1' deposit='100'/>\n<damaged\n" + fragment);
        EXPECT_TRUE(CBook(kFile).OpenAccount("next", Venue::Taiwan, 20261228, 5));

        CBook book(kFile);
        EXPECT_FALSE(book.FindAccount("half"));
        EXPECT_EQ(book.FindAccount("first")->money, 100);
        EXPECT_TRUE(book.FindAccount("next"));
    }
}

// It was held under two names: bought with its nights, and sold without them.
TEST(Book, AFutureOfAnOldJournalIsOnePosition)
{
    const CTestFolder folder;
    CString lines = "<account account='old' venue='2' deposit='100'/>\n";
    for (const auto& [number, code, family, side] : {std::tuple(1, "TXFN01", "FITXN", 1), {2, "TXF01", "FITX", -1}}) {
        lines += Format("<order number='%d' time='20261228 0' account='old' date='20261228' quantity='1'>"
                        "<leg side='%d' code='%s' name='%s' product='4' family='%s'/></order>\n"
                        "<fill order='20261228-%d' time='20261228 0' date='20261228' quantity='1' price='5'/>\n",
                        number,
                        side,
                        code,
                        code,
                        family,
                        number);
        // The lines add up: the first pass replays the purchase alone and finds one position, the
        // second replays the sale too and finds none.
        ReplaceFile(kFile, lines);
        EXPECT_EQ(CBook(kFile).FindAccount("old")->positions.size(), number == 1 ? 1U : 0U);
    }
}
} // namespace
