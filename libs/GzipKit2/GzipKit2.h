// Packs and unpacks what travels as gzip.
#pragma once

#include "core/Text.h"

// False when the data is damaged or incomplete, or when more than 64 MB would come out.
bool GzipKit2A(std::string_view packed, CString& text);

enum class Packing { Small, Plain }; // the second for what does not shrink, such as secrets: it costs no time
CString A2Gzip(std::string_view text, Packing packing = Packing::Small);
