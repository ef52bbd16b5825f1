// The brokerage's addresses on the web: the section "Web" of "ky.ini". What has no address is not offered.
#pragma once

#include "core/Text.h"

enum class WebSetting {
    ProductPage,
    ServicePage,
    SupportPage,
    PartnerServer, // the host for which links say "[Partner.HTMLSERVER]"
    Hosts,         // beside the HTML server, those that may learn who the customer is; with "," between them
    SpeedTest,     // measures the customer's line in his browser
    NoticeHistory, // older messages of the brokerage; "@TSID" is the trading service
};

CString GetWebSetting(WebSetting setting);
