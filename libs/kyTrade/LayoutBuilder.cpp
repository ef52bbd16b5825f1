/*
 * Reads a service's XML texts from its plug-in through one common function. Only the menu is
 * filtered by markets; as the text is parsed anew on each call, the cuts don't touch what the
 * plug-in holds.
 */
#include "kyTrade/LayoutBuilder.h"

#include "LmProxy2/LmProxy.h"
#include "LmProxy2/border/TradePlugin.h"
#include "kyTrade/TradeKeys.h"

namespace
{
CXmlNode Read(const CString& service, DUDObject::TextResource which)
{
    const std::shared_ptr<ITSObject> object = LmpGetTSObject(service);
    const std::string* const text = object ? object->GetPlugin().GetTextResource(which) : nullptr;
    return text ? ParseXml(*text) : CXmlNode();
}

void KeepMarkets(const CXmlNode& parent, unsigned mask)
{
    for (CXmlNode child : parent.GetChildren()) {
        const unsigned markets = child.GetInt(tradekey::MarketMask);
        // One common bit is enough to stay: with mask 0x01 a node of 0x03 stays, and one of 0x06
        // goes with all below it. A node of 0 is not limited.
        if (markets != 0 && !(markets & mask)) child.Remove();
        else KeepMarkets(child, mask);
    }
}
} // namespace

CXmlNode CLayoutBuilder::GetMenuXML(unsigned mask, const CString& service)
{
    const CXmlNode layout = Read(service, DUDObject::Layout);
    KeepMarkets(layout, mask);
    return layout;
}

CXmlNode CLayoutBuilder::GetTradeViewSetXML(const CString& service) { return Read(service, DUDObject::ViewSets); }
CXmlNode CLayoutBuilder::GetTradeBookXML(const CString& service) { return Read(service, DUDObject::TradeBook); }
