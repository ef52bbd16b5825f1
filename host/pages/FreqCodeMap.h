// The short codes that the customer types in place of a symbol, such as "*24". Each kind of window knows one family.
#pragma once

#include "core/Text.h"

#include <map>
#include <optional>

enum class CodeFamily {
    PaneKinds = 1, // the kind less one
    Workspaces,
    Chart,
    Tick,
    BidAsk,
    Aliases,
};

class CFreqCodeMap
{
public:
    // The codes of charts and tick panes begin as the system parameters say at this moment.
    explicit CFreqCodeMap(CodeFamily family);

    std::optional<int> Lookup(const CString& code) const;
    std::optional<CString> Translate(const CString& alias) const;

private:
    std::map<CString, int> values_;
};
