// Obeys what the data server tells a logged-in program, and shows what it tells the customer. The server repeats itself
// on every new line: nothing is done twice, also not after a restart.
#pragma once

#include "RvProxy/Callbacks.h"
#include "ui/Timer.h"
#include "ui/Wnd.h"

class CMgrKys;
class CMgrAlert;
class CMgrRv;
struct ServerMessage;

class CServerOrders : public CWnd
{
public:
    CServerOrders(CMgrKys& login, CMgrRv& data, CMgrAlert& alerts);
    ~CServerOrders() override;

    // Between these two. A new login that waits for its time is given up at the end.
    void Begin();
    void End();

    // Unless the login is younger than the order, whose time is "20261226-093000".
    void OrderNewLogin(const CString& frameTime);

    // All customers get an order at once; each obeys somewhere within this time, so that they come back one by one.
    void SetSpread(int milliseconds) { spread_ = milliseconds; }

private:
    void OnPush(MsgEvent kind, CString bytes);
    void OnMessage(const ServerMessage& message);
    void OrderLogout(const ServerMessage& order);
    void ShowText(const ServerMessage& message);
    int GetDelay() const;
    void LoginAgain();

    CMgrKys& login_;
    CMgrRv& data_;
    CMgrAlert& alerts_;
    int spread_ = 60'000;
    CTimer loginDelay_{this, &CServerOrders::LoginAgain};
};
