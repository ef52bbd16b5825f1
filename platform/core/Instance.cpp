#include "core/Instance.h"

#include "core/Cipher.h"
#include "core/File.h"
#include "core/Log.h"

#include <cerrno>
#include <chrono>
#include <cstddef>
#include <cstring>
#include <fstream>
#include <sys/socket.h>
#include <sys/time.h>
#include <sys/un.h>
#include <thread>
#include <unistd.h>

namespace
{
constexpr std::size_t kLongestText = 64 * 1024;

struct Address {
    sockaddr_un value{};
    socklen_t size = 0;
};

// A name that only the system keeps: it needs no folder and is gone with its process. The folder belongs to it, so that
// users with the same folder name, and tests side by side, never meet.
Address MakeAddress(const CString& name)
{
    const CString owner = std::to_string(::getuid()) + GetWritableFolder();
    const CString full = Left(name, 40) + "-" + Left(ToHex(Sha256(owner)), 32);
    Address address;
    address.value.sun_family = AF_UNIX;
    full.copy(address.value.sun_path + 1, sizeof(address.value.sun_path) - 1);
    address.size = static_cast<socklen_t>(offsetof(sockaddr_un, sun_path) + 1 + full.size());
    return address;
}

const sockaddr* ToSocket(const Address& address) { return reinterpret_cast<const sockaddr*>(&address.value); }

bool IsOwnUser(int connection)
{
    ucred peer{};
    socklen_t size = sizeof(peer);
    return ::getsockopt(connection, SOL_SOCKET, SO_PEERCRED, &peer, &size) == 0 && peer.uid == ::getuid();
}

int OpenSocket() { return ::socket(AF_UNIX, SOCK_SEQPACKET | SOCK_CLOEXEC, 0); }

// A socket that speaks with the user's own instance, or -1, and errno tells why not. Who has the name may belong to
// somebody else (EPERM). One that hangs takes some texts and then no more (EAGAIN): nobody waits for it.
int Connect(const CString& name)
{
    constexpr timeval kPatience{.tv_sec = 0, .tv_usec = 100'000};
    const Address address = MakeAddress(name);
    const int connection = OpenSocket();
    if (connection < 0) return -1;
    ::setsockopt(connection, SOL_SOCKET, SO_SNDTIMEO, &kPatience, sizeof(kPatience));
    const bool isConnected = ::connect(connection, ToSocket(address), address.size) == 0;
    if (isConnected && IsOwnUser(connection)) return connection;
    const int reason = isConnected ? EPERM : errno;
    ::close(connection);
    errno = reason;
    return -1;
}
} // namespace

CSingleInstance::~CSingleInstance()
{
    StopListening();
    if (socket_ >= 0) ::close(socket_);
}

// Nobody answers while the other one is still starting, or already ending; then it is worth a little patience.
bool CSingleInstance::Acquire(const CString& name)
{
    constexpr std::int64_t kPatience = 10'000;
    constexpr std::chrono::milliseconds kPause{10};
    const std::int64_t latest = GetTickCount() + kPatience;
    for (; !Bind(name); std::this_thread::sleep_for(kPause)) {
        const int running = errno == EADDRINUSE ? Connect(name) : -1;
        const int reason = errno;
        if (running >= 0) ::close(running);
        if (running >= 0 || reason == EAGAIN) return false;
        if (reason != ECONNREFUSED) {
            LogLine(Format("Later starts of the program can't be heard (%s)", std::strerror(reason)));
            return true;
        }
        if (GetTickCount() > latest) return false;
    }
    return true;
}

bool CSingleInstance::Bind(const CString& name)
{
    constexpr int kWaiting = 16;
    if (socket_ >= 0) return true;
    const Address address = MakeAddress(name);
    const int listening = OpenSocket();
    if (listening >= 0 && ::bind(listening, ToSocket(address), address.size) == 0 &&
        ::listen(listening, kWaiting) == 0) {
        socket_ = listening;
        return true;
    }
    const int reason = errno;
    if (listening >= 0) ::close(listening);
    errno = reason;
    return false;
}

void CSingleInstance::StopListening()
{
    if (socket_ >= 0 && listener_.IsRunning()) ::shutdown(socket_, SHUT_RDWR);
    listener_.Stop(kForever);
}

bool CSingleInstance::WaitForText(CString& text) const
{
    while (true) {
        const int connection = ::accept4(socket_, nullptr, nullptr, SOCK_CLOEXEC);
        if (connection < 0 && (errno == EINTR || errno == ECONNABORTED)) continue;
        if (connection < 0) return false;
        constexpr timeval kPatience{.tv_sec = 1, .tv_usec = 0};
        ::setsockopt(connection, SOL_SOCKET, SO_RCVTIMEO, &kPatience, sizeof(kPatience));
        text.resize(kLongestText);
        const ssize_t size = IsOwnUser(connection) ? ::recv(connection, text.data(), text.size(), 0) : 0;
        ::close(connection);
        if (size <= 0) continue; // somebody who only looked
        text.resize(static_cast<std::size_t>(size));
        return true;
    }
}

bool TellInstance(const CString& name, const CString& text)
{
    const int connection = Connect(name);
    if (connection < 0) return false;
    const ssize_t sent = ::send(connection, text.data(), text.size(), MSG_NOSIGNAL);
    ::close(connection);
    return sent == std::ssize(text);
}

CString GetInstanceVariable(const CString& name, const CString& variable)
{
    const int connection = Connect(name);
    if (connection < 0) return {};
    ucred peer{};
    socklen_t size = sizeof(peer);
    ::getsockopt(connection, SOL_SOCKET, SO_PEERCRED, &peer, &size);
    ::close(connection);
    std::ifstream environment(Format("/proc/%d/environ", peer.pid));
    for (CString entry; std::getline(environment, entry, '\0');)
        if (entry.starts_with(variable + "=")) return entry.substr(variable.size() + 1);
    return {};
}
