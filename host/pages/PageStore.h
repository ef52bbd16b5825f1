// Pages that have no file, by name: how they looked when the customer left them. They last until the next start.
#pragma once

#include "core/Database.h"

#include <map>
#include <optional>

class CPageStore
{
public:
    std::optional<CString> Load(const CString& key);
    void Save(const CString& key, std::string_view contents); // in place of what the key held
    bool Delete(const CString& key);
    CString GetError() const { return database_.GetError(); }

    void DeleteDatabase(); // the next access begins an empty one

private:
    bool Open(); // unless it is; after a failure the next access tries again

    CDatabase database_;
    bool isOpen_ = false;
    std::map<CString, CString> inMemory_; // what a full disk has not taken
};

// The windows' thread alone.
CPageStore& GetPageStore();
