#include "core/OwnFile.h"

#include <fcntl.h>
#include <unistd.h>

bool ClaimFile(const CString& path)
{
    const int file = ::open(MakePath(path).c_str(), O_WRONLY | O_CREAT | O_EXCL | O_CLOEXEC, 0666);
    return file >= 0 && ::close(file) == 0;
}
