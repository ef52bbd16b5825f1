#include "alerts/touch/AppServices.h"

#include "KYSProxy/KYSProxy.h"
#include "RvProxy/Notify.h"
#include "alerts/touch/ColorService.h"
#include "frame/LinkOpener.h"
#include "frame/MainFrame.h"
#include "kySymbol/StockService.h"
#include "kySymbol/SymbolList.h"
#include "kySymbol/SymbolTable.h"
#include "kyTrade/StockMgr2.h"
#include "kyUtil/DialogGuard.h"
#include "menus/SymbolMenu.h"
#include "program/FrameMgr.h"
#include "program/ProgramWnd.h"
#include "resources/commands/Symbols.h"
#include "resources/texts/Symbols.h"

namespace
{
CMainFrame* GetFrame() { return GetFrameMgr() ? GetFrameMgr()->GetActiveFrame() : nullptr; }
CKYSymbolListMgr& GetLists() { return *StockMgr()->GetStockService().GetSymbolListMgr(); }
} // namespace

CAlertAppServices& CAlertAppServices::Get()
{
    static WndPtr<CAlertAppServices> services;
    return GetProgramWnd(services);
}

CAlertAppServices::CAlertAppServices()
{
    On(WM_KYSNEWS, &CAlertAppServices::OnKysNews);
    On(WM_RVNOTIFY, &CAlertAppServices::OnRvNotify);
}

bool CAlertAppServices::OnCreate() { return StockMgr()->AddNotifyWnd(GetSafeHwnd()); }

void CAlertAppServices::OnDestroy()
{
    listeners_.clear();
    if (StockMgr()) StockMgr()->RemoveNotifyWnd(GetSafeHwnd());
}

CAlertAppServices::LoginState CAlertAppServices::GetLoginState() const
{
    if (!GetFrame()) return LoginState::NoWindow;
    return KYSIsLogin() ? LoginState::LoggedIn : LoginState::LoggedOut;
}

bool CAlertAppServices::AddListener(IAppListener& listener)
{
    if (std::ranges::count(listeners_, &listener) > 0) return false;
    listeners_.push_back(&listener);
    return true;
}

bool CAlertAppServices::RemoveListener(IAppListener& listener) { return std::erase(listeners_, &listener) > 0; }

void CAlertAppServices::OnKysNews(const KYSNotify& notify)
{
    const auto* const service = std::get_if<TradingServiceState>(&notify);
    if (!service) return;
    for (IAppListener* const listener : std::vector(listeners_))
        listener->OnLoginState(service->connected);
}

int CAlertAppServices::OnRvNotify(const RvNotify& notify)
{
    if (notify.code != RvCode::SystemStatus) return 1;
    const RvStatus status = notify.GetStatus();
    if (status != RvStatus::PushConnected && status != RvStatus::PushLost) return 1;
    for (IAppListener* const listener : std::vector(listeners_))
        listener->OnConnectionState(status == RvStatus::PushConnected);
    return 1;
}

CColorService* CAlertAppServices::GetColorService() const
{
    const CMainFrame* const first = GetFrameMgr() ? GetFrameMgr()->GetMainFrame(0) : nullptr;
    return first ? first->FindPart<CColorService>() : nullptr;
}

CMenu CAlertAppServices::CreateSymbolMenu(const CString& symbol) const
{
    CMainFrame* const frame = GetFrame();
    if (!frame || symbol.empty()) return {};
    const CStaticKey key(symbol);
    CMenu menu = frame->GetSymbolMenu().CreateSymbolMenu(key.GetSymbolType(), key.GetSubType(), symbol);
    if (!menu.IsEmpty()) menu.Append(text::AddToList, cmd::AddToList);
    frame->SetMenuSymbol(symbol);
    return menu;
}

bool CAlertAppServices::OpenLink(const CString& text, int kind) const
{
    CMainFrame* const frame = GetFrame();
    if (!frame || kind < 0 || kind > 1) return false;
    frame->GetLinks().OpenTypedLink(kind, text);
    return true;
}

bool CAlertAppServices::CanShowDialog() { return CSingleDBChecker().Check(GetFrame()); }

bool CAlertAppServices::SearchSymbol(CWnd& owner, CString& symbol, CString& name) const
{
    CSingleDBChecker guard;
    SymbolInfo found;
    if (!guard.Check(&owner) || !GetLists().DoSearchUI(&owner, symbol, found)) return false;
    symbol = found.id;
    name = found.name;
    return true;
}

void CAlertAppServices::EditSymbolLists(CWnd& owner) const
{
    CSingleDBChecker guard;
    if (guard.Check(&owner)) GetLists().DoSymbolListUI(&owner);
}

void CAlertAppServices::AddSymbol(CWnd& owner, const CString& symbol) const
{
    CSingleDBChecker guard;
    if (!symbol.empty() && guard.Check(&owner)) GetLists().DoSymbolAddUI(&owner, symbol, {});
}

// The links of the configuration are the main window's to open, and so is what the window does not know.
void CAlertAppServices::TrackMenu(const CMenu& menu, CPoint onScreen, CWnd& window) const
{
    constexpr int kFirstLink = 3501, kLastLink = 4000;
    const WndPtr<CWnd> receiver(&window);
    const std::optional<CommandId> command = menu.ChooseFromPopupMenu(onScreen, window);
    if (!command) return;
    const bool isLink = command->value >= kFirstLink && command->value <= kLastLink;
    if (!isLink && receiver && receiver->ExecuteCommand(*command)) return;
    if (CMainFrame* const frame = GetFrame()) frame->ExecuteCommand(*command);
}
