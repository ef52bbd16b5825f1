// Texts as XML wants them, for what the plug-in writes by hand.
#pragma once

#include "core/Text.h"

#include <span>

// The five characters that XML keeps for itself become entities.
CString XmlEscape(std::string_view text);

// Values as the attributes F0='...' F1='...' and so on, with a blank after each. One that points nowhere is left out.
void AppendFields(CString& xml, std::span<const std::string_view> fields);

// A text as character data, also when it holds the end mark itself.
CString ToCharacterData(std::string_view text);
