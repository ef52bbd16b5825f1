// Which accounts may have orders that wait for a touch. The brokerage knows; it is asked once for each login.
#pragma once

#include "core/Text.h"

#include <functional>

struct AccInfo;

struct CTouchRights {
    static bool Has(const AccInfo& account);
    static bool IsKnown();
    // When none may, he is offered to change that, and nothing is done. Nor is it after a failure, which he reads with
    // what he has lost by it.
    static void Ask(std::function<void()> done = {}, std::function<CString()> describeLoss = {});
    static void Offer(); // the same, for an account without them
};
