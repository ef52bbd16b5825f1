// Asks web servers. A request blocks its thread and can be cancelled from any other.
#pragma once

#include "core/Text.h"

#include <memory>
#include <utility>
#include <vector>

// Names compare without letter case.
class HttpHeaders
{
public:
    void Set(std::string_view name, std::string_view value); // replaces the value of a known name
    const CString* Find(std::string_view name) const;
    auto begin() const { return headers_.begin(); }
    auto end() const { return headers_.end(); }

private:
    std::vector<std::pair<CString, CString>> headers_;
};

// Why there is no reply. Customers read these numbers to the support desk.
enum class HttpError {
    None = 0,
    TimedOut = 12002,
    BadAddress = 12005,
    NameNotFound = 12007,
    Cancelled = 12017,
    CannotConnect = 12029,
    ConnectionLost = 12030, // also: the reply ended early
    ExpiredCertificate = 12037,
    WrongCertificate = 12045,
    BadReply = 12152,
};

struct HttpRequest {
    CString address; // http or https; port 443 means https, which always checks the server's certificate
    CString body;    // sent as it is
    bool post = false;
    HttpHeaders headers;
    int timeout = 120'000;       // milliseconds that the server may stay silent; 0 waits for ever
    int connectTimeout = 0;      // for the whole way there, with name, proxy and TLS; 0: as long as the server has
    int confirmTimeout = 10'000; // what the other machine has not confirmed by then is taken back, and never arrives
    CString proxy;               // empty: the system's. This machine is always asked directly
    CString proxyBypass;         // hosts that are asked without this proxy, separated by ";"
};

struct HttpReply {
    HttpError error = HttpError::None;
    bool mayHaveArrived = false; // false: not a byte of the request has left
    int status = 0;              // 0 without a reply
    HttpHeaders headers;
    CString body; // unpacked by the caller
};

// Takes the body of a reply as it comes, for files that are too long to wait for.
class IHttpReceiver
{
public:
    // The head is whole by then. False: nothing more is wanted, and the request ends as a cancelled one.
    virtual bool OnBody(const HttpReply& head, std::string_view bytes) = 0;

protected:
    ~IHttpReceiver() = default;
};

class CHttpClient
{
public:
    CHttpClient();
    ~CHttpClient();

    // One connection for each request and nothing sent twice, so that a lost reply cannot repeat an order.
    // Redirections are answers like any other. With a receiver the reply's own body stays empty.
    HttpReply Send(const HttpRequest& request, IHttpReceiver* receiver = nullptr);

    // Ends the running request at once, and every later one.
    void Cancel();

private:
    struct Inside;
    std::unique_ptr<Inside> inside_;
};
