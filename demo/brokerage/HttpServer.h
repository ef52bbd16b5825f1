// A web server on a free port of this machine, on one thread of its own: requests are handled one after the other.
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
};

class CHttpServer
{
public:
    using Handler = std::function<WebReply(const WebRequest&)>;

    explicit CHttpServer(Handler handler);
    ~CHttpServer();

    CString GetAddress() const; // ends with "/"

private:
    struct Inside;
    std::unique_ptr<Inside> inside_;
};
