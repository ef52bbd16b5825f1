// Programs that this one starts or looks for.
#pragma once

#include "core/Text.h"

#include <functional>
#include <optional>

// Arguments reach the program as they are: no shell reads them. A name without a slash is looked for as in a shell.
bool StartProgram(const CString& program, const std::vector<CString>& arguments);
std::optional<int> RunProgram(const CString& program, const std::vector<CString>& arguments); // waits for its answer

// Shows a page in the user's browser. Addresses come from pages and servers: only http and https are opened.
// It tries one way after the other without waiting; when none works, `onFailure` is called on a thread of its own.
bool OpenAddress(const CString& address, std::function<void()> onFailure);

// The user's running programs of this file name, with or without ".exe" at its end.
std::vector<int> FindProcesses(const CString& program);
