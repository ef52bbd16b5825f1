// What the data server pushes beside quotes, read from its bytes. Whatever is shorter than it says is nothing.
#pragma once

#include "core/Time.h"

#include <optional>

// An order to the program, or a message to its customer.
struct ServerMessage {
    enum class Order { ForceLogout = 1, LoginAgain = 2, Text = 3, ChangeServerGroup = 4 };
    enum class Target { Everybody = 1, User = 2, UsersBeginningWith = 3, TradingUser = 4, AnyTradingUser = 5 };

    bool IsFor(std::string_view applicationID, const CString& user) const;

    Order order{};
    CString application;
    Target targetKind{};
    CString target;
    CString frameTime; // of an order: "20261226-093000"
    CString serverGroup;
    CString text;

    // Of a text alone.
    bool isUnicode = false; // the older form comes beside it, for older programs
    CString region;
    CTime time;
    CString source;
    int sequence = 0;
    CString title;
    CString address;
};
bool IsForCustomer(const ServerMessage& message); // who is logged in

// The older form is in the code page of the region, unless it declares another one.
std::optional<ServerMessage> ReadServerMessage(std::string_view bytes, const CString& region);

struct StrategyPush {
    int kind = 0;
    CString text;
};
std::optional<StrategyPush> ReadStrategyPush(std::string_view bytes);

struct SensorPush {
    int kind = 0;
    CString sensor;
    CString text;
};
std::optional<SensorPush> ReadSensorPush(std::string_view bytes);
