// A page for a symbol that somebody outside asks for: "kyroBruxAP web k 2330.TW".
#pragma once

#include "core/Text.h"

#include <optional>

struct PageLaunch {
    enum class Page { Ticks, Chart, Company, Industry };
    Page page;
    CString symbol;
};

// Arguments may also come as one, joined with ",". Nothing when they ask for no page.
std::optional<PageLaunch> ReadPageLaunch(const std::vector<CString>& arguments);
