// The writable folder of core/File.h may lie on a disk that is not always there, as a stick. The first file that is
// written makes the folder. Where it is gone later, or empty, that disk is away: until it is back, nothing of his can
// be read, and to write is refused as by a full disk.
#pragma once

bool IsWritableFolderAway();
void MakeWritableFolder(); // for whoever begins without that disk
