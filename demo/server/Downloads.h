#pragma once

#include "core/Text.h"

namespace house
{
// Of whoever signs the programs that the house offers. It lasts as long as the process.
const CString& GetMakerCertificate();
} // namespace house
