// What is typed into a box means that, and no command or symbol.
#pragma once

bool IsEditing(); // such a box has the focus
