#include "Customer.h"

#include "core/File.h"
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
            close(input[1]);
            execl(program.c_str(), program.c_str(), folder.c_str(), "20261228", "100000", nullptr);
            _exit(127);
        }
        close(input[0]);
        close(output[1]);
        input_ = input[1];
        const CString customer = Format("A123456789\t%s\t9A01-1\t2000000\n\n", kPassword);
        if (write(input_, customer.data(), customer.size()) < 0) return;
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
            if (i == 10) end = std::thread([&] { server.Kill(); });
            order = Ask(2, 1, {"", "1", "0", "1", "2330", "1", "2", "", "", std::to_string(i)});
            if (order.isGood) confirmed.insert(Get(order, COrderRecord::OrderNo));
        }
        ASSERT_TRUE(end.joinable()) << order.description;
        end.join();
        EXPECT_TRUE(order.description.starts_with("(E001)")) << order.description;
    }

    CString book;
    ASSERT_TRUE(ReadFile("User/Brokerage/Book.txt", book));
    for (const CString& number : confirmed)
        EXPECT_NE(book.find("\t" + number + "\t"), CString::npos) << number;

    const BrokerageProcess again(folder.GetPath());
    ASSERT_TRUE(plugin->Init(again.configuration));
    const Answer next = Ask(2, 1, {"", "1", "0", "1", "2330", "1", "2"});
    EXPECT_TRUE(next.isGood) << next.description;
    EXPECT_FALSE(confirmed.contains(Get(next, COrderRecord::OrderNo)));
}
} // namespace
