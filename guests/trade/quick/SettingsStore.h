// The settings of the twelve quick-trade windows of a version, as the data folder keeps them for who trades. Several
// customers may share it.
#pragma once

#include "core/Geometry.h"
#include "kyUtil/NotifyWndList.h"
#include "kyUtil/SharedFile.h"
#include "trade/ladder/QTModeData.h"

// To the windows of the store: another one has changed what all of them share.
inline constexpr Message<void(const CQTModeData& settings)> WM_BARSSETTINGS{1516};

class CQuickSettings
{
public:
    using Maker = std::unique_ptr<CQTModeData> (*)();
    explicit CQuickSettings(Maker make) : make_(make) {}

    static CQuickSettings& GetTouching(); // of the windows with orders that wait for a touch
    static CQuickSettings& GetPlain();

    // Another customer, or his folder, may have become the current one. What another program has changed comes with the
    // first window: one that is open would write its own copy over it.
    void Load();
    const CQTModeData& Get(int bar) const { return *bars_[bar]; }
    const CString& GetFile() const { return path_; }         // each customer has his own
    void Set(const CQTModeData& settings, HWND source = {}); // of the bar that they name; stored at once

    void AddNotifyWnd(HWND window) { open_ += windows_.Add(window) ? 1 : 0; }
    void RemoveNotifyWnd(HWND window) { open_ -= windows_.Remove(window) ? 1 : 0; }

private:
    void Read();
    CXmlNode LoadFile(FileTrouble& trouble);
    bool IsHis(const CXmlNode& root) const;
    void TakeOlder();
    void ForgetFormer();
    void Save();
    CXmlNode Describe() const;

    const Maker make_;
    CString folder_;
    CString customer_;
    CString path_;
    CSharedFile file_{{.keys = {"Index"}, .encoding = "big5"}};
    std::vector<std::unique_ptr<CQTModeData>> bars_;
    CNotifyWndList windows_;
    int open_ = 0;
};
