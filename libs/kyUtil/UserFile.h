// Files with what a customer has made. Whatever state one is in, nothing of it is lost, and he can be told.
#pragma once

#include "core/Xml.h"

enum class FileTrouble {
    None,
    Damaged, // it was kept under another name
    Newer,   // of a later version; it is kept before it is written over
};

// As LoadXmlFile. The trouble stays as it was when there is none.
CXmlNode LoadUserFile(const CString& path, int version, FileTrouble& trouble);
