// Which accounts' reports a window shows, and how: of the panes in pages, and of the bar at the lower edge.
#pragma once

#include "model/ModeData.h"

class CSettingsKey;

class CMatchReportModeData : public CModeData
{
public:
    enum ShowType { Table = 0, Marquee = 1 };
    enum Speed { Fast = 1, Medium = 2, Slow = 3 };
    enum Channel { Securities = 1, Contracts = 2 };

    ShowType showType = Table;
    bool showTitle = true;
    Speed speed = Medium;

    static constexpr int kLeastRows = 3, kMostRows = 10;
    int rows = kLeastRows; // of the bar

    // None means both.
    std::vector<int> GetChannels() const;
    void SetChannels(std::vector<int> channels) { channels_ = std::move(channels); }

    // Verified accounts hold for the login's branch that verified them, and for no other.
    std::vector<CString> GetAccounts() const;
    void SetAccounts(std::vector<CString> accounts);
    void SaveAccountAttrs(CAttrSet& element) const;
    void LoadAccountAttrs(const CAttrSet& element);

    // Pages that come with the program are not saved: their accounts stand in a file of the customer's.
    void LoadMatchReportSettings();
    bool SaveMatchReportSettings() const; // false: the file waits until it can be written

    // Those of the bar, in a main window's settings. Whoever has verified accounts for one of both need not do so again
    // for the other.
    void SaveToRegistry(CSettingsKey settings) const;
    void LoadFromRegistry(const CSettingsKey& settings);

    void CopyFrom(const CModeData& source) override { *this = static_cast<const CMatchReportModeData&>(source); }
    bool Save(CAttrSet& element, int version) const override;
    bool Load(CAttrSet& element, int version) override;

private:
    std::vector<CString> accounts_;
    std::vector<int> channels_;
    CString branch_; // that verified them
};
