// What the toolkit says while no screen is there.
#pragma once

namespace input
{
// From now on it prints what may matter. Before the toolkit begins.
void HearToolkit();
} // namespace input
