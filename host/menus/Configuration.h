// The program's configuration as it stands, for those who read a part of it by themselves.
#pragma once

#include "KYSProxy/KYSTypes.h"
#include "core/Xml.h"

// The file beside the program, or else the one in the language library.
CXmlNode LoadAppConfigXml();
bool IsConfigurationRenewed(const KYSNotify& notify); // it came from the login service
