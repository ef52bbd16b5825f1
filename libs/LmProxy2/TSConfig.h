// How a trading service is set up: one XML file in the folder "Config". demo/brokerage/BRUX.xml shows what it may hold.
#pragma once

#include "core/Xml.h"

class ITSConfig
{
public:
    explicit ITSConfig(CXmlNode root) : root_(std::move(root)) {}

    CString GetID() const { return root_.GetAttribute("TSID"); }
    CString GetName() const { return root_.GetAttribute("Name", GetID()); }
    CString GetPluginName() const { return root_.GetAttribute("Plugin"); }
    int GetSupportTrade() const { return root_.GetInt("Markets"); } // bits of DUDObject::MarketFlag

    // Its server runs within the program, and tells the plug-in's settings itself.
    bool IsLocal() const { return root_.GetInt("Local") != 0; }
    CXmlNode GetInitData() const { return root_.SelectSingleNode("TSInitData"); }

    // The entries of one of its lists, such as "Markets"; none when it has no such list.
    std::vector<CXmlNode> GetList(const CString& name) const { return root_.SelectSingleNode(name).GetChildren(); }
    CXmlNode GetSetting(const CString& name) const { return root_.SelectSingleNode(name); }

private:
    CXmlNode root_;
};
