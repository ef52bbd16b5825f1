// The program runs once for each user and each writable folder; later starts tell the running one what they were asked
// for, and end.
#pragma once

#include "core/Text.h"
#include "core/Thread.h"

class CSingleInstance
{
public:
    CSingleInstance() = default;
    ~CSingleInstance();
    CSingleInstance(const CSingleInstance&) = delete;
    CSingleInstance& operator=(const CSingleInstance&) = delete;

    // False when another process of the user has this name, be it one that hangs. A crash gives it free too.
    bool Acquire(const CString& name);
    // The same, but at once: for who tries it again and again. errno tells why not.
    bool Bind(const CString& name);

    // From now on, and for all who have called before, `receive` gets what later starts say, on a thread of its own.
    // Only processes of the same user are heard.
    template <class Receive>
    void Listen(Receive receive)
    {
        listener_ = CWorkerThread([this, receive](const CEvent&) {
            CString text;
            while (WaitForText(text))
                receive(text);
        });
    }
    void StopListening();

private:
    bool WaitForText(CString& text) const; // false: the end

    int socket_ = -1;
    CWorkerThread listener_;
};

// To the running instance. False: there is none of this user.
bool TellInstance(const CString& name, const CString& text);

// What its environment said when it was started. Empty: nothing, or there is none.
CString GetInstanceVariable(const CString& name, const CString& variable);
