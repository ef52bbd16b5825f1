// The program's configuration as it stands, for those who read a part of it by themselves.
#pragma once

#include "core/Xml.h"

// The file beside the program, or else the one in the language library.
CXmlNode LoadAppConfigXml();
