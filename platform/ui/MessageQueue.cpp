#include "ui/inside/MessageQueue.h"

#include "core/Thread.h"
#include "ui/Message.h"
#include "ui/Wnd.h"
#include "ui/inside/Presses.h"

#include <QCoreApplication>
#include <QEvent>
#include <QScopedValueRollback>
#include <chrono>
#include <deque>
#include <mutex>
#include <semaphore>

namespace
{
using Clock = std::chrono::steady_clock;

const auto kWake = static_cast<QEvent::Type>(QEvent::registerEventType());

// After so long, timers, input and paints have their turn before the next messages.
constexpr auto kLongestRun = std::chrono::milliseconds(8);

struct Posted {
    HWND window;
    std::unique_ptr<message::Parcel> parcel;
    std::optional<Presses::Origin> origin; // his press that has led to it
};

// Lies on the stack of the thread that waits.
struct Sent {
    HWND window;
    const Msg& msg;
    std::binary_semaphore done{0};
};

class MessageQueue : public QObject
{
public:
    void Add(Posted posted)
    {
        posted_.push_back(std::move(posted));
        Wake();
    }

    void Add(Sent& sent)
    {
        sent_.push_back(&sent);
        Wake();
        waits_.due.SetEvent();
    }

    bool IsEmpty() const { return sent_.empty() && posted_.empty(); }

    void ReleaseSenders()
    {
        for (Sent* const sent : sent_)
            sent->done.release();
        sent_.clear();
    }

protected:
    bool event(QEvent* event) override;

private:
    static void ServeWait();
    bool IsOneDue() const { return !sent_.empty() || (!onlySent_ && !posted_.empty()); }

    struct Next {
        Sent* sent = nullptr;
        Posted posted;
    };
    Next Take();

    // One waiting event is enough for any number of messages.
    void Wake()
    {
        if (!awake_) QCoreApplication::postEvent(this, new QEvent(kWake));
        awake_ = true;
    }

    std::deque<Posted> posted_;
    std::deque<Sent*> sent_;
    bool awake_ = false;
    bool onlySent_ = false;
    const WaitService waits_{&ServeWait};
};

// Guards the queue and all that is in it. Other threads may post before it exists and after its end.
std::mutex gate;
MessageQueue* queue = nullptr;
thread_local bool isWindowsThread = false;

// What is sent overtakes what was posted. While more is waiting, the next event is on its way before this message
// is handled: its handler may open a modal loop, and that must go on with the rest.
MessageQueue::Next MessageQueue::Take()
{
    const std::scoped_lock guard(gate);
    Next next;
    if (!sent_.empty()) {
        next.sent = sent_.front();
        sent_.pop_front();
    } else if (IsOneDue()) {
        next.posted = std::move(posted_.front());
        posted_.pop_front();
    }
    if (IsOneDue()) Wake();
    return next;
}

// While the windows' thread waits for another one, that one is answered and the windows are painted; all else waits.
void MessageQueue::ServeWait()
{
    const QScopedValueRollback waiting(queue->onlySent_, true);
    QCoreApplication::processEvents(QEventLoop::ExcludeUserInputEvents | QEventLoop::ExcludeSocketNotifiers |
                                    QEventLoop::X11ExcludeTimers);
    const std::scoped_lock guard(gate);
    if (!queue->IsEmpty()) queue->Wake();
}

bool MessageQueue::event(QEvent* event)
{
    if (event->type() != kWake) return QObject::event(event);
    {
        const std::scoped_lock guard(gate);
        awake_ = false;
    }
    const auto end = Clock::now() + kLongestRun;
    do {
        const Next next = Take();
        const Presses::Handling origin(next.posted.origin);
        if (next.sent) {
            // A dialog that the handler opens during a wait gets what is posted, too.
            const QScopedValueRollback handling(onlySent_, false);
            message::Deliver(next.sent->window, next.sent->msg);
            next.sent->done.release();
        } else if (next.posted.parcel) {
            message::Deliver(next.posted.window, next.posted.parcel->Open());
        } else {
            break;
        }
    } while (Clock::now() < end);
    return true;
}

// Closes the gate before the queue goes.
class QueueOwner : public QObject
{
public:
    QueueOwner()
    {
        isWindowsThread = true;
        const std::scoped_lock guard(gate);
        queue = &queue_;
    }
    ~QueueOwner() override
    {
        const std::scoped_lock guard(gate);
        queue = nullptr;
        queue_.ReleaseSenders();
    }

private:
    MessageQueue queue_;
};
} // namespace

std::unique_ptr<QObject> StartMessageQueue() { return std::make_unique<QueueOwner>(); }

bool AreMessagesWaiting()
{
    const std::scoped_lock guard(gate);
    return queue && !queue->IsEmpty();
}

void message::Send(HWND window, const Msg& msg)
{
    if (isWindowsThread) return Deliver(window, msg);
    Sent sent{window, msg};
    {
        const std::scoped_lock guard(gate);
        if (!queue) return;
        queue->Add(sent);
    }
    sent.done.acquire();
}

void message::Post(HWND window, std::unique_ptr<Parcel> parcel)
{
    const std::scoped_lock guard(gate);
    if (!queue) return;
    const std::optional<Presses::Origin> origin = isWindowsThread ? Presses::Get().GetHandled() : std::nullopt;
    queue->Add({window, std::move(parcel), origin});
}
