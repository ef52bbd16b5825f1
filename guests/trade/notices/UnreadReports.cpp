#include "trade/notices/UnreadReports.h"

#include "kyTrade/TradeKeys.h"
#include "program/StoreNotice.h"
#include "resources/texts/Reports.h"
#include "trade/login/TraderFolder.h"
#include "trade/notices/ReportRows.h"

namespace
{
constexpr const char* kFlags = "ReportFlags";
constexpr std::pair<const char*, CString COrder::*> kTexts[] = {{"ReportText", &COrder::ReportText1},
                                                                {tradekey::OrderSource, &COrder::OrderSource}};
constexpr std::pair<const char*, int COrder::*> kCounts[] = {{"ReportType", &COrder::ReportType},
                                                             {"FillVol", &COrder::FillVol},
                                                             {"ChangeVol", &COrder::ChangeVol},
                                                             {"DealTimeMs", &COrder::DealTimeMs}};
constexpr std::pair<const char*, CTime COrder::*> kTimes[] = {{tradekey::DealTime, &COrder::DealTime},
                                                              {"TDate", &COrder::TDate}};

CString GetFolder() { return GetUnreadFolder() + "\\"; }

CString ToText(const std::vector<COrder>& reports)
{
    CString text;
    for (const COrder& report : reports) {
        CXmlNode element = MakeXml(tradekey::Order);
        report.Save(element);
        element.SetAttribute(kFlags, static_cast<int>(report.ReportFlags));
        for (const auto& [name, words] : kTexts)
            element.SetAttribute(name, report.*words);
        for (const auto& [name, count] : kCounts)
            element.SetAttribute(name, report.*count);
        for (const auto& [name, time] : kTimes)
            element.SetAttribute(name, (report.*time).Format("%Y%m%d%H%M%S"));
        text += element.ToText() + "\n";
    }
    return text;
}

std::optional<COrder> ReadLine(const CString& line)
{
    const CXmlNode element = ParseXml(line);
    if (element.GetName() != tradekey::Order) return std::nullopt;
    COrder report;
    report.Load(element);
    report.ReportFlags = element.GetInt(kFlags);
    for (const auto& [name, words] : kTexts)
        report.*words = element.GetAttribute(name);
    for (const auto& [name, count] : kCounts)
        report.*count = element.GetInt(name);
    for (const auto& [name, time] : kTimes)
        report.*time = ReadWallClock(element.GetAttribute(name));
    return report;
}

// A file's reports for who is here, and its text without them. Each other one keeps its place, so that a program that
// is killed while it writes that costs none.
struct Parts {
    std::vector<COrder> taken;
    CString rest;

    bool IsEmpty() const { return Trim(rest).empty(); }
    bool IsForOthers() const { return taken.empty() && !IsEmpty(); }
};

Parts Divide(const CString& text, const std::function<bool(const COrder& report)>& isMeant)
{
    Parts parts;
    for (const CString& line : Split(text, "\n")) {
        std::optional<COrder> report = ReadLine(line);
        const bool stays = report && !isMeant(*report);
        parts.rest += stays ? line + "\n" : CString(line.size() + 1, ' ');
        if (report && !stays) parts.taken.push_back(std::move(*report));
    }
    return parts;
}
} // namespace

// It writes in place, for another file would not be locked, and without a wait for the disk: an order leaves only
// afterwards. So an empty file stays, and each report has a line of its own: one cut short costs no other.
void CUnreadReports::Store(const std::vector<COrder>& reports)
{
    areStored_ = reports.empty() && !file_;
    if (areStored_) return;
    CString text = ToText(reports);
    if (!file_) file_.emplace().Take(GetFolder());
    text.resize(std::max(text.size(), static_cast<std::size_t>(file_->GetLength())), ' '); // over what was longer
    file_->Seek(0);
    areStored_ = file_->Write(text);
    if (areStored_) return;
    if (!FileExists(file_->GetPath())) file_.reset(); // it could not even be made
    TellNotStored(text::ActiveReport);
}

std::vector<COrder> CUnreadReports::TakeLeft(const std::function<bool(const COrder& report)>& isMeant)
{
    std::vector<COrder> taken;
    for (const FileInfo& file : ListFiles(GetFolder() + "*")) {
        const CString path = GetFolder() + file.name;
        CFile left;
        CString text;
        // One with nothing for him is not even locked: its owner may look for it in another program right now.
        if (!ReadFile(path, text) || Divide(text, isMeant).IsForOthers()) continue;
        if (!left.Open(path, CFile::Mode::Change) || !ReadFile(path, text)) continue;
        Parts parts = Divide(text, isMeant);
        if (!parts.taken.empty()) Add(parts.taken);
        if (parts.IsEmpty()) {
            DeleteFile(path);
        } else {
            left.Seek(0);
            left.Write(parts.rest);
        }
        std::ranges::move(parts.taken, std::back_inserter(taken));
    }
    return taken;
}

// Behind what is there: the next Store puts it in order.
void CUnreadReports::Add(const std::vector<COrder>& reports)
{
    if (!file_) file_.emplace().Take(GetFolder());
    file_->Seek(file_->GetLength());
    file_->Write(ToText(reports));
}
