// The commands in a main window's menus that concern the whole program. Most are those of the frame manager under
// another id, and are there as far as it carries them out.
#pragma once

#include "ui/CmdTarget.h"

#include <memory>

class CEmbeddedNews;
class CMainFrame;
class CMenu;

class CProgramCommands : public CCmdTarget
{
public:
    explicit CProgramCommands(CMainFrame& frame);
    ~CProgramCommands() override;

    CommandFace GetCommandFace(CommandId id) override;

protected:
    std::vector<CCmdTarget*> GetSubTargets() override;
    bool DoCommand(CommandId id) override;

private:
    void EditSymbolLists();
    void EditTitleLists();
    void ShowAbout();
    void OnInitPopup(CMenu& menu, CommandId opener);

    CMainFrame& frame_;
    const std::unique_ptr<CEmbeddedNews> news_;
};
