#include "trade/notices/UnreadReports.h"

#include "base/UserFolders.h"
#include "kyTrade/TradeKeys.h"
#include "trade/notices/ReportRows.h"

namespace
{
constexpr const char* kFlags = "ReportFlags";
constexpr const char* kTitle = "ReportText";

// One for all customers, as each report names its owner.
CString GetFolder() { return GetUserFolder() + "\\Data\\Unread\\"; }
} // namespace

// It writes in place, for another file would not be locked, and without a wait for the disk: an order leaves only
// afterwards. So an empty file stays.
void CUnreadReports::Store(const std::vector<COrder>& reports)
{
    if (reports.empty() && !file_) return;
    CXmlNode root = MakeXml(tradekey::Orders);
    for (const COrder& report : reports) {
        CXmlNode element = root.AppendChild(tradekey::Order);
        report.Save(element);
        element.SetAttribute(kFlags, static_cast<int>(report.ReportFlags));
        element.SetAttribute(kTitle, report.ReportText1);
        element.SetAttribute(tradekey::DealTime, report.DealTime.Format("%Y%m%d%H%M%S"));
    }
    if (!file_) file_.emplace().Take(GetFolder());
    CString text = root.ToText();
    text.resize(std::max(text.size(), static_cast<std::size_t>(file_->GetLength())), ' '); // over what was longer
    file_->Seek(0);
    file_->Write(text);
}

std::vector<COrder> CUnreadReports::TakeLeft()
{
    std::vector<COrder> reports;
    for (const FileInfo& file : ListFiles(GetFolder() + "*")) {
        const CString path = GetFolder() + file.name;
        CFile lock;
        CString text;
        if (!lock.Open(path, CFile::Mode::Change) || !ReadFile(path, text)) continue;
        for (const CXmlNode& element : ParseXml(text).GetChildren(tradekey::Order)) {
            COrder& report = reports.emplace_back();
            report.Load(element);
            report.ReportFlags = element.GetInt(kFlags);
            report.ReportText1 = element.GetAttribute(kTitle);
            report.DealTime = ReadWallClock(element.GetAttribute(tradekey::DealTime));
        }
        DeleteFile(path);
    }
    return reports;
}
