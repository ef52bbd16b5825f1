// The kinds of panes and pages that not every edition offers.
#pragma once

#include "core/Text.h"

#include <map>

// By their names, whether they are offered.
using ModuleTypes = std::map<CString, bool>;
ModuleTypes LoadModuleTypes(std::string_view xml);

// In this edition. What its table does not name is not offered.
bool IsModuleTypeValid(const CString& name);
