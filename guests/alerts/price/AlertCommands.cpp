// The item "alerts" in the menus of symbols.
#include "alerts/price/KyAlertMgr.h"
#include "frame/FramePart.h"
#include "frame/MainFrame.h"
#include "resources/commands/Symbols.h"

namespace
{
class CAlertCommands : public CFramePart
{
public:
    explicit CAlertCommands(CMainFrame& frame) : frame_(frame)
    {
        // GetSymbol cuts at the first "|": "A|B" gives "A". The bar it appends itself lets a lone
        // "A" be found whole. An empty result disables the command.
        On(cmd::SymbolAlert, &CAlertCommands::SetUpMenuSymbol).When([this] { return !GetSymbol().empty(); });
    }

private:
    // A list may follow it.
    CString GetSymbol() const { return Left(frame_.GetMenuSymbol(), Find(frame_.GetMenuSymbol() + "|", "|")); }
    void SetUpMenuSymbol()
    {
        // No price is given, so the dialog proposes the quoted one.
        if (CKyAlertMgr* const alerts = GetKyAlertMgr()) alerts->SetupAlert(GetSymbol(), {}, &frame_);
    }

    CMainFrame& frame_;
};
const FramePart<CAlertCommands> part;
} // namespace
