// Providers or categories to tick. What stands above others is ticked with them.
#pragma once

#include "ui/Lists.h"

struct NewsCategory;
struct NewsProvider;

class CNewsProviderTree : public CTreeCtrl
{
public:
    using CTreeCtrl::CTreeCtrl;

    void Fill(const std::vector<NewsProvider>& providers);
    void Fill(const std::vector<NewsCategory>& categories);

    void Select(const std::vector<CString>& codes); // and nothing else
    std::vector<CString> GetSelected() const;       // an upper one only with all that stands below it

private:
    void Add(const CString& code, const CString& name, const CString& parent = {});

    struct Entry {
        HTREEITEM item;
        CString code;
    };
    std::vector<Entry> entries_;
};
