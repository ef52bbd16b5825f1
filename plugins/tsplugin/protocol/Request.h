// One request to the trading server: what goes out, and what its reply means.
#pragma once

#include "protocol/Command.h"
#include "protocol/FormWriter.h"

#include <map>

struct DUDRequest {
    const DUDCommand* command = nullptr;
    CString address;
    CString body;
    CString logText;        // the body without form encoding and secrets
    int timeout = 0;        // seconds
    int connectTimeout = 0; // seconds of these in which the way to the server must stand; 0: all
    CString reply;
    int duration = 0; // milliseconds
    bool mayHaveArrived = false;
    CString error; // why no reply came; the customer reads it
};

// What every request of the plug-in carries.
struct DUDSender {
    DUDClientInfo client;
    const DUDCrypto* crypto = nullptr;
    CString codePage;
    int passwordLevel = 0;
    CTime serverTime;
};

// Fills body and log text.
void BuildRequestBody(DUDRequest& request, DUDCall& call, std::vector<DUDParamRow> rows, const DUDSender& sender);

// The same for several accounts, whose orders travel as XML in one field. With an endpoint's name it carries the
// plain values of a single row.
void BuildCASign(DUDRequest& request, DUDCall& call, std::vector<DUDParamRow> rows,
                 const std::map<CString, DUDOrderSet>& orderSets, bool isNamed, const DUDSender& sender);

// Reads the reply into the call's result. False when the result tells of a failure.
bool ParseReply(const DUDRequest& request, DUDCall& call);
