// The services of this program. They live from its start to its end.
#pragma once

#include "services/LoginService.h"
#include "services/MgrRv.h"
#include "services/Spreadsheets.h"
#include "symbols/StockMgr.h"

class CKywMgr
{
public:
    CKywMgr(std::shared_ptr<IDirectory> directory, GuestAccount guest);
    ~CKywMgr();

    bool InitPre() { return list_.InitPre(); }
    bool InitPos(CWnd& frameManager) { return list_.InitPos(frameManager); }
    void Term() { list_.Term(); }

    CLoginService& GetLogin() { return login_; }
    CMgrRv& GetData() { return data_; }
    CStockMgr& GetStocks() { return stocks_; }

private:
    CLoginService login_;
    CMgrRv data_{login_};
    CStockMgr stocks_{login_, data_};
    CMgrDDE tables_{stocks_};
    CMgrRTD cells_{stocks_};

    CServiceList list_; // last: it ends before the services that it lists
};
