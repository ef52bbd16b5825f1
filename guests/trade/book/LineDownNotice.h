// Says in a trade window that its prices stand still, which may cover the main window that says so. It follows the data
// line by itself.
#pragma once

#include "bars/LineDownWnd.h"

class RvNotify;

class CLineDownNotice : public CLineDownWnd
{
public:
    CLineDownNotice();

protected:
    bool OnCreate() override;
    void OnDestroy() override;

private:
    int OnRvNotify(const RvNotify& notify);
};
