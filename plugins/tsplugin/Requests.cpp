// How the plug-in's object runs the requests of its owner.
#include "tsplugin/Factory.h"
#include "tsplugin/TSObject.h"

#include "protocol/Log.h"

#include <exception>

namespace
{
// Where a request goes and which password level its sender has. Run uses all of it, while Prepare
// takes just the level, because its owner does the sending.
struct Route {
    CString queryServer;
    CString tradeServer;
    int passwordLevel = 0;
};

// Group 5 goes to Hong Kong by either way. Group 6 does so for sub-commands 3, 4 and 6, and then
// just when it comes through ExecuteMulti: (6, 3) from Execute goes to the stock servers.
Route ChooseRoute(const TSSettings& settings, int group, int subCommand, bool isMulti)
{
    const bool toHongKong =
        group == 5 || (isMulti && group == 6 && (subCommand == 3 || subCommand == 4 || subCommand == 6));
    if (toHongKong) return {settings.hongKongServer, settings.hongKongTradeServer, settings.hongKongPasswordLevel};
    // Futures share the servers of securities and differ in the password level alone.
    const int level = group == 4 ? settings.futurePasswordLevel : settings.stockPasswordLevel;
    return {settings.stockServer, settings.stockTradeServer, level};
}

// A command for the trade server gets the longer-running kind of timeout when its pair is listed:
// (2, 10) takes manyOrders, (2, 11) takes trade. The list is not consulted for other commands, so
// a listed pair that goes to the query server still gets the query timeout.
int ChooseTimeout(const TSSettings::Timeouts& timeouts, const DUDCommand& command, int group, int subCommand)
{
    constexpr std::pair<int, int> kManyOrders[] = {{2, 10}, {2, 12}, {4, 10}, {4, 11}, {6, 1}, {6, 2}, {6, 7}, {6, 8}};
    if (!command.Has(DUDCommand::TradeServer)) return timeouts.query;
    const bool many = std::ranges::find(kManyOrders, std::pair(group, subCommand)) != std::end(kManyOrders);
    return many ? timeouts.manyOrders : timeouts.trade;
}

// Half of the time in which a customer is told what became of an order: it leaves early enough to be confirmed by then,
// or not at all.
int ChooseConnectTimeout(const TSSettings& settings, const DUDCommand& command)
{
    // The smaller of the two expiry times counts, whichever market the order is for. With 30 and
    // 25 seconds the result is 12, as the division drops the half.
    if (!command.Has(DUDCommand::TradeServer)) return 0;
    return std::min(settings.stockOrderExpireTime, settings.futureOrderExpireTime) / 2;
}

// The three bits work independently and one match is enough. At level 1 a signed reply shows up if
// its command also goes to the trade server; at level 0 this function asks for no reply at all.
bool ShouldLogReply(const DUDCommand& command, int logLevel)
{
    return (logLevel & 1 && command.Has(DUDCommand::TradeServer)) ||
           (logLevel & 2 && command.Has(DUDCommand::Signed)) || (logLevel & 4 && command.Has(DUDCommand::LogsReply));
}

// Endpoints that a caller names to log in or to change a password: what they carry is for nobody's eyes.
constexpr std::string_view kSecretEndpoints[] = {"eLogin", "eChangePwd"};
// Replaces the request's text in the log and is a mark as well: LogRequest recognises it and
// leaves out the reply too, even after a failure.
constexpr const char* kSecret = "*";

// Compares beginnings, so a longer name that starts with one of these is secret as well. Upper and
// lower case matter.
bool IsSecret(const CString& endpoint)
{
    return std::ranges::any_of(kSecretEndpoints, [&](std::string_view name) { return endpoint.starts_with(name); });
}

// Many answers are the address of a page that takes whoever opens it for the customer. Only its host is logged.
CString HideAddresses(CString reply)
{
    constexpr std::string_view kScheme = "://";
    for (auto at = reply.find(kScheme); at != CString::npos; at = reply.find(kScheme, at)) {
        at += kScheme.size();
        // An address ends at a quote, a bracket or white space. Without one the search gives npos,
        // the largest value, and the minimum becomes the end of the reply.
        const auto end = std::min(reply.find_first_of("<>\"' \r\n", at), reply.size());
        // When there is no path this is npos or lies behind the end, and the comparison below
        // rejects both.
        const auto path = reply.find_first_of("/?#", at);
        if (path < end) reply.replace(path, end - path, "/*");
    }
    return reply;
}

// What was answered to an order is kept whole. A day's list is asked again at each report.
CString GetLoggedReply(const DUDRequest& request)
{
    // The limit applies to plain queries. The dots are added only when the cut took something
    // away, so a complete short reply can be told from a shortened one.
    constexpr int kMostOfQuery = 2'000;
    if (request.command->Has(DUDCommand::TradeServer) || request.command->Has(DUDCommand::Signed)) return request.reply;
    const CString beginning = MbCut(request.reply, kMostOfQuery);
    return beginning.size() < request.reply.size() ? beginning + "..." : beginning;
}

// Writes one line for a request, under "Url" for those sent here and "API" for those that the
// owner sends. Call it after the result is set, since code and message are taken from there.
void LogRequest(const char* target, const CString& address, const DUDRequest& request, const DUDResult& result,
                int logLevel)
{
    // A follow-up is an answer that needs another step, so it is logged as information and not as
    // an error.
    const bool failed = result.GetCode() != DUDResult::Good && result.GetCode() != DUDResult::FollowUp;
    CString line = Format("Dur=[%6d] %s=[%s?%s] Err=[%d] Code=[%s] Msg=[%s]",
                          request.duration,
                          target,
                          address,
                          request.logText,
                          result.GetCode(),
                          result.GetErrorCode(),
                          result.GetDescription());
    // A failure shows its reply at any log level.
    const bool showsReply = failed || ShouldLogReply(*request.command, logLevel);
    if (showsReply && request.logText != kSecret) line += "\r\n" + HideAddresses(GetLoggedReply(request));
    // The text goes in as an argument, because a percent sign in a reply would be read as a format
    // if the line itself were one.
    RequestLog.Write(failed ? LogLevel::Error : LogLevel::Info, "%s", line);
}

// Text and outcome come from the same result. A socket request that Prepare completes does not
// pass here, and its caller's result text stays as it was.
DUDObject::Outcome Finish(DUDCall& call, std::string& text)
{
    text = call.result.Finish();
    return call.result.GetOutcome();
}

using Side = DUDResult::Side;

// No exception leaves the plug-in: its caller waits for a result.
void FailBy(const std::exception& failure, DUDCall& call, Side side, int group, int subCommand)
{
    // The exception's own words go to the log; the caller gets the code Broken and the side that
    // was at work.
    RequestLog.Error("Cmd=[%d] SubCmd=[%d] %s", group, subCommand, failure.what());
    call.result.Reset(); // half an answer is none
    call.result.Fail(DUDResult::Broken, side);
}
} // namespace

// The sender borrows the crypto object through a bare pointer. The state passed in must therefore
// outlive it, which the callers' local copies do.
DUDSender CTSObject::MakeSender(const State& state, int passwordLevel) const
{
    return {.client = state.client,
            .crypto = state.crypto.get(),
            .codePage = isBig5_ ? "big5" : "gb2312",
            .passwordLevel = passwordLevel,
            .serverTime = GetServerTime()};
}

// Sends everything before it reads any answer. If the second of two requests gets no answer, the
// first one's reply is not parsed either, and the call ends as Refused.
void CTSObject::SendAll(const State& state, int group, std::vector<DUDRequest>& requests, DUDCall& call)
{
    for (DUDRequest& request : requests) {
        const bool isAnswered =
            state.transport->Send(request, DUDTransport::Encryption::AsSet, *state.crypto, GetServerTime());
        // Noted before the check below, because an order without an answer may still have reached
        // the server. A later request cannot clear the mark.
        if (DUDItemList* const items = call.result.GetItems()) items->mayHaveArrived |= request.mayHaveArrived;
        if (!isAnswered) {
            const CString code = std::to_string(DUDResult::Refused);
            call.result.Fail(DUDResult::Refused, Side::Client, code, request.error);
            LogRequest("Url", request.address, request, call.result, state.settings.logLevel);
            return;
        }
        // An answer of any content proves that the trade server can be reached, so it counts
        // before it is parsed and puts off the next CheckConnection.
        if (request.command->Has(DUDCommand::TradeServer)) RecordTradeSuccess(group);
    }
    for (const DUDRequest& request : requests) {
        // Parsing comes before logging so that the line carries this reply's code. The first bad
        // reply ends the loop, and those behind it are neither parsed nor logged.
        const bool good = ParseReply(request, call);
        LogRequest("Url", request.address, request, call.result, state.settings.logLevel);
        if (!good) return;
    }
}

// Carries a request from command to result: finds the commands, builds a request for each, sends
// them and parses the replies. All are built before the first is sent, so an exception while
// building the second means that nothing has gone out.
DUDObject::Outcome CTSObject::Run(int group, int subCommand, bool isMulti,
                                  const std::vector<DUDAccountRecord>& accounts, const CString& endpoint,
                                  const Build& build, std::string& result, DUDItemList* items)
{
    // A copy of its own, so Init or Release on another thread cannot take transport or keys away
    // in the middle. Without a transport the call fails and leaves the result text alone.
    const State state = Read();
    if (!state.transport) return Failed;

    DUDCall call(accounts, lots_, items);
    const auto commands = CreateTSCommand(marketFlags_, group, subCommand);
    if (commands.empty()) {
        call.result.Fail(DUDResult::NoCommand, Side::Client);
        return Finish(call, result);
    }
    const Route route = ChooseRoute(state.settings, group, subCommand, isMulti);
    const DUDSender sender = MakeSender(state, route.passwordLevel);
    // Remembers whom to blame for an exception: the client while requests are built, the server
    // once sending has begun.
    Side side = Side::Client;
    try {
        std::vector<DUDRequest> requests;
        for (const DUDCommand* command : commands) {
            const bool toTrade = command->Has(DUDCommand::TradeServer);
            // The caller's endpoint counts just for a command without a name of its own.
            const CString name = command->name.empty() ? endpoint : CString(command->name);
            // The reference is good for this round: the next emplace_back may move the requests.
            DUDRequest& request = requests.emplace_back();
            request.command = command;
            request.address = (toTrade ? route.tradeServer : route.queryServer) + name + ".aspx";
            request.timeout = ChooseTimeout(state.settings.http, *command, group, subCommand);
            request.connectTimeout = ChooseConnectTimeout(state.settings, *command);
            build(request, call, sender);
            // Has to follow the build, so that whatever text that left for the log is overwritten.
            if (IsSecret(name)) request.logText = kSecret;
        }
        side = Side::Server;
        SendAll(state, group, requests, call);
    } catch (const std::exception& failure) {
        FailBy(failure, call, side, group, subCommand);
    }
    return Finish(call, result);
}

// Does the part before sending and leaves the sending to the owner, who brings the answer to
// ReadSocketReply.
DUDObject::Outcome CTSObject::Prepare(int group, int subCommand, const std::vector<DUDAccountRecord>& accounts,
                                      const Build& build, TSSocketRequest& prepared, std::string& result,
                                      DUDItemList* items)
{
    const State state = Read();
    if (!state.transport) return Failed;

    DUDCall call(accounts, lots_, items);
    const auto commands = CreateTSCommand(marketFlags_, group, subCommand);
    // A socket request holds one command, so several are refused as Broken, like a single one that
    // is not for the trade server. None at all gives NoCommand.
    const bool isTrade = commands.size() == 1 && commands[0]->Has(DUDCommand::TradeServer);
    if (!isTrade) {
        call.result.Fail(commands.empty() ? DUDResult::NoCommand : DUDResult::Broken, Side::Client);
        return Finish(call, result);
    }
    DUDRequest request{.command = commands[0]};
    prepared.apiName = request.command->apiName.empty() ? request.command->name : request.command->apiName;
    prepared.timeout = ChooseTimeout(state.settings.socket, *request.command, group, subCommand);
    try {
        build(request, call, MakeSender(state, ChooseRoute(state.settings, group, subCommand, false).passwordLevel));
        prepared.body = request.body;
        // The log text travels with the request, so ReadSocketReply can log what was asked beside
        // the answer.
        prepared.logText = request.logText;
        // Success writes no line here; that is done when the reply is read.
        if (state.transport->Prepare(request, *state.crypto, GetServerTime(), prepared)) return Done;
        call.result.Fail(DUDResult::Refused, Side::Client, std::to_string(DUDResult::Refused), request.error);
    } catch (const std::exception& failure) {
        FailBy(failure, call, Side::Client, group, subCommand);
    }
    LogRequest("API", prepared.apiName, request, call.result, state.settings.logLevel);
    return Finish(call, result);
}

// Takes up where Prepare stopped. The command is looked up again, so group and sub-command must be
// those of the prepared request.
DUDObject::Outcome CTSObject::ReadSocketReply(int group, int subCommand, const TSSocketRequest& reply,
                                              std::string& result, DUDItemList* items)
{
    const State state = Read();
    if (!state.transport) return Failed;

    DUDCall call({}, lots_, items);
    const auto commands = CreateTSCommand(marketFlags_, group, subCommand);
    const bool isTrade = commands.size() == 1 && commands[0]->Has(DUDCommand::TradeServer);
    if (!isTrade) {
        call.result.Fail(commands.empty() ? DUDResult::NoCommand : DUDResult::Broken, Side::Server);
        return Finish(call, result);
    }
    HttpHeaders headers;
    for (const auto& [name, value] : reply.headers)
        headers.Set(name, value);
    DUDRequest request{.command = commands[0], .logText = reply.logText, .duration = reply.duration};
    try {
        // A reply that cannot be decoded ends as Unreadable and never reaches ParseReply.
        if (!state.transport->Decode(request, *state.crypto, reply.bytes, headers))
            call.result.Fail(DUDResult::Unreadable, Side::Server, std::to_string(DUDResult::Unreadable), request.error);
        else ParseReply(request, call);
    } catch (const std::exception& failure) {
        FailBy(failure, call, Side::Server, group, subCommand);
    }
    LogRequest("API", reply.apiName, request, call.result, state.settings.logLevel);
    return Finish(call, result);
}

namespace
{
using Rows = std::vector<DUDParamRow>;
using OrderSets = std::map<std::string, DUDOrderSet>;

// The returned function holds references to the caller's signature and rows. It must run before
// they go, which is so here because Run and Prepare call it before they return.
auto WriteForm(const DUDSignature& signature, const Rows& rows, const Rows& context)
{
    return [&](DUDRequest& request, DUDCall& call, const DUDSender& sender) {
        // Both are set first because BuildRequestBody receives them through the call and not as
        // arguments.
        call.signature = signature;
        call.context = &context;
        BuildRequestBody(request, call, rows, sender);
    };
}

// Holds references like WriteForm. Of the endpoint it passes on just whether there is one; the
// name itself is used by Run.
auto WriteOrderSets(const std::string& endpoint, const Rows& rows, const OrderSets& sets)
{
    return [&](DUDRequest& request, DUDCall& call, const DUDSender& sender) {
        BuildCASign(request, call, rows, sets, !endpoint.empty(), sender);
    };
}
} // namespace

DUDObject::Outcome CTSObject::Execute(int group, int subCommand, const std::vector<DUDAccountRecord>& accounts,
                                      const DUDSignature& signature, const Rows& rows, const Rows& context,
                                      std::string& result, DUDItemList* items)
{
    return Run(group, subCommand, false, accounts, {}, WriteForm(signature, rows, context), result, items);
}

// The true lets ChooseRoute send some sub-commands of group 6 to Hong Kong.
DUDObject::Outcome CTSObject::ExecuteMulti(int group, int subCommand, const std::string& endpoint,
                                           const std::vector<DUDAccountRecord>& accounts, const Rows& rows,
                                           const OrderSets& orderSets, std::string& result, DUDItemList* items)
{
    const auto build = WriteOrderSets(endpoint, rows, orderSets);
    return Run(group, subCommand, true, accounts, endpoint, build, result, items);
}

DUDObject::Outcome CTSObject::PrepareSocketRequest(int group, int subCommand,
                                                   const std::vector<DUDAccountRecord>& accounts,
                                                   const DUDSignature& signature, const Rows& rows, const Rows& context,
                                                   TSSocketRequest& request, std::string& result, DUDItemList* items)
{
    return Prepare(group, subCommand, accounts, WriteForm(signature, rows, context), request, result, items);
}

// The endpoint influences the body alone: the request's API name is taken from the command.
DUDObject::Outcome CTSObject::PrepareSocketMulti(int group, int subCommand, const std::string& endpoint,
                                                 const std::vector<DUDAccountRecord>& accounts, const Rows& rows,
                                                 const OrderSets& orderSets, TSSocketRequest& request,
                                                 std::string& result, DUDItemList* items)
{
    return Prepare(group, subCommand, accounts, WriteOrderSets(endpoint, rows, orderSets), request, result, items);
}
