// A disk that takes no more than the first bytes of any file, as long as this lives.
#pragma once

#include <csignal>
#include <sys/resource.h>

class CFullDisk
{
public:
    CFullDisk()
    {
        std::signal(SIGXFSZ, SIG_IGN);
        getrlimit(RLIMIT_FSIZE, &usual_);
        const rlimit small{16, usual_.rlim_max};
        setrlimit(RLIMIT_FSIZE, &small);
    }
    ~CFullDisk() { setrlimit(RLIMIT_FSIZE, &usual_); }
    CFullDisk(const CFullDisk&) = delete;
    CFullDisk& operator=(const CFullDisk&) = delete;

private:
    rlimit usual_{};
};
