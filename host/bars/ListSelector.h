// The two boxes of a tool bar that show the symbol list of the active pane, and in which the customer picks another.
#pragma once

#include "panes/SymbolListPicker.h"

class CPaneDescriptor;

class CListSelector
{
public:
    bool Create(CWnd& bar, int height);
    bool Exists() const { return categories_.GetSafeHwnd() && lists_.GetSafeHwnd(); }
    CComboBox& GetCategoryBox() { return categories_; }
    CComboBox& GetListBox() { return lists_; }
    CSymbolListPicker& GetPicker() { return picker_; }

    // What he has picked and not applied stays until the pane shows another list. Null: there is no pane.
    void Follow(const CPaneDescriptor* tab);
    void SelectAs(const CListSelector& other);
    void Reload();                    // lists or groups have changed
    void GiveUp() { followed_ = {}; } // what he has picked was refused

private:
    bool IsDropped() const { return categories_.IsDropped() || lists_.IsDropped(); }

    struct Followed {
        int paneKind = 0;
        std::optional<CListID> list;
        friend bool operator==(const Followed&, const Followed&) = default;
    };

    CComboBox categories_;
    CComboBox lists_;
    CSymbolListPicker picker_;
    Followed followed_;
    bool isOutdated_ = false;
};
