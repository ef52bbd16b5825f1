#include "core/HttpServer.h"

#include "core/Certificate.h"
#include "core/SocketOrder.h"

#include <boost/asio/io_context.hpp>
#include <boost/asio/ip/tcp.hpp>
#include <boost/asio/steady_timer.hpp>
#include <boost/beast/core.hpp>
#include <boost/beast/http.hpp>
#include <boost/beast/ssl.hpp>

#include <thread>

namespace asio = boost::asio;
namespace beast = boost::beast;
namespace http = boost::beast::http;
using asio::ip::tcp;

namespace
{
// 8 << 20 is 8388608 bytes. A longer body, or a head above its own limit, makes the read fail, and
// the connection ends without an answer.
constexpr std::uint64_t kMaxBody = 8 << 20;
constexpr std::uint32_t kMaxHeader = 1 << 20; // an address may name thousands of symbols
constexpr auto kPatience = std::chrono::seconds(30);

// One connection: reads a request, answers it, and goes on while the client wants.
template <class Stream>
class Connection : public std::enable_shared_from_this<Connection<Stream>>
{
public:
    Connection(Stream stream, const CHttpServer::Handler& handler) : stream_(std::move(stream)), handler_(handler) {}

    void ShakeHands()
    {
        beast::get_lowest_layer(stream_).expires_after(kPatience);
        stream_.async_handshake(asio::ssl::stream_base::server,
                                [self = this->shared_from_this()](beast::error_code failure) {
                                    if (!failure) self->Read();
                                });
    }

    void Read()
    {
        // A Beast parser serves for one message, so each request gets a new one. The buffer stays,
        // because it may already hold the start of the next request.
        parser_.emplace();
        parser_->body_limit(kMaxBody);
        parser_->header_limit(kMaxHeader);
        beast::get_lowest_layer(stream_).expires_after(kPatience);
        http::async_read(
            stream_, buffer_, *parser_, [self = this->shared_from_this()](beast::error_code failure, std::size_t) {
                if (!failure) self->Answer();
            });
    }

private:
    void Answer()
    {
        auto& message = parser_->get();
        WebRequest request{.target = CString(message.target()), .headers = {}, .body = std::move(message.body())};
        for (const auto& field : message)
            request.headers.Set(std::string_view(field.name_string().data(), field.name_string().size()),
                                std::string_view(field.value().data(), field.value().size()));
        KeepSocketOrder();
        // Must not throw: nothing on this thread would catch it, and the program would end.
        WebReply reply = handler_(request);
        KeepSocketOrder();

        response_ = {static_cast<http::status>(reply.status), message.version()};
        for (const auto& [name, value] : reply.headers)
            response_.set(name, value);
        // Comes after the handler's headers, so that the client's wish decides about the
        // connection. prepare_payload follows the body, whose length it writes: "OK" gives
        // Content-Length 2.
        response_.keep_alive(message.keep_alive());
        response_.body() = std::move(reply.body);
        response_.prepare_payload();
        if (reply.delay == 0) return Write();
        delay_.emplace(stream_.get_executor(), std::chrono::milliseconds(reply.delay));
        delay_->async_wait([self = this->shared_from_this()](beast::error_code) { self->Write(); });
    }

    void Write()
    {
        http::async_write(
            stream_, response_, [self = this->shared_from_this()](beast::error_code failure, std::size_t) {
                if (failure) return;
                if (self->response_.keep_alive()) self->Read();
                else beast::get_lowest_layer(self->stream_).socket().shutdown(tcp::socket::shutdown_send, failure);
            });
    }

    Stream stream_;
    beast::flat_buffer buffer_;
    std::optional<http::request_parser<http::string_body>> parser_;
    http::response<http::string_body> response_;
    std::optional<asio::steady_timer> delay_;
    const CHttpServer::Handler& handler_;
};
} // namespace

struct CHttpServer::Inside {
    // Handler and TLS context stand before the io_context, so they are destroyed after it, and
    // thus after the connections that refer to them.
    Handler handler;
    std::optional<asio::ssl::context> tls;
    asio::io_context context{1};
    tcp::acceptor acceptor{context};
    std::thread thread;

    void Listen(int port)
    {
        const tcp::endpoint wanted(asio::ip::address_v4::loopback(), static_cast<unsigned short>(port));
        acceptor.open(tcp::v4());
        acceptor.set_option(tcp::acceptor::reuse_address(true));
        beast::error_code taken;
        acceptor.bind(wanted, taken);
        // Port 0 lets the system choose. This bind throws if it fails too, and so does the
        // constructor.
        if (taken) acceptor.bind({wanted.address(), 0});
        acceptor.listen();
    }

    void Accept()
    {
        acceptor.async_accept([this](beast::error_code failure, tcp::socket socket) {
            if (failure) return;
            socket.set_option(tcp::no_delay(true), failure);
            using Clear = beast::tcp_stream;
            using Encrypted = beast::ssl_stream<Clear>;
            if (tls) std::make_shared<Connection<Encrypted>>(Encrypted(std::move(socket), *tls), handler)->ShakeHands();
            else std::make_shared<Connection<Clear>>(Clear(std::move(socket)), handler)->Read();
            Accept();
        });
    }
};

CHttpServer::CHttpServer(Handler handler, int port, Security security) : inside_(std::make_unique<Inside>())
{
    inside_->handler = std::move(handler);
    if (security == Security::Encrypted) {
        const ServerCertificate& own = GetLoopbackCertificate();
        inside_->tls.emplace(asio::ssl::context::tls_server);
        inside_->tls->use_certificate_chain(asio::buffer(own.certificate));
        inside_->tls->use_private_key(asio::buffer(own.key), asio::ssl::context::pem);
    }
    // The port is settled before the constructor returns. Accept has to come before the thread, as
    // run() ends at once when nothing is pending.
    inside_->Listen(port);
    inside_->Accept();
    inside_->thread = std::thread([this] { inside_->context.run(); });
}

CHttpServer::~CHttpServer()
{
    // Lets a running handler finish and drops the rest. The handler itself must not destroy the
    // server, as a thread can't join itself.
    inside_->context.stop();
    inside_->thread.join();
}

CString CHttpServer::GetAddress() const
{
    return Format("%s://127.0.0.1:%d/", inside_->tls ? "https" : "http", inside_->acceptor.local_endpoint().port());
}
