// What the program file says about itself.
#pragma once

#include <string_view>

struct Edition {
    std::string_view company; // also the first part of where its settings are kept
    std::string_view maker;
    std::string_view product; // the second part
    std::string_view application;
    std::string_view executable;
    std::string_view id; // tells editions on one machine apart
    std::string_view configuration;
    std::string_view tradeLogin; // a mark here makes the login to the trading services the program's login
    std::string_view version;
};

inline constexpr Edition kEdition{
    .company = "Kyro",
    .maker = "Kyro",
    .product = "ZelkOrvane",
    .application = "ZelkOrvane控制台",
    .executable = "kyroBruxAP",
    .id = "KYROBRUXAP",
    .configuration = "KYROBRUXAP.XML",
    .tradeLogin = "",
    .version = "1.0.0.4",
};
