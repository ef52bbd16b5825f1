/*
 * Writes connection events to an XML file for each day and shows today's in a list.
 * CCommLogDlg::Add puts an entry into the file first and then into the list if the window is open;
 * a window opened later reads the file back through Load. The closing tag is written anew behind
 * each entry.
 */
#include "program/CommLog.h"

#include "core/Xml.h"
#include "resources/texts/Frame.h"
#include "resources/texts/Program.h"
#include "ui/Topmost.h"

namespace
{
constexpr std::string_view kHead = "<CommLog>\n", kTail = "</CommLog>\n";

CString GetPath(Connection connection, int date)
{
    return Format("CommLog\\%s%08d.xml", connection == Connection::Reports ? "CommActRpt" : "CommRT", date);
}
} // namespace

// A line for each entry, written over the end of the document.
void CCommLog::Add(const CCommLogEntry& entry)
{
    // date_ starts at 0, so the first entry opens the file, and the first one of another day opens
    // that day's. If opening fails, this entry is left out of the file and date_ stays, so the
    // following entry tries again.
    if (const int date = entry.time.GetDate(); date != date_) {
        const CString path = GetPath(connection_, date);
        CString old;
        ReadFile(path, old);
        if (!file_.Open(path, CFile::Mode::Change)) return;
        if (!old.ends_with(kTail)) { // new, or cut off
            // A cut-off file gets a line break first, which ends its torn line, and then a fresh
            // closing tag.
            file_.Seek(file_.GetLength());
            file_.Write(CString(old.empty() ? kHead : "\n") + CString(kTail));
        }
        date_ = date;
    }
    CXmlNode item = MakeXml("Log");
    item.SetAttribute("CommLogType", static_cast<int>(connection_));
    item.SetAttribute("Time", std::to_string(entry.time.GetTime()));
    item.SetAttribute("Desc", entry.text);
    // The entry goes where the closing tag begins. That tag has 11 characters and a new file 21,
    // so its first entry starts at 10.
    file_.Seek(std::max<std::int64_t>(file_.GetLength() - std::ssize(kTail), 0));
    file_.Write(item.ToText() + "\n" + CString(kTail));
}

// Line by line: one that is torn costs only itself.
std::vector<CCommLogEntry> CCommLog::Load() const
{
    CString lines;
    ReadFile(GetPath(connection_, CTime::GetCurrentTime().GetDate()), lines);
    std::vector<CCommLogEntry> entries;
    for (const CString& line : Split(lines, "\n")) {
        const CXmlNode entry = line.starts_with("<Log ") ? ParseXml(line) : CXmlNode();
        if (entry) entries.push_back({CTime(ToInt64(entry.GetAttribute("Time"))), entry.GetAttribute("Desc")});
    }
    return entries;
}

CCommLogDlg::CCommLogDlg(CWnd* owner, Connection connection)
    : CXTResizeDialog(Item::Id, owner), connection_(connection), log_(connection)
{
    On(Item::Entries, LVN_COLUMNCLICK, &CCommLogDlg::OnColumnClick);
}

void CCommLogDlg::Show()
{
    if (GetSafeHwnd()) BringForward(*this);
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
    ShowEntries();
    return true;
}

void CCommLogDlg::OnColumnClick(int column)
{
    if (column != 0) return;
    isNewestFirst_ = !isNewestFirst_;
    ShowEntries();
}

void CCommLogDlg::ShowEntries()
{
    entries_.DeleteAllItems();
    entries_.SetSortMark(0, !isNewestFirst_);
    for (const CCommLogEntry& entry : log_.Load())
        ShowEntry(entry);
}

void CCommLogDlg::ShowEntry(const CCommLogEntry& entry)
{
    // Load gives the oldest first; with isNewestFirst_ each is put in at row 0, which turns the
    // order round.
    const int row =
        entries_.InsertItem(isNewestFirst_ ? 0 : entries_.GetItemCount(), entry.time.Format("%Y/%m/%d %H:%M:%S"));
    entries_.SetItemText(row, 1, entry.text);
    entries_.SetCurSel(row);
}
