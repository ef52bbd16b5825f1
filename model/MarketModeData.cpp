/*
 * Writes and reads the settings of two pane kinds as attributes of one element, and registers both
 * classes so that MakeModeData can create them by name. Save leaves out some values at their
 * defaults and Load fills in the same ones, so the two must change together.
 */
#include "model/MarketModeData.h"

namespace
{
const RuntimeClass<CAdvModeData> advRecord;
const RuntimeClass<CBarModeData> barRecord;
} // namespace

bool CAdvModeData::Save(CAttrSet& element, int) const
{
    element.SetAttr("ShowTitle", showTitle);
    if (advID != 0) element.SetAttr("AdvID", advID);
    if (type != kUsualType) element.SetAttr("Type", type);
    if (overlap) element.SetAttr("Overlap", true);
    if (lineWidth != kUsualLineWidth) element.SetAttr("LineWidth", lineWidth);
    SaveChoices(element);
    return true;
}

bool CAdvModeData::Load(CAttrSet& element, int)
{
    element.GetAttr("ShowTitle", showTitle);
    element.GetOptionalAttr("AdvID", advID, 0);
    element.GetOptionalAttr("Type", type, kUsualType);
    element.GetOptionalAttr("Overlap", overlap, false);
    element.GetOptionalAttr("LineWidth", lineWidth, kUsualLineWidth);
    LoadChoices(element);
    return element.IsComplete();
}

void CAdvModeData::ApplyDefaultFonts()
{
    CModeData::ApplyDefaultFonts();
    // An absent AdvID was loaded as 0, which is outside 1 to 12 too, so it becomes 1 with the
    // usual type.
    if (advID >= kFirstAdvID && advID <= kLastAdvID) return;
    advID = kFirstAdvID;
    type = kUsualType;
}

bool CBarModeData::Save(CAttrSet& element, int) const
{
    element.SetAttr("ShowTitle", showTitle);
    // Load requires both lists, so they are written even with the usual values.
    element.SetAttr("BarID", barIDs);
    element.SetAttr("Select", selectIDs);
    SaveChoices(element);
    return true;
}

bool CBarModeData::Load(CAttrSet& element, int)
{
    element.GetAttr("ShowTitle", showTitle);
    element.GetAttr("BarID", barIDs);
    element.GetAttr("Select", selectIDs);
    LoadChoices(element);
    return element.IsComplete();
}
