/*
 * Checks what the update code accepts from a server: the path that it builds from a version and an
 * address, and the signature without which a program is not started. The second test lets a small
 * script really run and tells by the file it leaves behind whether it did.
 */
#include "core/Certificate.h"
#include "core/HttpServer.h"
#include "kyUtil/SignedProgram.h"
#include "program/AppListKey.h"
#include "program/InstallImage.h"
#include "resources/commands/Notices.h"
#include "resources/texts/Program.h"
#include "settings/updates/UpdatePart.h"
#include "testing/FrameFixture.h"
#include "ui/Popup.h"

namespace
{
constexpr const char* kScript = "#!/bin/sh\necho ran > \"${0%/*}/ran.txt\"\nexit 0\n";

// Who signs in these tests.
struct Maker {
    Maker() { MakeCertificate({.person = "maker", .issuer = "maker", .password = "p"}, certificate, key); }
    CString Sign(const CString& program) const { return SignProgram(program, key, "p"); }
    CString certificate;
    CString key;
};
const Maker& GetMaker()
{
    // Made once for all tests, so that the certificate that is trusted and the key that signs
    // belong together.
    static const Maker maker;
    return maker;
}
const CString& GetCertificate() { return GetMaker().certificate; }

TEST(Updates, FilesOfAServerStayInTheirFolder)
{
    const auto getPath = [](const CString& version, const CString& address) {
        return CInstalledApp{.key = "APP", .offer = {.version = version, .address = address}}.GetSetupPath();
    };
    // The query has a slash of its own: a name taken behind the last slash of the whole address
    // would be b, not Setup.run.
    EXPECT_EQ(getPath("1.10", "https://h/a/Setup.run?x=/b"), "Download\\APP_1.10_Setup.run");
    EXPECT_EQ(getPath("1.10", "https://h/a/"), "Download\\APP_1.10_KySetup.run");
    for (const auto& [version, address] : std::initializer_list<std::pair<const char*, const char*>>{
             {"1/../../..", "https://h/a.run"}, {"", "https://h/a.run"}, {"1.0", "https://h/.."}, {"1.0", "h\\a b"}})
        EXPECT_EQ(getPath(version, address), "") << version << " " << address;
}

TEST(Updates, NothingRunsThatTheMakerHasNotSigned)
{
    const CTestFolder folder;
    TrustMaker(GetCertificate);
    const CString good = GetMaker().Sign(kScript);
    // Has the same names and password as the maker above, so only the certificate and key tell
    // them apart.
    const Maker other;
    const auto runs = [](const CString& program) {
        // A file left by an earlier run would pass for the result of this one.
        DeleteFile("Download\\ran.txt");
        ReplaceFile("Download\\a.run", program);
        return RunMakersProgram("Download\\a.run") && Await([] { return FileExists("Download\\ran.txt"); });
    };
    EXPECT_TRUE(runs(good));
    for (const CString& bad : {CString(kScript), other.Sign(kScript), Replace(good, "ran.txt", "bad.txt"), good + "echo\n",
                               CString("#!/bin/sh\n") + good, CString()})
        EXPECT_FALSE(runs(bad)) << bad;
}
} // namespace
