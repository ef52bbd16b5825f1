// The service's configuration: an XML text with an element for each setting.
#pragma once

#include "core/Text.h"

#include <vector>

struct TSSettings {
    CString stockServer;
    CString stockTradeServer;
    CString hongKongServer;
    CString hongKongTradeServer;

    int stockCheckPeriod = 0; // seconds; 0 checks nothing
    int hongKongCheckPeriod = 0;
    int stockPasswordLevel = 0;
    int futurePasswordLevel = 0;
    int hongKongPasswordLevel = 0;
    int encrypt = 1;
    CString encryptMethod;
    int logLevel = 7; // bits: contents of trading replies 1, of signed ones 2, of queries 4
    int socketOrder = 0;
    int socketEncrypt = 0;
    int stockOrderExpireTime = 30;
    int futureOrderExpireTime = 30;
    int stockResetTime = 200; // hhmm
    int futureResetTime = 130;
    int kysEncrypt = 1;
    CString kysEncryptMethod;

    struct Timeouts { // seconds
        int query = 120;
        int trade = 120;
        int manyOrders = 120;
    };
    Timeouts http;
    Timeouts socket;

    // What both sides know and nobody else: the lines that keys are made of, and the text that protects fields.
    std::vector<CString> keyTexts;
    CString fieldKey;
};

// A missing setting keeps its value, and so does a number with anything but digits. False when the text is no
// configuration; then nothing changes.
bool ReadSettings(const CString& xml, TSSettings& settings);
