/*
 * Turns the kind of a file error into a text and sets it as the error; kinds without a case of
 * their own get the general FileUnusable.
 */
#include "model/FileErrors.h"

#include "core/File.h"
#include "kyCommon/ErrorState.h"
#include "resources/texts/Pages.h"

void kySetFileError(FileError error)
{
    switch (error) {
    case FileError::NotFound: return kySetErrCode(text::FileNotFound);
    case FileError::AccessDenied: return kySetErrCode(text::FileForbidden);
    case FileError::InUse: return kySetErrCode(text::FileInUse);
    case FileError::DiskFull: return kySetErrCode(text::DiskFull);
    default: return kySetErrCode(text::FileUnusable);
    }
}
