// Ids of the resources, each kind with a type of its own, so that no number is taken for another kind of number.
// Their names are made from resources/ at build time.
#pragma once

#include "core/Text.h"

// Stands wherever a text goes.
struct TextId {
    int value;
    operator CString() const;
};
