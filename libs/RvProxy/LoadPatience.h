// How long RvBackProcAllItems waits for one more quote before it finishes with those that it has.
#pragma once

// For the jobs that begin from now on. Returns what it was before.
int RvSetLoadPatience(int milliseconds);
