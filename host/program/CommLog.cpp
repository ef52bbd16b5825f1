#include "program/CommLog.h"

#include "core/Xml.h"
#include "resources/texts/Frame.h"
#include "resources/texts/Program.h"

namespace
{
CString GetPath(Connection connection, int date)
{
    return Format("CommLog\\%s%08d.xml", connection == Connection::Reports ? "CommActRpt" : "CommRT", date);
}
} // namespace

// Elements without a root around them, so that a new one is only written behind the others.
void CCommLog::Add(const CCommLogEntry& entry)
{
    if (const int date = entry.time.GetDate(); date != date_) {
        if (!file_.Open(GetPath(connection_, date), CFile::Mode::Change)) return;
        file_.Seek(file_.GetLength());
        date_ = date;
    }
    CXmlNode item = MakeXml("Log");
    item.SetAttribute("Time", std::to_string(entry.time.GetTime()));
    item.SetAttribute("Desc", entry.text);
    file_.Write(item.ToText() + "\n");
}

std::vector<CCommLogEntry> CCommLog::Load() const
{
    CString elements;
    ReadFile(GetPath(connection_, CTime::GetCurrentTime().GetDate()), elements);
    std::vector<CCommLogEntry> entries;
    for (const CXmlNode& entry : ParseXml("<CommLog>" + elements + "</CommLog>").GetChildren("Log"))
        entries.push_back({CTime(ToInt64(entry.GetAttribute("Time"))), entry.GetAttribute("Desc")});
    return entries;
}

void CCommLogDlg::Show()
{
    if (GetSafeHwnd()) SetForegroundWindow();
    else CreateModeless();
}

void CCommLogDlg::Add(const CString& text)
{
    const CCommLogEntry entry{CTime::GetCurrentTime(), text};
    log_.Add(entry);
    if (GetSafeHwnd()) ShowEntry(entry);
}

bool CCommLogDlg::OnInitDialog()
{
    const CString kind(connection_ == Connection::Reports ? text::OrderNotices : text::LiveQuotes);
    SetWindowText(kind + GetWindowText());
    SetResize(kWhole, {Item::Entries.value});
    SetResize(kBottomRight, {Item::Ok.value});
    entries_.InsertColumn(0, text::LogTime, 150);
    entries_.InsertColumn(1, text::LogEvent, 290);
    for (const CCommLogEntry& entry : log_.Load())
        ShowEntry(entry);
    return true;
}

void CCommLogDlg::ShowEntry(const CCommLogEntry& entry)
{
    const int row = entries_.InsertItem(entries_.GetItemCount(), entry.time.Format("%Y/%m/%d %H:%M:%S"));
    entries_.SetItemText(row, 1, entry.text);
    entries_.SetCurSel(row);
}
