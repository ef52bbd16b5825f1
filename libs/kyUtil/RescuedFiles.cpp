/*
 * Collects paths until TakeRescued hands them over and empties the list.
 */
#include "kyUtil/RescuedFiles.h"

namespace
{
std::vector<CString> rescued;
} // namespace

void NoteRescued(const CString& path) { rescued.push_back(path); }

std::vector<CString> TakeRescued() { return std::exchange(rescued, {}); }
