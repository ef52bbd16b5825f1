// How much larger than usual the desktop wants all that programs show.
#pragma once

#include "core/Geometry.h"

#include <string_view>

// Of the X server, before there is an application object. 1 without one.
double ReadDesktopScale();

// From the settings that desktops leave for all programs, as far as the main window and every dialog have room then.
double ChooseScale(std::string_view settings, CSize screen);
