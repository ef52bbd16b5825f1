#include "settings/schedule/HistScheduleDlg.h"

#include "resources/commands/Connection.h"
#include "resources/menus/Schedule.h"
#include "resources/texts/Schedule.h"
#include "ui/Edits.h"
#include "ui/FillAnew.h"
#include "ui/Input.h"
#include "ui/Menu.h"
#include "ui/MessageBox.h"
#include "ui/Topmost.h"

namespace
{
enum Column : int { Name, Hours, Last, Next, State, Settings, Progress };

constexpr int kMinutesOfDay = 24 * 60;

int GetMinute(CTime time) { return time.GetSecondOfDay() / 60; }

CString WriteClock(int minute) { return Format("%02d:%02d", minute % kMinutesOfDay / 60, minute % 60); }
CString WriteHours(int from, int to) { return WriteClock(from) + "-" + WriteClock(to); }

// The part of the hours that lies within the allowed ones, which may go on after midnight; none when that is nothing.
std::optional<std::pair<int, int>> ClipHours(const HistWindow& allowed, int from, int to)
{
    const int first = GetMinute(allowed.start), last = first + allowed.length / 60;
    if (to <= from) to += kMinutesOfDay;
    for (const int day : {0, kMinutesOfDay, -kMinutesOfDay}) {
        const int begin = std::max(first, from + day), end = std::min(last, to + day);
        if (begin < end) return std::pair(begin, end);
    }
    return std::nullopt;
}

CString WriteTime(CTime time) { return time.GetTime() > 0 ? time.Format("%Y/%m/%d %H:%M") : CString(); }
} // namespace

// --- The schedule

CHistScheduleDlg::CHistScheduleDlg(CHistScheduler& scheduler) : CXTResizeDialog(Item::Id), scheduler_(scheduler)
{
    using Me = CHistScheduleDlg;
    On(Item::Kinds, TVN_SELCHANGED, &Me::OnKindChosen);
    On(Item::Groups, NM_RCLICK, &Me::OnRightClick);
    On(Item::Groups, LVN_ITEMBUTTON, &Me::ShowGroupMenu);
    On(Item::Defaults, &Me::ScheduleAll);
    const auto hasJob = [this] { return GetChosenGroup() && scheduler_.FindJob(*GetChosenGroup()); };
    const auto isIdle = [this, hasJob](bool isScheduled) {
        return GetChosenGroup() && !hasJob() && GetChosenGroup()->IsScheduled() == isScheduled;
    };
    On(cmd::RunHistoryJob, [this] { scheduler_.StartJob(*GetChosenGroup(), true); }).When([this, hasJob] {
        return GetChosenGroup() && !hasJob();
    });
    On(cmd::StopHistoryJob, [this] { scheduler_.StopJob(*GetChosenGroup()); }).When(hasJob);
    On(cmd::AddToSchedule, [this] { ChooseTime(true); }).When([isIdle] { return isIdle(false); });
    On(cmd::RemoveFromSchedule, &Me::RemoveFromSchedule).When([isIdle] { return isIdle(true); });
    On(cmd::ChangeSchedule, [this] { ChooseTime(false); }).When([isIdle] { return isIdle(true); });
}

void CHistScheduleDlg::Show(CWnd* owner)
{
    if (GetSafeHwnd()) return BringForward(*this);
    SetOwner(owner);
    CreateModeless();
}

bool CHistScheduleDlg::OnInitDialog()
{
    SetResize({0, 0, 0, 1}, {Item::Kinds.value});
    SetResize(kWhole, {Item::Groups.value});
    SetResize(kBottomRight, {Item::Defaults.value, Item::Leave.value});
    const std::pair<TextId, int> columns[] = {{text::ScheduleNameColumn, 80},
                                              {text::ScheduleWindowColumn, 86},
                                              {text::ScheduleLastColumn, 120},
                                              {text::ScheduleNextColumn, 120},
                                              {text::ScheduleStateColumn, 70},
                                              {text::ScheduleSettingsColumn, 40},
                                              {text::ScheduleProgressColumn, 110}};
    for (int column = 0; const auto& [title, width] : columns)
        list_.InsertColumn(column++, CString(title), width);
    FillKinds();
    ShowKind();
    return true;
}

void CHistScheduleDlg::Reload()
{
    if (!GetSafeHwnd()) return;
    list_.DeleteAllItems();
    FillAnew(kinds_, [this] {
        kinds_.DeleteAllItems();
        FillKinds();
    });
    ShowKind();
}

// An exchange that the customer has no data of has no name, and is not shown. A kind has the number of its first group.
void CHistScheduleDlg::FillKinds()
{
    HTREEITEM exchange;
    const CHistSchGroup* before = nullptr;
    for (int number = 0; number < std::ssize(scheduler_.GetGroups()); ++number) {
        const CHistSchGroup& group = *scheduler_.GetGroups()[number];
        const bool isOfExchange = before && &before->GetExchange() == &group.GetExchange();
        const bool isOfKind = isOfExchange && before->GetSymbol().type == group.GetSymbol().type;
        before = &group;
        if (group.GetExchange().GetName().empty() || isOfKind) continue;
        if (!isOfExchange) exchange = kinds_.InsertItem(group.GetExchange().GetName(), number);
        kinds_.InsertItem(group.GetSymbol().name, number, exchange);
        kinds_.Expand(exchange);
    }
}

// The chosen one, or else the first.
void CHistScheduleDlg::ShowKind()
{
    const std::vector<HTREEITEM> exchanges = kinds_.GetChildItems();
    if (!kinds_.GetSelectedItem() && !exchanges.empty()) kinds_.SelectItem(kinds_.GetChildItems(exchanges[0])[0]);
    FillGroupList();
}

void CHistScheduleDlg::FillGroupList()
{
    list_.DeleteAllItems();
    const HTREEITEM chosen = kinds_.GetSelectedItem();
    if (!chosen) return;
    const auto& groups = scheduler_.GetGroups();
    const CHistSchGroup& first = *groups[static_cast<std::size_t>(kinds_.GetItemData(chosen))];
    for (int number = 0; number < std::ssize(groups); ++number) {
        const CHistSchGroup& group = *groups[number];
        if (&group.GetExchange() != &first.GetExchange() || group.GetSymbol().type != first.GetSymbol().type) continue;
        const int row = list_.InsertItem(list_.GetItemCount(), group.GetName(), number);
        list_.SetItemButton(row, Settings, "…");
        RefreshRow(row);
    }
    if (list_.GetItemCount() > 0) list_.SetCurSel(0);
}

CHistSchGroup* CHistScheduleDlg::GetGroup(int row) const
{
    if (row < 0 || row >= list_.GetItemCount()) return nullptr;
    return scheduler_.GetGroups()[static_cast<std::size_t>(list_.GetItemData(row))].get();
}

void CHistScheduleDlg::RefreshGroup(const CHistSchGroup& group)
{
    for (int row = 0; GetSafeHwnd() && row < list_.GetItemCount(); ++row)
        if (GetGroup(row) == &group) RefreshRow(row);
}

void CHistScheduleDlg::RefreshRow(int row)
{
    constexpr TextId kStates[] = {
        text::ScheduleRunning, text::ScheduleSet, text::ScheduleDone, text::ScheduleNone, text::ScheduleWaiting};
    const CHistSchGroup& group = *GetGroup(row);
    const HistStatus status = scheduler_.GetStatus(group);
    const bool isScheduled = group.IsScheduled() && group.GetWindow().start.GetTime() > 0;
    list_.SetItemText(row, Hours, isScheduled ? group.GetWindow().ToText() : CString());
    list_.SetItemText(row, Last, WriteTime(group.GetLastDuty()));
    list_.SetItemText(row, Next, isScheduled ? WriteTime(group.GetWindow().start) : CString());
    list_.SetItemText(row, State, CString(kStates[static_cast<int>(status)]));
    const CHistDownloadJob* const job = scheduler_.FindJob(group);
    list_.SetItemProgress(row, Progress, job ? job->done : 0, job ? job->total : 0);
}

void CHistScheduleDlg::ShowGroupMenu(int row)
{
    if (!GetGroup(row)) return;
    list_.SetCurSel(row);
    isInUse_ = true;
    CMenu(menu::HistoryGroup).TrackPopupMenu(GetCursorPos(), *this); // also carries its command out
    isInUse_ = false;
}

void CHistScheduleDlg::ChooseTime(bool adds)
{
    CHistSchGroup& group = *GetChosenGroup();
    if (CHistScheduleTimeDlg(this, group, adds).DoModal() == DialogResult::Ok) RefreshGroup(group);
}

void CHistScheduleDlg::RemoveFromSchedule()
{
    GetChosenGroup()->SetPolicy(false);
    RefreshGroup(*GetChosenGroup());
}

void CHistScheduleDlg::ScheduleAll()
{
    isInUse_ = true;
    if (CHistDefaultSchDlg(this, scheduler_).DoModal() == DialogResult::Ok) FillGroupList();
    isInUse_ = false;
}

// --- The hours of a group

CHistScheduleTimeDlg::CHistScheduleTimeDlg(CWnd* owner, CHistSchGroup& group, bool adds)
    : CDialog(Item::Id, owner), group_(group), adds_(adds)
{
}

bool CHistScheduleTimeDlg::OnInitDialog()
{
    GetDlgItem(Item::Task)->SetWindowText(group_.GetFullName());
    GetDlgItem(Item::Allowed)->SetWindowText(group_.GetAllowedWindow().ToText());
    GetDlgItem(Item::Current)->SetWindowText(group_.GetWindow().ToText());
    GetDlgItem(Item::From)->SetTime(GetMinute(group_.GetWindow().start));
    GetDlgItem(Item::To)->SetTime(GetMinute(group_.GetWindow().GetEnd()));
    return true;
}

void CHistScheduleTimeDlg::OnOK()
{
    const auto from = GetDlgItem(Item::From)->GetTime(), to = GetDlgItem(Item::To)->GetTime();
    const auto clipped = from && to ? ClipHours(group_.GetAllowedWindow(), *from, *to) : std::nullopt;
    if (!clipped || from == to || clipped->second - clipped->first != (*to - *from + kMinutesOfDay) % kMinutesOfDay)
        return ShowMessage(this, text::ScheduleWrongTime), void();
    if (adds_) group_.SetPolicy(true);
    group_.SetWindow(WriteHours(*from, *to), CTime::GetCurrentTime());
    CDialog::OnOK();
}

// --- Many groups at once

CHistDefaultSchDlg::CHistDefaultSchDlg(CWnd* owner, CHistScheduler& scheduler)
    : CDialog(Item::Id, owner), scheduler_(scheduler)
{
    On(Item::Usual, [this] { Check([](const CHistSchGroup& group) { return group.IsDefault(); }); });
    On(Item::All, [this] { Check([](const CHistSchGroup&) { return true; }); });
    On(Item::None, [this] { Check([](const CHistSchGroup&) { return false; }); });
}

template <class Rule>
void CHistDefaultSchDlg::Check(Rule rule)
{
    for (int row = 0; row < list_.GetCount(); ++row)
        list_.SetCheck(row, rule(*scheduler_.GetGroups()[static_cast<std::size_t>(list_.GetItemData(row))]));
}

bool CHistDefaultSchDlg::OnInitDialog()
{
    constexpr int kFrom = 23 * 60, kTo = 6 * 60;
    GetDlgItem(Item::From)->SetTime(kFrom);
    GetDlgItem(Item::To)->SetTime(kTo);
    for (int number = 0; const auto& group : scheduler_.GetGroups()) {
        if (!group->GetExchange().GetName().empty()) list_.AddString(group->GetFullName(), number);
        ++number;
    }
    Check([](const CHistSchGroup& group) { return group.IsScheduled(); });
    return true;
}

// A group that may not run in these hours keeps its own.
void CHistDefaultSchDlg::OnOK()
{
    const auto from = GetDlgItem(Item::From)->GetTime(), to = GetDlgItem(Item::To)->GetTime();
    if (!from || !to || from == to) return ShowMessage(this, text::ScheduleWrongTime), void();
    for (int row = 0; row < list_.GetCount(); ++row) {
        CHistSchGroup& group = *scheduler_.GetGroups()[static_cast<std::size_t>(list_.GetItemData(row))];
        scheduler_.StopJob(group);
        const auto hours = ClipHours(group.GetAllowedWindow(), *from, *to);
        if (list_.GetCheck(row) && hours)
            group.SetWindow(WriteHours(hours->first + kMinutesOfDay, hours->second + kMinutesOfDay),
                            CTime::GetCurrentTime());
        group.SetPolicy(list_.GetCheck(row));
    }
    CDialog::OnOK();
}
