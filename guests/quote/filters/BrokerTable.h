// The brokers that make prices for contracts, as the market tells them.
#pragma once

#include "core/Text.h"

#include <map>
#include <vector>

class CBrokerTable
{
public:
    void Reload();                                                  // what the market does not tell yet changes nothing
    const std::vector<CString>& GetNames() const { return names_; } // each broker once, the fewest strokes first
    CString LookUpCode(const CString& name) const;                  // empty: there is none of that name

private:
    std::vector<CString> names_;
    std::map<CString, CString> codes_; // by name
};
