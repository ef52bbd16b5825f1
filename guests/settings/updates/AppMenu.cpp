// The maker's other programs, in the menu of the icon beside the desktop's clock.
#include "core/Library.h"
#include "core/Process.h"
#include "edition/Edition.h"
#include "frame/MainFrame.h"
#include "program/FrameMgr.h"
#include "resources/commands/Connection.h"
#include "resources/texts/Program.h"
#include "settings/updates/UpdatePart.h"
#include "ui/Menu.h"
#include "ui/MessageBox.h"

namespace
{
// Fills the companions popup with the installed programs other than this one, and starts the one
// that is chosen. Drawing a command, filling the menu and running an entry each call ListOthers,
// which reads CUpdatePart's list anew, so no copy is kept here. An entry's command is the start of
// the RunCompanion range plus its place, counted from 1. The same place leads back to the same
// program because ListOthers keeps the order of the list.
class CAppMenu : public CProgramPart
{
public:
    explicit CAppMenu(CFrameMgr& manager) : manager_(manager)
    {
        On(cmd::RunCompanion, &CAppMenu::RunAppById);
        On(WM_INITCOMMANDSPOPUP, &CAppMenu::FillMenu);
    }

    CommandFace GetCommandFace(CommandId id) override
    {
        const bool isTheirs = id.value >= cmd::RunCompanion.first && id.value <= cmd::RunCompanion.last;
        // The condition is the whole "isTheirs && empty" pair, so other commands never cause the
        // list to be built.
        return isTheirs && ListOthers().empty() ? CommandFace() : CProgramPart::GetCommandFace(id);
    }

private:
    std::vector<CInstalledApp> ListOthers() const
    {
        std::vector<CInstalledApp> others;
        if (const CUpdatePart* const updates = manager_.FindPart<CUpdatePart>())
            others = updates->GetAppList().GetAll();
        std::erase_if(others, [](const CInstalledApp& app) { return app.key == kEdition.id; });
        constexpr std::size_t kMost = 9; // the first command opens the menu
        if (others.size() > kMost) others.resize(kMost);
        return others;
    }

    void FillMenu(CMenu& menu, CommandId opener)
    {
        if (opener.value != cmd::Companions.value) return;
        for (int place = 1; const CInstalledApp& app : ListOthers())
            menu.Append(EscapeMenuText(app.name), {cmd::RunCompanion.first + place++});
    }

    void RunAppById(int place)
    {
        const std::vector<CInstalledApp> others = ListOthers();
        // Place 0 is the opener itself. With two programs 1 and 2 pass, while 0 and 3 end here,
        // which also covers a list that has become shorter since the menu was filled.
        if (place < 1 || place > std::ssize(others)) return;
        const CInstalledApp& app = others[place - 1];
        const bool isWhole = app.executable.starts_with('/');
        if (!StartProgram(isWhole ? app.executable : GetProgramFolder() + "/" + app.executable, {}))
            ShowMessage(
                manager_.GetActiveFrame(), Format(text::ProgramFailed, app.name), MB_ICONEXCLAMATION | MB_TOPMOST);
    }

    CFrameMgr& manager_;
};
const ProgramPart<CAppMenu> record;
} // namespace
