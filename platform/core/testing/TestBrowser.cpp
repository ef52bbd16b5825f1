/*
 * Puts a script named xdg-open first in PATH, which notes its first argument in a file that
 * AwaitAddress polls for. The destructor restores PATH and deletes the folder.
 */
#include "core/testing/TestBrowser.h"

#include <filesystem>
#include <fstream>
#include <thread>

CTestBrowser::CTestBrowser()
    : folder_(std::filesystem::temp_directory_path() / "browser-XXXXXX"), formerPath_(std::getenv("PATH"))
{
    if (!mkdtemp(folder_.data())) throw std::runtime_error("no folder for the browser");
    const CString script = folder_ + "/xdg-open";
    // The note gets its final name only when it is complete, so the waiting side cannot read half
    // an address.
    std::ofstream(script) << "#!/bin/sh\necho \"$1\" > $0.part && mv $0.part $0.asked\n";
    std::filesystem::permissions(script, std::filesystem::perms::owner_all);
    setenv("PATH", (folder_ + ":" + formerPath_).c_str(), 1);
}

CTestBrowser::~CTestBrowser()
{
    setenv("PATH", formerPath_.c_str(), 1);
    std::error_code ignored;
    std::filesystem::remove_all(folder_, ignored);
}

CString CTestBrowser::AwaitAddress()
{
    using namespace std::chrono;
    const CString note = folder_ + "/xdg-open.asked";
    for (const auto end = steady_clock::now() + 60s; !std::filesystem::exists(note); std::this_thread::sleep_for(1ms))
        if (steady_clock::now() > end) return {};
    CString address;
    std::getline(std::ifstream(note), address);
    // Without this, the next wait would return the same address again.
    std::filesystem::remove(note);
    return address;
}
