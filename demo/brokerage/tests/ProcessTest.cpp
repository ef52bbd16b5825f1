/*
 * Starts the brokerage as a separate program, kills it while orders are being placed, and checks
 * that a second one over the same folder still lists what was confirmed. The child hangs on two
 * pipes: its first line of output is the configuration for the plugin, and closing its input ends
 * it. The first server must be gone before the second starts, hence the inner block of the test.
 */
#include "Client.h"

#include "core/Library.h"

#include <csignal>
#include <set>
#include <sys/wait.h>
#include <thread>
#include <unistd.h>

namespace
{
// The brokerage in a process of its own, as a customer's program meets it.
class BrokerageProcess
{
public:
    explicit BrokerageProcess(const CString& folder)
    {
        int input[2], output[2];
        if (pipe(input) != 0 || pipe(output) != 0) return;
        const CString program = GetProgramFolder() + "/house_brokerage";
        process_ = fork();
        if (process_ == 0) {
            dup2(input[0], 0);
            dup2(output[1], 1);
            // If the child kept this end, it would not notice the parent closing its input.
            close(input[1]);
            execl(program.c_str(), program.c_str(), folder.c_str(), "20261228", "100000", nullptr);
            // Reached when execl fails; _exit skips the cleanup that belongs to the parent.
            _exit(127);
        }
        close(input[0]);
        close(output[1]);
        input_ = input[1];
        // Stops at the newline, or at the end of the output if the program never started.
        for (char letter = 0; read(output[0], &letter, 1) == 1 && letter != '\n';)
            configuration += letter;
        close(output[0]);
    }
    ~BrokerageProcess()
    {
        close(input_);
        waitpid(process_, nullptr, 0);
    }
    void Kill() const { kill(process_, SIGKILL); }

    CString configuration;

private:
    int input_ = -1;
    pid_t process_ = 0;
};

class Process : public CustomerTest
{
};

// Whatever the server confirmed before it died, its book still names.
TEST_F(Process, AServerThatDiesForgetsNoOrder)
{
    brokerage.reset(); // that of this process
    std::set<CString> confirmed;
    {
        const BrokerageProcess server(folder.GetPath());
        ASSERT_TRUE(plugin->Init(server.configuration)) << server.configuration;
        std::thread end;
        Answer order;
        for (int i = 1; i == 1 || order.isGood; ++i) {
            // Nine orders are confirmed by now; the kill then falls anywhere among those that
            // follow.
            if (i == 10) end = std::thread([&] { server.Kill(); });
            order = Send(Stocks, 1, ",13,0,B,2330,1,2");
            if (order.isGood) confirmed.insert(order.Get("F1"));
        }
        ASSERT_TRUE(end.joinable()) << order.items.description;
        end.join();
        EXPECT_TRUE(order.items.description.starts_with("(E001)")) << order.items.description;
    }

    const BrokerageProcess again(folder.GetPath());
    ASSERT_TRUE(plugin->Init(again.configuration));
    const CString listed = Ask(Stocks, 3).List("F8");
    for (const CString& number : confirmed)
        EXPECT_NE(Find(listed, number), -1) << number;
    const Answer next = Send(Stocks, 1, ",13,0,B,2330,1,2");
    EXPECT_TRUE(next.isGood) << next.items.description;
    EXPECT_FALSE(confirmed.contains(next.Get("F1")));
}
} // namespace
