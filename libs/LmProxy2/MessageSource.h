// Where pushed reports come from. The library knows one source at a time, which holds all connections.
#pragma once

#include "core/Text.h"

enum class MsgStatus {
    None = 0,
    Connected = 100,
    Reconnected = 101,
    Failed = 200,
    Lost = 201,
    Refused = 202,
    NoResponse = 205, // the connection may still stand
};

enum class MsgDataMode { Push = 0, HttpStream = 1, HttpPull = 2, Bus = 3 };

struct MsgConnection {
    CString id;
    CString server;
    int port = 0;
    MsgDataMode mode = MsgDataMode::Push;
    CString service; // empty for the message bus
    CString user;
    CString account;
    CString secret; // password or key: never logged
    CString text;   // as the login gave it
};

// From any thread, also from inside a call of the library. What nobody has asked for is dropped.
class IMessageReceiver
{
public:
    virtual void OnStatus(const CString& id, MsgStatus status) = 0;
    // New rows, or known ones again. They count from 1 and leave no gap.
    virtual void OnRows(const CString& id, const CString& key, int first, const std::vector<CString>& rows) = 0;
    virtual void OnReset(const CString& id, const CString& key) = 0;
    virtual void OnInstance(const CString& id, const CString& key, const CString& text) = 0;
    // Fields are "number 0x06 text", with 0x07 between them; 0x05 ends the header, whose 3 and 4 are id and key.
    virtual void OnDynamicData(const CString& data) = 0;
    virtual void OnReport(const CString& text) = 0;

protected:
    ~IMessageReceiver() = default;
};

// Called on the windows' thread; all operations return at once.
class IMessageSource
{
public:
    virtual ~IMessageSource() = default;

    // It mends a lost connection by itself.
    virtual void Connect(const MsgConnection& connection, IMessageReceiver& receiver) = 0;
    virtual void Disconnect(const CString& id) = 0; // also ends its subscriptions

    // The rows that there are, then what comes.
    virtual void Subscribe(const CString& id, const CString& key) = 0;
    virtual void Unsubscribe(const CString& id, const CString& key) = 0;
};
