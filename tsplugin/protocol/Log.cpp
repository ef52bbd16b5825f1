/*
 * Passes lines of level 8 or lower to LogLine, whichever log is named.
 */
#include "protocol/Log.h"

#include "core/Log.h"

void WriteLog(Log, int level, const CString& line)
{
    if (level <= 8) LogLine(line);
}
