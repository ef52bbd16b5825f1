// The services of this program. They live from its start to its end.
#pragma once

#include "services/MgrAlert.h"
#include "services/MgrDeal.h"
#include "services/MgrKys.h"
#include "services/MgrLm.h"
#include "services/MgrMsg.h"
#include "services/MgrNelm.h"
#include "services/MgrRTAPI.h"
#include "services/MgrRv.h"
#include "services/Spreadsheets.h"
#include "symbols/StockMgr.h"

class CKywMgr
{
public:
    CKywMgr(std::shared_ptr<IDirectory> directory, GuestAccount guest);
    ~CKywMgr();

    bool InitPre() { return list_.InitPre(); }
    bool InitPos(IFront& front) { return list_.InitPos(front); }
    void Term() { list_.Term(); }

    CMgrKys& GetMgrKys() { return login_; }
    CMgrRv& GetMgrRv() { return data_; }
    CMgrMsg& GetMgrMsg() { return messages_; }
    CMgrLm& GetMgrLm() { return trading_; }
    CStockMgr& GetStocks() { return stocks_; }
    CMgrAlert& GetMgrAlert() { return alerts_; }

private:
    CMgrKys login_;
    CMgrRv data_{login_, alerts_};
    CMgrMsg messages_;
    CMgrLm trading_{messages_};
    CMgrNelm verification_{messages_};
    CMgrRTAPI quoteAPI_;
    CStockMgr stocks_{login_, data_, messages_, verification_};
    CMgrDeal deals_{stocks_, trading_};
    CMgrAlert alerts_{stocks_};
    CMgrDDE tables_{stocks_};
    CMgrRTD cells_{stocks_};

    CServiceList list_; // last: it ends before the services that it lists
};

// Null before the program has them, and after their end.
CKywMgr* GetServices();
