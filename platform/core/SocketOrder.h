// The thread sanitizer sees no order between the two ends of a connection, so all that one end has prepared for the
// other looks like a race. Both call this before they send and after they have received; other builds have nothing
// here.
#pragma once

#ifdef __SANITIZE_THREAD__
#include <atomic>

inline std::atomic<int> socketPassages;
inline void KeepSocketOrder() { ++socketPassages; }
#else
inline void KeepSocketOrder() {}
#endif
