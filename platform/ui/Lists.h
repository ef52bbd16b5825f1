// Controls that show many things at once: lists, tables, trees and tabs. Rows carry a number of their owner's choice.
#pragma once

#include "ui/Controls.h"

// By the user or the program.
inline constexpr Message<void(int row)> LBN_SELCHANGE{1};
inline constexpr Message<void(int row)> LBN_DBLCLK{2};

// What lists and tables share.
class CRowControl : public CControl
{
public:
    std::int64_t GetItemData(int row) const;
    int GetCurSel() const; // the marked row, of several the one with the focus; -1: none
    void SetCurSel(int row);

protected:
    using CControl::CControl;
};

class CListBox : public CRowControl
{
public:
    CListBox() = default;
    CListBox(CDialog* dialog, ControlId<CListBox> id) : CRowControl(dialog, id.value) {}

    int AddString(const CString& text, std::int64_t data = 0); // its row
    void InsertString(int row, const CString& text, std::int64_t data = 0);
    void SetText(int row, const CString& text);
    void DeleteString(int row);
    void ResetContent();
    int GetCount() const;
    CString GetText(int row) const;

protected:
    using CRowControl::CRowControl;
    void OnCreateControl(const ControlTemplate& item) override;
};

class CCheckListBox : public CListBox
{
public:
    CCheckListBox() = default;
    CCheckListBox(CDialog* dialog, ControlId<CCheckListBox> id) : CListBox(dialog, id.value) {}

    void SetCheck(int row, bool checked);
    bool GetCheck(int row) const;
    void Enable(int row, bool enable);
};

inline constexpr Message<void(int row)> LVN_ITEMCHANGED{static_cast<unsigned>(-101)};
inline constexpr Message<void(int row, bool checked)> LVN_CHECKCHANGED{static_cast<unsigned>(-199)};
inline constexpr Message<void(int column)> LVN_COLUMNCLICK{static_cast<unsigned>(-108)};
inline constexpr Message<void(int row, int column)> NM_DBLCLK{static_cast<unsigned>(-3)};
inline constexpr Message<void(int row, int column)> NM_RCLICK{static_cast<unsigned>(-5)};
// The user has given a label another text. False: it keeps the old one.
inline constexpr Message<bool(int row, const CString& text)> LVN_ENDLABELEDIT{static_cast<unsigned>(-106)};

inline constexpr Message<void(int row)> LVN_ITEMBUTTON{static_cast<unsigned>(-198)};

// Rows with columns under a header.
class CListCtrl : public CRowControl
{
public:
    CListCtrl() = default;
    CListCtrl(CDialog* dialog, ControlId<CListCtrl> id) : CRowControl(dialog, id.value) {}

    enum class Align { Left, Right, Center };
    void InsertColumn(int column, const CString& title, int width, Align align = Align::Left);
    void SetColumnWidth(int column, int width);
    int GetColumnWidth(int column) const;
    void SetSortMark(int column, bool ascending);

    int InsertItem(int row, const CString& text, std::int64_t data = 0);
    void SetItemText(int row, int column, const CString& text);
    CString GetItemText(int row, int column) const;
    // In place of a text.
    void SetItemProgress(int row, int column, int done, int total);
    void SetItemButton(int row, int column, const CString& title);
    void DeleteItem(int row);
    void DeleteAllItems();
    int GetItemCount() const;

    std::vector<int> GetSelItems() const;
    void SetCheck(int row, bool checked);
    bool GetCheck(int row) const;
    void EditLabel(int row);

protected:
    void OnCreateControl(const ControlTemplate& item) override;
};

// An item of a tree; a value that is never used again.
struct HTREEITEM {
    std::int64_t value = 0;
    explicit operator bool() const { return value != 0; }
    friend bool operator==(HTREEITEM, HTREEITEM) = default;
};

inline constexpr Message<void(HTREEITEM)> TVN_SELCHANGED{static_cast<unsigned>(-402)};
inline constexpr Message<void(HTREEITEM)> TVN_ITEMEXPANDING{static_cast<unsigned>(-405)};
inline constexpr Message<void(HTREEITEM, bool checked)> TVN_CHECKCHANGED{static_cast<unsigned>(-499)};
inline constexpr Message<void(HTREEITEM)> TVN_DBLCLK{static_cast<unsigned>(-3)};
inline constexpr Message<bool(HTREEITEM, const CString& text)> TVN_ENDLABELEDIT{static_cast<unsigned>(-411)};

class CTreeCtrl : public CControl
{
public:
    CTreeCtrl() = default;
    CTreeCtrl(CDialog* dialog, ControlId<CTreeCtrl> id) : CControl(dialog, id.value) {}

    // At the end of the parent's items, or of the tree.
    HTREEITEM InsertItem(const CString& text, std::int64_t data = 0, HTREEITEM parent = {});
    void DeleteItem(HTREEITEM item);
    void DeleteAllItems();
    CString GetItemText(HTREEITEM item) const;
    std::int64_t GetItemData(HTREEITEM item) const;

    HTREEITEM GetParentItem(HTREEITEM item) const;
    std::vector<HTREEITEM> GetChildItems(HTREEITEM item = {}) const;
    HTREEITEM GetSelectedItem() const;
    void SelectItem(HTREEITEM item);
    void Expand(HTREEITEM item, bool expand = true);
    // Shows that it can be opened before its children are there.
    void SetHasChildren(HTREEITEM item, bool has);
    void MoveItem(HTREEITEM item, int by); // among its siblings

    void SetCheck(HTREEITEM item, bool checked);
    bool GetCheck(HTREEITEM item) const;
    void EditLabel(HTREEITEM item);

protected:
    void OnCreateControl(const ControlTemplate& item) override;
};

inline constexpr Message<void(int tab)> TCN_SELCHANGE{static_cast<unsigned>(-551)}; // never for one by program

// Tabs with a window for each: the chosen one's is shown below them.
class CTabCtrl : public CControl
{
public:
    CTabCtrl() = default;
    CTabCtrl(CDialog* dialog, ControlId<CTabCtrl> id) : CControl(dialog, id.value) {}

    int InsertItem(const CString& title, CWnd* page = nullptr);
    void DeleteItem(int tab);
    void SetItemText(int tab, const CString& title);
    int GetItemCount() const { return static_cast<int>(pages_.size()); }
    int GetCurSel() const;
    void SetCurSel(int tab);
    void HangDown(); // from the lower edge of what the tabs belong to

protected:
    void OnCreateControl(const ControlTemplate& item) override;
    void OnSize(CSize size) override;

private:
    void ShowPage();

    std::vector<WndPtr<CWnd>> pages_;
};
