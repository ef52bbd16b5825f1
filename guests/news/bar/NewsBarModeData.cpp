/*
 * Adds the number of rows to the news settings and stores them in a page or in the registry. The
 * registry way goes through an XML node, so that both share Save and Load.
 */
#include "news/bar/NewsBarModeData.h"

#include "core/Settings.h"

static const RuntimeClass<CNewsBarModeData> record;

bool CNewsBarModeData::Save(CAttrSet& element, int) const
{
    SaveChoices(element);
    choice.Save(element);
    element.SetAttr("Rows", rows);
    return true;
}

bool CNewsBarModeData::Load(CAttrSet& element, int)
{
    LoadChoices(element);
    choice.Load(element);
    element.GetOptionalAttr("Rows", rows, kLeastRows);
    // A number outside 3 to 10 becomes 3, so 11 gives 3 and not 10. The settings dialog counts on
    // this range for its list index.
    if (rows < kLeastRows || rows > kMostRows) rows = kLeastRows;
    return true;
}

// The key must belong to these settings alone: a value in it whose name Save has not written is
// deleted.
void CNewsBarModeData::SaveToRegistry(CSettingsKey key) const
{
    CAttrSet values(MakeXml("Setting"), CAttrSet::Use::Write);
    Save(values, kPageVersion);
    // What he has set back to the usual is not among them.
    for (const CString& name : key.GetValueNames())
        if (!values.GetNode().FindAttribute(name)) key.DeleteValue(name);
    for (const auto& [name, value] : values.GetNode().GetAttributes())
        key.Set(name, value);
}

void CNewsBarModeData::LoadFromRegistry(const CSettingsKey& key)
{
    CXmlNode values = MakeXml("Setting");
    for (const CString& name : key.GetValueNames())
        values.SetAttribute(name, key.GetText(name));
    CAttrSet stored(values, CAttrSet::Use::Read);
    Load(stored, kPageVersion);
}
