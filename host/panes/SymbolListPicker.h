// Drives two boxes of a tool bar, in which the customer picks a list of symbols: one with his own lists, his holdings
// and the groups of the market, the other with the lists of that category.
#pragma once

#include "kySymbol/ListID.h"
#include "ui/Controls.h"

class CSymbolListPicker
{
public:
    // They stay empty until SelectListID names a kind of pane.
    void Attach(CComboBox& categories, CComboBox& lists);

    // Offers what this kind of pane can show, and selects the list. Null, or a list that is not there: nothing is.
    void SelectListID(int paneKind, const CListID* list);
    // Lists or groups have changed; what was selected stays so.
    void Reload();

    // The customer chose a category: the other box offers its lists, the first one selected.
    void OnCategoryChanged();
    // As the boxes of another bar have it.
    void SelectCategory(int index);
    void SelectList(int index);

    std::optional<CListID> GetSelection() const;

private:
    struct Category {
        int listKind = kListUser;
        CString group; // of the market
    };

    void FillCategories();
    void FillLists(const Category& category);
    bool Select(const CListID& list);

    WndPtr<CComboBox> categoryBox_;
    WndPtr<CComboBox> listBox_;
    int paneKind_ = 0;
    // Side by side with the items of the boxes.
    std::vector<Category> categories_;
    std::vector<CListID> lists_;
};
