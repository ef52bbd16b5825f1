// Which accounts may have orders that wait for a touch. The brokerage knows; it is asked once for each login.
#pragma once

#include <functional>

struct AccInfo;

struct CTouchRights {
    static bool Has(const AccInfo& account);
    static bool IsKnown();
    // When none may, he is offered to change that, and nothing is done.
    static void Ask(std::function<void()> done = {});
    static void Offer(); // the same, for an account without them
};
