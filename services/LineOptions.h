// How the data line is tuned for this customer: by "ky.ini" and, before that, by his login.
#pragma once

#include "RvProxy/Feed.h"

FeedOptions GetLineOptions();
