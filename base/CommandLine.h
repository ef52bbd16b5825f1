// The arguments of a start as commands: "/SetKys host/path -Embedding".
#pragma once

#include "core/Text.h"

struct CommandLinePair {
    CString name;  // without its "/" or "-"; empty for a word that follows no command
    CString value; // the next word, whatever it is
};

inline std::vector<CommandLinePair> ReadCommandLine(const std::vector<CString>& arguments)
{
    std::vector<CommandLinePair> pairs;
    for (auto word = arguments.begin(); word != arguments.end();) {
        CommandLinePair& pair = pairs.emplace_back();
        if (word->starts_with('/') || word->starts_with('-')) pair.name = Mid(*word++, 1);
        if (word != arguments.end()) pair.value = *word++;
    }
    return pairs;
}
