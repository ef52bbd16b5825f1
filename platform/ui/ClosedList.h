// For windows that take the keyboard back once he has done with the list of a CComboBox.
#pragma once

#include "ui/Message.h"

// To the box's parent, whether he has made a choice or not. One that he has made is told next.
inline constexpr Message<void()> CBN_CLOSEUP{8};
