/*
 * Puts a script with the given name first in PATH, so that programs started by name reach it. The
 * script leaves its arguments in a note, which AwaitArguments polls for, reads and removes to make
 * room for the next call.
 */
#include "core/testing/TestCommand.h"

#include <filesystem>
#include <fstream>
#include <thread>

CTestCommand::CTestCommand(const CString& name)
    : folder_(std::filesystem::temp_directory_path() / "command-XXXXXX"), name_(name), formerPath_(std::getenv("PATH"))
{
    if (!mkdtemp(folder_.data())) throw std::runtime_error("no folder for the command");
    const CString script = folder_ + "/" + name;
    // A call without arguments still writes one line break, which tells it from the empty answer
    // after 60 seconds.
    std::ofstream(script) << "#!/bin/sh\nprintf '%s\\n' \"$@\" > $0.part && mv $0.part $0.asked\n";
    std::filesystem::permissions(script, std::filesystem::perms::owner_all);
    setenv("PATH", (folder_ + ":" + formerPath_).c_str(), 1);
}

CTestCommand::~CTestCommand()
{
    setenv("PATH", formerPath_.c_str(), 1);
    std::error_code ignored;
    std::filesystem::remove_all(folder_, ignored);
}

CString CTestCommand::AwaitArguments()
{
    using namespace std::chrono;
    const CString note = folder_ + "/" + name_ + ".asked";
    for (const auto end = steady_clock::now() + 60s; !std::filesystem::exists(note); std::this_thread::sleep_for(1ms))
        if (steady_clock::now() > end) return {};
    std::ifstream file(note);
    CString arguments(std::istreambuf_iterator<char>(file), {});
    std::filesystem::remove(note);
    return arguments;
}
