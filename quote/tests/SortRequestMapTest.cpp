#include "quote/SortRequestMap.h"

#include <gtest/gtest.h>

namespace
{
// A server that writes down what it is told.
class Server final : public IRvCmdService, public IRvCmdSink
{
public:
    Server() { RvSetCmdService(this); }
    ~Server() { RvSetCmdService(nullptr); }

    std::unique_ptr<IRvCommand> CreateCommand(IRvCmdSink&) override
    {
        return std::make_unique<Command>(*this, ++last_);
    }
    void OnCommandResult(int, int) override {}
    void OnCommandAbandoned(int) override {}

    CString told;

private:
    struct Command : IRvCommand {
        Command(Server& at, int number) : server(at), id(number) {}
        ~Command() override { Tell("closed"); }
        int GetID() const override { return id; }
        void Prepare(const CString& service, const CString& method, const CString&, const CString& body) override
        {
            Tell(service + "." + method + "(" + body + ")");
        }
        void Start() override { Tell("started"); }
        void Stop() override { Tell("stopped"); }
        CString GetResult(int token) override { return Format("%d:%d", id, token); }
        void Tell(const CString& what) const { server.told += Format("%d %s;", id, what); }

        Server& server;
        int id;
    };
    int last_ = 0;
};

TEST(SortRequestMap, EndsWhatIsStillOpen)
{
    Server server;
    {
        CSortRequestMap requests;
        EXPECT_EQ(requests.Create(server, ""), 0);
        const int first = requests.Create(server, "a"), second = requests.Create(server, "b");
        EXPECT_TRUE(requests.Start(first) && requests.Close(first));
        EXPECT_FALSE(requests.Contains(first) || requests.Start(first) || requests.Stop(first));
        EXPECT_EQ(requests.GetResult(second, 7), "2:7");
        EXPECT_EQ(requests.GetResult(first, 7), "");
    }
    EXPECT_EQ(server.told, "1 FwSort.Sort(a);2 FwSort.Sort(b);1 started;1 closed;2 stopped;2 closed;");
    RvSetCmdService(nullptr);
    EXPECT_EQ(CSortRequestMap().Create(server, "a"), 0) << "no server sorts";
}
} // namespace
