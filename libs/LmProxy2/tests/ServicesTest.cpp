#include "LmProxy2/LmProxy.h"
#include "LmProxy2/Plugins.h"
#include "LmProxy2/border/CAPlugin.h"
#include "LmProxy2/border/TradePlugin.h"
#include "core/Certificate.h"
#include "core/File.h"
#include "core/testing/TestFolder.h"

namespace
{
TEST(Plugins, AreLoadedByBareNameFromTheProgramsFolderAlone)
{
    const CTestFolder folder;
    const CString own = GetProgramFolder() + "/libCaBrux.so";
    ASSERT_TRUE(CopyFile(own, "libPlanted.so")); // into the customer's folder
    const std::pair<CString, bool> cases[] = {
        {"caBrux.dll", true},
        {"libCaBrux.so", true},
        {"CABRUX", true},
        {own, false},
        {"../bin/libCaBrux.so", false},
        {"Planted", false},
        {"Ca*", false},
        {"", false},
        {"tsPellam", false}, // a plug-in of another kind
    };
    for (const auto& [name, isLoaded] : cases)
        EXPECT_EQ(LmpGetCAObject(name) != nullptr, isLoaded) << name;
    const std::shared_ptr<ICAPlugin> first = LmpGetCAObject("CaBrux");
    EXPECT_NE(first, LmpGetCAObject("CaBrux"));
    EXPECT_TRUE(first->Init(""));
}

// A signature over other bytes than those that go out is worth nothing.
TEST(Plugins, SignInTheCodePageOfTheRegion)
{
    const CTestFolder folder;
    CString certificate, key;
    MakeCertificate({.person = "A1", .issuer = "Brux", .password = "pw"}, certificate, key);
    ReplaceFile("User/Certificates/A1.cer", certificate);
    ReplaceFile("User/Certificates/A1.p12", key);
    for (const auto& [region, bytes] : {std::pair("CN", "\xD6\xD0"), std::pair("TW", "\xA4\xA4")}) {
        LmInitData(region);
        const std::shared_ptr<ICAPlugin> plugin = LmpGetCAObject("CaBrux");
        CString signature;
        EXPECT_TRUE(plugin->Init("") && plugin->SignData("A1", "pw", "2|1", "中", signature));
        EXPECT_TRUE(CheckSignature(certificate, bytes, signature)) << region;
        LmFini();
    }
}

TEST(TradingServices, EachSaysWhyItCannotBeUsed)
{
    const CTestFolder folder;
    const auto write = [](const char* id, const char* plugin, const char* server) {
        ReplaceFile(Format("Config\\%s.xml", id),
                    Format("<TradeService TSID='%s' Plugin='%s' Markets='17'><TSInitData><StockServer>%s</StockServer>"
                           "</TSInitData></TradeService>",
                           id,
                           plugin,
                           server));
    };
    write("C", "tsPellam", "");
    write("D", "tsMissing", "http://d/");
    write("E", "tsPellam", "http://e/");
    write("F", "TSPELLAM.DLL", "http://f/");
    ReplaceFile("Config\\G.xml", "<TradeService TSID='G' Plug");
    LmInitData("TW");
    const std::pair<const char*, LmError> cases[] = {
        {"C", LmError::NoAddress},
        {"D", LmError::PluginFailed},
        {"E", LmError::None},
        {"E", LmError::None},
        {"F", LmError::PluginFailed}, // it would take the servers of E over
        {"G", LmError::NoConfiguration},
    };
    for (const auto& [id, error] : cases) {
        EXPECT_EQ(LmpGetTSObject(id) != nullptr, error == LmError::None) << id;
        EXPECT_EQ(LmGetLastError(), error) << id;
    }
    EXPECT_EQ(LmpGetTSObject("E")->GetPlugin().GetMarketFlags(), DUDObject::Securities | DUDObject::Overseas);
    LmFini();
}
} // namespace
