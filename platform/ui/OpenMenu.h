// For what would change the meaning of a menu under the user's eyes.
#pragma once

bool IsMenuOpen(); // until he has chosen, or has left it
