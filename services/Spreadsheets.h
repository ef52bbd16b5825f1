// The services that keep the customer's spreadsheets supplied with quotes: whole tables, and single cells.
#pragma once

#include "services/Manager.h"
#include "services/RvObserver.h"

class IStockService;

// It runs the server for both, so it begins first.
class CMgrDDE : public CServiceMgr, public IRvObserver
{
public:
    explicit CMgrDDE(IStockService& stocks) : CServiceMgr("MgrDDE"), stocks_(stocks) {}

    bool InitPos(IFront& front) override;
    void Connect() override;
    void TermPre() override;
    void OnNotify(const RvNotify& notify) override;

private:
    IStockService& stocks_;
};

class CMgrRTD : public CServiceMgr, public IRvObserver
{
public:
    explicit CMgrRTD(IStockService& stocks) : CServiceMgr("MgrRTD"), stocks_(stocks) {}

    bool InitPos(IFront& front) override;
    void TermPre() override;
    void OnNotify(const RvNotify& notify) override;

private:
    IStockService& stocks_;
};
