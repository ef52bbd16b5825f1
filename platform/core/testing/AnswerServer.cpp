/*
 * Serves on the loopback address, with TLS over each connection when a certificate is given. The
 * constructor binds and listens before it starts the accepting thread, so the port is known and
 * clients can connect once the object exists. Accept gives each connection its own thread, where
 * Serve makes the handshake and Talk reads one request, asks the answer function and sends the
 * reply. The open connections are shared under the lock, so that the destructor can wake threads
 * that wait in a read before it joins them.
 */
#include "core/testing/AnswerServer.h"

#include "core/SocketOrder.h"

#include <arpa/inet.h>
#include <openssl/pem.h>
#include <openssl/ssl.h>
#include <openssl/x509v3.h>
#include <strings.h>
#include <sys/socket.h>
#include <unistd.h>

#include <cstdlib>
#include <mutex>
#include <set>
#include <thread>
#include <vector>

namespace
{
template <class Thing, void (*Free)(Thing*)>
struct Freeing {
    void operator()(Thing* thing) const { Free(thing); }
};
using KeyPtr = std::unique_ptr<EVP_PKEY, Freeing<EVP_PKEY, EVP_PKEY_free>>;
using CertificatePtr = std::unique_ptr<X509, Freeing<X509, X509_free>>;
using SslPtr = std::unique_ptr<SSL, Freeing<SSL, SSL_free>>;
using SslContextPtr = std::unique_ptr<SSL_CTX, Freeing<SSL_CTX, SSL_CTX_free>>;

// The BIO reads the text in place, so the text must outlive it.
BIO* Over(const CString& text) { return BIO_new_mem_buf(text.data(), static_cast<int>(text.size())); }

// The context takes its own references to certificate and key, so both may be released here on
// return.
SslContextPtr MakeContext(const ServerCertificate& identity)
{
    SslContextPtr context(SSL_CTX_new(TLS_server_method()));
    BIO* text = Over(identity.certificate);
    const CertificatePtr certificate(PEM_read_bio_X509(text, nullptr, nullptr, nullptr));
    BIO_free(text);
    text = Over(identity.key);
    const KeyPtr key(PEM_read_bio_PrivateKey(text, nullptr, nullptr, nullptr));
    BIO_free(text);
    SSL_CTX_use_certificate(context.get(), certificate.get());
    SSL_CTX_use_PrivateKey(context.get(), key.get());
    return context;
}

// Finds the name in any letter case, and strtoul skips the blank behind it: "Content-Length: 12"
// gives 12. Without the header it is 0, and the request ends with its head.
std::size_t BodyLength(const CString& head)
{
    constexpr std::string_view kName = "content-length:";
    for (std::size_t line = 0; line < head.size(); ++line) {
        if (strncasecmp(head.c_str() + line, kName.data(), kName.size()) == 0)
            return std::strtoul(head.c_str() + line + kName.size(), nullptr, 10);
    }
    return 0;
}
} // namespace

struct CAnswerServer::Inside {
    Answer answer;
    SslContextPtr context;
    int listener = -1;
    int port = 0;
    std::thread accepting;
    std::mutex lock;
    std::set<int> open; // connections
    std::vector<std::thread> threads;

    void Accept()
    {
        while (true) {
            const int connection = accept(listener, nullptr, nullptr);
            // The destructor's shutdown of the listener makes accept fail, which ends this thread.
            if (connection < 0) return;
            const std::lock_guard guard(lock);
            open.insert(connection);
            threads.emplace_back([this, connection] { Serve(connection); });
        }
    }

    void Serve(int connection)
    {
        SslPtr ssl;
        if (context) {
            ssl.reset(SSL_new(context.get()));
            SSL_set_fd(ssl.get(), connection);
        }
        if (!ssl || SSL_accept(ssl.get()) == 1) Talk(connection, ssl.get());
        // Erasing and closing happen under one lock. Otherwise the destructor could shut down a
        // number that the system has meanwhile given to another socket.
        const std::lock_guard guard(lock);
        open.erase(connection);
        close(connection);
    }

    void Talk(int connection, SSL* ssl)
    {
        const auto read = [&](char* data, std::size_t size) {
            return ssl ? SSL_read(ssl, data, static_cast<int>(size)) : recv(connection, data, size, 0);
        };
        CString request;
        char piece[16384];
        while (true) {
            const auto head = request.find("\r\n\r\n");
            // With a head of 40 bytes and a declared length of 5, the request is complete at 40 +
            // 4 + 5 = 49 bytes.
            if (head != CString::npos && request.size() >= head + 4 + BodyLength(request.substr(0, head))) break;
            const auto size = read(piece, sizeof piece);
            if (size <= 0) return;
            request.append(piece, static_cast<std::size_t>(size));
        }
        KeepSocketOrder();
        const auto reply = answer(request);
        KeepSocketOrder();
        if (!reply) {
            // Reads and drops what comes until the client leaves or the destructor shuts the
            // connection down.
            while (read(piece, sizeof piece) > 0) {
            }
            return;
        }
        if (ssl) {
            SSL_write(ssl, reply->data(), static_cast<int>(reply->size()));
            SSL_shutdown(ssl);
            return;
        }
        // One send may take only a part. MSG_NOSIGNAL turns a client that has left into an error
        // here instead of a SIGPIPE that would end the tests.
        for (std::size_t sent = 0; sent < reply->size();) {
            const auto size = send(connection, reply->data() + sent, reply->size() - sent, MSG_NOSIGNAL);
            if (size <= 0) return;
            sent += static_cast<std::size_t>(size);
        }
    }
};

CAnswerServer::CAnswerServer(Answer answer, const ServerCertificate* certificate) : inside_(std::make_unique<Inside>())
{
    inside_->answer = std::move(answer);
    if (certificate) inside_->context = MakeContext(*certificate);
    inside_->listener = socket(AF_INET, SOCK_STREAM, 0);
    // The port stays 0, so the system picks a free one, which getsockname reads back below.
    sockaddr_in address{};
    address.sin_family = AF_INET;
    address.sin_addr.s_addr = htonl(INADDR_LOOPBACK);
    socklen_t size = sizeof address;
    if (bind(inside_->listener, reinterpret_cast<sockaddr*>(&address), size) != 0 || listen(inside_->listener, 64) != 0)
        std::abort();
    getsockname(inside_->listener, reinterpret_cast<sockaddr*>(&address), &size);
    inside_->port = ntohs(address.sin_port);
    inside_->accepting = std::thread([this] { inside_->Accept(); });
}

CAnswerServer::~CAnswerServer()
{
    // Wakes the blocked accept. The listener is closed only after the join, while no thread uses
    // its number any more.
    shutdown(inside_->listener, SHUT_RDWR);
    inside_->accepting.join();
    close(inside_->listener);
    {
        const std::lock_guard guard(inside_->lock);
        for (const int connection : inside_->open)
            shutdown(connection, SHUT_RDWR);
    }
    // No thread can be added now that accepting has ended. The lock must be free here, because
    // Serve takes it before it finishes.
    for (auto& thread : inside_->threads)
        thread.join();
}

int CAnswerServer::GetPort() const { return inside_->port; }

CString CAnswerServer::GetAddress() const
{
    return Format("%s://127.0.0.1:%d/", inside_->context ? "https" : "http", inside_->port);
}

CString OkReply(const CString& body, const CString& headers)
{
    // Headers must each bring their own line break, since the length follows them directly.
    return Format("HTTP/1.1 200 OK\r\n%sContent-Length: %d\r\n\r\n", headers, body.size()) + body;
}
