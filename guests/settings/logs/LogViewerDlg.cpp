/*
 * Shows a log in a list and looks for new lines twice a second. The timer calls Follow, which
 * opens the new day's file or has ShowNewLines fetch what the reader has not given yet. A new
 * filter, sort column or file goes through Reload instead, which empties the list and reads from
 * the start. entries_ keeps the lines newest first whatever the list's order, and the limit is
 * applied to it.
 */
#include "settings/logs/LogViewerDlg.h"

#include "core/File.h"
#include "core/Time.h"
#include "kyCommon/FileDialog.h"
#include "resources/texts/Program.h"
#include "ui/FillAnew.h"
#include "ui/Input.h"
#include "ui/MessageBox.h"
#include "ui/Topmost.h"

namespace
{
constexpr const char* kFolder = "Log";
constexpr int kPeriod = 500; // milliseconds between two looks at the file

CString LogOfToday() { return Format("%s\\KY%08d.log", kFolder, CTime::GetCurrentTime().GetDate()); }

struct Column {
    TextId title;
    int width;
    // A pointer to the member that the column shows, used to fill the cells as well as to compare
    // lines when sorting.
    CString LogEntry::*text;
};
constexpr Column kColumns[] = {
    {text::LogSource, 70, &LogEntry::source},
    {text::LogMoment, 90, &LogEntry::time},
    {text::LogLevelName, 70, &LogEntry::level},
    {text::LogContent, 420, &LogEntry::content},
};
} // namespace

CLogViewerDlg::CLogViewerDlg() : CXTResizeDialog(Item::Id)
{
    using Me = CLogViewerDlg;
    On(Item::Open, &Me::OpenFile);
    On(Item::Level, CBN_SELCHANGE, &Me::TakeFilter);
    On(Item::Entries, LVN_COLUMNCLICK, &Me::Sort);
}

void CLogViewerDlg::Show(CWnd* owner)
{
    if (GetSafeHwnd()) return BringForward(*this);
    SetOwner(owner);
    CreateModeless();
}

bool CLogViewerDlg::OnInitDialog()
{
    SetResize(kWhole, {Item::Entries.value});
    SetResize(kWide, {Item::Folder.value});
    SetResize(kTopRight, {Item::Open.value});
    SetResize(kBottomLeft,
              {Item::Filter.value,
               Item::SourceCaption.value,
               Item::Source.value,
               Item::LevelCaption.value,
               Item::Level.value,
               Item::LimitCaption.value,
               Item::Limit.value});
    SetResize(kBottomRight, {Item::Ok.value});
    GetDlgItem(Item::Folder)->SetWindowText(GetFolderOf(MakePath(LogOfToday())));
    for (int column = 0; column < std::ssize(kColumns); ++column)
        list_.InsertColumn(column, kColumns[column].title, kColumns[column].width);
    level_.SetCurSel(filter_.level);
    source_.SetWindowText(filter_.source);
    limit_.SetWindowText(std::to_string(filter_.limit));
    followsDay_ = true;
    OpenLog(LogOfToday());
    // Started last, when the columns, the filter and the log that Follow works with are in place.
    look_.Start(kPeriod);
    return true;
}

void CLogViewerDlg::OpenLog(const CString& path)
{
    log_.Open(path);
    SetWindowText(CString(text::LogViewerTitle) + " - " + GetNameOf(path));
    Reload();
}

void CLogViewerDlg::Reload()
{
    const CString path = log_.GetPath();
    // Opening the same path again sets the reader's offset back to 0, so lines that were read
    // before come once more.
    log_.Open(path);
    entries_.clear();
    list_.DeleteAllItems();
    ShowNewLines();
}

void CLogViewerDlg::ShowNewLines()
{
    const auto insert = [this](int row, const LogEntry& entry) {
        list_.InsertItem(row, entry.*kColumns[0].text);
        for (int column = 1; column < std::ssize(kColumns); ++column)
            list_.SetItemText(row, column, entry.*kColumns[column].text);
    };
    std::vector<LogEntry> newest = log_.Read(filter_);
    if (newest.empty()) return;
    const bool isSorted = sortColumn_ >= 0;
    // The lines come oldest first and each goes in at row 0, so the newest ends at the top.
    for (const LogEntry& entry : newest)
        if (!isSorted) insert(0, entry);
    std::ranges::reverse(newest);
    entries_.insert(entries_.begin(), newest.begin(), newest.end());
    // The oldest lines are at the end and drop out: with a limit of 1000, 990 kept lines and 30
    // new ones lose the last 20.
    if (std::ssize(entries_) > filter_.limit) entries_.resize(filter_.limit);
    while (!isSorted && list_.GetItemCount() > filter_.limit)
        list_.DeleteItem(list_.GetItemCount() - 1);
    if (!isSorted) return;

    // A sorted list is built anew from a copy, since new lines may belong anywhere in it. The sort
    // is stable, so lines with equal texts stay newest first.
    std::vector<LogEntry> sorted = entries_;
    std::ranges::stable_sort(sorted, [this](const LogEntry& one, const LogEntry& other) {
        const auto text = kColumns[sortColumn_].text;
        return isAscending_ ? one.*text < other.*text : other.*text < one.*text;
    });
    FillAnew(list_, [&] {
        list_.DeleteAllItems();
        for (const LogEntry& entry : sorted)
            insert(list_.GetItemCount(), entry);
    });
}

void CLogViewerDlg::Sort(int column)
{
    // Another column starts ascending; the same column again turns the order round.
    isAscending_ = column != sortColumn_ || !isAscending_;
    sortColumn_ = column;
    list_.SetSortMark(column, isAscending_);
    // ShowNewLines leaves early when nothing has come, so the new order needs a read from the
    // start.
    Reload();
}

// At midnight the program begins another file.
void CLogViewerDlg::Follow()
{
    const bool isGone = !FolderExists(GetFolderOf(log_.GetPath()));
    // The message comes when the folder vanishes, not at each look after that; once the folder is
    // back, a further loss is told again.
    const bool isTold = std::exchange(isFolderGone_, isGone);
    if (isGone && !isTold) ShowMessage(this, text::LogFolderGone, MB_ICONEXCLAMATION);
    if (isGone) return;
    if (followsDay_ && log_.GetPath() != LogOfToday()) OpenLog(LogOfToday());
    else ShowNewLines();
}

void CLogViewerDlg::OpenFile()
{
    CFileDialog dialog({.title = text::OpenLogFile,
                        .filter = "Log Files (*.log)|*.log|All Files (*.*)|*.*|",
                        .folder = GetFolderOf(FindPath(LogOfToday()))},
                       this);
    if (dialog.DoModal() != DialogResult::Ok) return;
    // Names alone are compared, because the dialog's path and LogOfToday() may be written
    // differently for the same file.
    followsDay_ = GetNameOf(dialog.GetPathName()) == GetNameOf(LogOfToday());
    // For today's log the short path is kept, since Follow compares it with LogOfToday() to notice
    // a new day.
    OpenLog(followsDay_ ? LogOfToday() : dialog.GetPathName());
}

void CLogViewerDlg::TakeFilter()
{
    // Zero and negative limits are refused: the last valid one returns to the edit, and the list
    // stays as it is.
    const int limit = ToInt(limit_.GetWindowText());
    if (limit <= 0) {
        ShowMessage(this, text::EnterLimit, MB_ICONEXCLAMATION);
        limit_.SetWindowText(std::to_string(filter_.limit));
        limit_.SetFocus();
        return limit_.SelectAll();
    }
    filter_ = {.source = Trim(source_.GetWindowText()), .level = level_.GetCurSel(), .limit = limit};
    Reload();
}

// In either edit it takes what is typed there, and closes nothing.
bool CLogViewerDlg::OnEnter()
{
    const bool isTyping = source_.HasFocus() || limit_.HasFocus();
    if (isTyping) TakeFilter();
    return isTyping;
}
