// The documents in which a service's plug-in lays out its menus and trade views, each with the root "ZTConfig". To ask
// for one loads the plug-in; without that they are empty nodes.
#pragma once

#include "core/Xml.h"

struct CLayoutBuilder {
    // Its groups of views and its menus, without those that are only for markets outside the mask.
    static CXmlNode GetMenuXML(unsigned mask, const CString& service);
    static CXmlNode GetTradeViewSetXML(const CString& service);
    static CXmlNode GetTradeBookXML(const CString& service);
};
