// What a plug-in with windows of its own shares with the program. The order of the operations never changes. A plug-in
// exports these functions:
//
//     ZelkPluginInit                  makes its object; null: it can't work here
//     ZelkPluginFini                  ends it
//     ZelkPluginUIAction              hears what happens in the program; it may lack this and the next one
//     ZelkPluginPreTranslateMessage   is asked before the main windows get a key or a click
//     ZelkPluginCmd                   answers for the customer who has logged in to trade, also without an object
#pragma once

class CAlertAppServices;
class CWnd;
class IZelkPlugin;
struct Msg;

class IPluginCallback
{
public:
    enum Request { Unload = 2 };
    virtual void OnPluginRequest(IZelkPlugin& plugin, int request) = 0;

protected:
    ~IPluginCallback() = default;
};

class IZelkPlugin
{
public:
    virtual ~IZelkPlugin() = default;
    virtual void Show(bool show) = 0;
    virtual bool IsOpen() const = 0; // its window
    virtual void SetCallback(IPluginCallback* callback) = 0;
};

enum class PluginAction {
    LoggedOutOfTrade = 3,
    LoggedInToTrade = 5,
    ShownAgain = 5,       // its window, which is open
    TradeInfoChanged = 9, // of an exchange; its data is the RvNotify
};

enum class PluginQuestion {
    WantsToOpen = 0, // not 0: the customer is asked whether it may
    Version = 1,     // as the brokerage counts them
};

// What they look like to the program.
namespace entry
{
using ZelkPluginInit = IZelkPlugin*(CAlertAppServices* services, CWnd* frameManager);
using ZelkPluginFini = void(IZelkPlugin* plugin);
using ZelkPluginUIAction = void(int action, void* data);
using ZelkPluginPreTranslateMessage = bool(const Msg* msg);
using ZelkPluginCmd = double(int question, const char* userID);
} // namespace entry
