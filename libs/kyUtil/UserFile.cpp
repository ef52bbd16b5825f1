#include "kyUtil/UserFile.h"

#include "core/File.h"

CXmlNode LoadUserFile(const CString& path, int version, FileTrouble& trouble)
{
    if (!FileExists(path)) return {};
    const CXmlNode root = LoadXmlFile(path, version);
    if (root.GetInt("Version") > version) trouble = FileTrouble::Newer;
    if (root) return root;
    trouble = FileTrouble::Damaged;
    if (FileExists(path)) KeepAside(path); // it can't even be opened, but the next save would replace it
    return {};
}
