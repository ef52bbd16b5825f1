// Quotes in spreadsheets. The program serves them to this machine alone, under addresses with a key that nobody can
// guess; a spreadsheet links an address and reads it again as often as its user wants. On the windows' thread.
#pragma once

#include "core/Settings.h"

// The settings keep the key, so that a saved spreadsheet finds its quotes again. Nothing listens until the customer has
// made his first link.
void InitExcelServer(CSettingsKey settings);
void FiniExcelServer();
// Another program has the port of this user's spreadsheets, and answers those that he has saved.
bool IsExcelPortTaken();

struct SheetRequest {
    std::vector<CString> symbols;
    std::vector<int> fields;
};

struct SheetAnswer {
    CString text;
    CString contentType;
    bool isComplete = true; // otherwise quotes are on their way: it is asked again when one has come
};

// One form in which quotes are served.
class ISheetTopic
{
public:
    virtual SheetAnswer Answer(const SheetRequest& request) = 0;

protected:
    ~ISheetTopic() = default;
};

// The name ends its addresses, like that of a file. Null takes the topic away.
void SetSheetTopic(const CString& name, ISheetTopic* topic);
// Empty when nothing is served.
CString GetSheetAddress(const CString& topic, const SheetRequest& request);
void TellSheetQuoteCame();
