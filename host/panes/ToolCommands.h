// The commands that choose a tool for the chart of a pane. A group stands for the tool of it that was chosen last.
#pragma once

#include "ui/CmdTarget.h"

class CPaneWnd;
class CToolMgr;

class CToolCommands : public CCmdTarget
{
public:
    CToolCommands();

    // Those for a tool that the program lacks are not there.
    CommandFace GetCommandFace(CommandId id) override;

protected:
    virtual CPaneWnd* GetToolPane() const = 0; // asked each time; null: there is none now

private:
    CToolMgr* GetToolMgr() const;
    bool HasToolFor(CommandId id) const;
    bool CanUseTool(int kind) const;
    bool IsActiveTool(int kind) const;
    void SelectTool(int kind);
    int GetToolOfGroup(int group) const;
    bool CanUseGroup(int group) const { return CanUseTool(GetToolOfGroup(group)); }
    bool IsActiveGroup(int group) const { return IsActiveTool(GetToolOfGroup(group)); }
    void SelectToolOfGroup(int group) { SelectTool(GetToolOfGroup(group)); }
    bool HasDrawings() const;
    void DeleteDrawings();
};
