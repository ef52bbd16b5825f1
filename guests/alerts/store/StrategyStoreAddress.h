// Where the strategy store is: the installed file "StrategyStoreURL.xml". Without both addresses there is no store.
#pragma once

#include "core/Text.h"

class CStrategyStoreURLFile
{
public:
    CStrategyStoreURLFile(); // reads the file

    const CString& GetStoreBase() const { return base_; }
    const CString& GetURLList() const { return urls_; } // "Token:...;Home:...;My:...;strategy:..."

private:
    CString base_;
    CString urls_;
};

struct CStrategyStoreAddress {
    static CString GetStore() { return CStrategyStoreURLFile().GetStoreBase(); }
    static CString GetUrl() { return CStrategyStoreURLFile().GetURLList(); }
    static bool IsConfigured();
};
