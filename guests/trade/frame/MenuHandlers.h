// A service's menu may name the class that opens one of its pages. The page gets a window of its own; whatever tells
// who the customer is goes only to the servers of his login.
#pragma once

#include "core/Time.h"
#include "ui/Object.h"

class CWnd;

class CMenuCustomHandler : public CObject
{
public:
    struct Call {
        CString page;
        CString service;
        int function = 0;
    };
    virtual bool Execute(CWnd& owner, const Call& call);
};

// What the service's file says of the function goes before the class and the page that are given.
bool RunTradeMenuHandler(CWnd& owner, const CString& className, CMenuCustomHandler::Call call);

// The first four "%s" become user id, date, time and a digest of these; all else stays as it is.
CString FormatCertificatePage(const CString& page, int function, const CString& userID, CTime now);
