// The customer has changed his watch lists on another device: the program takes them over.
#pragma once

#include "alerts/messages/PushedMessage.h"

// The copies of his files that the cloud keeps. Whoever speaks with it registers here.
class ICloudFiles
{
public:
    virtual CString GetSymbolListLastUpdate() const = 0; // of the copy that is here already
    virtual void SyncSymbolList() = 0;

protected:
    ~ICloudFiles() = default;
};
inline ICloudFiles* cloudFiles = nullptr;

class CSymbolListSyncJob
{
public:
    // How long the cloud needs to have the change itself, in milliseconds.
    static constexpr int kDelay = 500;

    explicit CSymbolListSyncJob(std::shared_ptr<const CloudUserDataItem> item) : item_(std::move(item)) {}
    void Run() const;

private:
    std::shared_ptr<const CloudUserDataItem> item_;
};

// Null for a notice about another file.
std::shared_ptr<CSymbolListSyncJob> MakeSymbolListSyncJob(std::shared_ptr<const CloudUserDataItem> item);
