#include "core/CrashReport.h"

#include "core/File.h"
#include "core/Library.h"

#include <array>
#include <atomic>
#include <csignal>
#include <cstdarg>
#include <cstdio>
#include <cstdlib>
#include <cstring>
#include <dlfcn.h>
#include <exception>
#include <execinfo.h>
#include <fcntl.h>
#include <memory>
#include <ucontext.h>
#include <unistd.h>

namespace
{
// Everything that a crashed program needs is ready before: its memory may be damaged, so nothing is allocated then.
constexpr unsigned kPatience = 5; // seconds, for a report that gets stuck
constexpr int kFrames = 256;      // a paint inside a dialog inside a menu lies deep
std::array<char, 4096> path{};    // up to the date
std::array<char, 512> thrown{};
std::atomic_flag isReporting;

class HandlerStack
{
public:
    HandlerStack() { Set({.ss_sp = room_.get(), .ss_flags = 0, .ss_size = kSize}); }
    ~HandlerStack() { Set({.ss_sp = nullptr, .ss_flags = SS_DISABLE, .ss_size = 0}); }

private:
    static constexpr std::size_t kSize = 64 * 1024;
    static void Set(const stack_t& stack) { ::sigaltstack(&stack, nullptr); }

    const std::unique_ptr<char[]> room_ = std::make_unique_for_overwrite<char[]>(kSize);
};

struct Cause {
    int signal;
    const char* name;
};
constexpr Cause kCauses[] = {
    {SIGSEGV, "ACCESS_VIOLATION"},
    {SIGBUS, "IN_PAGE_ERROR"},
    {SIGILL, "ILLEGAL_INSTRUCTION"},
    {SIGFPE, "ARITHMETIC_ERROR"},
    {SIGABRT, "ABORTED"},
    {SIGTRAP, "BREAKPOINT"}, // the browser engine's way to give up
};

const char* GetName(int signal)
{
    for (const Cause& cause : kCauses)
        if (cause.signal == signal) return cause.name;
    return "";
}

int OpenReport(const CTime& now)
{
    std::array<char, path.size() + 16> name{};
    std::snprintf(name.data(), name.size(), "%s%08d.rpt", path.data(), now.GetDate());
    return ::open(name.data(), O_WRONLY | O_CREAT | O_APPEND | O_CLOEXEC, 0600);
}

// Not dprintf: that asks for memory, and waits for ever when the crash came while memory was handed out.
[[gnu::format(printf, 2, 3)]] void Print(int file, const char* pattern, ...)
{
    std::array<char, 2'048> text;
    va_list values;
    va_start(values, pattern);
    std::vsnprintf(text.data(), text.size(), pattern, values);
    va_end(values);
    std::ignore = ::write(file, text.data(), std::strlen(text.data()));
}

// Names stand as the linker knows them: what makes them readable (c++filt) asks for memory.
void WriteFrame(int file, void* address)
{
    Dl_info place{};
    if (::dladdr(address, &place) == 0 || !place.dli_fname) {
        Print(file, "%16p\n", address);
        return;
    }
    const char* const slash = std::strrchr(place.dli_fname, '/');
    const auto offset = static_cast<char*>(address) - static_cast<char*>(place.dli_fbase);
    Print(file, "%16p  %s+%lX  ", address, slash ? slash + 1 : place.dli_fname, static_cast<long>(offset));
    Print(file, "%s", place.dli_sname ? place.dli_sname : "");
    Print(file, "\n");
}

void WriteRegisters(int file, const mcontext_t& machine)
{
    Print(file, "Registers:\n");
#if defined(__x86_64__)
    constexpr const char* kNames[] = {"R8",
                                      "R9",
                                      "R10",
                                      "R11",
                                      "R12",
                                      "R13",
                                      "R14",
                                      "R15",
                                      "RDI",
                                      "RSI",
                                      "RBP",
                                      "RBX",
                                      "RDX",
                                      "RAX",
                                      "RCX",
                                      "RSP",
                                      "RIP",
                                      "EFL"};
    for (std::size_t place = 0; place < std::size(kNames); ++place)
        Print(file, "%3s:%016llX%s", kNames[place], machine.gregs[place], place % 3 == 2 ? "\n" : "  ");
#elif defined(__aarch64__)
    for (std::size_t place = 0; place < std::size(machine.regs); ++place)
        Print(file, "X%02zu:%016llX%s", place, machine.regs[place], place % 3 == 2 ? "\n" : "  ");
    Print(file, " SP:%016llX   PC:%016llX\n", machine.sp, machine.pc);
#endif
}

void WriteReport(int signal, const siginfo_t& info, const ucontext_t& context)
{
    const CTime now = CTime::GetCurrentTime();
    const int file = OpenReport(now);
    if (file < 0) return;
    const int second = now.GetSecondOfDay();
    Print(file,
          "%.72s\n[%02d:%02d:%02d] Signal %d %s\nFault address: %p\n%s\n",
          "------------------------------------------------------------------------",
          second / 3600,
          second / 60 % 60,
          second % 60,
          signal,
          GetName(signal),
          signal == SIGABRT ? nullptr : info.si_addr,
          thrown.data());
    WriteRegisters(file, context.uc_mcontext);
    Print(file, "\nCall stack:\n");
    std::array<void*, kFrames> frames{};
    const int count = ::backtrace(frames.data(), kFrames);
    for (int frame = 0; frame < count; ++frame)
        WriteFrame(file, frames[frame]);
    Print(file, "\n");
    ::close(file);
}

// The signal is delivered once more when this returns, and then ends the program as if nobody had looked at it.
// Another thread that crashes meanwhile waits for that end.
void OnCrash(int signal, siginfo_t* info, void* context)
{
    while (isReporting.test_and_set())
        ::pause();
    ::alarm(kPatience);
    WriteReport(signal, *info, *static_cast<const ucontext_t*>(context));
    std::signal(signal, SIG_DFL);
    ::raise(signal);
}

void OnTerminate()
{
    try {
        if (std::current_exception()) std::rethrow_exception(std::current_exception());
    } catch (const std::exception& exception) {
        std::snprintf(thrown.data(), thrown.size(), "Exception: %s\n", exception.what());
    } catch (...) {
    }
    std::abort();
}
} // namespace

void InstallCrashReport(const CString& folder, const CString& prefix)
{
    const CString name = MakePath(folder + "\\" + prefix);
    name.copy(path.data(), path.size() - 1);
    void* frame = nullptr;
    ::backtrace(&frame, 1); // loads what the first call needs
    std::set_terminate(OnTerminate);

    PrepareThreadForCrash();
    struct sigaction action {
    };
    action.sa_sigaction = OnCrash;
    action.sa_flags = SA_SIGINFO | SA_ONSTACK;
    for (const Cause& cause : kCauses)
        ::sigaction(cause.signal, &action, nullptr);
}

void PrepareThreadForCrash() { thread_local const HandlerStack stack; }
