#include "alerts/store/StrategyStoreAddress.h"

#include "core/File.h"
#include "core/Xml.h"

// An address whose "&" was escaped twice reads like any other.
CStrategyStoreURLFile::CStrategyStoreURLFile()
{
    CString contents;
    if (!ReadFile("StrategyStoreURL.xml", contents)) return;
    const CXmlNode root = ReadXml(contents);
    if (root.GetName() != "Result") return;
    base_ = root.SelectSingleNode("StrategyStore").GetAttribute("val");
    urls_ = Replace(root.SelectSingleNode("StrategyStoreURL").GetAttribute("val"), "amp;", "");
}

bool CStrategyStoreAddress::IsConfigured()
{
    const CStrategyStoreURLFile file;
    return !file.GetStoreBase().empty() && !file.GetURLList().empty();
}
