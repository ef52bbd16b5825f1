// The house brokerage's HTML server, encrypted and on the loopback. Its pages stand in Routes.h.
#pragma once

#include "core/Text.h"

#include <memory>
#include <mutex>

class CHttpServer;

namespace house
{
class IAccountReports;
class Market;

class WebServer
{
public:
    explicit WebServer(Market& market, // which must outlive it
                       std::shared_ptr<IAccountReports> accounts = nullptr);
    ~WebServer();

    // "127.0.0.1:port", as a login names it. The first call starts the server; from any thread.
    CString GetHost();

private:
    Market& market_;
    const std::shared_ptr<IAccountReports> accounts_;
    std::once_flag started_;
    std::unique_ptr<CHttpServer> server_;
};
} // namespace house
