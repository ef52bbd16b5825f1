// A page that is to be found again by a link must be stored first.
#pragma once

#include "core/Ids.h"

class CkyDoc;
class CMainFrame;

// The page that is shown, once it is stored; null when there is none, or the customer or the disk did not want it. The
// question is whether to save a page that has no file yet.
CkyDoc* GetPageToKeep(CMainFrame& frame, TextId question);
