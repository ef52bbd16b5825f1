// The lines on which the brokerage pushes what happens to orders: to the accounts' owners, and to the sales
// representatives who watch them. The rows are the day's events in the book, so none is lost while a line is down.
#pragma once

#include "LmProxy2/MessageSource.h"
#include "brokerage/Customer.h"
#include "core/Thread.h"
#include "exchange/AccountReports.h"

#include <mutex>

namespace brokerage
{
const char* GetReportChannel(Venue venue); // the message id for an account's owner

// For its owner: numbered fields.
CString WriteReport(const Report& report);
// For whoever watches the account: columns of fixed width.
CString WriteReportLine(const Report& report);
house::IAccountReports::Row WriteReportRow(const Report& report); // in words

class CReportLines final : public IMessageSource
{
public:
    void Connect(const MsgConnection& connection, IMessageReceiver& receiver) override;
    void Disconnect(const CString& id) override;
    void Subscribe(const CString& id, const CString& key) override;
    void Unsubscribe(const CString& id, const CString& key) override;

    // From any thread.
    void Watch(int number, bool isWanted);
    bool IsWatched(int number);
    void Break(int milliseconds); // 0 mends them

    // Nothing is told but in here. It has work when `due` is set, and after each change of the book.
    void Publish(CBook& book, CPasswordCheck& passwords);
    const CEvent due;

private:
    struct Topic {
        int day = 0;
        std::size_t sent = 0;
    };
    struct Line {
        IMessageReceiver* receiver = nullptr;
        std::vector<MsgConnection> waiting; // who has not been let in yet
        std::vector<CCustomer> customers;
        bool isBus = false;
        MsgStatus status = MsgStatus::None;
        std::map<CString, Topic> topics;
    };

    void LetIn(const CString& id, Line& line, CPasswordCheck& passwords) const;
    const Account* FindAccount(CBook& book, const CString& id, const Line& line, const CString& key) const;

    std::mutex gate_; // guards what follows
    std::map<CString, Line> lines_;
    std::set<int> watched_;
    std::int64_t brokenUntil_ = 0;
};
} // namespace brokerage
