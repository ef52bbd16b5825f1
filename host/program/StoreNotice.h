// Stores what a crash would cost the customer. What can't be stored, as on a full disk, he is told of, and it is tried
// again.
#pragma once

#include "core/Ids.h"
#include "core/WaitingFiles.h"

void TellNotStored(TextId name);                  // once, until all is stored again
void StoreSoon(const CString& path, TextId name); // what waits there: once the customer has what he has just asked for
// What the program saves by itself, also soon: the customer's next click does not wait for the disk.
FileStorer StoreMeanwhile(TextId name);
void StoreWaiting(); // each minute
