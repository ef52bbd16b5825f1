// Work that may take long, as whatever waits for the disk, without holding up other threads.
#pragma once

#include <functional>

// Returns once the work is done. The windows' thread leaves it to another one, and goes on answering what is sent to
// its windows, and painting them. All that it gives away so is done in the order of the calls, for one may come while
// another one waits. What the work uses must not be changed meanwhile, and no dialog may open.
void RunBeside(const std::function<void()>& work);

bool IsWorkingBeside(); // some of it is not done yet; any thread
