#include "pages/ChildViewWnd.h"

#include "base/SysParam.h"
#include "frame/AutoPlay.h"
#include "frame/MainFrame.h"
#include "pages/ChildFrame.h"
#include "pages/Doc.h"
#include "pages/Editing.h"
#include "pages/View.h"
#include "printing/PrintInfo.h"
#include "resources/commands/Frame.h"
#include "resources/commands/Pages.h"
#include "resources/commands/Symbols.h"
#include "resources/commands/Trading.h"

namespace
{
constexpr int FunctionKey(int number) { return VK_F1 + number - 1; }

struct KeyCommand {
    int key;
    CommandId command;
};
constexpr KeyCommand kKeyCommands[] = {
    {VK_INSERT, cmd::AddToList},
    {VK_ADD, cmd::NextSymbol},
    {VK_SUBTRACT, cmd::PreviousSymbol},
    {FunctionKey(2), cmd::GoBack},
    {FunctionKey(5), cmd::Refresh},
    {FunctionKey(6), cmd::EnterOrderByKeys},
    {FunctionKey(7), cmd::ShowInMyTrendPage},
    {FunctionKey(8), cmd::ShowInMyAnalysisPage},
    {FunctionKey(9), cmd::TakeTypedSymbol},
    {FunctionKey(10), cmd::EnlargePane},
    {FunctionKey(12), cmd::GoHome},
};
} // namespace

CkyView* CChildViewWnd::GetParentView() const { return dynamic_cast<CkyView*>(GetParent()); }

CkyDoc* CChildViewWnd::GetDocument() const
{
    const CkyView* const view = GetParentView();
    return view ? &view->GetDocument() : nullptr;
}

bool CChildViewWnd::IsInActiveChild() const
{
    const CChildFrame* const child = CChildFrame::Of(*this);
    return child && child->IsActive();
}

void CChildViewWnd::TellAutoPlay(const Msg& msg)
{
    if (CMainFrame* const frame = GetOwnerFrame(*this)) frame->GetAutoPlay().OnInput(msg);
}

void CChildViewWnd::PrintDraw(CDC& dc, const CPrintInfo& info)
{
    FitToSheet(dc, info, GetClientRect().Size());
    DrawTo(dc);
}

bool CChildViewWnd::PreTranslateMessage(const Msg& msg)
{
    TellAutoPlay(msg);
    if (IsTyping(msg)) return false;
    if (const auto* const pressed = msg.Get(WM_KEYDOWN)) {
        const Key& key = std::get<Key>(*pressed); // with Ctrl it leads to the docked bars, for one
        return GetSysParam().hasSlashKeys && !key.held.control && !key.held.alt && OnFunctionKey(key);
    }
    const auto* const typed = msg.Get(WM_CHAR);
    return typed && StartSymbolInput(std::get<CString>(*typed));
}

// Posted, because the command may end this window. The main window offers it to this one first.
bool CChildViewWnd::HandleFunctionKey(const Key& key)
{
    const auto found = std::ranges::find(kKeyCommands, key.code, &KeyCommand::key);
    if (found == std::end(kKeyCommands)) return false;
    CFrameWnd* const frame = CFrameWnd::Of(*this);
    if (!frame || !frame->GetCommandFace(found->command).isHandled) return false;
    PostMessage(frame->GetSafeHwnd(), WM_COMMAND(found->command));
    return true;
}

bool CChildViewWnd::StartSymbolInput(const CString& typed)
{
    CMainFrame* const frame = GetOwnerFrame(*this);
    return frame && AcceptsSymbolInput() && BeginSymbol(*frame, typed);
}
