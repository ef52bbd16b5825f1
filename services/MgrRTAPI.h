// Quotes for the customer's own programs: a plug-in that serves them, where it is installed and "ky.ini" asks for it.
#pragma once

#include "core/Library.h"
#include "services/Manager.h"

class CMgrRTAPI : public CServiceMgr
{
public:
    CMgrRTAPI() : CServiceMgr("MgrRTAPI") {}

    InitResult InitPre() override;
    bool InitPos(IFront&) override { return true; } // it needs no window
    void Connect() override;                        // tells it what this customer may have
    void Disconnect() override;
    void TermPos() override;

private:
    void Enable(bool isEnabled) const;

    HINSTANCE library_; // only one that has begun
};
