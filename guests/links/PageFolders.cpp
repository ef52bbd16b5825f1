/*
 * Reads a folder into a tree of its matching files, and flattens such a tree into a list of paths,
 * both by recursion.
 */
#include "links/PageFolders.h"

#include "core/File.h"
#include "pages/PageFiles.h"

std::vector<PageNode> ListPageFiles(const CString& folder, const CString& extension)
{
    // With the dot, both sides in lower case: "abc" becomes ".abc", which fits "X.ABC" but not
    // "xabc", nor a file named just ".abc".
    const CString ending = "." + MakeLower(extension);
    // Kept apart so that folders stand before files on each level.
    std::vector<PageNode> folders, files;
    for (const FileInfo& file : ListFiles(folder + "\\*.*")) {
        const CString path = folder + "\\" + file.name;
        if (file.isFolder) {
            std::vector<PageNode> below = ListPageFiles(path, extension);
            if (!below.empty()) folders.push_back({.name = file.name, .link = {}, .below = std::move(below)});
        } else if (file.name.size() > ending.size() && MakeLower(file.name).ends_with(ending)) {
            files.push_back({.name = GetFileTitle(file.name), .link = path, .below = {}});
        }
    }
    folders.insert(folders.end(), files.begin(), files.end());
    return folders;
}

std::vector<CString> GetPaths(const std::vector<PageNode>& pages)
{
    std::vector<CString> paths;
    for (const PageNode& page : pages) {
        if (!page.link.empty()) paths.push_back(page.link);
        const std::vector<CString> below = GetPaths(page.below);
        paths.insert(paths.end(), below.begin(), below.end());
    }
    return paths;
}
