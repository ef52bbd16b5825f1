// The customer's named sets of charts and indicators. All panes share their file, so a store is loaded when it is
// needed and saved after each change. Names are the same whatever the case of their letters.
#pragma once

#include "core/Damage.h"
#include "ta/settings/KChartModeData.h"

struct KChartStyle {
    CString name;
    bool isInMenu = false;
    CKChartModeData settings; // only what TakeStyle takes
};

class CKChartStyleStore
{
public:
    static constexpr int kMostStyles = 100;
    static constexpr int kMostInMenu = 20; // beyond that, a new one is not put there

    // A file that cannot be read, wholly or in part, is kept under another name first.
    FileTrouble Load();
    bool Save() const;

    int GetCount() const { return static_cast<int>(styles.size()); }
    int CountChecked() const;
    KChartStyle* Find(const CString& name);
    bool Contains(const CString& name) const;
    void Add(const CString& name, const CKChartModeData& settings);

    std::vector<KChartStyle> styles; // in the order in which they are shown
};
