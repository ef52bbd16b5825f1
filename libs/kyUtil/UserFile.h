// Files with what a customer has made. Whatever state one is in, nothing of it is lost, and he can be told.
#pragma once

#include "core/Damage.h"
#include "core/Xml.h"

// As LoadXmlFile. The trouble stays as it was when there is none.
CXmlNode LoadUserFile(const CString& path, int version, FileTrouble& trouble);
