/*
 * Listens on a socket whose kernel filter drops packets, so that the client's system has to send
 * them again. The filter is attached before listening, so even the first packet meets it.
 * HearsAfterwards takes it off, and can then accept a connection and read what is repeated.
 */
#include "core/testing/LossyServer.h"

#include <arpa/inet.h>
#include <linux/filter.h>
#include <poll.h>
#include <sys/socket.h>
#include <unistd.h>

#include <cstdlib>

namespace
{
// The system asks the filter about each packet that reaches the socket. A connection gets that of its listener.
void Lose(int socket, CLossyServer::Loses loses)
{
    constexpr unsigned kLongestWithoutContents = 60; // bytes of a head with all options
    const unsigned passed = loses == CLossyServer::Loses::Everything ? 0 : kLongestWithoutContents;
    // A packet longer than the limit gets 0, which drops it; others are kept. With a limit of 60,
    // one of 60 bytes passes and one of 61 is lost.
    sock_filter steps[] = {
        BPF_STMT(BPF_LD | BPF_W | BPF_LEN, 0),
        BPF_JUMP(BPF_JMP | BPF_JGT | BPF_K, passed, 0, 1),
        BPF_STMT(BPF_RET | BPF_K, 0),
        BPF_STMT(BPF_RET | BPF_K, kLongestWithoutContents),
    };
    const sock_fprog filter{std::size(steps), steps};
    if (setsockopt(socket, SOL_SOCKET, SO_ATTACH_FILTER, &filter, sizeof filter) != 0) std::abort();
}

bool AwaitAny(int socket)
{
    constexpr int kPatience = 1'000;
    const int none = 0;
    setsockopt(socket, SOL_SOCKET, SO_DETACH_FILTER, &none, sizeof none);
    pollfd look{.fd = socket, .events = POLLIN};
    return poll(&look, 1, kPatience) > 0;
}
} // namespace

CLossyServer::CLossyServer(Loses loses) : listener_(socket(AF_INET, SOCK_STREAM, 0))
{
    Lose(listener_, loses);
    // Without a bind, listening makes the system choose a free port.
    if (listen(listener_, 1) != 0) std::abort();
}

CLossyServer::~CLossyServer() { close(listener_); }

CString CLossyServer::GetAddress() const
{
    sockaddr_in address{};
    socklen_t size = sizeof address;
    getsockname(listener_, reinterpret_cast<sockaddr*>(&address), &size);
    return Format("http://127.0.0.1:%d/", ntohs(address.sin_port));
}

bool CLossyServer::HearsAfterwards()
{
    if (!AwaitAny(listener_)) return false;
    const int connection = accept(listener_, nullptr, nullptr);
    char first = 0;
    // The accepted socket has inherited the filter and needs its own removal. A client that merely
    // closed makes recv give 0, which does not count.
    const bool hasCome = AwaitAny(connection) && recv(connection, &first, 1, 0) > 0;
    close(connection);
    return hasCome;
}
