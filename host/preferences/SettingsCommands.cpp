/*
 * Runs the commands that change the parameters and colors, and applies changes that are reported
 * from elsewhere. An edit by dialog first fetches the newest parameters with TakeOthersEdits, lets
 * the dialog work on a copy, and has Store save that copy before it takes the place of
 * GetSysParam(). Changed colors are then announced by KYSCall. OnKysNews goes the other way and
 * lets ApplySysParam reload the keys and tell the windows. A renamed page is followed in the
 * parameters without a dialog.
 */
#include "preferences/SettingsCommands.h"

#include "KYSProxy/KYSProxy.h"
#include "RvProxy/DataSets.h"
#include "base/UserFolders.h"
#include "frame/MainFrame.h"
#include "frame/StartPages.h"
#include "kyStock/StockKey.h"
#include "kyTitle/Title.h"
#include "kyUtil/DialogGuard.h"
#include "pages/DocumentMessages.h"
#include "pages/PageFiles.h"
#include "panes/PaneMessages.h"
#include "preferences/NameColorsDlg.h"
#include "preferences/SysParamDlg.h"
#include "program/FrameMgr.h"
#include "resources/commands/Frame.h"
#include "resources/menus/Bars.h"
#include "resources/texts/Services.h"
#include "resources/texts/Settings.h"
#include "symbols/StockMgr.h"
#include "ui/MessageBox.h"

namespace
{
// Each row is the id of a group and its name.
std::vector<CString> GetSymbolGroupNames()
{
    std::vector<CString> names;
    const CStockKey::Table groups = CStockKey::GetInfoData(infoset::SymbolGroups);
    // A group without a name keeps its row, or the keys and stored colors of all later groups
    // would shift.
    for (const DataRow& row : groups->rows)
        names.push_back(row.texts.size() > 1 ? row.texts[1] : CString());
    return names;
}

// With the colors that are stored, if there are six for each name. The keys count from 1.
std::vector<NameColors> MakeEntries(const std::vector<CString>& names, const std::vector<unsigned>& stored,
                                    const std::function<unsigned(int scheme)>& getStandard)
{
    std::vector<NameColors> entries;
    for (const CString& name : names) {
        // Before the entry is added, the size is its place; afterwards it is its key. The third
        // name gets the key 3 and the stored colors 12 to 17.
        const std::size_t first = entries.size() * kSchemeCount;
        NameColors& entry = entries.emplace_back(name);
        entry.key = static_cast<int>(entries.size());
        // Stored colors count only as a whole: 4 names need 24, and with any other number all
        // cells get the standard.
        for (int scheme = 0; scheme < kSchemeCount; ++scheme)
            entry.colors[scheme] = {stored.size() == names.size() * kSchemeCount ? stored[first + scheme]
                                                                                 : getStandard(scheme)};
    }
    return entries;
}

// Whether customers have folders of their own stands in the parameters that all of them share.
bool ShareChoiceOfFolders(const CSysParam& own)
{
    if (GetUserFolderName().empty()) return true;
    CSysParam shared;
    if (!shared.LoadFromFolder(GetUserFolder() + "\\Data")) return false;
    // Saves only if the flag differs: exchange returns the old one and leaves the new one in
    // place, so a shared false and an own true lead to Save.
    return std::exchange(shared.savesByAccount, own.savesByAccount) == own.savesByAccount || shared.Save();
}
} // namespace

CSettingsCommands::CSettingsCommands(CMainFrame& frame) : frame_(frame)
{
    using Me = CSettingsCommands;
    On(cmd::SystemParameters, &Me::EditParameters);
    // Without groups EditColors would end before its dialog, as SetEntries refuses an empty list.
    On(cmd::SymbolColors, &Me::EditSymbolColors).When([] { return !GetSymbolGroupNames().empty(); });
    On(cmd::TitleColors, &Me::EditFieldColors);
    On(WM_KYSNEWS, &Me::OnKysNews);
    On(WM_PAGERENAMED, &Me::OnPageRenamed);
}

void CSettingsCommands::ApplySysParam()
{
    frame_.LoadAccelerators(GetSysParam().hasSlashKeys ? keys::Classic : keys::Standard);
    // Reaches the windows below the frame, but not the frame itself.
    SendMessageToDescendants(frame_.GetSafeHwnd(), WM_FONTCHANGED());
    SendMessage(frame_.GetSafeHwnd(), WM_FONTCHANGED()); // for its parts
}

void CSettingsCommands::OnKysNews(const KYSNotify& notify)
{
    const auto* const command = std::get_if<KYSCommand>(&notify);
    if (!command || !frame_.IsLoggedIn()) return;
    switch (command->event) {
    case ProgramEvent::SystemParametersChanged: frame_.GetStartPages().UpdateWorkspaceTabTitles(); [[fallthrough]];
    case ProgramEvent::SettingsChanged: return ApplySysParam();
    default: return;
    }
}

// The pages that open for a symbol, and his start pages.
void CSettingsCommands::OnPageRenamed(const CString& from, const CString& to)
{
    // A copy, so that a failed save leaves the parameters in use as they were.
    CSysParam parameters = GetSysParam();
    bool isChanged = false;
    for (CString* const page : {&parameters.trendPage, &parameters.analysisPage})
        if (FollowRename(*page, from, to)) isChanged = true;
    for (CString& text : parameters.startLinks) {
        TitledLink page = ReadOwnStartPage(text);
        if (!FollowRename(page.link, from, to)) continue;
        text = WriteOwnStartPage({FollowTitle(page.title, from, to), page.link});
        isChanged = true;
    }
    // A rename that concerns none of these pages writes no file.
    if (isChanged) Store(std::move(parameters));
}

void CSettingsCommands::EditParameters()
{
    CSingleDBChecker guard;
    if (!guard.Check(&frame_)) return;
    // Must come before the dialog, which is given GetSysParam() as it stands then.
    TakeOthersEdits();
    CSysparamDlg::Pages pages{.current = frame_.GetStartPages().GetActivePageLinkAndTitle()};
    for (int slot = 0; slot < kWorkspaceCount; ++slot)
        pages.usual.push_back(GetDefaultStartPage(frame_.GetFrameManager().GetMenuConfig(), slot));
    CSysparamDlg dialog(&frame_, GetSysParam(), pages);
    if (dialog.DoModal() != DialogResult::Ok) return;
    // Read now, because Store replaces GetSysParam() and the old flag would be lost.
    const bool savedByAccount = GetSysParam().savesByAccount;
    if (Store(dialog.GetParameters()) && savedByAccount != GetSysParam().savesByAccount) ChooseWhatToShare();
}

// So that he changes what he has now, not what he had when this program began.
void CSettingsCommands::TakeOthersEdits()
{
    if (GetSysParam().TakeOthersEdits()) KYSCall(ProgramEvent::ColorsChanged);
}

// He may have ticked it a moment ago, and have no folders of his own yet.
void CSettingsCommands::ChooseWhatToShare()
{
    // The question comes only if the settings are not kept by account and he has a folder of his
    // own. Otherwise, as after a No, an empty name is passed on.
    const bool sharesOwn =
        !GetSysParam().savesByAccount && !GetUserFolderName().empty() &&
        ShowMessage(&frame_, text::ShareOwnSettings, MB_YESNO | MB_ICONQUESTION) == DialogResult::Yes;
    SetNextToShare(sharesOwn ? GetUserFolderName() : CString());
}

void CSettingsCommands::EditSymbolColors()
{
    CSymbolColorsDlg dialog(&frame_);
    for (int scheme = 0; scheme < kSchemeCount; ++scheme)
        dialog.SetPalette(scheme, LoadSelectSymbolColors(scheme), GetGroupNameColor(scheme));
    // Has to agree with the color given to SetPalette: this one fills entries without stored
    // colors, that one serves RestoreDefaults.
    const auto standard = [](int scheme) { return GetGroupNameColor(scheme).value; };
    EditColors(dialog, GetSymbolGroupNames(), standard, &CSysParam::symbolColors);
}

void CSettingsCommands::EditFieldColors()
{
    const CKYTitleMgr& titles = *GetStockMgr()->GetTitleMgr();
    CFieldColorsDlg dialog(&frame_, titles);
    for (int scheme = 0; scheme < kSchemeCount; ++scheme) {
        std::vector<COLORREF> palette = LoadSelectSymbolColors(scheme);
        palette.insert(palette.end(), {{kColorByPrice}, {kColorByPriceExchanged}});
        dialog.SetPalette(scheme, std::move(palette), {kColorByField});
    }
    std::vector<CString> names;
    // Starts at 1 like the keys of MakeEntries, so a key is the number of its field, by which
    // CFieldColorsDlg looks it up.
    for (int field = 1; field <= kQuoteFieldCount; ++field)
        names.push_back(titles.GetFieldName(field));
    const auto standard = [](int) -> unsigned { return kColorByField; };
    EditColors(dialog, names, standard, &CSysParam::fieldColors);
}

// Another program may store some while the dialog is open: he changes only those that he has chosen here.
void CSettingsCommands::EditColors(CNameColorsDlg& dialog, const std::vector<CString>& names,
                                   const std::function<unsigned(int scheme)>& getStandard,
                                   std::vector<unsigned> CSysParam::*colors)
{
    // Runs before the dialog and again after it: shown is what he saw, stored is what holds when
    // he is done.
    const auto load = [&] {
        TakeOthersEdits();
        return MakeEntries(names, GetSysParam().*colors, getStandard);
    };
    CSingleDBChecker guard;
    const std::vector<NameColors> shown = load();
    if (!guard.Check(&frame_) || !dialog.SetEntries(shown)) return;
    if (dialog.DoModal() != DialogResult::Ok) return;
    const std::vector<NameColors>&chosen = dialog.GetEntries(), stored = load();
    // Copied after load, which may have brought in another program's edits; an earlier copy would
    // undo them.
    CSysParam changed = GetSysParam();
    (changed.*colors).clear();
    for (std::size_t row = 0; row < names.size(); ++row) {
        for (int scheme = 0; scheme < kSchemeCount; ++scheme) {
            // Shown red, chosen red, meanwhile stored blue: blue stays. Chosen green: green is
            // stored, whatever the other program wrote. A value is added for each cell, so the
            // table gets the size that MakeEntries asks for.
            const bool isChosen = chosen[row].colors[scheme] != shown[row].colors[scheme];
            (changed.*colors).push_back((isChosen ? chosen : stored)[row].colors[scheme].value);
        }
    }
    if (Store(std::move(changed))) KYSCall(ProgramEvent::ColorsChanged);
}

// What can't be stored does not hold either, so he is never surprised by the next start.
bool CSettingsCommands::Store(CSysParam parameters)
{
    // The shared parameters go first; if that fails, his own are not written.
    if (!ShareChoiceOfFolders(parameters) || !parameters.Save()) {
        ShowMessage(&frame_, Format(text::NotSaved, CString(text::SettingsFile)), MB_ICONEXCLAMATION);
        return false;
    }
    GetSysParam() = std::move(parameters);
    return true;
}
