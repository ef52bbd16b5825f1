// One user of the machine, who starts the real program as a process and reads its log. While he is asked, his folder is
// the writable one of the asking process too.
#pragma once

#include "core/Text.h"

#include <csignal>

class ProgramUser
{
public:
    explicit ProgramUser(const CString& home, const CString& program = "kyroBruxAP");
    ~ProgramUser();

    void LogInByItself(const char* account);
    void SetDisplay(const CString& name) { display_ = name; } // otherwise it has none

    void Start(const std::vector<CString>& arguments = {}) { running_ = Spawn(arguments); }
    // Starts it once more; that process ends by itself. Its status.
    int Run(const std::vector<CString>& arguments = {}) const;
    int End(int signal = SIGTERM);
    void AskToEnd() const; // without waiting for it
    bool IsRunning() const;

    // Until it can be asked to end, which is the last step before its windows.
    bool HasStarted() const;
    // Until the program has logged this so many times. False: it has ended, or the patience.
    bool Sees(const CString& line, int times = 1, int minutes = 3) const;
    int CountInLog(const CString& line) const;

    struct Usage {
        double seconds = 0; // of one core, since its start
        double megabytes = 0;
    };
    Usage GetUsage() const;

private:
    void Enter() const;
    void PrintCrashReports() const;
    int Spawn(std::vector<CString> arguments) const;

    CString home_;
    CString program_;
    CString display_;
    int running_ = 0;
};

// The next start in the writable folder finds the house market trading, whatever the hour of this machine.
void OpenHouseMarket();
