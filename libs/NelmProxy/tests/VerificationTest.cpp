#include "NelmProxy/NelmProxy.h"
#include "testing/Steps.h"

namespace
{
// The account "slow" is answered only when the call is cancelled.
class Service : public IVerificationService
{
public:
    SalesAuth GetSalesAuth(const NelmCall&) override { return {}; }
    VerifyResult Verify(const NelmCall& call, const NelmParamVerify& account) override
    {
        if (account.account == "slow") {
            isAsked.SetEvent();
            call.cancelled.Wait();
        }
        return account.password == call.server.branch ? VerifyResult::Accepted : VerifyResult::WrongPassword;
    }
    void Register(const NelmCall&, const CString&, bool) override {}

    const CEvent isAsked;
};

class Verification : public CWnd, public testing::Test
{
protected:
    Verification()
    {
        On(WM_NELMPOSTED, &Verification::OnPosted);
        Create({});
        NelmSetService(service);
        NelmProxyInit(GetSafeHwnd());
    }
    ~Verification() override
    {
        NelmProxyFini();
        NelmSetService(nullptr);
        DestroyWindow();
    }

    // All that is answered up to this question.
    std::map<int, VerifyResult> AwaitAnswer(int request)
    {
        while (!answers_.contains(request))
            input::Settle();
        return std::exchange(answers_, {});
    }

    const std::shared_ptr<Service> service = std::make_shared<Service>();

private:
    void OnPosted(int request)
    {
        if (const auto answer = NelmGetNotify(request)) answers_[request] = std::get<VerifyResult>(answer->result);
    }

    std::map<int, VerifyResult> answers_;
};

TEST_F(Verification, AnswersOnlyWhatIsStillWanted)
{
    EXPECT_EQ(NelmVerify({.account = "1"}), 0);
    NelmConnect({.branch = "old"});
    NelmVerify({.account = "slow", .password = "old"});
    service->isAsked.Wait();
    NelmConnect({.branch = "new"});

    const int released = NelmVerify({.account = "1", .password = "new"});
    input::AwaitMessage(); // its answer is on its way
    NelmRelease(released);
    const int wrong = NelmVerify({.account = "2", .password = "old"});
    const int right = NelmVerify({.account = "3", .password = "new"});
    EXPECT_EQ(AwaitAnswer(right),
              (std::map{std::pair(wrong, VerifyResult::WrongPassword), {right, VerifyResult::Accepted}}));
}

TEST_F(Verification, SaysSoWhenNoServerCanBeReached)
{
    NelmSetService(nullptr);
    NelmConnect({});
    const int request = NelmVerify({.account = "1"});
    EXPECT_EQ(AwaitAnswer(request)[request], VerifyResult::NoConnection);
}
} // namespace
