/*
 * Carries requests to the server through the plug-in, on threads of their own, and keeps what
 * comes back. A request is set up with its account, and signed if need be, before Call starts it.
 * From there Execute asks, repeating while the server wants a further question, MakeList turns a
 * good answer into records, and Take stores it and tells the window. The state under gate_ decides
 * what counts: an answer that comes after Cancel is dropped. Counts of running threads let the end
 * of the program wait for them.
 */
#include "LmProxy2/Request.h"

#include "KYLog/KYLog.h"
#include "LmProxy2/Inside.h"
#include "LmProxy2/ListLine.h"
#include "LmProxy2/LmProxy.h"
#include "LmProxy2/Plugins.h"
#include "LmProxy2/border/CAPlugin.h"
#include "resources/texts/Deal.h"
#include "resources/texts/TradeLogin.h"

#include <atomic>
#include <condition_variable>
#include <thread>

namespace
{
constexpr TSCommandID kNamed{6, 5};
constexpr TSCommandID kNamedInHongKong{6, 6};

// Raised before use, so the first request gets 1 and none gets 0 until the counter wraps.
std::atomic<std::uint64_t> lastID = 0;

std::mutex backgroundGate;
std::condition_variable backgroundEnded;
// Both counts are read and changed only under backgroundGate.
int backgroundCount = 0;
int orderCount = 0; // of these

// The plug-in has the same code for a refusal of the server and for a reply that it cannot read, which is its own
// error.
ITSResult::Delivery GetDelivery(const DUDItemList& items)
{
    using enum ITSResult::Delivery;
    if (items.code == ITSResult::Good) return Answered;
    if (!items.mayHaveArrived) return NotSent;
    // A refusal with clientError set is the unreadable reply, so the order may stand at the
    // server: Unknown. The same code without it is a real answer.
    return items.code == ITSResult::Refused && !items.clientError ? Answered : Unknown;
}

TSCommand ReadFollowUp(const CString& text)
{
    const CXmlNode request = ReadXml(text);
    // One empty row to begin with, as the loop appends to rows[0]. The endpoint stays empty, so
    // Execute sends a follow-up by its plain call.
    TSCommand command{.id = {request.GetInt("Cmd"), request.GetInt("SubCmd")}, .rows = {{}}};
    for (const CXmlNode& value : request.SelectNodes("ParametersArray/Parameters/*"))
        command.rows[0].push_back(value.GetText());
    return command;
}

std::shared_ptr<ITSResult> MakeFailure(TSCommandID command, int code, ITSResult::Delivery delivery, TextId description)
{
    auto result = std::make_shared<ITSResult>(command, code, delivery);
    result->items.description = description;
    return result;
}
} // namespace

// The counts go up only once the thread exists, so a failed start leaves them right. The gate is
// held meanwhile, and a thread that ends at once can't count itself down before it was counted.
void RunInBackground(std::function<void()> work, bool isOrder)
{
    const std::scoped_lock guard(backgroundGate);
    std::thread([work = std::move(work), isOrder]() mutable {
        // Moves the work into a temporary that dies with this statement. What it holds, such as
        // the request, is thus released before the count falls and AwaitBackground returns.
        std::exchange(work, {})();
        const std::scoped_lock ending(backgroundGate);
        --backgroundCount;
        orderCount -= isOrder;
        backgroundEnded.notify_all();
    }).detach();
    ++backgroundCount;
    orderCount += isOrder;
}

// Only the answer tells that one has arrived. The end of the program closes its connection, and whatever stands between
// him and the brokerage may drop a request whose sender has gone.
void LetOrdersLeave()
{
    constexpr std::chrono::seconds kPatience{5};
    std::unique_lock guard(backgroundGate);
    backgroundEnded.wait_for(guard, kPatience, [] { return orderCount == 0; });
}

// Unlike LetOrdersLeave this has no time limit, and it waits for queries too.
void AwaitBackground()
{
    std::unique_lock guard(backgroundGate);
    backgroundEnded.wait(guard, [] { return backgroundCount == 0; });
}

LMP_ACCOUNT_INFO::LMP_ACCOUNT_INFO(const AccInfo& account)
    : kind(account.kind), tradeID(account.tradeID), userID(account.userID), password(account.password),
      branch(account.secondID)
{
}

// --- Results

CString ITSResult::GetErrorText() const
{
    // The code is shown only if it adds something: with code 7, an errorCode of "7" gives the bare
    // description, while "E12" gives "description(E12)".
    const bool hasOwnCode = !items.errorCode.empty() && items.errorCode != std::to_string(code);
    return hasOwnCode ? Format("%s(%s)", items.description, items.errorCode) : items.description;
}

// These three parse the text anew at each call, so keep what they return rather than call them in
// a loop.
CXmlNode ITSResult::GetData() const { return ReadXml(text).SelectSingleNode("Data/Info/Data"); }
CString ITSResult::GetXml() const { return ReadXml(text).SelectSingleNode("Data/Info").ToText(); }
std::vector<CXmlNode> ITSResult::GetRecords() const { return ReadXml(text).SelectNodes("Data/Records/Record"); }

// --- Requests

ITSRequest::ITSRequest(ITSObject& object, TSCommand command)
    : id_(++lastID), object_(object.shared_from_this()), command_(std::move(command))
{
}

void ITSRequest::SetAccountInfo(const LMP_ACCOUNT_INFO& account)
{
    // A kind below Stock is sent as Stock.
    const int market = std::max(static_cast<int>(account.kind), static_cast<int>(DUDAccountRecord::Stock));
    accounts_ = {{.blockId = account.tradeID,
                  .accountId = account.tradeID,
                  .userId = account.userID,
                  .password = account.password,
                  .branch = account.branch,
                  .market = static_cast<DUDAccountRecord::Market>(market)}};
    if (command_.id == kNamed && account.kind == AccountKind::HongKong) command_.id = kNamedInHongKong;
}

// Call this after SetAccountInfo: without a signer key of its own the certificate is used with the
// account's password. On failure the reason is left in errorText_ and the caller gets false.
bool ITSRequest::Sign(const CAInfo& certificate)
{
    const std::shared_ptr<ICAPlugin> plugin = LmpGetCAObject(certificate.plugin);
    const CString& key =
        certificate.signerKey.empty() && !accounts_.empty() ? accounts_[0].password : certificate.signerKey;
    const bool isReady = plugin && plugin->Init(certificate.parameter);
    const bool isSigned =
        isReady &&
        plugin->SignData(certificate.signer, key, certificate.GetSpec(), signature_.signedText, signature_.signature);
    if (!isSigned) {
        if (!plugin) errorText_ = text::NoCertificateModule;
        else if (!isReady) errorText_ = text::CertificateNotStarted; // its last error is that of an earlier signature
        else if (!plugin->GetLastError(errorText_, errorCode_) || errorText_.empty())
            errorText_ = text::CertificateCannotSign;
        errorText_ = ToRegionScript(errorText_);
        TradeLog.Error("No signature of %s: %s", certificate.tradeID, errorText_);
        return false;
    }
    CAInfoData serial{.command = CAInfoData::GetSerial};
    plugin->GetCertInfo(serial);
    signature_.serial = serial.text1;
    signature_.signer = certificate.signer;
    signature_.caType = certificate.tag;
    signature_.formNumber = std::to_string(certificate.number);
    signature_.pluginName = certificate.plugin;
    return true;
}

// A request runs once. A second Call, or one after Cancel, returns false and starts nothing.
bool ITSRequest::Call(HWND window, int cookie)
{
    const std::scoped_lock guard(gate_);
    if (state_ != State::New) return false;
    state_ = State::Running;
    const Caller caller{object_->GetSession(), window, cookie};
    if (command_.makeList && window) {
        CListLine::Enter(*this, caller);
        return true;
    }
    // The closure shares ownership, so the request outlives a caller who lets go of it. The
    // session is noted now, for Take to compare when the answer is there.
    const auto run = [self = shared_from_this(), caller] {
        const std::shared_ptr<ITSResult> result = self->Execute(self->done_);
        self->MakeList(*result);
        self->Take(result, caller);
    };
    RunInBackground(run, command_.isOrder);
    return true;
}

// Failures are passed over, so makeList sees good answers only.
void ITSRequest::MakeList(ITSResult& result) const
{
    if (command_.makeList && result.IsGood()) command_.makeList(result);
}

void ITSRequest::Take(ResultPtr result, const Caller& caller)
{
    // The answer belongs to a login that has ended. Its delivery is kept, because the check for a
    // cancelled order below depends on it.
    if (!command_.outlivesLogout && caller.session != object_->GetSession())
        result = MakeFailure(command_.id, ITSResult::LoggedOut, result->delivery, text::TradeLoggedOut);
    const std::scoped_lock guard(gate_);
    // It may have reached the server only after he had looked for it there.
    if (state_ == State::Cancelled && command_.isOrder && result->delivery != ITSResult::Delivery::NotSent) {
        // An order must have had SetAccountInfo, since at(0) throws on an empty list.
        const DUDAccountRecord& account = accounts_.at(0);
        const auto market = static_cast<AccountKind>(account.market);
        LmpPostNotify({LmTradeNotify::Kind::Lists, object_->GetConfig().GetID(), market, account.accountId});
    }
    if (state_ != State::Running) return;
    // Runs under gate_ and before the result is stored and the message posted, so whoever gets the
    // message finds its effects in place.
    if (command_.onAnswer && result->IsGood()) command_.onAnswer(*object_, *result);
    result_ = std::move(result);
    state_ = State::Complete;
    PostMessage(caller.window, WM_REQUESTDONE(caller.cookie));
    done_.SetEvent();
}

// Some queries are answered with the question to ask next, until the server has what was wanted.
std::shared_ptr<ITSResult> ITSRequest::Execute(const CEvent& end) const
{
    constexpr int kMostRounds = 60;
    constexpr int kPause = 1000;
    DUDObject& plugin = object_->GetPlugin();
    TSCommand next = command_;
    // Taken before the first question and kept through all rounds, so a list never looks newer
    // than the moment it was asked for.
    const std::int64_t askedAt = GetTickCount();
    // Up to 61 questions with a second's pause after each that asks for another, so about a minute
    // plus the time of the calls.
    for (int round = 0; round <= kMostRounds; ++round) {
        auto result = std::make_shared<ITSResult>(command_.id);
        const auto [group, number] = next.id;
        // Only the call without an endpoint passes on the signature and the context.
        const DUDObject::Outcome outcome =
            next.endpoint.empty()
                ? plugin.Execute(
                      group, number, accounts_, signature_, next.rows, next.context, result->text, &result->items)
                : plugin.ExecuteMulti(
                      group, number, next.endpoint, accounts_, next.rows, {}, result->text, &result->items);
        // The plug-in failed without giving a code. Left alone, the result would pass for a good
        // answer.
        if (outcome == DUDObject::Failed && result->items.code == ITSResult::Good)
            return MakeFailure(command_.id, ITSResult::Broken, ITSResult::Delivery::NotSent, text::TradeServiceEnded);
        result->items.description = ToRegionScript(result->items.description);
        result->code = result->items.code;
        result->delivery = GetDelivery(result->items);
        result->askedAt = askedAt;
        if (outcome != DUDObject::AskAgain) return result;
        next = ReadFollowUp(result->text);
        // Cancel sets this event, so the pause ends at once instead of running its full second.
        if (end.Wait(kPause)) break;
    }
    // Reached when the rounds run out or the wait was ended. Unknown fits both, and for a
    // cancelled order it makes Take post the notice about the lists.
    return MakeFailure(command_.id, ITSResult::Unreadable, ITSResult::Delivery::Unknown, text::TradeServerSilent);
}

bool ITSRequest::IsRunning() const
{
    const std::scoped_lock guard(gate_);
    return state_ == State::Running;
}

// A call already in the plug-in goes on; only its answer is ignored. A complete request keeps its
// result.
void ITSRequest::Cancel()
{
    const std::scoped_lock guard(gate_);
    if (state_ != State::Complete) state_ = State::Cancelled;
    done_.SetEvent();
}

ResultPtr ITSRequest::GetResult() const
{
    const std::scoped_lock guard(gate_);
    return result_;
}

ResultPtr ITSRequest::CallAndWait(int milliseconds)
{
    Call();
    done_.Wait(milliseconds);
    // Does nothing if the answer is there, even if it came just after the wait ran out. Otherwise
    // it shuts out a late one, so the result can't change after this returns.
    Cancel();
    return GetResult();
}

RequestPtr LmpRequest(ITSObject& object, TSCommand command)
{
    return std::make_shared<ITSRequest>(object, std::move(command));
}

// The parameters form a single row. SetAccountInfo changes the command for a Hong Kong account, so
// it has to come before Call.
RequestPtr LmpRequest_MIXQueryData(ITSObject& object, const CString& endpoint, std::vector<CString> parameters)
{
    return LmpRequest(object, {.id = kNamed, .endpoint = endpoint, .rows = {std::move(parameters)}});
}
