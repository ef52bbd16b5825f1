// Posted messages, and those that other threads send, on their way to the windows' thread.
#pragma once

#include <QObject>
#include <memory>

// Starts the queue on the calling thread, which is the windows' from now on. When the returned object ends, whoever
// still waits for an answer goes on without one, and what was posted is freed.
std::unique_ptr<QObject> StartMessageQueue();

bool AreMessagesWaiting();
