// The lists of a pane that a server is sorting. What is still open ends with the map.
#pragma once

#include "RvProxy/CmdService.h"

#include <map>

class CSortRequestMap
{
public:
    CSortRequestMap();
    ~CSortRequestMap();
    CSortRequestMap(const CSortRequestMap&) = delete;
    CSortRequestMap& operator=(const CSortRequestMap&) = delete;

    int Create(IRvCmdSink& sink, const CString& request); // its id; 0: no server sorts, or there is nothing to sort

    // False: there is no such request.
    bool Start(int id);
    bool Stop(int id);
    bool Close(int id);
    bool Contains(int id) const { return requests_.contains(id); }

    CString GetResult(int id, int token) const; // by the token that the sink was told; empty: there is none

private:
    IRvCommand* Find(int id) const;

    std::map<int, std::unique_ptr<IRvCommand>> requests_;
};
