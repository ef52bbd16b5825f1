/*
 * Keeps two hot keys as attributes of one XML file, where 0 stands for no key.
 */
#include "miniZelkApp/MiniMode.h"

#include "kyUtil/SaveUserFile.h"

namespace
{
const char* NameOf(MiniHotKey which) { return which == MiniHotKey::Mini ? "MiniKey" : "HideKey"; }

CXmlNode ReadSettings(const CString& file)
{
    FileTrouble trouble = FileTrouble::None;
    return LoadUserFile(file, 0, trouble);
}
} // namespace

bool GetHotkey(MiniHotKey which, const CString& file, int& key)
{
    const int stored = ReadSettings(file).GetInt(NameOf(which));
    if (stored == 0) return false;
    key = stored;
    return true;
}

bool SetHotkey(MiniHotKey which, const CString& file, int key)
{
    // The whole tree is read, changed in one attribute and written back, which keeps the other key
    // and foreign attributes.
    CXmlNode settings = ReadSettings(file);
    if (!settings) settings = MakeXml("MiniMode");
    settings.SetAttribute(NameOf(which), key);
    return SaveUserFile(file, WriteXml(settings));
}
