#pragma once

#include "core/Text.h"

class CkyDoc;

// For a customer who can't be asked any more: what he has not saved yet, also on the way back, gets files beside his
// others.
void KeepPages(CkyDoc& document);

// While he works on: saves what he need not be asked about. The files of all else, first that of the page that is
// shown, which is empty when that is stored, then those of pages that he has left.
std::vector<CString> StorePages(CkyDoc& document);

// A file of those joins his others, whose names are not its own. Its path there, or empty.
CString TakeStoredPage(const CString& file);
