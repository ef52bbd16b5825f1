// Windows that want the same list at the same time ask for it once: a report reaches all of them in one message, and
// each shows the day's orders. No answer is older than the wish for it.
#pragma once

#include "LmProxy2/Request.h"

class CListLine
{
public:
    // The request runs already. It gets the answer of the next question that leaves.
    static void Enter(ITSRequest& request, const ITSRequest::Caller& caller);

private:
    struct Line;
    static CString Describe(const ITSRequest& request, const ITSRequest::Caller& caller);
    static void Serve(const CString& question);
};
