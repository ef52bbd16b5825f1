/*
 * Puts one brokerage behind the interfaces for trading, reports and verification. Nearly every
 * call is handed on to it through Get, which creates it at the first need. What is decided here is
 * who may ask about an account: the caller is looked up by his login, and the customers that he
 * watches settle the answer. Obey turns lines of text into the disturbances that Lose,
 * BreakReports and AnswerLate bring about.
 */
#include "brokerage/LocalBrokerage.h"

#include "brokerage/Customer.h"
#include "directory/Customers.h"
#include "exchange/MarketPrices.h"

namespace
{
using brokerage::CCustomer;
using house::Loss;

constexpr std::pair<std::string_view, Loss> kLosses[] = {
    {"nothing", Loss::None}, {"request", Loss::Request}, {"reply", Loss::Reply}, {"everything", Loss::Everything}};

bool Watches(const NelmCall& call, const CString& account)
{
    return std::ranges::count(CCustomer::Find(call.server.id).GetWatched(), ToInt(account)) > 0;
}

class Local final : public house::LocalBrokerage
{
public:
    explicit Local(house::Market& market) : prices_(market) {}

    CString Start() override { return Get().GetConfiguration(); }

    void Connect(const MsgConnection& connection, IMessageReceiver& receiver) override
    {
        Get().GetReports().Connect(connection, receiver);
    }
    void Disconnect(const CString& id) override { Get().GetReports().Disconnect(id); }
    void Subscribe(const CString& id, const CString& key) override { Get().GetReports().Subscribe(id, key); }
    void Unsubscribe(const CString& id, const CString& key) override { Get().GetReports().Unsubscribe(id, key); }

    SalesAuth GetSalesAuth(const NelmCall& call) override
    {
        SalesAuth answer;
        for (const int number : CCustomer::Find(call.server.id).GetWatched())
            answer.items.push_back(Format("%07d", number));
        answer.status = answer.items.empty() ? SalesAuth::Status::NoList : SalesAuth::Status::HasList;
        return answer;
    }

    // The password is that of the account's owner.
    VerifyResult Verify(const NelmCall& call, const NelmParamVerify& account) override
    {
        // The order of the checks chooses the answer: who watches nobody learns nothing about
        // accounts, and a password is only tried for an account that the caller watches.
        if (CCustomer::Find(call.server.id).GetWatched().empty()) return VerifyResult::NoRightToAsk;
        const CCustomer owner = CCustomer::FindByNumber(ToInt(account.account));
        // Writing the number back demands all seven digits: "123" finds customer 123 but differs
        // from "0000123", so there is no such account.
        if (!owner || Format("%07d", owner.GetNumber()) != account.account) return VerifyResult::NoSuchAccount;
        if (!Watches(call, account.account)) return VerifyResult::NoRightToAccount;
        return house::IsPasswordOf(owner.GetEntry(), account.password) ? VerifyResult::Accepted
                                                                       : VerifyResult::WrongPassword;
    }

    void Register(const NelmCall& call, const CString& account, bool isWanted) override
    {
        // A wish for an account that the caller does not watch is dropped without an answer.
        if (Watches(call, account)) Get().Watch(ToInt(account), isWanted);
    }

    std::vector<Row> ListWatchedReports(house::Venue venue, int customerNumber) override
    {
        return Get().ListWatchedReports(venue, customerNumber);
    }

    void Lose(Loss loss) override { Get().Lose(loss); }
    void BreakReports(int milliseconds) override { Get().BreakReports(milliseconds); }

    bool Obey(const CString& word, const CString& rest) override
    {
        constexpr int kLongestBreak = 3600; // seconds
        constexpr int kLatest = 10'000;     // milliseconds
        // Looked up for every word but used for "lose" alone; an unknown loss falls through to
        // false.
        const auto loss = std::ranges::find(kLosses, rest, &std::pair<std::string_view, Loss>::first);
        // Clamped as seconds, so that the product fits an int: 5000 becomes 3600, which is
        // 3,600,000 milliseconds.
        if (word == "reports") BreakReports(std::clamp(ToInt(rest), 0, kLongestBreak) * 1000);
        else if (word == "late") Get().AnswerLate(std::clamp(ToInt(rest), 0, kLatest));
        else if (word == "lose" && loss != std::end(kLosses)) Lose(loss->second);
        else return false;
        return true;
    }

private:
    CBrokerage& Get()
    {
        // Calls can come from several threads at once; one of them creates the brokerage and the
        // others wait until it is there.
        std::call_once(started_, [this] { brokerage_.emplace("User/Brokerage", prices_); });
        return *brokerage_;
    }

    // Declared before the brokerage that is given it, and so destroyed after it.
    house::MarketPrices prices_;
    std::once_flag started_;
    std::optional<CBrokerage> brokerage_;
};
} // namespace

std::shared_ptr<house::LocalBrokerage> house::MakeLocalBrokerage(Market& market)
{
    return std::make_shared<Local>(market);
}
