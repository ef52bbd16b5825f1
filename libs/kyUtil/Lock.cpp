#include "kyUtil/Lock.h"

namespace
{
// The locks that this thread reads under, each as often as it took it.
thread_local std::vector<const CRWLock*> reading;

int CountOwn(const CRWLock* lock) { return static_cast<int>(std::ranges::count(reading, lock)); }
} // namespace

// While the windows' thread waits here, it answers what is sent to its windows. That may begin another write under the
// same lock, which ends first and passes the sign on.
void CRWLock::lock()
{
    writer_.lock();
    for (bool hasWaited = false;; hasWaited = true) {
        {
            const std::scoped_lock guard(gate_);
            if (readers_ == CountOwn(this)) { // a writer may read in between
                if (hasWaited) drained_.SetEvent();
                return;
            }
            isWriterWaiting_ = true;
        }
        drained_.Wait();
    }
}

void CRWLock::lock_shared()
{
    const bool isNested = CountOwn(this) > 0;
    if (!isNested) writer_.lock();
    {
        const std::scoped_lock guard(gate_);
        ++readers_;
    }
    if (!isNested) writer_.unlock();
    reading.push_back(this);
}

void CRWLock::unlock_shared()
{
    reading.erase(std::ranges::find(reading, this));
    const std::scoped_lock guard(gate_);
    if (--readers_ == 0 && std::exchange(isWriterWaiting_, false)) drained_.SetEvent();
}
