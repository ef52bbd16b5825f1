#include "LmProxy2/Session.h"

#include "LmProxy2/Inside.h"

namespace
{
constexpr TSCommandID kTradingDates{2, 61};
constexpr TSCommandID kSignCheck{1, 8};

CXmlNode GetData(const ResultPtr& result) { return result && result->IsGood() ? result->GetData() : CXmlNode(); }

// "20261228 093000"
CTime ReadStamp(const CString& stamp) { return ReadMoment(ToInt(Left(stamp, 8)), ToInt(Mid(stamp, 9, 6))); }

// An answer without a code grants nothing.
LmVerdict ReadVerdict(const CXmlNode& data)
{
    const bool isGranted = data.GetAttribute("Code") == "0";
    const int code = data.GetInt("Code");
    return {isGranted || code != 0 ? code : -1, data.GetAttribute("ErrCode"), data.GetAttribute("Msg")};
}

// The server has a second number for securities.
AccountKind ReadKind(const CXmlNode& entry)
{
    const int kind = entry.GetInt("Kind", -1);
    if (kind == 4) return AccountKind::Securities;
    return kind >= 0 && kind <= 3 ? static_cast<AccountKind>(kind) : AccountKind::None;
}

AccInfo ReadAccount(const CXmlNode& entry)
{
    AccInfo account{.kind = ReadKind(entry),
                    .tradeID = entry.GetAttribute("ID"),
                    .secondID = entry.GetAttribute("ID2"),
                    .displayName = entry.GetAttribute("Name"),
                    .userID = entry.GetAttribute("UserID"),
                    .messageServer = entry.GetAttribute("MsgServer"),
                    .messagePort = entry.GetInt("MsgPort"),
                    .messageID = entry.GetAttribute("MsgID"),
                    .messageKey = entry.GetAttribute("MsgKey"),
                    .messageText = entry.GetAttribute("MsgText"),
                    .messageServerName = entry.GetAttribute("MsgServerName"),
                    .thirdText = entry.GetAttribute("Text3"),
                    .fourthText = entry.GetAttribute("Text4"),
                    .number = entry.GetInt("Number"),
                    .message = entry.GetAttribute("Message"),
                    .mustChangePassword = entry.GetInt("MustChangePwd") != 0,
                    .remindsOfPassword = entry.GetInt("PwdRemind") != 0,
                    .isSynchronised = entry.GetInt("IsSync", 1) != 0,
                    .showsBanner = entry.GetInt("ShowBanner") != 0,
                    .needsAgreement = entry.GetInt("Agreement") != 0,
                    .hasOrderAmount = entry.GetInt("OrderAmountFlag") != 0,
                    .orderAmount = ToDouble(entry.GetAttribute("OrderAmount")),
                    .credit = entry.GetInt("Credit"),
                    .hasCreditData = entry.GetInt("CreditData") != 0,
                    .state = entry.GetInt("State"),
                    .hasQuota = entry.GetInt("Quota") != 0,
                    .mayChangeVolume = entry.GetInt("ChangeVolume", 1) != 0,
                    .isMultiAccount = entry.GetInt("Multi") != 0};
    for (const CString& right : Split(entry.GetAttribute("Rights"), ","))
        account.rights.push_back(ToInt(right));
    if (account.displayName.empty()) account.displayName = account.tradeID;
    return account;
}

CAInfo ReadCertificate(const CXmlNode& entry)
{
    return {.kind = ReadKind(entry),
            .tradeID = entry.GetAttribute("ID"),
            .type = entry.GetInt("Type"),
            .isRequired = entry.GetInt("Required") != 0,
            .isUnchecked = entry.GetInt("NoCheck") == 1,
            .plugin = entry.GetAttribute("Plugin"),
            .parameter = entry.GetAttribute("Param"),
            .signer = entry.GetAttribute("Signer"),
            .signerKey = entry.GetAttribute("Key"),
            .message = entry.GetAttribute("Msg"),
            .initialSignString = entry.GetAttribute("InitSign"),
            .tag = entry.GetAttribute("Tag"),
            .number = entry.GetInt("Number"),
            .endDate = entry.GetInt("EndDate"),
            .warningDate = entry.GetInt("WarnDate")};
}

void OnLogin(ITSObject& object, const ITSResult& result)
{
    const bool isAccepted = ReadVerdict(result.GetData()).code == 0;
    if (isAccepted && object.GetState() == TradeState::Disconnected) object.SetState(TradeState::Connected);
}

// Before there are accounts the user id stands for them.
RequestPtr AskAsUser(ITSObject& object, TSCommand command, const CString& userID, const CString& password)
{
    command.id = {6, 5};
    LMP_ACCOUNT_INFO user;
    user.tradeID = user.userID = userID;
    user.password = password;
    const RequestPtr request = LmpRequest(object, std::move(command));
    request->SetAccountInfo(user);
    return request;
}
} // namespace

void LmpUseServers(ITSObject& object, const LmServers& named)
{
    const CXmlNode file = object.GetConfig().GetInitData();
    const auto read = [&file](const char* name) { return file.SelectSingleNode(name).GetText(); };
    const LmServers usual{
        read("StockServer"), read("StockServerForTrade"), read("HKStockServer"), read("HKStockServerForTrade")};
    for (const LmServers& servers : {usual, named})
        object.GetPlugin().SetServers(servers.stock, servers.stockTrade, servers.hongKong, servers.hongKongTrade);
}

RequestPtr LmpRequest_Login(ITSObject& object, const LMP_LOGIN_INFO& login)
{
    if (object.GetState() == TradeState::Disconnected) LmpUseServers(object, {});
    const DUDParamRow row{std::to_string(login.type),
                          login.prefix,
                          login.account,
                          std::to_string(login.certificateMode),
                          std::to_string(login.certificateFlag),
                          login.certificateText};
    return AskAsUser(object, {.endpoint = "eLogin", .rows = {row}, .onAnswer = OnLogin}, login.account, login.password);
}

RequestPtr LmpRequest_Logout(ITSObject& object, const LMP_LOGOUT_INFO& logout)
{
    const DUDParamRow row{std::to_string(logout.type), logout.prefix, logout.userID};
    return AskAsUser(object, {.endpoint = "eLogout", .rows = {row}, .outlivesLogout = true}, logout.userID, {});
}

RequestPtr LmpRequest_ChangePwd(ITSObject& object, const LMP_CHANGEPWD_INFO& change)
{
    const DUDParamRow row{
        std::to_string(change.mode), change.branch, change.userID, change.oldPassword, change.newPassword};
    return AskAsUser(
        object, {.endpoint = "eChangePwd", .rows = {row}, .outlivesLogout = true}, change.userID, change.oldPassword);
}

RequestPtr LmpRequest_TDate(ITSObject& object, AccountKind kind)
{
    return LmpRequest(object, {.id = kTradingDates, .rows = {{std::to_string(static_cast<int>(kind))}}});
}

RequestPtr LmpRequest_CASignCheck(ITSObject& object, const CString& text)
{
    const RequestPtr request = LmpRequest(object, {.id = kSignCheck});
    request->SetInitialSignString(text);
    return request;
}

std::optional<ITSResultLogin> LmpResult_Login(const ResultPtr& result)
{
    const CXmlNode data = GetData(result);
    if (!data) return std::nullopt;
    ITSResultLogin login{ReadVerdict(data)};
    login.serverTime = ReadStamp(result->items.serverTime);
    login.userID = Trim(data.GetAttribute("UserID"));
    login.session = data.GetAttribute("Session");
    login.authKey = data.GetAttribute("AuthKey");
    login.isTestAccount = data.GetInt("Test") != 0;
    const CXmlNode servers = data.SelectSingleNode("Servers");
    const auto readServer = [&servers](const char* name) { return servers.GetAttribute(name); };
    login.servers = {readServer("Stock"), readServer("StockTrade"), readServer("HK"), readServer("HKTrade")};
    login.loginExtra = data.GetAttribute("LoginExtra");
    login.tradeExtra = data.GetAttribute("TradeExtra");
    login.userExtra = data.GetAttribute("UserExtra");
    login.data = data;
    for (const CXmlNode& account : data.GetChildren("Acc"))
        login.accounts.push_back(ReadAccount(account));
    for (const CXmlNode& certificate : data.GetChildren("CA"))
        login.certificates.push_back(ReadCertificate(certificate));
    for (const CXmlNode& message : data.GetChildren("Msg"))
        login.messages.push_back(message.GetAttribute("Text"));
    for (const CXmlNode& day : data.GetChildren("TDate")) {
        login.dates.push_back({.market = day.GetInt("Market"),
                               .date = day.GetInt("Date"),
                               .state = day.GetInt("State"),
                               .lastDate = day.GetInt("LastDate")});
    }
    return login;
}

std::optional<LmVerdict> LmpResult_ChangePwd(const ResultPtr& result)
{
    const CXmlNode data = GetData(result);
    return data ? std::optional(ReadVerdict(data)) : std::nullopt;
}

std::optional<ITSResultTDate> LmpResult_TDate(const ResultPtr& result)
{
    if (!result || !result->IsGood() || result->command != kTradingDates) return std::nullopt;
    ITSResultTDate answer{.serverTime = ReadStamp(result->items.serverTime)};
    for (const CXmlNode& day : result->GetRecords()) {
        if (day.GetInt("F6") == 0) continue;
        answer.dates.push_back({.market = day.GetInt("F0"),
                                .date = day.GetInt("F6"),
                                .state = day.GetInt("F7"),
                                .lastDate = day.GetInt("F5"),
                                .nextDate = day.GetInt("F11"),
                                .nextState = day.GetInt("F8"),
                                .nextChange = ReadMoment(day.GetInt("F9"), day.GetInt("F10")),
                                .type = day.GetInt("F12")});
    }
    return answer;
}

std::optional<LmVerdict> LmpResult_CASignCheck(const ResultPtr& result)
{
    const CXmlNode data = GetData(result);
    if (!data || result->command != kSignCheck) return std::nullopt;
    return LmVerdict{.code = data.GetInt("OK") == 1 ? 0 : 1, .description = data.GetAttribute("Msg")};
}
