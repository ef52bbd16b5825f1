// How a quote table looks: its switches, its settings as a whole, and turning its pages by itself.
#include "quote/QuotePaneWnd.h"

#include "kyDDE/QuoteLink.h"
#include "kyUtil/DialogGuard.h"
#include "panes/Turning.h"
#include "quote/QuoteColumns.h"
#include "quote/QuoteCompanion.h"
#include "resources/commands/Panes.h"

namespace
{
// Binds the commands of a quote table to its settings and brings the table in line after each
// change. A toggle flips one flag and then goes through OnSettingsChanged, which reloads the table
// and marks the page's content as changed; a new column count and a whole set of settings from
// elsewhere end on that same path. Two independent timers turn the symbols and the columns, and
// StartCycleTimers sets both from the settings and the column title. A turn by the timer moves the
// paging state first and then shows the rows.
constexpr int kSecond = 1000;

bool HaveSameFonts(const CModeData& first, const CModeData& second)
{
    return first.fontSize == second.fontSize && first.textFont == second.textFont &&
           first.digitFont == second.digitFont && first.useDefaultFaces == second.useDefaultFaces;
}
} // namespace

// The member pointer serves both the action and the check mark, and the settings are read at each
// call, so the mark follows the flag whoever changed it. The face is returned so that the caller
// can add a condition with When.
command::Face CQuotePaneWnd::OnToggle(CommandId id, bool CQuoteModeData::*flag)
{
    const auto toggle = [this, flag] {
        GetSettings().*flag = !(GetSettings().*flag);
        OnSettingsChanged();
    };
    return On(id, toggle).Checked([this, flag] { return GetSettings().*flag; });
}

void CQuotePaneWnd::HandleCommands()
{
    using Me = CQuotePaneWnd;
    using Data = CQuoteModeData;
    const auto mayHaveTitle = [this] { return GetSettings().GetListID()->GetType() != kListSymbols; };
    const auto hasSections = [this] { return rows_.GetSectionCount() > 0; };
    const auto sortsSections = [this] { return GetSettings().partialSort; };
    const auto sortsAll = [this] { return !GetSettings().partialSort; };

    OnToggle(cmd::ShowPaneTitle, &Data::showTitle).When(mayHaveTitle);
    OnToggle(cmd::ShowSectionTitles, &Data::showSubTitle).When(hasSections);
    OnToggle(cmd::ShowColumnTitles, &Data::showHeader);
    OnToggle(cmd::ShowRiseMarks, &Data::showUpDownSymbol);
    OnToggle(cmd::ShowShuttleMarks, &Data::showSuttle);
    OnToggle(cmd::SwitchSorting, &Data::partialSort);
    OnToggle(cmd::RotateSymbols, &Data::cycleMode);
    On(cmd::SortAll, [this] { SetSortScope(false); }).When(hasSections).Checked(sortsAll);
    On(cmd::SortSections, [this] { SetSortScope(true); }).When(hasSections).Checked(sortsSections);
    On(cmd::SetColumnCount, &Me::OnArrangeColumns).Checked(&Me::IsArrangedIn);
    On(cmd::ExportAllSymbols, [this] { ExportSymbols(rows_.GetSymbols()); }).When(&Me::HasSymbols);
    On(cmd::ExportCursorSymbol, [this] { ExportSymbols({GetSymbolId()}); }).When(&Me::HasSymbols);
}

void CQuotePaneWnd::OnSettingsChanged()
{
    Reload();
    SetPageModified(PageChange::Content);
}

void CQuotePaneWnd::OnArrangeColumns(int place)
{
    // The place counts from 0, so place 2 gives three columns. Choosing the present arrangement
    // again must not reset the scroll position and first column below.
    if (IsArrangedIn(place)) return;
    CQuoteModeData& settings = GetSettings();
    settings.SetColumn(place + 1);
    // The cursor's row becomes the start of the screen, so that it is not lost among the new
    // grids; a negative cursor counts as row 0.
    settings.screenStart = std::max(paging_.GetCursor(), 0);
    settings.firstCol = GetFixedColumnCount(title_);
    settings.gridAlign = GridAlign::Left;
    OnSettingsChanged();
}

void CQuotePaneWnd::SetSortScope(bool isPartial)
{
    // The command inverts the flag, so it may run only when the flag differs: asking for sorted
    // sections twice would otherwise switch them off again.
    if (GetSettings().partialSort != isPartial) ExecuteCommand(cmd::SwitchSorting);
}

void CQuotePaneWnd::ApplyModeSetting(const CModeData& changed)
{
    const auto* const wanted = dynamic_cast<const CQuoteModeData*>(&changed);
    if (!wanted || !IsReady()) return CPaneWnd::ApplyModeSetting(changed);
    CQuoteModeData& settings = GetSettings();
    // The copy must be taken before CopyFrom overwrites the settings: what the table keeps is
    // restored from it, and the comparisons below find out by it what has changed.
    const CQuoteModeData before = settings;
    settings.CopyFrom(*wanted);
    settings.KeepKind(before);
    // A table with a companion keeps its own list, so the two list comparisons below find no
    // difference and nothing is forgotten or announced.
    if (companion_) settings.SetListID(*before.GetListID());
    settings.autoWidthPending = before.autoWidthPending;

    // Sort field, widths and first column belong to the columns of the old title and mean nothing
    // under another one.
    if (settings.titleListID != before.titleListID) {
        ClearSort();
        settings.ResetColumnWidths(0);
        settings.firstCol = -1;
        settings.gridAlign = GridAlign::Left;
    }
    // Before the reload, because it resets the start of the screen and the symbol. The
    // announcement waits until the end, since those who are told may close this table.
    if (*settings.GetListID() != *before.GetListID()) ForgetPlaceInList();
    OnSettingsChanged();
    if (!HaveSameFonts(settings, before)) FitColumns(Fit::Anew);
    RefreshFrameTitles();
    if (*settings.GetListID() != *before.GetListID()) AnnounceList();
}

void CQuotePaneWnd::ExportSymbols(const std::vector<CString>& symbols)
{
    CSingleDBChecker onlyDialog;
    if (onlyDialog.Check(this)) ddeQuoteSeltitle(this, Join(symbols, ","), WithoutMessageColumn(title_).GetFieldList());
}

// --- Turning the pages

void CQuotePaneWnd::StartCycleTimers()
{
    if (GetSettings().cycleMode) symbolCycle_.Start(GetSettings().GetCycleTime() * kSecond);
    else symbolCycle_.Stop();
    // With a single kind of title there is nothing to turn to. A cycle time of 0 is raised to 1,
    // which starts the timer with 1000.
    if (GetTitleKindCount(title_) > 1) columnCycle_.Start(std::max(title_.GetCycleTime(), 1) * kSecond);
    else columnCycle_.Stop();
}

// Nothing that the customer did, so the page is not changed by it.
void CQuotePaneWnd::CycleSymbols()
{
    if (!IsShown() || !MayChangeByItself(*this) || !paging_.RowsOverflow()) return;
    paging_.TurnPage();
    // Not ShowView, which would mark the page as modified once the first row has moved.
    ShowRows();
    for (CQuoteGridWnd* const grid : grids_)
        grid->OnTurned();
}
