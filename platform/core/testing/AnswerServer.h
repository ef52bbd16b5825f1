// A web server for tests that answers with the very bytes that a test wants, however wrong they are.
#pragma once

#include "core/Certificate.h"

#include <functional>
#include <memory>
#include <optional>

class CAnswerServer
{
public:
    // Gets the whole request and gives the bytes to send before the connection ends. Nothing at all means that the
    // server stays silent until the client leaves. Requests come on threads of the server.
    using Answer = std::function<std::optional<CString>(const CString& request)>;

    explicit CAnswerServer(Answer answer, const ServerCertificate* certificate = nullptr);
    ~CAnswerServer();

    int GetPort() const;
    CString GetAddress() const; // ends with "/"

private:
    struct Inside;
    std::unique_ptr<Inside> inside_;
};

// A complete reply with its length.
CString OkReply(const CString& body, const CString& headers = {});
