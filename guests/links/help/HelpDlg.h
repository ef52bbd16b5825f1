// The content of the help pane: tabs over a tree, and at the right edge an arrow that folds the pane.
#pragma once

#include "links/help/HelpTree.h"
#include "ui/Lists.h"

#include <map>

enum class HelpTab { Products, Lists, Indicators, Favorites, Menu };

// To the main window: the customer has chosen something, another tab, or the arrow.
inline constexpr Message<void(const HelpNode& node)> HPN_CHOSEN{0x6D3};
inline constexpr Message<void(HelpTab tab)> HPN_TABCHOSEN{0x6D4};
inline constexpr Message<void(bool folded)> HPN_FOLDED{0x6D5};

class CHelpDlg : public CWnd
{
public:
    static constexpr int kFoldedWidth = 14;

    explicit CHelpDlg(CWnd& owner); // hears the notices
    ~CHelpDlg() override;

    // Fills the tree unless all stays as it is.
    void SetTabs(std::vector<HelpTab> tabs, HelpTab selected);
    HelpTab GetTab() const { return shown_; }
    void Refill(HelpTab tab); // if it is shown
    void Refill() { Refill(shown_); }
    // The menu that the page in front offers, and its item that the page stands for.
    void SetPageMenu(HelpNodes menu, const CString& code);
    void SetFolded(bool folded);
    bool IsFolded() const { return isFolded_; }
    void OfferFolding(bool offer); // by the arrow

    bool PreTranslateMessage(const Msg& msg) override;

protected:
    bool OnCreate() override;
    void OnSize(CSize size) override;
    void OnContextMenu(CPoint onScreen) override;

private:
    class CFoldButton;

    void OnTabChosen(int place);
    void Fill();
    void Insert(const HelpNodes& nodes, HTREEITEM parent);
    void OnExpanding(HTREEITEM item);
    void OnSelected(HTREEITEM item);
    void OnDoubleClick(HTREEITEM item);
    void SelectCode();
    const HelpNode* FindNode(HTREEITEM item) const;

    CWnd& owner_;
    CTabCtrl tabs_;
    CTreeCtrl tree_;
    const std::unique_ptr<CFoldButton> fold_;
    std::vector<HelpTab> kinds_;
    HelpTab shown_ = HelpTab::Products;
    std::map<std::int64_t, HelpNode> nodes_; // by the tree's items
    HelpNodes menu_;
    CString code_;
    bool isFilling_ = false; // what the program selects is no choice
    bool isFolded_ = false;
    bool offersFolding_ = true;
};
