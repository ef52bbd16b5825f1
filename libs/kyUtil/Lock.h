// Many read at the same time, one writes alone.
#pragma once

#include "core/Thread.h"

// Take it with std::shared_lock to read and std::scoped_lock to write. A waiting writer goes before new readers, but
// never before a thread that reads already. A writer may read and write again; a reader may not write.
class CRWLock
{
public:
    void lock();
    void unlock() { writer_.unlock(); }
    void lock_shared();
    void unlock_shared();

private:
    CCriticalSection writer_; // held for the whole write; readers only pass through it
    CCriticalSection gate_;   // guards what follows
    int readers_ = 0;
    bool isWriterWaiting_ = false;
    CEvent drained_;
};
