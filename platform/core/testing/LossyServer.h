// A server on this machine to which packets get lost, as if a cable had been pulled, until the line is mended.
#pragma once

#include "core/Text.h"

class CLossyServer
{
public:
    enum class Loses { Everything, WhatIsSaid }; // with the second one connections stand

    explicit CLossyServer(Loses loses);
    ~CLossyServer();
    CLossyServer(const CLossyServer&) = delete;
    CLossyServer& operator=(const CLossyServer&) = delete;

    CString GetAddress() const; // ends with "/"

    // Mends the line, and waits longer than a system pauses between its first attempts: whether anything arrives.
    bool HearsAfterwards();

private:
    const int listener_;
};
