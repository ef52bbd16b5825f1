/*
 * Fills a tree of tick boxes and translates between its items and codes. Add keeps an entry for
 * each inserted item; Select and GetSelected walk these entries, so the tree must be filled before
 * Select can tick anything.
 */
#include "news/settings/NewsProviderTree.h"

#include "RvProxy/RvTypes.h"

void CNewsProviderTree::Add(const CString& code, const CString& name, const CString& parent)
{
    // A parent is found only if it was added earlier; otherwise the item stands at the top.
    const auto above = std::ranges::find(entries_, parent, &Entry::code);
    const HTREEITEM upper = parent.empty() || above == entries_.end() ? HTREEITEM{} : above->item;
    entries_.push_back({InsertItem(name, 0, upper), code});
    if (upper) Expand(upper);
}

void CNewsProviderTree::Fill(const std::vector<NewsProvider>& providers)
{
    for (const NewsProvider& provider : providers)
        Add(provider.code, provider.name);
}

void CNewsProviderTree::Fill(const std::vector<NewsCategory>& categories)
{
    // Top categories go in first, so that a child listed before its top category still finds it.
    for (const NewsCategory& category : categories)
        if (category.parent.empty()) Add(category.code, category.name);
    for (const NewsCategory& category : categories)
        if (!category.parent.empty()) Add(category.code, category.name, category.parent);
}

// The upper ones follow by themselves.
void CNewsProviderTree::Select(const std::vector<CString>& codes)
{
    for (const Entry& entry : entries_) {
        const bool isSelected =
            std::ranges::any_of(codes, [&](const CString& code) { return CompareNoCase(code, entry.code) == 0; });
        // This unticks too: a leaf whose code is not among the codes loses its tick.
        if (GetChildItems(entry.item).empty()) SetCheck(entry.item, isSelected);
    }
}

std::vector<CString> CNewsProviderTree::GetSelected() const
{
    std::vector<CString> codes;
    for (const Entry& entry : entries_)
        if (GetCheck(entry.item)) codes.push_back(entry.code);
    return codes;
}
