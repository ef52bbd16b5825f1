// A plug-in that only writes down what it is told.
#include "settings/plugins/ZelkPlugin.h"

#include <string>

namespace
{
std::string told;

class Plugin final : public IZelkPlugin
{
public:
    void Show(bool) override { told += "shown "; }
    bool IsOpen() const override { return true; }
    void SetCallback(IPluginCallback*) override {}
};
} // namespace

extern "C" {
IZelkPlugin* ZelkPluginInit(CAlertAppServices*, CWnd*) { return new Plugin; }
void ZelkPluginFini(IZelkPlugin* plugin) { delete plugin; }
void ZelkPluginUIAction(int action, void*) { told += std::to_string(action) + " "; }
double ZelkPluginCmd(int question, const char* userID)
{
    told += std::to_string(question) + userID + " ";
    return 1;
}
const char* GetTold() { return told.c_str(); }
}
