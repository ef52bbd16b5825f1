// The customer's page files or link files as a tree.
#pragma once

#include "core/Text.h"

// A page, or a folder with some.
struct PageNode {
    CString name;
    CString link; // none: a folder
    std::vector<PageNode> below;
};

// The files with this extension below a folder; folders without any are left out. The link of a file is its path.
std::vector<PageNode> ListPageFiles(const CString& folder, const CString& extension);
std::vector<CString> GetPaths(const std::vector<PageNode>& pages); // of the files alone
