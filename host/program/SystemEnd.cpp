// The end that the system orders: it waits for no answer, so nobody can be asked what becomes of his pages.
#include "frame/MainFrame.h"
#include "frame/StartPages.h"
#include "frame/Workspaces.h"
#include "program/FrameMgr.h"

namespace
{
class CSystemEnd : public CProgramPart
{
public:
    explicit CSystemEnd(CFrameMgr& manager) : manager_(manager) { On(WM_ENDSESSION, &CSystemEnd::EndProgram); }

private:
    void EndProgram()
    {
        if (manager_.IsClosingAll()) return;
        for (int index = 0; CMainFrame* const frame = manager_.GetMainFrame(index); ++index) {
            frame->GetWorkspaces().KeepAllPages();
            frame->GetStartPages().SaveLastPages(); // the display may go before the window has closed
        }
        manager_.CloseAllMainFrames();
    }

    CFrameMgr& manager_;
};
const ProgramPart<CSystemEnd> record;
} // namespace
