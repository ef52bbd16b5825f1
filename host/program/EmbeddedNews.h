// The news of a partner, in the customer's browser. The login names the service that makes the token for them.
#pragma once

#include "core/Http.h"
#include "core/Thread.h"
#include "ui/Wnd.h"

class CEmbeddedNews : public CWnd
{
public:
    CEmbeddedNews();
    ~CEmbeddedNews() override;

    static bool IsOffered();
    void Open(CWnd& owner); // returns at once

private:
    void OnToken(CString token);

    CString page_; // with a place for the token; empty while none is awaited
    CHttpClient client_;
    CWorkerThread request_;
};
