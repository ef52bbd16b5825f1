// The trading library's place among the services: its deal manager and its stock manager live as long as this one,
// which tells them of logins and passes on what became of orders.
#pragma once

#include "KYSProxy/KYSTypes.h"
#include "services/Manager.h"

class CDealMgr;
class CMgrLm;
class CStockMgr2;
class IStockService;
struct OrderResults;

class CMgrDeal : public CServiceMgr
{
public:
    CMgrDeal(IStockService& stocks, CMgrLm& trading);
    ~CMgrDeal() override;

    bool InitPos(IFront& front) override;
    void TermPre() override;

private:
    void OnKysNotify(const KYSNotify& notify);
    void OnOrderResults(const OrderResults& results);

    IStockService& stocks_;
    CMgrLm& trading_;
    std::unique_ptr<CDealMgr> deals_;
    std::unique_ptr<CStockMgr2> keys_;
};

// Whether the active trading service lets menus and notices offer the companion program. Without a service they may.
bool QueryTradeConfigValue();
