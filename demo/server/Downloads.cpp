// A new version of the program, which only leaves a note beside itself.
#include "server/Downloads.h"

#include "core/Certificate.h"
#include "kyUtil/SignedProgram.h"
#include "server/Routes.h"

namespace house
{
namespace
{
// Removing the last slash and what follows from the script's own path gives its folder, where the
// note is written. The exit matters, because GetSetup appends filler after it.
constexpr const char* kInstaller = R"(#!/bin/sh
# The house has no other version of this program. Its installer says that it was run, and ends.
date > "${0%/*}/installed.txt"
exit 0
)";
constexpr std::size_t kSize = 4'000'000; // long enough to be seen coming
constexpr const char* kPassword = "maker";

// Makes key and certificate together, so that they belong to each other. GetMaker keeps one pair
// for the process, which ties the certificate handed out to the signed program.
struct Maker {
    Maker() { MakeCertificate({.person = "Kyro", .issuer = "Kyro", .password = kPassword}, certificate, key); }
    CString certificate;
    CString key;
};
const Maker& GetMaker()
{
    static const Maker maker;
    return maker;
}

const CString& GetSetup()
{
    static const CString setup = [] {
        CString program = kInstaller;
        // Each turn adds a comment line of 100 bytes until the size is reached, before the program
        // is signed.
        while (program.size() < kSize)
            program += CString(99, '#') + "\n";
        return SignProgram(std::move(program), GetMaker().key, kPassword);
    }();
    // Built and signed once, so a download that goes on later continues the same bytes.
    return setup;
}

// Whole, or from where a download broke off.
WebReply SendSetup(const Visit& visit)
{
    constexpr int kPart = 206;
    WebReply reply;
    reply.headers.Set("Content-Type", "application/octet-stream");
    reply.headers.Set("Last-Modified", "Thu, 24 Dec 2026 01:00:00 GMT");
    const CString* const range = visit.request.headers.Find("Range");
    const auto from = static_cast<std::size_t>(range ? ToInt64(Mid(*range, Find(*range, "=") + 1)) : 0);
    // A start of 0 or beyond the end gets the whole program with the usual status, not a part.
    const bool isPart = from > 0 && from < GetSetup().size();
    if (isPart) reply.status = kPart;
    reply.body = GetSetup().substr(isPart ? from : 0);
    return reply;
}

constexpr Route kRoutes[] = {{"/download/setup.run", SendSetup}};
} // namespace

Routes GetDownloadRoutes() { return kRoutes; }
const CString& GetMakerCertificate() { return GetMaker().certificate; }
} // namespace house
