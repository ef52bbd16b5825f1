// Services that hear of all market data before the windows do.
#pragma once

class RvNotify;

class IRvObserver
{
public:
    virtual void OnNotify(const RvNotify& notify) = 0;

protected:
    ~IRvObserver() = default;
};
