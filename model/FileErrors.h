// Tells why a file could not be read or written, in the customer's words (kyCommon/ErrorState.h).
#pragma once

enum class FileError;

void kySetFileError(FileError error);
