/*
 * Holds what one news pane is set to: its layout, ticker speed, split, providers and symbol list.
 * Save and Load carry these to and from the attributes of a page, and SetParamHead narrows the
 * providers by a text given from outside.
 */
#include "news/pane/NewsModeData.h"

#include "news/store/NewsCage.h"
#include "resources/texts/Panes.h"

static const RuntimeClass<CNewsModeData> record;

bool CNewsModeData::WantsNewsOf(const CNewsModeData& other) const
{
    // Layout, speed and title are left out: a change in them does not make the pane collect its
    // headlines anew.
    return choice == other.choice && filterSymbol == other.filterSymbol && watchList == other.watchList;
}

void CNewsModeData::SetLayout(int layout)
{
    type = layout;
    // The flag follows the layout, so a choice of headlines alone also closes the article.
    showDetailWnd = layout == HeadlinesAndArticle;
}

std::pair<int, int> CNewsModeData::GetSplitSizes() const
{
    // Two zeros would make ShowParts divide by zero, so they count as equal halves.
    return topSize_ + downSize_ == 0 ? std::pair(1, 1) : std::pair(topSize_, downSize_);
}

bool CNewsModeData::Save(CAttrSet& element, int) const
{
    SaveChoices(element);
    const auto [top, down] = GetSplitSizes();
    if (init) element.SetView("WatchListID", watchList);
    element.SetAttr("Type", type);
    element.SetAttr("Speed", speed);
    element.SetAttr("TopSize", top);
    element.SetAttr("DownSize", down);
    element.SetAttr("FilterSymbol", filterSymbol);
    choice.Save(element);
    element.SetAttr("ShowTitle", showTitle);
    element.SetAttr("ShowDetailWnd", showDetailWnd);
    return true;
}

bool CNewsModeData::Load(CAttrSet& element, int)
{
    LoadChoices(element);
    // An element without this attribute gives an empty list; ShowTitle and ShowDetailWnd below
    // fall back to true.
    element.GetOptionalAttr("WatchListID", watchList, {});
    element.GetAttr("Type", type);
    element.GetAttr("Speed", speed);
    element.GetAttr("TopSize", topSize_);
    element.GetAttr("DownSize", downSize_);
    element.GetAttr("FilterSymbol", filterSymbol);
    choice.Load(element);
    element.GetOptionalAttr("ShowTitle", showTitle, true);
    element.GetOptionalAttr("ShowDetailWnd", showDetailWnd, true);
    return element.IsComplete();
}

void CNewsModeData::ResetFonts()
{
    CModeData::ResetFonts();
    watchList = {};
}

void CNewsModeData::ApplyUserFlags()
{
    CModeData::ApplyUserFlags();
    if (!useUserList) watchList = {};
}

// A page may be opened before the service has told its providers.
void CNewsModeData::SetParamHead(const CString& text)
{
    // Of "AB|C" the code is "AB"; without a bar it is the whole text.
    const int end = Find(text, "|");
    const CString code = end < 0 ? text : Left(text, end);
    if (code == CString(text::AllProviders)) {
        choice = {};
        filterSymbol = false;
        return;
    }
    const auto cage = CNewsCage::Get();
    const bool isKnown = std::ranges::count(cage->GetProviders(), code, &NewsProvider::code) > 0;
    // An unknown code is dropped once there are providers to compare with. While there are none
    // yet, it is taken on trust.
    if (code.empty() || (!isKnown && !cage->GetProviders().empty())) return;
    choice.filtersProviders = true;
    choice.providers = {code};
}
