// Tells the customer that something of his can't be stored, as on a full disk, and tries it again.
#pragma once

#include "core/Text.h"
#include "resources/texts/Settings.h"

void TellNotStored(TextId name, TextId advice = text::SettingsNotSaved); // once, until all is stored again
void StoreWaiting();                                                     // each minute

class CStoreNotice
{
public:
    explicit CStoreNotice(TextId name, TextId advice = text::SettingsNotSaved) : name_(name), advice_(advice) {}

    void Tell(bool isStored);                         // after each try
    bool HasFailed() const { return !told_.empty(); } // the last one has failed

private:
    const TextId name_;
    const TextId advice_;
    CString told_; // whose folder it was; the next customer does not know of it
};
