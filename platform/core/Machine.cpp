/*
 * Gathers facts about the computer and this process from the system's text files, and the network
 * adapters from getifaddrs. Names and memory totals go through ReadFact, which takes the first
 * line with the wanted name and gives an empty text without one. GetLocalAddress picks from what
 * GetNetworkAdapters has found.
 */
#include "core/Machine.h"

#include "core/File.h"

#include <arpa/inet.h>
#include <ifaddrs.h>
#include <malloc.h>
#include <map>
#include <netpacket/packet.h>
#include <unistd.h>

namespace
{
constexpr int kAddressBytes = 6;

// The value behind a name and its ":" or "=" in one of the system's files.
CString ReadFact(const CString& path, std::string_view name)
{
    CString contents;
    ReadFile(path, contents);
    for (const CString& line : Split(contents, "\n")) {
        // Only the first separator splits the line, so the value may hold either sign itself.
        const auto separator = line.find_first_of(":=");
        if (separator != CString::npos && Trim(line.substr(0, separator)) == name)
            return Replace(Trim(line.substr(separator + 1)), "\"", "");
    }
    return {};
}

// The file counts in kB: 16384000 of them become 16000 MB.
int ReadMegabytes(std::string_view name) { return static_cast<int>(ToInt64(ReadFact("/proc/meminfo", name)) / 1024); }

CString ToDecimal(const sockaddr_ll& address)
{
    std::vector<CString> bytes;
    for (int place = 0; place < kAddressBytes; ++place)
        bytes.push_back(Format("%03d", address.sll_addr[place]));
    return Join(bytes, "-");
}
} // namespace

CString GetSystemName() { return ReadFact("/etc/os-release", "PRETTY_NAME"); }
CString GetProcessorName() { return ReadFact("/proc/cpuinfo", "model name"); }

MemoryStatus GetMemoryStatus()
{
    MemoryStatus status;
    status.total = ReadMegabytes("MemTotal");
    status.available = ReadMegabytes("MemAvailable");
    // With 16000 MB in all and 4000 available this is 100 - 25 = 75. The total is tested first
    // because it is the divisor.
    if (status.total > 0) status.load = 100 - static_cast<int>(std::int64_t{100} * status.available / status.total);

    CString pages; // all of the process, then those in memory
    ReadFile("/proc/self/statm", pages);
    // What follows the first space begins with the second figure, a count of pages. The shift by
    // 20 comes after the product and turns bytes into MB: 25600 pages of 4096 bytes are 100.
    status.ownUse = static_cast<int>(ToInt64(Mid(pages, Find(pages, " "))) * ::sysconf(_SC_PAGESIZE) >> 20);
    return status;
}

void ReleaseFreeMemory() { ::malloc_trim(0); }

std::vector<NetworkAdapter> GetNetworkAdapters()
{
    ifaddrs* first = nullptr;
    if (::getifaddrs(&first) != 0) return {};
    std::map<CString, NetworkAdapter> adapters;
    // An adapter has an entry for each of its addresses, so the map gathers them under its name.
    // It also puts the result in the order of the names.
    for (const ifaddrs* entry = first; entry; entry = entry->ifa_next) {
        if (!entry->ifa_addr) continue;
        NetworkAdapter& adapter = adapters[entry->ifa_name];
        if (entry->ifa_addr->sa_family == AF_PACKET)
            adapter.address = ToDecimal(*reinterpret_cast<const sockaddr_ll*>(entry->ifa_addr));
        else if (entry->ifa_addr->sa_family == AF_INET && adapter.ipAddress.empty())
            adapter.ipAddress = ::inet_ntoa(reinterpret_cast<const sockaddr_in*>(entry->ifa_addr)->sin_addr);
    }
    ::freeifaddrs(first);

    std::vector<NetworkAdapter> found;
    for (auto& [name, adapter] : adapters) {
        // An address of zeros alone, as loopback has, and an empty one both hold nothing besides
        // "0" and "-", so such adapters drop out.
        if (adapter.address.find_first_not_of("0-") != CString::npos) found.push_back(std::move(adapter));
    }
    return found;
}

// A notebook's cable may hang loose while its radio is connected.
CString GetLocalAddress()
{
    for (const NetworkAdapter& adapter : GetNetworkAdapters())
        if (!adapter.ipAddress.empty()) return adapter.ipAddress;
    return {};
}
