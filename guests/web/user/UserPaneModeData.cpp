#include "web/user/UserPaneModeData.h"

#include "panes/SettingsPage.h"
#include "resources/texts/Web.h"

namespace
{
class CUserPaneModeSheet : public CModePropertySheet
{
public:
    CUserPaneModeSheet() : CModePropertySheet(pane::User) { AddPage(page_); }

private:
    CSettingsPage page_{text::WebPageSettings,
                        {setting::Address(text::WebAddressLabel, &CUserPaneModeData::linkAddr),
                         setting::Check(text::ShowWebScrollBars, &CUserPaneModeData::showScroll)}};
};

const RuntimeClass<CUserPaneModeData> record;
const RuntimeClass<CUserPaneModeSheet> sheetRecord;
} // namespace

bool CUserPaneModeData::Save(CAttrSet& element, int) const
{
    element.SetAttr("LinkAddr", linkAddr);
    element.SetAttr("ShowScroll", showScroll);
    element.SetAttr("WFilterParam", filterParam);
    element.SetView("ActiveItem", activeItem);
    element.SetAttr("Collapse", collapse);
    element.SetAttr("PreClient", preClient);
    return true;
}

bool CUserPaneModeData::Load(CAttrSet& element, int)
{
    element.GetOptionalAttr("LinkAddr", linkAddr, kBlank);
    element.GetOptionalAttr("ShowScroll", showScroll, true);
    element.GetOptionalAttr("WFilterParam", filterParam, {});
    element.GetOptionalAttr("ActiveItem", activeItem, kFirstItem);
    element.GetOptionalAttr("Collapse", collapse, false);
    element.GetOptionalAttr("PreClient", preClient, {});
    return true;
}

// A filter of an older form gets the query of its page before it, once.
void CUserPaneModeData::ApplyDefaultFonts()
{
    CModeData::ApplyDefaultFonts();
    std::vector<CString> pieces = Split(linkAddr, "?");
    std::erase(pieces, CString());
    if (filterParam.empty() || Find(filterParam, "?<![CDATA") >= 0 || pieces.size() != 2) return;
    if (!filterParam.starts_with(pieces[1] + "?")) filterParam = pieces[1] + "?" + filterParam;
}
