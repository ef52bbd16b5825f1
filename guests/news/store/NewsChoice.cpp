/*
 * Saves and loads a window's choice of news, and turns it into a filter for the headline list.
 * Codes may remain while their filter is switched off, but then MakeFilter passes none of them on.
 */
#include "news/store/NewsChoice.h"

#include "kyUtil/AttrSet.h"
#include "news/store/NewsCage.h"
#include "news/store/NewsHeadlineList.h"

void NewsChoice::Save(CAttrSet& element) const
{
    element.SetAttr("FilterProvider", filtersProviders);
    element.SetAttr("FilterCat", filtersCategories);
    element.SetAttr("arProvider", providers);
    element.SetAttr("arCat", categories);
}

void NewsChoice::Load(CAttrSet& element)
{
    element.GetOptionalAttr("FilterProvider", filtersProviders, false);
    element.GetOptionalAttr("FilterCat", filtersCategories, false);
    element.GetOptionalAttr("arProvider", providers, {});
    element.GetOptionalAttr("arCat", categories, {});
}

CNewsFilterInfo NewsChoice::MakeFilter() const
{
    CNewsFilterInfo filter;
    // Left unset, the field lets every provider pass; set but empty, it lets none pass.
    if (filtersProviders) filter.providers = providers;
    if (filtersCategories) filter.categories = categories;
    return filter;
}

bool NewsChoice::ForgetLostProviders(const CNewsCage& cage)
{
    const auto isThere = [&](const CString& code) {
        return std::ranges::count(cage.GetProviders(), code, &NewsProvider::code) > 0;
    };
    // One of his providers that is still there is enough to leave the choice as it is, lost codes
    // included.
    if (!filtersProviders || cage.GetProviders().empty() || std::ranges::any_of(providers, isThere)) return false;
    filtersProviders = false;
    providers.clear();
    return true;
}
