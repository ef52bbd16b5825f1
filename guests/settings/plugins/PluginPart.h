// Plug-ins with windows of their own. Each is loaded once, when it is first wanted, and ends with the program or when
// it asks for that.
#pragma once

#include "RvProxy/Notify.h"
#include "core/Library.h"
#include "program/ProgramPart.h"
#include "settings/plugins/ZelkPlugin.h"

#include <map>

class CPluginHostCallback final : public IPluginCallback
{
public:
    void SetTarget(class CPluginPart* target) { target_ = target; }
    void OnPluginRequest(IZelkPlugin& plugin, int request) override;

private:
    CPluginPart* target_ = nullptr;
};

class CPluginPart : public CProgramPart
{
public:
    explicit CPluginPart(CFrameMgr& manager);

    // By its bare name; one that is open comes to the front. False: it is missing or can't work.
    bool LoadPlugin(const CString& name);
    void UnloadPlugin(const IZelkPlugin& plugin); // after whatever it is doing now
    void PluginUIAction(PluginAction action, void* data = nullptr);

    bool PreTranslateMessage(const Msg& msg) override;
    void OnProgramStart() override;
    void OnProgramEnd() override { UnloadAllPlugins(); }

private:
    struct Plugin {
        HINSTANCE library;
        IZelkPlugin* object;
    };
    static void End(const Plugin& plugin);
    void UnloadAllPlugins();
    void OnUnload(CString name);
    void OnKysNews(const KYSNotify& notify);
    int OnRvNotify(const RvNotify& notify);
    void RunTradingPluginCmd();

    CFrameMgr& manager_;
    CPluginHostCallback callback_;
    std::map<CString, Plugin> plugins_;
};
