// The plug-in's two logs. Nothing secret goes there: requests bring a text of their own for them.
#pragma once

#include "core/Text.h"

enum class Log { Transport, Requests };

void WriteLog(Log log, int level, const CString& line);
