/*
 * Checks that one CSingleInstance at a time holds a name within a writable folder, and that
 * TellInstance passes texts to the holder. StartHolder puts a holder into a process of its own, so
 * that it can be killed like a crashed program; the other tests hold the name in this process. A
 * text can be told as soon as the name is held, and is handed over once Listen runs.
 */
#include "core/Instance.h"
#include "core/testing/TestFolder.h"

#include <csignal>
#include <sys/wait.h>
#include <unistd.h>

namespace
{
// A process that holds the name until it is killed.
pid_t StartHolder(const char* name)
{
    // The child writes its answer only after Acquire, so the read below keeps the parent from
    // going on before the name is taken.
    int ready[2];
    if (::pipe(ready) != 0) return -1;
    const pid_t other = ::fork();
    if (other == 0) {
        CSingleInstance instance;
        const char answer = instance.Acquire(name) ? '1' : '0';
        // _exit leaves the child without running the test program's own cleanup a second time.
        if (::write(ready[1], &answer, 1) != 1) ::_exit(1);
        ::pause();
    }
    char answer = 0;
    EXPECT_EQ(::read(ready[0], &answer, 1), 1);
    EXPECT_EQ(answer, '1');
    return other;
}

TEST(Instance, RunsOnceForEachUserUntilItCrashes)
{
    const CTestFolder folder;
    const pid_t other = StartHolder("app");
    CSingleInstance instance;
    EXPECT_FALSE(instance.Acquire("app"));
    EXPECT_TRUE(CSingleInstance().Acquire("another app"));
    {
        // Another folder stands for another user: the same name is free there. The temporary
        // holder is gone by the end of its line, so the telling after it finds nobody.
        const CTestFolder ofAnotherUser;
        EXPECT_TRUE(CSingleInstance().Acquire("app"));
        EXPECT_FALSE(TellInstance("app", "to nobody"));
    }
    ::kill(other, SIGKILL);
    ::waitpid(other, nullptr, 0);
    // SIGKILL leaves the holder no time to let go, and waitpid makes sure it is gone before the
    // name is asked for again.
    EXPECT_TRUE(instance.Acquire("app"));
}

TEST(Instance, HearsLaterStartsAlsoThoseBeforeItListened)
{
    const CTestFolder folder;
    CSingleInstance instance;
    ASSERT_TRUE(instance.Acquire("app"));
    EXPECT_TRUE(TellInstance("app", "early"));
    CString heard;
    const CEvent isOver;
    instance.Listen([&heard, isOver](const CString& text) {
        heard += text + ";";
        // The last text sets the event, so both have been heard when the wait ends.
        if (text == "台 end") isOver.SetEvent();
    });
    EXPECT_TRUE(TellInstance("app", "台 end"));
    EXPECT_TRUE(isOver.Wait(60'000));
    instance.StopListening();
    EXPECT_EQ(heard, "early;台 end;");
}

TEST(Instance, NobodyWaitsForOneThatHangs)
{
    constexpr int kMany = 100;
    const CTestFolder folder;
    CSingleInstance hanging;
    ASSERT_TRUE(hanging.Acquire("app"));
    int taken = 0;
    // Nobody listens, so texts pile up until one is refused. The telling must fail then, not
    // block.
    while (taken < kMany && TellInstance("app", "more"))
        ++taken;
    EXPECT_LT(taken, kMany);
    EXPECT_FALSE(CSingleInstance().Acquire("app")); // nor runs beside it, on the same files
}

// Who restarts the program at once must not get a second one beside the first.
TEST(Instance, WaitsForOneThatIsEnding)
{
    const CTestFolder folder;
    auto ending = std::make_unique<CSingleInstance>();
    ASSERT_TRUE(ending->Acquire("app"));
    ending->Listen([](const CString&) {});
    ending->StopListening();
    CSingleInstance next;
    // The name is let go on another thread while `next` asks for it, so Acquire may find it still
    // held and has to wait a little.
    const CWorkerThread end([&ending](const CEvent&) { ending.reset(); });
    EXPECT_TRUE(next.Acquire("app"));
    EXPECT_FALSE(CSingleInstance().Acquire("app"));
}
} // namespace
