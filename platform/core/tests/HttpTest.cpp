/*
 * Runs CHttpClient against small servers inside the test process and checks both ends: the
 * HttpReply that comes back, and the request text that the server's handler saw. A handler returns
 * the raw bytes of the reply, or nullopt to stay silent. What handlers capture is read after Send
 * has returned, so a server must outlive the Send that talks to it. Proxies and trusted
 * certificates are also set through environment variables, which belong to the whole process; the
 * tests that set them remove them at their end.
 */
#include "core/Http.h"
#include "core/testing/AnswerServer.h"
#include "core/testing/LossyServer.h"

#include <atomic>
#include <cstdlib>
#include <filesystem>
#include <fstream>
#include <thread>
#include <unistd.h>

namespace
{
HttpReply Post(const CString& address, const CString& body = "p0=1")
{
    return CHttpClient().Send({.address = address, .body = body, .post = true});
}

TEST(Http, ARequestArrivesWholeAndItsReplyComesBack)
{
    CString seen;
    CAnswerServer server([&](const CString& request) {
        seen = request;
        // The length is passed because the literal holds a zero byte, at which the string would
        // otherwise end after "a". The blanks around the header's value are there to be trimmed.
        return OkReply(CString("a\0b", 3), "X-Key:  20261226-5 \r\n");
    });
    // Four raw bytes, among them a zero and two characters that mean something in a form. The body
    // must go out unescaped and uncut.
    HttpRequest request{.address = server.GetAddress() + "eOrder.aspx", .body = CString("\0\xFF=&", 4), .post = true};
    request.headers.Set("X-Mark", "old");
    // The same name in other letters replaces the value and keeps the first spelling, so one line
    // "X-Mark: new" is sent.
    request.headers.Set("x-mark", "new");
    const HttpReply reply = CHttpClient().Send(request);

    EXPECT_EQ(reply.error, HttpError::None);
    EXPECT_EQ(reply.status, 200);
    EXPECT_EQ(reply.body, CString("a\0b", 3));
    ASSERT_TRUE(reply.headers.Find("x-key"));
    EXPECT_EQ(*reply.headers.Find("x-key"), "20261226-5");
    EXPECT_TRUE(seen.starts_with("POST /eOrder.aspx HTTP/1.1\r\n")) << seen;
    EXPECT_TRUE(seen.ends_with(request.body));
    EXPECT_NE(seen.find("\r\nX-Mark: new\r\n"), CString::npos) << seen;
}

// A reply that did not come whole is no reply, and whoever asks again is the caller.
TEST(Http, EveryFaultOfTheServerHasItsErrorAndNothingIsSentTwice)
{
    // The bytes go out as they stand. The third row promises 90 bytes of body and delivers 7, so
    // its good status line must not make it a success.
    const struct {
        const char* fault;
        CString bytes;
        HttpError error;
    } kCases[] = {
        {"gone before the reply", "", HttpError::ConnectionLost},
        {"gone during the head", "HTTP/1.1 200", HttpError::ConnectionLost},
        {"gone during the body", "HTTP/1.1 200 OK\r\nContent-Length: 90\r\n\r\n<Result", HttpError::ConnectionLost},
        {"a broken length", "HTTP/1.1 200 OK\r\nContent-Length: ten\r\n\r\n<Result/>", HttpError::BadReply},
        {"not the web", "220 mail ready\r\n", HttpError::BadReply},
    };
    for (const auto& [fault, bytes, error] : kCases) {
        // Atomic because the handler counts while this thread is inside Send. Counter and server
        // are new for each row, so a second request could only be a repetition by the client.
        std::atomic<int> requests = 0;
        CAnswerServer server([&](const CString&) {
            ++requests;
            return bytes;
        });
        const HttpReply reply = Post(server.GetAddress());
        EXPECT_EQ(static_cast<int>(reply.error), static_cast<int>(error)) << fault;
        EXPECT_EQ(requests, 1) << fault;
    }
}

TEST(Http, AddressesThatLeadNowhereFail)
{
    // Relies on nothing listening at port 1 of this machine.
    EXPECT_EQ(Post("http://127.0.0.1:1/").error, HttpError::CannotConnect);
    EXPECT_EQ(Post("ftp://127.0.0.1/x").error, HttpError::BadAddress);
    EXPECT_EQ(Post("file:///etc/hostname").error, HttpError::BadAddress);
    EXPECT_EQ(Post("").error, HttpError::BadAddress);
    EXPECT_EQ(Post("127.0.0.1:1/").error, HttpError::BadAddress); // no scheme is guessed
}

// A proxy sees a plain request whole, and of a protected one only the wish for a tunnel.
TEST(Http, ThePortOfTlsIsNeverSpokenToInClear)
{
    // The port decides as well as the scheme: the first row says http but names 443, and gets a
    // tunnel. The third has 443 only in its path, and the last only begins like this machine's
    // address, so both go to the proxy as plain requests.
    const std::pair<const char*, const char*> kCases[] = {
        {"http://broker.invalid:443/a", "CONNECT broker.invalid:443 "},
        {"HTTPS://broker.invalid:8443/a", "CONNECT broker.invalid:8443 "},
        {"http://broker.invalid:4430/a:443", "POST http://broker.invalid:4430/a:443 "},
        {"http://127.0.0.1.invalid/", "POST http://127.0.0.1.invalid/ "},
    };
    for (const auto& [address, start] : kCases) {
        CString seen;
        const CAnswerServer proxy([&](const CString& request) {
            seen = request;
            // Refusing the tunnel ends the exchange there, so `seen` keeps the CONNECT line and
            // nothing that would follow it.
            return "HTTP/1.1 403 Forbidden\r\n\r\n";
        });
        CHttpClient().Send({.address = address, .body = "u4=secret", .post = true, .proxy = proxy.GetAddress()});
        EXPECT_TRUE(seen.starts_with(start)) << address << ": " << seen;
    }
}

// A proxy would get the customer's password, and look for the server on its own machine.
TEST(Http, ThisMachineIsNeverAskedThroughAProxy)
{
    // Each server answers with its own name, so the body of the reply tells which way the request
    // went.
    const CAnswerServer server([](const CString&) { return OkReply("server"); });
    const CAnswerServer proxy([](const CString&) { return OkReply("proxy"); });
    setenv("http_proxy", proxy.GetAddress().c_str(), 1);
    setenv("no_proxy", "near.localhost", 1);
    // Names under .invalid never resolve, so "far.invalid" can be answered only by way of the
    // proxy, although it carries the server's port.
    const auto ask = [&](const char* host) { return Post(Format("http://%s:%d/", host, server.GetPort())).body; };
    EXPECT_EQ(ask("127.0.0.1"), "server");
    EXPECT_EQ(ask("LocalHost"), "server");
    EXPECT_EQ(ask("near.localhost"), "server");
    EXPECT_EQ(ask("far.invalid"), "proxy");
    unsetenv("http_proxy");
    unsetenv("no_proxy");
    // The variables are gone by now; a proxy named in the request itself is passed over just the
    // same.
    EXPECT_EQ(CHttpClient().Send({.address = server.GetAddress(), .proxy = proxy.GetAddress()}).body, "server");
}

TEST(Http, ASilentServerEndsWithTheTimeOutOrAtOnceWhenCancelled)
{
    std::atomic<bool> asked = false;
    // The return type must be written out, as nullopt alone would not tell that a text could be
    // returned.
    CAnswerServer server([&](const CString&) -> std::optional<CString> {
        asked = true;
        asked.notify_all();
        return std::nullopt;
    });
    EXPECT_EQ(CHttpClient().Send({.address = server.GetAddress(), .timeout = 50}).error, HttpError::TimedOut);

    // The first Send left this true. Without the reset the thread would not wait, and might cancel
    // before the second Send had begun.
    asked = false;
    CHttpClient client;
    std::thread other([&] {
        asked.wait(false);
        client.Cancel();
    });
    // A timeout of 0 sets no limit that could come before Cancel, else the error would be
    // TimedOut.
    EXPECT_EQ(client.Send({.address = server.GetAddress(), .timeout = 0}).error, HttpError::Cancelled);
    other.join();
}

// Else the system delivers it once the line is back, and by then he may have ordered anew.
TEST(Http, WhatGotLostOnTheWayDoesNotArriveLater)
{
    using enum CLossyServer::Loses;
    // When everything is lost, the request cannot have arrived. When only what is said gets lost,
    // the client cannot know, and must report that it may have.
    for (const auto loses : {Everything, WhatIsSaid}) {
        CLossyServer server(loses);
        const HttpReply reply = CHttpClient().Send({.address = server.GetAddress(),
                                                    .body = "p0=1",
                                                    .post = true,
                                                    .timeout = 500,
                                                    .connectTimeout = 200,
                                                    .confirmTimeout = 200});
        EXPECT_NE(reply.error, HttpError::None);
        EXPECT_EQ(reply.mayHaveArrived, loses == WhatIsSaid);
        EXPECT_FALSE(server.HearsAfterwards()) << static_cast<int>(loses);
    }
}

// Whoever may stand between customer and brokerage must not read a password.
TEST(Http, OnlyAServerWithAGoodCertificateIsSpokenTo)
{
    // The process id keeps test runs apart that go on at the same time.
    const auto trusted = std::filesystem::temp_directory_path() / Format("trusted-%d.pem", getpid());
    const auto ask = [&](const ServerCertificate& shown, const ServerCertificate& known) {
        // The temporary stream is closed at the end of this statement, so the file is complete
        // before the client reads it.
        std::ofstream(trusted) << known.certificate;
        setenv("SSL_CERT_FILE", trusted.c_str(), 1);
        std::atomic<bool> read = false;
        CAnswerServer server(
            [&](const CString&) {
                read = true;
                return OkReply("good");
            },
            &shown);
        const HttpReply reply = Post(server.GetAddress());
        // The handler runs only once a request could be read, so this shows that a refused
        // certificate stops the client before it sends anything.
        EXPECT_EQ(read, reply.error == HttpError::None);
        return reply.error;
    };
    // The two numbers are the bounds of validity, counted from now: the second certificate ended
    // before the test began.
    const ServerCertificate good = MakeServerCertificate(-1, 1);
    const ServerCertificate expired = MakeServerCertificate(-9, -1);
    EXPECT_EQ(ask(good, good), HttpError::None);
    // The expired certificate is itself the known one here, so its date is all that is wrong with
    // it. In the next line the date is good but the certificate is unknown.
    EXPECT_EQ(ask(expired, expired), HttpError::ExpiredCertificate);
    EXPECT_EQ(ask(good, expired), HttpError::WrongCertificate);
    unsetenv("SSL_CERT_FILE");
    std::filesystem::remove(trusted);
}
} // namespace
