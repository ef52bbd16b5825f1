// A question to a trading server, and its answer. It runs on a thread of its own, once, and is never sent again:
//
//     request_ = LmpRequest_QueryAll(object);
//     request_->SetAccountInfo(account);
//     request_->Call(GetSafeHwnd(), kOrders);
//     ... on WM_REQUESTDONE:  if (const auto orders = LmpResult_QueryAll(request_->GetResult())) ...
#pragma once

#include "LmProxy2/TSObject.h"
#include "LmProxy2/border/TradePlugin.h"
#include "core/Thread.h"
#include "ui/Message.h"

#include <any>

// Once for each request that was not cancelled. It may be that of an earlier request with the same cookie.
inline constexpr Message<void(int cookie)> WM_REQUESTDONE{0x539};

// Who asks.
struct LMP_ACCOUNT_INFO {
    LMP_ACCOUNT_INFO() = default;
    LMP_ACCOUNT_INFO(const AccInfo& account);

    AccountKind kind = AccountKind::None;
    CString tradeID;
    CString userID;
    CString password; // never logged
    CString branch;
};

// A command of the plug-in.
struct TSCommandID {
    int group = 0;
    int number = 0;
    friend bool operator==(TSCommandID, TSCommandID) = default;
};

struct ITSResult {
    enum Code { Good = 0, Unreadable = 8000, Broken = 8001, NoCommand = 8003, Refused = 8200, LoggedOut = 8300 };
    enum class Delivery {
        Answered, // by the server, be it with a refusal
        NotSent,
        Unknown, // it may have arrived, and been carried out
    };

    bool IsGood() const { return code == Good; }
    CString GetErrorText() const; // for the customer: "description(error code)"; empty when it has neither

    CXmlNode GetData() const;                 // what an endpoint that was asked by name answered
    CString GetXml() const;                   // the same as a text, within an element "Info"
    std::vector<CXmlNode> GetRecords() const; // each with the attributes F0, F1 ...

    TSCommandID command;
    int code = Good;
    Delivery delivery = Delivery::Answered;
    std::int64_t askedAt = 0; // ticks
    DUDItemList items;        // with the error's code and description, and the server's time
    CString text;             // as the plug-in gave it
    std::any list;            // its records, of a command that makes them (Queries.h)
};
using ResultPtr = std::shared_ptr<const ITSResult>;

struct TSCommand {
    TSCommandID id;
    CString endpoint; // of one that is asked by name
    std::vector<DUDParamRow> rows;
    std::vector<DUDParamRow> context;
    bool isOrder = false; // if it ends after Cancel, the lists of its account are asked anew
    // What a customer asked is not answered after his logout; what became of his orders is.
    bool outlivesLogout = false;
    void (*onAnswer)(ITSObject& object, const ITSResult& result) = nullptr; // before anybody can read the result
    void (*makeList)(ITSResult& result) = nullptr; // of a good answer, which all windows share that ask for it together
};

class ITSRequest : public std::enable_shared_from_this<ITSRequest>
{
public:
    ITSRequest(ITSObject& object, TSCommand command);

    std::uint64_t GetID() const { return id_; } // unique in the process

    // --- Before the call
    void SetAccountInfo(const LMP_ACCOUNT_INFO& account);
    void SetInitialSignString(CString text) { signature_.signedText = std::move(text); }
    // That text, with the customer's certificate; on the windows' thread. False: GetErrorText says why.
    bool Sign(const CAInfo& certificate);
    const CString& GetErrorText() const { return errorText_; }
    int GetErrorCode() const { return errorCode_; }

    // --- Starts it. The window, if there is one, gets WM_REQUESTDONE. False: it was started or cancelled before.
    bool Call(HWND window = {}, int cookie = 0);
    const CEvent& GetDone() const { return done_; } // set when it is complete or cancelled
    bool IsRunning() const;
    void Cancel(); // nobody hears of it any more; what has gone out is not taken back

    ResultPtr GetResult() const; // as often as asked; null while it runs, and after Cancel

    // Starts it and waits, without handling input. Null, and cancelled, when the time is over.
    ResultPtr CallAndWait(int milliseconds);

private:
    friend class CListLine;
    enum class State { New, Running, Complete, Cancelled };
    struct Caller {
        int session = 0;
        HWND window;
        int cookie = 0;
    };

    std::shared_ptr<ITSResult> Execute(const CEvent& end) const;
    void MakeList(ITSResult& result) const;
    void Take(ResultPtr result, const Caller& caller);

    const std::uint64_t id_;
    const std::shared_ptr<ITSObject> object_;
    TSCommand command_;
    std::vector<DUDAccountRecord> accounts_;
    DUDSignature signature_;
    CString errorText_;
    int errorCode_ = 0;
    const CEvent done_{CEvent::Reset::ByHand};

    mutable std::mutex gate_; // guards what follows
    State state_ = State::New;
    ResultPtr result_;
};
using RequestPtr = std::shared_ptr<ITSRequest>;

// Any command of the plug-in; the answer is in its result's records.
RequestPtr LmpRequest(ITSObject& object, TSCommand command);

// An endpoint by its name, without ".aspx". Accounts for Hong Kong ask their own servers.
RequestPtr LmpRequest_MIXQueryData(ITSObject& object, const CString& endpoint, std::vector<CString> parameters = {});
