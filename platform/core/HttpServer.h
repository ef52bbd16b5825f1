// A web server for this machine alone, on one thread of its own: requests are handled one after the other.
#pragma once

#include "core/Http.h"

#include <functional>
#include <memory>

struct WebRequest {
    CString target; // "/eOrder.aspx"
    HttpHeaders headers;
    CString body;
};
struct WebReply {
    int status = 200;
    HttpHeaders headers;
    CString body;
    int delay = 0; // milliseconds, in which others are answered
};

class CHttpServer
{
public:
    using Handler = std::function<WebReply(const WebRequest&)>;

    enum class Security { Clear, Encrypted }; // the second with GetLoopbackCertificate

    // Without a port, or when another program has it, any free one.
    explicit CHttpServer(Handler handler, int port = 0, Security security = Security::Clear);
    ~CHttpServer();

    CString GetAddress() const; // ends with "/"

private:
    struct Inside;
    std::unique_ptr<Inside> inside_;
};
