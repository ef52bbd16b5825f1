// Two workspaces, or two programs, may show the same page. Whoever stores it writes only what he has set there; all
// else stays as it is stored.
#pragma once

#include "model/PageDrawings.h"

// `own` with what was set elsewhere: between `before`, when its tabs were the `former` ones, and `now`. What was set in
// both places stays as it is in `own`. None when tabs have come or gone in both.
std::optional<PageModel> TakeEdits(const PageModel& own, const PageTabs& former, const PageModel& before,
                                   const PageModel& now);
