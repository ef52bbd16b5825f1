// A page as lists and tabs offer it.
#pragma once

#include "core/Text.h"

struct TitledLink {
    CString title;
    CString link; // with placeholders; empty: none
};
