#include "miniZelkApp/MiniMode.h"

#include "core/File.h"
#include "core/Xml.h"

namespace
{
const char* NameOf(MiniHotKey which) { return which == MiniHotKey::Mini ? "MiniKey" : "HideKey"; }

CXmlNode ReadSettings(const CString& file)
{
    CString contents;
    ReadFile(file, contents);
    return ReadXml(contents);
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
    CXmlNode settings = ReadSettings(file);
    if (!settings) {
        KeepAside(file); // a damaged one
        settings = MakeXml("MiniMode");
    }
    settings.SetAttribute(NameOf(which), key);
    return ReplaceFile(file, WriteXml(settings));
}
