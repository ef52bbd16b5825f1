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
} // namespace

// It writes in place, for another file would not be locked, and without a wait for the disk: an order leaves only
// afterwards. So an empty file stays, and each report has a line of its own: one cut short costs no other.
void CUnreadReports::Store(const std::vector<COrder>& reports)
{
    areStored_ = reports.empty() && !file_;
    if (areStored_) return;
    CString text;
    for (const COrder& report : reports) {
        CXmlNode element = MakeXml(tradekey::Order);
        report.Save(element);
        element.SetAttribute(kFlags, static_cast<int>(report.ReportFlags));
        for (const auto& [name, words] : kTexts)
            element.SetAttribute(name, report.*words);
        for (const auto& [name, count] : kCounts)
            element.SetAttribute(name, report.*count);
        element.SetAttribute(tradekey::DealTime, report.DealTime.Format("%Y%m%d%H%M%S"));
        text += element.ToText() + "\n";
    }
    if (!file_) file_.emplace().Take(GetUnreadFolder() + "\\");
    text.resize(std::max(text.size(), static_cast<std::size_t>(file_->GetLength())), ' '); // over what was longer
    file_->Seek(0);
    areStored_ = file_->Write(text);
    if (areStored_) return;
    if (!FileExists(file_->GetPath())) file_.reset(); // it could not even be made
    TellNotStored(text::ActiveReport);
}

void CUnreadReports::TakeLeft(const std::function<void(std::vector<COrder> reports)>& keep)
{
    for (const FileInfo& file : ListFiles(GetUnreadFolder() + "\\*")) {
        const CString path = GetUnreadFolder() + "\\" + file.name;
        CFile lock;
        CString text;
        std::vector<COrder> reports;
        if (!lock.Open(path, CFile::Mode::Change) || !ReadFile(path, text)) continue;
        for (const CString& line : Split(text, "\n")) {
            const CXmlNode element = ParseXml(line);
            if (element.GetName() != tradekey::Order) continue;
            COrder& report = reports.emplace_back();
            report.Load(element);
            report.ReportFlags = element.GetInt(kFlags);
            for (const auto& [name, words] : kTexts)
                report.*words = element.GetAttribute(name);
            for (const auto& [name, count] : kCounts)
                report.*count = element.GetInt(name);
            report.DealTime = ReadWallClock(element.GetAttribute(tradekey::DealTime));
        }
        if (!reports.empty()) keep(std::move(reports));
        DeleteFile(path);
    }
}
