#include "services/MgrDeal.h"

#include "base/LoginInfo.h"
#include "base/UserFolders.h"
#include "core/Resource.h"
#include "kySymbol/StockService.h"
#include "kyTrade/DealMgr.h"
#include "kyTrade/StockMgr2.h"
#include "resources/data/Files.h"
#include "resources/texts/Deal.h"
#include "resources/texts/Notices.h"
#include "services/Front.h"
#include "services/MgrLm.h"

bool QueryTradeConfigValue()
{
    const std::optional<ITSConfig> config = DealMgr() ? DealMgr()->GetConfigObject() : std::nullopt;
    return !config || config->GetSetting("Companion").GetInt("Offered", 1) != 0;
}

CMgrDeal::CMgrDeal(IStockService& stocks, CMgrLm& trading) : CServiceMgr("MgrDeal"), stocks_(stocks), trading_(trading)
{
    On(WM_KYSNEWS, &CMgrDeal::OnKysNotify);
    On(WM_ORDERRESULTS, &CMgrDeal::OnOrderResults);
}

CMgrDeal::~CMgrDeal() = default;

// It hears of a login before the windows that trade do.
bool CMgrDeal::InitPos(IFront& front)
{
    if (!CServiceMgr::InitPos(front)) return false;
    stocks_.AddNotifyWnd(GetSafeHwnd());
    deals_ = std::make_unique<CDealMgr>();
    keys_ = std::make_unique<CStockMgr2>();
    if (const FileResource* const colors = FindResource(file::TradeColors)) deals_->oColor.SetColor(colors->content);
    if (!keys_->Init(*this, stocks_) || !deals_->Init(*this)) return false;
    trading_.RegisterNotifyWnd(keys_->GetSafeHwnd());
    return true;
}

void CMgrDeal::TermPre()
{
    stocks_.RemoveNotifyWnd(GetSafeHwnd());
    keys_.reset();
    deals_.reset();
}

void CMgrDeal::OnKysNotify(const KYSNotify& notify)
{
    const auto* const status = std::get_if<LoginStatus>(&notify);
    if (status && *status == LoginStatus::Accepted) {
        if (deals_->LoadSetting(GetUserDataFolder(), GetLoginInfo().userName) != FileTrouble::Damaged) return;
        GetFront().Tell(PushedMessage{
            .source = text::TextNoticeKind, .title = text::TradeSettingsFile, .text = text::TradeSettingsLost});
    } else if (const auto* const service = std::get_if<TradingServiceState>(&notify)) {
        deals_->UpdateAccount(service->service);
    }
}

void CMgrDeal::OnOrderResults(const OrderResults& results)
{
    SendMessage(GetFront().GetSafeHwnd(), WM_ORDERRESULTS(results));
}
