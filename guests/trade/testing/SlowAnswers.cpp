#include "trade/testing/SlowAnswers.h"

#include "LmProxy2/Session.h"
#include "kyTrade/DealMgr.h"

CSlowAnswers::CSlowAnswers(To which, CString page)
    : page_(std::move(page)),
      brokerage_(DealMgr()->GetTSObject()->GetConfig().GetInitData().SelectSingleNode("StockServer").GetText())
{
    const CString slow = line_.GetAddress();
    const bool areOrders = which == To::Orders;
    DealMgr()->GetTSObject()->GetPlugin().SetServers(
        areOrders ? brokerage_ : slow, areOrders ? slow : brokerage_, {}, {});
}

CSlowAnswers::~CSlowAnswers()
{
    Release();
    LetOthersPass();
}

CWorkerThread CSlowAnswers::ReleaseAtEnd()
{
    return CWorkerThread([this](const CEvent& stop) {
        while (DealMgr() && !stop.Wait(1)) {
        }
        Release();
    });
}

void CSlowAnswers::LetOthersPass() { LmpUseServers(*DealMgr()->GetTSObject(), {}); }

WebReply CSlowAnswers::Carry(const WebRequest& request)
{
    HttpRequest own{.address = brokerage_ + request.target.substr(1), .body = request.body, .post = true};
    for (const auto& [name, value] : request.headers)
        if (CompareNoCase(name, "Host") != 0 && CompareNoCase(name, "Content-Length") != 0)
            own.headers.Set(name, value);
    if (isHeldBack_) goOn_.Wait();
    HttpReply reply = CHttpClient().Send(own);
    if (request.target.find(page_) != CString::npos) {
        isAnyWaiting_ = true;
        goOn_.Wait();
    }
    if (areLost_) return {.status = 502};
    return {.status = reply.status, .headers = std::move(reply.headers), .body = std::move(reply.body)};
}
