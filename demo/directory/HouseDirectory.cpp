#include "directory/HouseDirectory.h"

#include "clock/Calendar.h"
#include "clock/Clock.h"
#include "core/Cipher.h"
#include "core/File.h"
#include "core/Log.h"
#include "directory/Customers.h"

#include <limits>

namespace
{
constexpr const char* kCommands = "Demo\\Commands.txt";
constexpr const char* kTaken = "Demo\\Commands.taken";
constexpr int kLookPeriod = 200; // milliseconds

struct EventCommand {
    const char* word;
    LoginEvent event;
};
constexpr EventCommand kEvents[] = {
    {"double", LoginEvent::LoggedInElsewhere},
    {"rights", LoginEvent::RightsChanged},
    {"key", LoginEvent::KeyRefused},
    {"lost", LoginEvent::Offline},
};

struct Notice {
    unsigned sequence;
    CString time;
    CString text;
};

CString FormatTime(const char* pattern)
{
    const house::Time now = house::Now();
    return Format(pattern, now.date, now.Clock());
}

// On a day without trading, orders are for the next one that has.
KYS_TDATE GetTradingDate()
{
    const int today = house::Now().date;
    const int day = house::ToTradingDay(today) + (house::IsTradingDay(today) ? 0 : 1);
    return {.date = CTime::FromDate(house::TradingDayDate(day)),
            .lastDate = CTime::FromDate(house::TradingDayDate(day - 1))};
}

// A sales representative watches the reports of customers' accounts.
NelmInfo GetVerification(const CXmlNode& customer)
{
    if (customer.GetAttribute("Watches").empty()) return {};
    return {.branch = house::kBranch,
            .id = customer.GetAttribute("ID"),
            .mode = 1, // 0 would switch it off
            .server = "house",
            .channels = {{.name = house::kStockChannel, .key = 1}, {.name = house::kFuturesChannel, .key = 2}}};
}

class Directory final : public IDirectory
{
public:
    Directory(house::BreakLine breakLine, house::ObeyCommand others, house::GetWebHost web)
        : breakLine_(std::move(breakLine)), others_(std::move(others)), web_(std::move(web))
    {
    }

    LoginAnswer Login(const LoginRequest& request, IDirectoryReceiver& receiver, const CEvent& cancelled) override;
    void Logout() override;
    bool ChangePassword(const CString& password, CString& reason) override;
    std::vector<UpdateItem> GetUpdates(const UpdateQuery& query) override;

private:
    std::vector<UpdateItem> GetVersions(const UpdateQuery& query);
    LoginData MakeData(const CXmlNode& customers, const CString& account);
    void Watch(const CEvent& stop);
    static CString TakeCommands();
    void Obey(const CString& command);
    void Tell(LoginEvent event);

    const house::BreakLine breakLine_;
    const house::ObeyCommand others_;
    const house::GetWebHost web_;

    std::mutex gate_; // guards what follows
    IDirectoryReceiver* receiver_ = nullptr;
    CString account_;
    LoginEvent plannedEvent_{};
    std::int64_t plannedAt_ = 0; // 0: none
    int answer_ = 0;             // to every login, while it is not 0
    std::vector<Notice> notices_;
    CString version_; // of the program, that is to be had; empty: none

    CWorkerThread watcher_{[this](const CEvent& stop) { Watch(stop); }};
};

LoginAnswer Directory::Login(const LoginRequest& request, IDirectoryReceiver& receiver, const CEvent& cancelled)
{
    const CXmlNode customers = house::ReadCustomers();
    const CXmlNode customer = house::FindCustomer(customers, request.account);
    if (!house::IsPasswordOf(customer, request.password)) return {LoginStatus::WrongPassword, {}, {}};
    if (const int delay = customer.GetInt("Delay"); delay != 0 && cancelled.Wait(delay * 1000)) return {};
    if (const CString path = customer.GetAttribute("Path", request.path); path != request.path)
        return {LoginStatus::ServerError, {}, {}};
    if (customer.FindAttribute("Command")) Obey(customer.GetAttribute("Command"));

    const std::scoped_lock guard(gate_);
    const int answer = answer_ != 0 ? answer_ : customer.GetInt("Answer");
    if (answer != 0) return {static_cast<LoginStatus>(answer), {}, {}};
    receiver_ = &receiver;
    account_ = customer.GetAttribute("ID");
    plannedEvent_ = static_cast<LoginEvent>(customer.GetInt("Event"));
    plannedAt_ = customer.GetInt("Event") != 0 ? GetTickCount() + customer.GetInt("After") * 1000 : 0;
    return {LoginStatus::Accepted, {}, MakeData(customers, account_)};
}

LoginData Directory::MakeData(const CXmlNode& customers, const CString& account)
{
    constexpr unsigned kNoNotice = std::numeric_limits<unsigned>::max();
    LoginData data = ReadLoginData(customers.SelectSingleNode("Data"));
    data.values[{LoginValue::FullUserID, ""}] = account;
    data.values[{LoginValue::UserID, ""}] = account;
    data.values[{LoginValue::RealTimeKey, ""}] = ToHex(RandomBytes(16));
    data.values[{LoginValue::ServerTime, ""}] = FormatTime("%08d-%06d");
    data.values[{LoginValue::MessageSequence, ""}] =
        std::to_string(notices_.empty() ? kNoNotice : notices_.back().sequence);
    for (const CXmlNode& market : customers.GetChildren("Market"))
        data.tradingDates[market.GetInt("Kind")] = GetTradingDate();
    data.verification = GetVerification(house::FindCustomer(customers, account));
    if (house::FindCustomer(customers, account).FindAttribute("Notice")) {
        data.userValues["Notice"] = "https://[Kyro.HTMLSERVER]/notice";
        data.userValues["NoticeCookie"] = "1";
    }
    data.userValues["FlexSymbolSearchUrl"] = R"({"Query":"https://[Kyro.ZelkSERVICE]/contracts/search"})";
    data.groups.clear();
    for (const CXmlNode& group : customers.GetChildren("Group"))
        data.groups.push_back({.id = group.GetAttribute("ID"),
                               .name = group.GetAttribute("Name"),
                               .host = web_ ? web_() : CString(),
                               .servers = {.html = web_ ? web_() : CString()}});
    return data;
}

void Directory::Logout()
{
    const std::scoped_lock guard(gate_);
    receiver_ = nullptr;
    plannedAt_ = 0;
}

bool Directory::ChangePassword(const CString& password, CString& reason)
{
    const std::scoped_lock guard(gate_);
    const bool written = house::SetPassword(account_, password);
    if (!written) reason = "密码无法储存";
    return written;
}

std::vector<UpdateItem> Directory::GetVersions(const UpdateQuery& query)
{
    const std::scoped_lock guard(gate_);
    if (version_.empty() || !web_) return {};
    std::vector<UpdateItem> items;
    for (const InstalledApplication& program : query.installed)
        items.push_back({program.key,
                         {{.name = program.key,
                           .version = version_,
                           .address = "https://" + web_() + "/download/setup.run",
                           .text = "示范用的新版本，安装时不会更动任何档案。"}}});
    return items;
}

// A notice's time ends in its number.
std::vector<UpdateItem> Directory::GetUpdates(const UpdateQuery& query)
{
    if (query.kind == LoginEvent::NewVersion) return GetVersions(query);
    if (query.kind != LoginEvent::NewMessages) return {};
    const std::scoped_lock guard(gate_);
    UpdateItem item{.name = "SysMsgUpdate"};
    for (const Notice& notice : notices_) {
        if (notice.sequence > query.lastMessage) {
            item.entries.push_back({.name = notice.text, .version = Format("%s-%u", notice.time, notice.sequence)});
        }
    }
    return item.entries.empty() ? std::vector<UpdateItem>() : std::vector{item};
}

void Directory::Watch(const CEvent& stop)
{
    while (!stop.Wait(kLookPeriod)) {
        for (const CString& command : Split(TakeCommands(), "\n"))
            Obey(Trim(command));
        const std::scoped_lock guard(gate_);
        if (plannedAt_ != 0 && GetTickCount() >= plannedAt_) {
            plannedAt_ = 0;
            Tell(plannedEvent_);
        }
    }
}

// Whoever writes a file meanwhile writes the next one, and an empty one is only being written.
CString Directory::TakeCommands()
{
    FileInfo file;
    CString commands;
    if (GetFileInfo(kCommands, file) && file.size > 0 && MoveFile(kCommands, kTaken) && ReadFile(kTaken, commands))
        DeleteFile(kTaken);
    return commands;
}

void Directory::Obey(const CString& command)
{
    constexpr unsigned kFirstNotice = 100;
    constexpr int kLongestBreak = 3600; // seconds
    const std::vector<CString> words = Split(command, " ");
    if (words.empty()) return;
    const CString rest = Trim(Mid(command, static_cast<int>(words[0].size())));
    const auto event = std::ranges::find(kEvents, words[0], &EventCommand::word);

    const std::scoped_lock guard(gate_);
    if (event != std::end(kEvents)) {
        Tell(event->event);
    } else if (words[0] == "answer") {
        answer_ = ToInt(rest);
    } else if (words[0] == "break" && breakLine_) {
        breakLine_(std::clamp(ToInt(rest), 1, kLongestBreak) * 1000);
    } else if (words[0] == "notice") {
        const unsigned sequence = notices_.empty() ? kFirstNotice : notices_.back().sequence + 1;
        notices_.push_back({sequence, FormatTime("%08d%06d"), rest});
        Tell(LoginEvent::NewMessages);
    } else if (words[0] == "version") {
        version_ = rest;
        Tell(LoginEvent::NewVersion);
    } else if (!others_ || !others_(words[0], rest)) {
        LogLine(Format("The house directory knows no command \"%s\"", command));
    }
}

void Directory::Tell(LoginEvent event)
{
    if (receiver_) receiver_->OnEvent(event);
}
} // namespace

std::shared_ptr<IDirectory> house::MakeDirectory(BreakLine breakLine, ObeyCommand others, GetWebHost web)
{
    return std::make_shared<Directory>(std::move(breakLine), std::move(others), std::move(web));
}
