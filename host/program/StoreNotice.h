// Tells the customer that something of his can't be stored, as on a full disk, and tries it again.
#pragma once

#include "core/Text.h"
#include "resources/texts/Settings.h"

void TellNotStored(TextId name, TextId advice = text::SettingsNotSaved); // once, until all is stored again
void StoreWaiting();                                                     // each minute
