// Two workspaces, or two programs, may show the same page. Whoever stores it writes only what he has set there; all
// else stays as it is stored.
#pragma once

class PageModel;

// `own` with what was set elsewhere, between `before` and `now`. What was set in both places stays as it is in `own`.
// The links of all panes are one such setting, and so is how the page is divided, with what is in front.
// None when only one of both can stay: it is another page by now, tabs have come or gone in one and also tabs or links
// changed in the other, places have come or gone elsewhere and borders were moved here, one has closed or replaced what
// the other has set, or each has set something else in the same place.
std::optional<PageModel> TakeEdits(const PageModel& own, const PageModel& before, const PageModel& now);
