// What the user hears. Nothing waits for it: sounds follow each other on a thread of their own, and when too many wait
// the newest are left out. A machine without sound stays silent, and says so once in the log.
#pragma once

#include "core/Ids.h"

// False: that is no sound of plain samples with 8 or 16 bits.
bool PlaySound(FileId resource);
bool PlaySoundFile(const CString& path);
bool PlayWave(std::string_view file);

void Beep(int hertz = 500, int milliseconds = 600);

// False when the time is over first.
bool WaitForSounds(int milliseconds);
