// One tab of a place: what it shows, whom it follows, and the settings of every kind that it has shown.
#pragma once

#include "model/ModeData.h"
#include "model/Owned.h"
#include "model/ToolData.h"

#include <map>

inline constexpr int kNoSync = -1;

int MakeTabNumber();

class CPaneDescriptor
{
public:
    int number = MakeTabNumber(); // its own for good: two workspaces know the tab by it, wherever it lies by now
    CRect rect;                   // of the place, in the page
    int mode = pane::None;        // a pane::Kind
    int syncID = kNoSync;         // panes of one number follow each other's symbol
    CString paneName;             // given by the customer
    CToolData toolData;           // what was drawn on its charts

    CModeData* GetModeData(int kind) const; // null when it was never shown
    CModeData* GetCurrentModeData() const { return GetModeData(mode); }
    // As the tab last had them, or else with the customer's defaults; null for a kind that the program lacks.
    CModeData* NeedModeData(int kind);
    void ResetAll(); // all kinds, with the defaults of their class

    void SetParamString(const CString& text); // for the current kind
    void ApplyUserFlagsAll();

    // The tab as a page stores it, with the settings of its current kind. A kind that nobody is offered loads as none.
    // False: it is damaged, and nothing changed.
    bool LoadModes(const CAttrSet& element, int version);
    bool SaveModes(const CAttrSet& element, int version) const;

    // The same with the settings of all kinds. Those that are missing or damaged have the defaults of their class.
    bool LoadAllModes(const CAttrSet& element, int version);
    bool SaveAllModes(const CAttrSet& element, int version) const;

private:
    CModeData* AddMode(std::unique_ptr<CModeData> settings);
    bool ReadParam(const CAttrSet& element);
    bool ReadMode(CAttrSet stored, int kind, int version);
    void WriteParam(const CAttrSet& element) const;
    bool WriteMode(const CAttrSet& element, const CModeData& settings, int version) const;

    std::map<int, Owned<CModeData>> modes_; // by kind
};

// What the customer made his defaults: settings for every kind, in a file in his data folder. The windows' thread
// alone.
CPaneDescriptor& GetDefaultModes();
void LoadDefaultModes();
bool SaveDefaultModes(); // and tells the whole program

bool IsSpecialPaneMode(int kind); // nobody is offered it
