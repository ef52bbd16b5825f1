// Questions to named services of the data server, such as one that sorts long lists. Their answers come later. All of
// it on the windows' thread.
#pragma once

#include "core/Text.h"

#include <memory>

class IRvCmdSink
{
public:
    virtual void OnCommandResult(int id, int token) = 0; // an answer can be fetched by this token
    virtual void OnCommandAbandoned(int id) = 0;

protected:
    ~IRvCmdSink() = default;
};

// Closed by its end.
class IRvCommand
{
public:
    virtual ~IRvCommand() = default;
    virtual int GetID() const = 0; // never 0
    virtual void Prepare(const CString& service, const CString& method, const CString& parameter,
                         const CString& body) = 0;
    virtual void Start() = 0;
    virtual void Stop() = 0;
    virtual CString GetResult(int token) = 0;
};

class IRvCmdService
{
public:
    virtual std::unique_ptr<IRvCommand> CreateCommand(IRvCmdSink& sink) = 0; // null: it takes none

protected:
    ~IRvCmdService() = default;
};

// Null for a server without such services. Then lists are sorted here.
IRvCmdService* RvGetCmdService();
void RvSetCmdService(IRvCmdService* service);
