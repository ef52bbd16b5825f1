// The commands in a main window's menus that concern the whole program. Most are those of the frame manager under
// another id, and are there as far as it carries them out.
#pragma once

#include "ui/CmdTarget.h"

class CMainFrame;

class CProgramCommands : public CCmdTarget
{
public:
    explicit CProgramCommands(CMainFrame& frame);

    CommandFace GetCommandFace(CommandId id) override;

protected:
    std::vector<CCmdTarget*> GetSubTargets() override;
    bool DoCommand(CommandId id) override;

private:
    void EditSymbolLists();
    void EditTitleLists();
    void ShowAbout();

    CMainFrame& frame_;
};
