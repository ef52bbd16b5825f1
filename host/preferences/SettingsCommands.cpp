#include "preferences/SettingsCommands.h"

#include "KYSProxy/KYSProxy.h"
#include "RvProxy/DataSets.h"
#include "base/UserFolders.h"
#include "frame/MainFrame.h"
#include "frame/StartPages.h"
#include "kyStock/StockKey.h"
#include "kyUtil/DialogGuard.h"
#include "pages/ChildViewWnd.h"
#include "pages/Doc.h"
#include "panes/PaneMessages.h"
#include "preferences/SysParamDlg.h"
#include "program/FrameMgr.h"
#include "resources/commands/Frame.h"
#include "resources/commands/Pages.h"
#include "resources/menus/Bars.h"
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
    for (const DataRow& row : groups->rows)
        names.push_back(row.texts.size() > 1 ? row.texts[1] : CString());
    return names;
}

// Whether customers have folders of their own stands in the parameters that all of them share.
bool ShareChoiceOfFolders(const CSysParam& own)
{
    if (GetUserFolderName().empty()) return true;
    CSysParam shared;
    if (!shared.LoadFromFolder(GetUserFolder() + "\\Data")) return false;
    return std::exchange(shared.savesByAccount, own.savesByAccount) == own.savesByAccount || shared.Save();
}

bool HaveSameFonts(const CSysParam& first, const CSysParam& second)
{
    return first.textFont == second.textFont && first.digitFont == second.digitFont &&
           first.fontSize == second.fontSize;
}
} // namespace

CSettingsCommands::CSettingsCommands(CMainFrame& frame) : frame_(frame)
{
    using Me = CSettingsCommands;
    On(cmd::SystemParameters, &Me::EditParameters);
    On(cmd::SymbolColors, &Me::EditSymbolColors).When([] { return !GetSymbolGroupNames().empty(); });
    On(cmd::TitleColors, &Me::EditFieldColors);
    On(WM_KYSNEWS, &Me::OnKysNews);
}

void CSettingsCommands::ApplySysParam()
{
    frame_.LoadAccelerators(GetSysParam().hasSlashKeys ? keys::Classic : keys::Standard);
    SendMessageToDescendants(frame_.GetSafeHwnd(), WM_FONTCHANGED());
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

void CSettingsCommands::EditParameters()
{
    CSingleDBChecker guard;
    if (!guard.Check(&frame_)) return;
    CSysparamDlg::Pages pages{.current = frame_.GetStartPages().GetActivePageLinkAndTitle()};
    for (int slot = 0; slot < kWorkspaceCount; ++slot)
        pages.usual.push_back(GetDefaultStartPage(frame_.GetFrameManager().GetMenuConfig(), slot));
    CSysparamDlg dialog(&frame_, GetSysParam(), pages);
    if (dialog.DoModal() != DialogResult::Ok) return;
    const bool keepsFonts = HaveSameFonts(dialog.GetParameters(), GetSysParam());
    if (Store(dialog.GetParameters()) && !keepsFonts) ApplyFontsEverywhere();
}

void CSettingsCommands::ApplyFontsEverywhere()
{
    const CFrameMgr& manager = frame_.GetFrameManager();
    for (int window = 0; window < manager.GetMainFrameCount(); ++window) {
        for (int slot = 0; slot < kWorkspaceCount; ++slot) {
            const CkyDoc* const document = manager.GetMainFrame(window)->GetWorkspaces().GetDocument(slot);
            CChildViewWnd* const content = document ? document->GetContentWindow() : nullptr;
            if (content) content->ExecuteCommand(cmd::ApplyDefaultFonts);
        }
    }
}

void CSettingsCommands::EditSymbolColors()
{
    CColorRulesDlg::Subject groups{.title = text::SymbolColorsTitle, .names = GetSymbolGroupNames()};
    for (int scheme = 0; scheme < kSchemeCount; ++scheme)
        groups.defaults.push_back(GetGroupNameColor(scheme).value);
    EditColors(std::move(groups), &CSysParam::symbolColors);
}

void CSettingsCommands::EditFieldColors()
{
    CColorRulesDlg::Subject fields{
        .title = text::FieldColorsTitle,
        .defaults = std::vector<unsigned>(kSchemeCount, kColorByField),
        .rules = {{text::ColorByPrice, kColorByPrice}, {text::ColorByPriceExchanged, kColorByPriceExchanged}},
    };
    for (int field = 1; field <= kQuoteFieldCount; ++field)
        fields.names.push_back(GetStockMgr()->GetTitleMgr()->GetFieldName(field));
    EditColors(std::move(fields), &CSysParam::fieldColors);
}

void CSettingsCommands::EditColors(CColorRulesDlg::Subject subject, std::vector<unsigned> CSysParam::*colors)
{
    CSingleDBChecker guard;
    if (!guard.Check(&frame_)) return;
    CColorRulesDlg dialog(&frame_, std::move(subject), GetSysParam().*colors, frame_.GetColorSet().GetKind());
    if (dialog.DoModal() != DialogResult::Ok) return;
    CSysParam changed = GetSysParam();
    changed.*colors = dialog.GetValues();
    if (Store(std::move(changed))) KYSCall(ProgramEvent::ColorsChanged);
}

// What can't be stored does not hold either, so he is never surprised by the next start.
bool CSettingsCommands::Store(CSysParam parameters)
{
    if (!ShareChoiceOfFolders(parameters) || !parameters.Save()) {
        ShowMessage(&frame_, text::SettingsNotSaved, MB_ICONEXCLAMATION);
        return false;
    }
    GetSysParam() = std::move(parameters);
    return true;
}
