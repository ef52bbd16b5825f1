#include "services/MgrAlert.h"

#include "base/SysParam.h"
#include "base/UserFolders.h"
#include "kyStock/StockAttr.h"
#include "services/Front.h"

namespace
{
int GetTradeType(const CStockAttr& symbol)
{
    enum { Regular = 0, Future = 5, Option = 6, Emerging = 9, FutureCombination = 10, Overseas = 199 };
    constexpr int kCombined = 1;
    switch (symbol.GetSymbolType()) {
    case kTypeFuture: return symbol.GetSubType() == kCombined ? FutureCombination : Future;
    case kTypeOption: return Option;
    case kTypeEmergingStock: return Emerging;
    case kTypeOtherStock: return Overseas;
    default: return Regular;
    }
}
} // namespace

std::optional<AlertOrder> MakeAlertOrder(const CString& symbol, int field, std::optional<double> value, OrderSide side)
{
    const CStaticKey key(symbol);
    if (!key.IsKnown()) return std::nullopt;
    const bool isDerivative = key.GetSymbolType() == kTypeFuture || key.GetSymbolType() == kTypeOption;
    return AlertOrder{.symbol = key.GetReadID(),
                      .name = key.GetName(),
                      .tradeType = GetTradeType(key),
                      .side = side,
                      .price = field == field::Price ? value : std::nullopt,
                      .isAtMarket = !value && isDerivative};
}

CMgrAlert::CMgrAlert(IStockService& stocks) : CServiceMgr("MgrAlert"), stocks_(stocks)
{
    On(WM_ALERTORDER, &CMgrAlert::OnOrder);
}

CMgrAlert::~CMgrAlert() = default;

bool CMgrAlert::InitPos(IFront& front)
{
    if (!CServiceMgr::InitPos(front)) return false;
    engine_ = CreateObject<IAlertEngine>(IAlertEngine::kClassName);
    if (engine_ && !engine_->Init(*this, front)) return false;
    Connect();
    return true;
}

void CMgrAlert::Connect()
{
    const CString sounds = GetSysParam().hasOwnSounds ? GetUserSoundFolder() : GetUserFolder() + "\\Sound";
    if (engine_) engine_->ResetFolder(GetUserDataFolder(), sounds);
}

void CMgrAlert::Disconnect()
{
    if (engine_) engine_->LogOut();
}

void CMgrAlert::TermPre()
{
    if (engine_) engine_->DestroyWindow();
    engine_.reset();
}

std::vector<CCmdTarget*> CMgrAlert::GetSubTargets()
{
    if (!engine_) return {};
    return {engine_.get()};
}

void CMgrAlert::OnNotify(const RvNotify& notify)
{
    if (engine_) engine_->OnRvSDataNotify(notify);
}

void CMgrAlert::OrderFromAlert(const CString& symbol, int field, std::optional<double> value, OrderSide side) const
{
    if (std::optional<AlertOrder> order = MakeAlertOrder(symbol, field, value, side))
        PostMessage(GetSafeHwnd(), WM_ALERTORDER(std::move(*order)));
}

void CMgrAlert::OnOrder(AlertOrder order)
{
    const CWnd* const frame = GetFront().GetMainWindow();
    if (frame) SendMessage(frame->GetSafeHwnd(), WM_ALERTORDER(std::move(order)));
}
