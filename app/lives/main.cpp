// Lets customers live at random, several at a time, each in a process of his own:
//
//     customer_lives [COUNT [FIRST]]     so many seeds, from this one on; or as LIVES says in the surroundings
//     customer_lives --one SEED [ACTS]   one of them here, or only some of his acts ("3,7,12")
//
// What fails is made short: acts that the failure does not need are left out, and what is left is printed with the rule
// that broke. The main window as it was then is among the pictures of tests (life-7.png of seed 7).
#include "core/File.h"
#include "core/Thread.h"
#include "core/testing/TestFolder.h"
#include "kyUtil/AttrSet.h"
#include "lives/Life.h"
#include "testing/Hurry.h"
#include "testing/ToolkitMessages.h"
#include "ui/inside/Toolkit.h"

#include <QApplication>
#include <cstdio>
#include <cstdlib>
#include <cstring>
#include <fcntl.h>
#include <filesystem>
#include <gtest/gtest.h>
#include <sys/wait.h>
#include <unistd.h>

namespace
{
constexpr int kActs = 40;
constexpr int kNoRoom = 2;    // how a life ends then
constexpr int kWatch = 1'000; // milliseconds

// Why a life could not keep its files; empty: it can.
CString FindRoomTrouble()
{
    constexpr int kNeeded = 16 << 20; // bytes
    const char* const folder = std::getenv("TMPDIR");
    const CString place = folder ? folder : "/tmp";
    CString file = place + "/room-XXXXXX";
    const int handle = ::mkstemp(file.data());
    const int error = handle < 0 ? errno : ::posix_fallocate(handle, 0, kNeeded);
    if (handle >= 0) ::close(handle), ::unlink(file.c_str());
    return error == 0 ? CString() : "There is no room for customers in " + place + ": " + std::strerror(error);
}

// Without it the program would seem to fail, or never to answer.
void EndWithoutRoom(const CString& folder)
{
    const CString trouble = FindRoomTrouble();
    if (trouble.empty()) return;
    std::error_code error;
    if (!folder.empty()) std::filesystem::remove_all(folder, error);
    std::printf("%s\n", trouble.c_str());
    std::fflush(stdout);
    std::_Exit(kNoRoom);
}

int LiveHere(int seed, const std::vector<int>& chosen)
{
    int argc = 1;
    char name[] = "customer_lives";
    char* argv[] = {name, nullptr};
    testing::InitGoogleTest(&argc, argv);
    input::HearToolkit();
    const Toolkit toolkit(argc, argv);
    input::SeeAtOnce(); // he is quicker than anybody, and yet knows what he answers
    EndWithoutRoom({});
    const CTestFolder folder;
    const CWorkerThread watch([&folder](const CEvent& stop) {
        while (!stop.Wait(kWatch))
            EndWithoutRoom(folder.GetPath());
    });
    life::CLife life(seed);
    life.Live(kActs, chosen);
    for (const CString& fault : life.GetFaults())
        std::printf("BROKEN  %s\n", fault.c_str());
    const bool isSound =
        life.GetFaults().empty() && testing::UnitTest::GetInstance()->ad_hoc_test_result().total_part_count() == 0;
    return isSound ? 0 : 1;
}

// What it has printed; none: all was well.
std::optional<CString> LiveApart(int seed, const std::vector<int>& chosen)
{
    const CString command = Format("timeout 900 /proc/%d/exe --one %d %s 2>&1", ::getpid(), seed, ToAttr(chosen));
    CString output;
    std::FILE* const life = ::popen(command.c_str(), "r");
    for (char piece[4096]; const std::size_t size = std::fread(piece, 1, sizeof piece, life);)
        output.append(piece, size);
    const int status = ::pclose(life);
    if (WIFEXITED(status) && WEXITSTATUS(status) == kNoRoom) {
        std::printf("%s\n", Split(Trim(output), "\n").back().c_str());
        std::fflush(stdout);
        std::_Exit(kNoRoom); // the others find out themselves
    }
    return status == 0 ? std::nullopt : std::optional(output);
}

// Leaves out as many acts as the failure allows, first half of them at once and then ever fewer.
std::pair<std::vector<int>, CString> Shorten(int seed, CString output)
{
    std::vector<int> acts(kActs);
    std::iota(acts.begin(), acts.end(), 0);
    for (std::size_t step = acts.size() / 2; step > 0;) {
        const std::size_t before = acts.size();
        for (std::size_t from = 0; from < acts.size() && acts.size() > 1;) {
            std::vector<int> fewer = acts;
            fewer.erase(fewer.begin() + from, fewer.begin() + std::min(from + step, acts.size()));
            const std::optional<CString> failure = fewer.empty() ? std::nullopt : LiveApart(seed, fewer);
            if (!failure) {
                from += step;
                continue;
            }
            acts = std::move(fewer);
            output = *failure;
        }
        if (step > 1 || acts.size() == before) step /= 2; // one that was needed may not be any more
    }
    return {acts, output};
}
} // namespace

int main(int argc, char** argv)
{
    std::vector<CString> words(argv + 1, argv + argc);
    if (const char* const wanted = std::getenv("LIVES"); words.empty() && wanted) words = Split(wanted, " ");
    std::erase(words, "");
    const auto number = [&](std::size_t place, int otherwise) {
        return place < words.size() ? ToInt(words[place]) : otherwise;
    };
    if (!words.empty() && words[0] == "--one") {
        std::vector<int> acts;
        if (words.size() > 2) FromAttr(words[2], acts);
        return LiveHere(number(1, 1), acts);
    }

    const int count = number(0, 20), first = number(1, 1);
    if (count < 1 || first < 1) {
        std::printf("How many customers, and from which seed on? As in: 200 7\n");
        return 1;
    }
    std::atomic<int> next = first;
    std::atomic<int> failed = 0;
    std::mutex printing;
    const auto live = [&](const CEvent&) {
        for (int seed = next++; seed < first + count; seed = next++) {
            const std::optional<CString> failure = LiveApart(seed, {});
            if (!failure) continue;
            ++failed;
            std::printf("Seed %d fails. Which of its acts lead there?\n%s\n", seed, failure->c_str());
            std::fflush(stdout);
            if (!LiveApart(seed, {})) {
                std::printf("--- Seed %d fails now and then\n", seed);
                continue;
            }
            const auto [acts, output] = Shorten(seed, *failure);
            const std::scoped_lock guard(printing);
            std::printf("--- Seed %d fails; again by ./lives --one %d %s\n%s\n",
                        seed,
                        seed,
                        ToAttr(acts).c_str(),
                        output.c_str());
            std::fflush(stdout);
        }
    };
    {
        std::vector<CWorkerThread> customers;
        for (int i = 0; i < std::max(1, static_cast<int>(std::thread::hardware_concurrency()) / 2); ++i)
            customers.emplace_back(live);
        for (CWorkerThread& each : customers)
            WaitForAny({each.GetEnded()});
    }
    std::printf("%d of %d customers found a fault.\n", failed.load(), count);
    return failed == 0 ? 0 : 1;
}
