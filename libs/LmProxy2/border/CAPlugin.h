// The border between the trading proxy and a certificate plug-in. All calls belong to the thread that began.
#pragma once

#include <string>

// One question about certificates and its answer; which members count depends on the command.
struct CAInfoData {
    enum Command {
        RememberText = 0,    // value 1 keeps text2; value 0 with an empty text2 gives it back
        CheckExpiry = 4,     // text1 subject, value days -> value: Expiry
        FindCertificate = 5, // text1 subject, text2 not empty, value 1: valid ones only -> value, first and last moment
        GetSerial = 6,       // -> text1
        CheckIdentity = 7,   // text1 user id, text2 key text -> value, text1 serial or error, text2 last moment
    };
    enum Expiry { Valid = 1, None = 0, ExpiresSoon = -1, Expired = -2 };

    int command = 0;
    std::string text1;
    std::string text2;
    int value = 0;
};

// What asks for a signature and knows the text to sign.
class ISignSource
{
public:
    virtual ~ISignSource() = default;
    virtual bool ComposeSignText(std::string& text) = 0;
};

class ICAPlugin
{
public:
    virtual int AddRef() = 0;
    virtual int Release() = 0; // at 0 the object is gone

    virtual bool Init(const std::string& text) = 0;

    // caSpec is "type|form": form 1 gives a plain signature (P1), any other a signed message (P7). keyText opens the
    // customer's key.
    virtual bool GetStdSignString(const std::string& userId, const std::string& keyText, const std::string& caSpec,
                                  ISignSource* source, std::string& signedText, std::string& signature) = 0;
    virtual int ReservedCall(int first, int second) = 0; // always 0
    virtual bool SignData(const std::string& userId, const std::string& keyText, const std::string& caSpec,
                          const std::string& data, std::string& signature) = 0;

    virtual bool GetLastError(std::string& text, int& code) = 0; // true when there is one
    virtual void Reset() = 0;
    virtual bool GetCertInfo(CAInfoData& data) = 0;

    // Texts are UTF-8 here, but a server checks the bytes that reach it: they are signed in the code page in which
    // they go out. Big5 until another is set.
    virtual void SetEncoding(const std::string& codePage) = 0;

protected:
    virtual ~ICAPlugin() = default;
};

// What a plug-in exports: a new object that its last holder releases. 0 for a null address.
extern "C" int GetCAPlugin(ICAPlugin** plugin);
