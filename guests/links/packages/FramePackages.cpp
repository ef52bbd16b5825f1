/*
 * Carries out the commands of a main window that export and import pages, watch lists and
 * settings: each asks for a file, has the package written or read, and tells the outcome. An
 * outcome without a value means that the whole thing failed, an empty list that all got through,
 * and a filled one names what did not. Importing settings concerns all main windows, so they store
 * their state and hide their tool bars before, and reload and show them afterwards. A copy of the
 * package lies in the data folder meanwhile, by which a later session finds an import that was cut
 * short and finishes it.
 */
#include "links/packages/FramePackages.h"

#include "KYSProxy/KYSProxy.h"
#include "base/SysParam.h"
#include "base/UserFolders.h"
#include "core/File.h"
#include "frame/GuestMessages.h"
#include "frame/MainFrame.h"
#include "frame/Workspaces.h"
#include "kyCommon/FileDialog.h"
#include "kyUtil/DialogGuard.h"
#include "links/bookmarks/FrameBookmarks.h"
#include "links/packages/ExportDialogs.h"
#include "links/packages/Package.h"
#include "links/packages/SettingsPackage.h"
#include "links/packages/SymbolListFiles.h"
#include "pages/Doc.h"
#include "program/FrameMgr.h"
#include "program/MiniMode.h"
#include "resources/commands/Pages.h"
#include "resources/texts/Pages.h"
#include "resources/texts/Services.h"
#include "services/KywMgr.h"
#include "symbols/StockMgr.h"
#include "ui/MessageBox.h"

namespace
{
const FramePart<CFramePackages> record;

CString ListNames(const FailedEntries& failed)
{
    constexpr std::ptrdiff_t kShown = 12;
    // Keeps the message box at a readable height. Of 15 failed entries 12 are named, and a last
    // line is built with 15, the count of all.
    std::vector<CString> names(failed.begin(), failed.begin() + std::min(kShown, std::ssize(failed)));
    if (std::ssize(failed) > kShown) names.push_back(Format(text::AndMore, std::ssize(failed)));
    return Join(names, "\n");
}

template <class Act>
void ForEachFrame(const CFrameMgr& manager, Act act)
{
    for (int index = 0; index < manager.GetMainFrameCount(); ++index)
        act(*manager.GetMainFrame(index));
}

// Packages are made of files, and a page that is still open may have changed since it was stored.
void StoreOpenPages(const CFrameMgr& manager)
{
    ForEachFrame(manager, [](CMainFrame& frame) { frame.GetWorkspaces().AutoSaveAll(); });
}

// Pages may have other lists, columns and fonts now. One that was never saved stays as it is.
void ReloadPages(CMainFrame& frame)
{
    using enum CPageDocTemplate::Recent;
    for (int slot = 0; slot < kWorkspaceCount; ++slot) {
        // A slot may be empty, or hold a document without a page model; neither has a page to open
        // again. The others are opened from their own link into the slot they are in.
        const CkyDoc* const document = frame.GetWorkspaces().GetDocument(slot);
        if (document && document->GetPageModel() && !document->IsNewPage())
            frame.GetWorkspaces().GetTemplate().OpenInChildQuietly(document->GetLink().GetUrl(), slot, Skip);
    }
}

// What the windows show is stored, and not written over the new settings later.
void PutSettingsAway(const CFrameMgr& manager)
{
    StoreOpenPages(manager);
    ForEachFrame(manager, [](CMainFrame& frame) {
        // SendMessage returns only when the window has dealt with the message, so all settings are
        // stored before the caller goes on. A posted message could arrive after the import and
        // overwrite what it brought.
        SendMessage(frame.GetSafeHwnd(), WM_STORESETTINGS());
        frame.GetToolBars().Show(false);
    });
}

// The counterpart of PutSettingsAway, needed after a failed import too, as the tool bars would
// otherwise stay hidden. Without new settings, showing them is all it does.
void ShowSettings(const CFrameMgr& manager, bool areNew)
{
    // Done once and before the loop, because the windows and pages that reload there use this
    // shared data.
    if (areNew) RefreshSystemData();
    ForEachFrame(manager, [areNew](CMainFrame& frame) {
        if (areNew) SendMessage(frame.GetSafeHwnd(), WM_RELOADSETTINGS());
        frame.GetToolBars().Show(true);
        if (areNew) ReloadPages(frame);
    });
    if (areNew) CFrameBookmarks::ReloadEverywhere(manager, CFrameBookmarks::Change::Contents);
}
} // namespace

CFramePackages::CFramePackages(CMainFrame& frame) : frame_(frame)
{
    using Me = CFramePackages;
    On(cmd::ExportPages, &Me::ExportPages);
    On(cmd::ImportPages, &Me::ImportPages);
    On(cmd::ExportSymbolLists, &Me::ExportSymbolLists);
    On(cmd::ImportSymbolLists, &Me::ImportSymbolLists);
    On(cmd::ExportSettings, &Me::ExportSettings);
    On(cmd::ImportSettings, &Me::ImportSettings);
}

CString CFramePackages::AskForFile(TextId title, const CString& filter) const
{
    CFileDialog dialog({.title = title, .filter = filter}, &frame_);
    return dialog.DoModal() == DialogResult::Ok ? dialog.GetPathName() : CString();
}

// The path is mentioned only if there is no package at all. If some entries are missing from it,
// TellOutcome lists them instead.
void CFramePackages::TellExport(const CString& path, const std::optional<FailedEntries>& outcome) const
{
    TellOutcome(text::ExportDone, CString(text::ExportFailed) + "\n\n" + Format(text::NotSaved, path), outcome);
}

// Chooses among three messages: the plain one for an empty list, the same text with the names for
// a filled list, and the text for failure when there is no list.
void CFramePackages::TellOutcome(TextId done, const CString& failed, const std::optional<FailedEntries>& outcome) const
{
    if (outcome && outcome->empty()) {
        ShowMessage(&frame_, done, MB_ICONINFORMATION);
        return;
    }
    ShowMessage(
        &frame_, outcome ? Format(text::SomeFailed, CString(done), ListNames(*outcome)) : failed, MB_ICONEXCLAMATION);
}

// --- Pages

void CFramePackages::ExportPages()
{
    CExportPageDlg dialog(&frame_);
    if (!dialog.RunAlone()) return;
    // After the dialog, so that cancelling stores nothing, and before the writing, which reads the
    // pages from their files.
    StoreOpenPages(frame_.GetFrameManager());
    TellExport(dialog.GetPath(), WritePagePackage(dialog.GetPath(), dialog.GetFiles()));
}

void CFramePackages::ImportPages()
{
    // A local of the whole method, so it lasts until the import is over and its outcome has been
    // told. The other commands with this guard rely on the same.
    CSingleDBChecker guard;
    if (!guard.Check(&frame_)) return;
    const CString path = AskForFile(text::ImportPages, CString(text::PageFiles) + "|*.kyo|");
    if (!path.empty()) TellOutcome(text::ImportDone, text::BadPackage, ReadPagePackage(path, GetUserPageFolder()));
}

// --- Watch lists

void CFramePackages::ExportSymbolLists()
{
    CExportSymbolListDlg dialog(&frame_);
    if (!dialog.RunAlone()) return;
    const bool isWritten = WriteSymbolListPackage(dialog.GetPath(), dialog.GetLists());
    // The writer knows only success or failure. Success becomes an empty list, which TellOutcome
    // takes as all done, and failure becomes no list.
    TellExport(dialog.GetPath(), isWritten ? std::optional(FailedEntries()) : std::nullopt);
}

void CFramePackages::ImportSymbolLists()
{
    CSingleDBChecker guard;
    if (!guard.Check(&frame_)) return;
    const CString path = AskForFile(text::ImportLists, CString(text::ListFiles) + "|*.ksl;*.dsl;*.csv;*.txt|");
    if (path.empty()) return;
    const auto [outcome, symbols, lost] = ImportSymbolListFile(path);
    const auto getText = [&]() -> CString {
        switch (outcome) {
        case ListImport::Done:
            // The counts are given only if symbols were taken. An import that ends well with a
            // count of 0 gets the plain message.
            return symbols > 0 ? Format(text::ListFileTaken, symbols, lost) : CString(text::ImportDone);
        case ListImport::BadLetters: return text::BadListLetters;
        case ListImport::NoSymbols: return text::NoSymbols;
        case ListImport::Failed: break;
        }
        return text::ImportFailed;
    };
    ShowMessage(&frame_, getText(), outcome == ListImport::Done ? MB_ICONINFORMATION : MB_ICONEXCLAMATION);
}

// --- Settings

void CFramePackages::ExportSettings()
{
    CSingleDBChecker guard;
    if (!guard.Check(&frame_)) return;
    const CString name = GetUserFolderName().empty() ? GetUserFolder() : GetUserFolderName();
    CFileDialog dialog({.purpose = CFileDialog::Purpose::Save,
                        .title = text::ExportSettings,
                        .filter = CString(text::SettingFiles) + "|*.ksf|",
                        .name = name + ".ksf"},
                       &frame_);
    if (dialog.DoModal() != DialogResult::Ok) return;
    StoreOpenPages(frame_.GetFrameManager());
    // Like PutSettingsAway, but the bars stay visible: nothing is reloaded after an export, so
    // nothing would show them again. It has to come before the writing, which collects what is
    // stored.
    ForEachFrame(frame_.GetFrameManager(), [](CMainFrame& frame) {
        frame.GetToolBars().SaveState();
        SendMessage(frame.GetSafeHwnd(), WM_STORESETTINGS());
    });
    const bool isWritten = WriteSettingsPackage(dialog.GetPathName());
    TellExport(dialog.GetPathName(), isWritten ? std::optional(FailedEntries()) : std::nullopt);
}

void CFramePackages::ImportSettings()
{
    CSingleDBChecker guard;
    if (!guard.Check(&frame_)) return;
    const CString path = AskForFile(text::ImportSettings, CString(text::SettingFiles) + "|*.ksf|");
    if (path.empty()) return;
    // An earlier one may be what he imports.
    const std::optional<CString> backup = MakeUniquePath(GetFolderOf(GetUserDataFolder()) + "\\Backup.ksf");
    // If Backup.ksf exists, Backup(1).ksf is tried, and so on up to 100. Without a free name the
    // import ends here, before anything has changed.
    if (!backup) {
        ShowMessage(&frame_, text::BackupFailed, MB_ICONEXCLAMATION);
        return;
    }
    const CString question = Format(text::ConfirmSettings, MakePath(*backup));
    // The second button, No, is the default, so that a hasty Enter does not replace the settings.
    if (ShowMessage(&frame_, question, MB_YESNO | MB_ICONQUESTION | MB_DEFBUTTON2) != DialogResult::Yes) return;

    // From here on the tool bars are hidden, so each way out has to pass ShowSettings.
    PutSettingsAway(frame_.GetFrameManager());
    // The order matters. The backup comes first and is told which package is about to come, so
    // that it can also note what that will add. The copy follows only if the backup was written,
    // and the package is read only if both worked.
    const bool isSafe = WriteSettingsPackage(*backup, path) && CopyFile(path, GetRunningImport());
    const std::optional<FailedEntries> outcome = isSafe ? ReadSettingsPackage(path) : std::nullopt;
    // Also after a failure: if the copy stayed, the next session would take it for an import that
    // was cut short and run it again.
    DeleteFile(GetRunningImport());
    // An outcome with failed entries counts as new settings too, since the other entries have been
    // taken.
    ShowSettings(frame_.GetFrameManager(), outcome.has_value());
    TellOutcome(text::ImportDone, isSafe ? text::BadPackage : text::BackupFailed, outcome);
}

// Looks for the copy that ImportSettings makes before it reads a package and deletes afterwards.
// If it is still there, that import did not come to its end.
void CFramePackages::BeginSession()
{
    if (FileExists(GetRunningImport())) finishing_.StartOnce(0); // once all main windows have begun theirs
}

// The program has ended in the middle of it. It is tried only once more, as it may have been the reason.
void CFramePackages::FinishImport()
{
    constexpr int kNextTry = 1'000;
    if (!frame_.IsLoggedIn()) return;
    // A main window is usually disabled while a modal dialog is open over it. Settings should not
    // change beneath that, so the timer is started again until the window is enabled.
    if (!frame_.IsWindowEnabled()) return finishing_.StartOnce(kNextTry);
    // Must come before the reading. Each main window may get here, and the one that receives a
    // name is the one that does the import.
    const CString package = KeepAside(GetRunningImport());
    if (package.empty()) return; // another window was first
    // No backup is made here, because ImportSettings makes the copy only after its backup has been
    // written.
    PutSettingsAway(frame_.GetFrameManager());
    const std::optional<FailedEntries> outcome = ReadSettingsPackage(package);
    DeleteFile(package);
    ShowSettings(frame_.GetFrameManager(), outcome.has_value());
    TellOutcome(text::ImportDone, text::BadPackage, outcome);
}

void RefreshSystemData()
{
    using enum ProgramEvent;
    // Windows are told later than pages open.
    GetSysParam().Reload();
    // The parameters and the symbol libraries are loaded before the first event goes out, so that
    // whoever hears of a change and asks for the data gets the new one.
    GetStockMgr()->SetupLibraries();
    KYSCall(SystemParametersChanged);
    KYSCall(SymbolListCountChanged, "ListCntChange");
    for (const ProgramEvent event : {TitlesChanged, PageNumbersChanged, PaneDefaultsChanged})
        KYSCall(event);
    GetServices()->GetMgrAlert().Connect();
    GetFrameMgr()->FindPart<CMiniMode>()->ReloadMiniHotKeys();
    // These follow once alerts and hot keys are set up. Repaint stands last, so that the windows
    // draw with the new colors, settings and layout.
    for (const ProgramEvent event :
         {ColorsChanged, SettingsChanged, ServerSortChanged, LayoutChanged, QuotesChanged, Repaint})
        KYSCall(event);
}
