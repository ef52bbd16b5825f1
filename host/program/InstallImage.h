// Programs that were downloaded. Only what the maker has signed is ever run, and an update only once this program has
// ended.
#pragma once

#include "core/Text.h"

// The certificate lies beside the program, in "Maker.crt". The house market has one of its own for as long as it runs.
void TrustMaker(const CString& (*getCertificate)());
bool IsMakersProgram(std::string_view program);
bool IsNotForged(std::string_view file); // it carries no signature, or the maker's

// Checked again, and then run without arguments. False: it was not, and the log says why.
bool RunMakersProgram(const CString& path);

void SetInstallImage(const CString& path); // for the end; empty: none
const CString& GetInstallImage();
void RunInstallImage();
