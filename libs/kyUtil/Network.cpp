/*
 * Reads adapters and IPv4 addresses from the system's interface list, which Interfaces frees.
 * Hardware and IP addresses are separate entries there, joined by the adapter's name.
 */
#include "kyUtil/Network.h"

#include <arpa/inet.h>
#include <ifaddrs.h>
#include <net/if.h>
#include <netpacket/packet.h>

namespace
{
using Interfaces = std::unique_ptr<ifaddrs, decltype(&freeifaddrs)>;

Interfaces GetInterfaces()
{
    ifaddrs* first = nullptr;
    // A null list makes the loops run zero times, so a failure gives empty results.
    if (getifaddrs(&first) != 0) first = nullptr;
    return {first, &freeifaddrs};
}

CString ToHardware(const sockaddr_ll& address)
{
    const unsigned char* const byte = address.sll_addr;
    return Format("%03d-%03d-%03d-%03d-%03d-%03d", byte[0], byte[1], byte[2], byte[3], byte[4], byte[5]);
}

CString ToIP(const sockaddr_in& address)
{
    char text[INET_ADDRSTRLEN] = "";
    inet_ntop(AF_INET, &address.sin_addr, text, sizeof(text));
    return text;
}

bool IsOfKind(const ifaddrs& entry, int family)
{
    // An interface may have no address at all, so the pointer is tested before its family is read.
    // Loopback is left out, so GetLocalIP does not answer 127.0.0.1.
    return entry.ifa_addr && entry.ifa_addr->sa_family == family && !(entry.ifa_flags & IFF_LOOPBACK);
}

// The first one of this adapter, or of any.
CString FindIP(const ifaddrs* entry, const CString& adapter = {})
{
    for (; entry; entry = entry->ifa_next) {
        if (IsOfKind(*entry, AF_INET) && (adapter.empty() || adapter == entry->ifa_name))
            return ToIP(reinterpret_cast<const sockaddr_in&>(*entry->ifa_addr));
    }
    return {};
}
} // namespace

std::vector<NetworkAdapter> GetNetworkAdapters()
{
    std::vector<NetworkAdapter> adapters;
    const Interfaces interfaces = GetInterfaces();
    for (const ifaddrs* entry = interfaces.get(); entry; entry = entry->ifa_next) {
        if (!IsOfKind(*entry, AF_PACKET)) continue;
        const CString hardware = ToHardware(reinterpret_cast<const sockaddr_ll&>(*entry->ifa_addr));
        // The search starts again at the head, because the IP entry may stand before or after this
        // one; without one, ip stays empty.
        if (hardware != "000-000-000-000-000-000")
            adapters.push_back({hardware, FindIP(interfaces.get(), entry->ifa_name)});
    }
    return adapters;
}

CString GetLocalIP() { return FindIP(GetInterfaces().get()); }
