// A quote plug-in that only writes down what it is told.
#include <string>

namespace
{
std::string told;

int Tell(const std::string& what)
{
    told += what + " ";
    return 1;
}
} // namespace

extern "C" {
int RvQuoteInit(const char*, const char*, const char*) { return Tell("init"); }
int RvQuoteProcessCmdLine(int*) { return 1; }
int RvQuoteRegisterClassFactory() { return Tell("serve"); }
void RvQuoteSetEnable(int isEnabled) { Tell(isEnabled ? "on" : "off"); }
void RvQuoteSetSymbolCount(int count) { Tell(std::to_string(count)); }
void RvQuoteFini() { Tell("fini"); }
const char* GetTold() { return told.c_str(); }
}
