// What is typed into a box means that, and no command or symbol. A page of the web has boxes, too.
#pragma once

bool IsEditing(); // such a box has the focus
