// Texts are UTF-8 inside; files and peers may declare another code page: "big5", "gb2312", "utf-8".
// Both Chinese code pages are taken in their wide forms. Lists that are sorted by code page compare these bytes.
#pragma once

#include "core/Text.h"

// What stands for a character that the code page lacks.
enum class Missing { QuestionMark, XmlReference };

CString ToCodePage(std::string_view text, std::string_view codePage, Missing missing = Missing::QuestionMark);

// Bytes that mean nothing in the code page become U+FFFD, so the result is always valid UTF-8. An unknown code page
// is read as UTF-8.
CString FromCodePage(std::string_view bytes, std::string_view codePage);
