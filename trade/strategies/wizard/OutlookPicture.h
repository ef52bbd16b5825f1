// The way that the market takes in each outlook, as a picture for its button.
#pragma once

#include "trade/strategies/rules/Recommendation.h"
#include "ui/Bitmap.h"

CBitmap MakeOutlookPicture(Outlook outlook);
