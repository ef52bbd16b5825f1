// A dialog of whoever trades: it ends with his login, as if he had cancelled it.
#pragma once

#include "kyTrade/DealMgr.h"
#include "ui/Dialog.h"

template <class Base>
class CTraderDialog : public Base
{
public:
    using Base::Base;

protected:
    bool OnCreate() override
    {
        if (DealMgr()) DealMgr()->AddNotifyWnd(this->GetSafeHwnd());
        return Base::OnCreate();
    }
    void OnDestroy() override
    {
        if (DealMgr()) DealMgr()->RemoveNotifyWnd(this->GetSafeHwnd());
        Base::OnDestroy();
    }
};
