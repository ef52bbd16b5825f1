// A program that carries its maker's signature in a last line of its own, behind all that is run.
#pragma once

#include "core/Text.h"

CString SignProgram(CString program, const CString& keyFile, const CString& password);
bool HasSignature(std::string_view program); // whoever's
bool IsSignedBy(const CString& certificateFile, std::string_view program);
