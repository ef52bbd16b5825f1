// How much larger than usual the customer or his desktop wants all that programs show.
#pragma once

#include "core/Geometry.h"

#include <string_view>

// Of the X server, before there is an application object. 1 without one.
double ReadDesktopScale(std::string_view chosen);

// What is chosen for programs of this toolkit, or else the settings that desktops leave for all, as far as the main
// window and every dialog have room then.
double ChooseScale(std::string_view chosen, std::string_view settings, CSize screen);
