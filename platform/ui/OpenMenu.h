// For what would change the meaning of a menu under the user's eyes.
#pragma once

bool IsMenuOpen(); // or the list of a box, or a calendar: until he has chosen, or has left it
