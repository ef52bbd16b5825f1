// Whole histories that were loaded ahead, in a file. Whoever wants one of them asks the feed only for the days since,
// also after a restart. Any thread may call.
#pragma once

#include "RvProxy/Archive.h"
#include "core/Database.h"

class IFeed;

// As the feed tells them, in their order. Since that trading day; 0: all.
std::vector<KYHistData> AskForBars(IFeed& feed, const CString& id, BarKind kind, int since = 0);

class CBarStore
{
public:
    static CBarStore& Get();

    void Open(const CString& path); // before that nothing is stored, nor after an empty path or a full disk
    void Store(const CString& id, BarKind kind, const std::vector<KYHistData>& bars);
    // With those that are stored, as long as they hold.
    std::vector<KYHistData> Load(IFeed& feed, const CString& id, BarKind kind);

private:
    bool OpenFile();
    std::vector<KYHistData> Find(const CString& id, BarKind kind);

    std::mutex lock_;
    CString path_;
    CDatabase file_;
    bool isOpen_ = false;
};
