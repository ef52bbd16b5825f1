/*
 * Shows what can be chosen in a tree under a row of tabs and reports the customer's choices to the
 * owner window by HPN_ messages. Each tab except Menu has a function that lists one level: Fill
 * asks it for the top, OnExpanding for a folder when it is opened. The Menu tab shows what
 * SetPageMenu has stored, in its whole depth at once. nodes_ connects the tree's items with their
 * nodes, and the handlers look there for what an item means. While isFilling_ is set, notices that
 * come from the program's own changes are ignored.
 */
#include "links/help/HelpDlg.h"

#include "frame/MainFrame.h"
#include "kyStock/StockKey.h"
#include "menus/SymbolMenu.h"
#include "pages/Editing.h"
#include "panes/PaneWnd.h"
#include "resources/pictures/Strips.h"
#include "resources/texts/Frame.h"
#include "ui/Bitmap.h"
#include "ui/DC.h"
#include "ui/FillAnew.h"
#include "ui/SystemColors.h"
#include "ui/TreeImages.h"

namespace
{
constexpr ControlId<CTabCtrl> kTabs{1365};
constexpr ControlId<CTreeCtrl> kTree{1363};
constexpr int kFold = 741;

struct TabRow {
    TextId name;
    HelpNodes (*list)(const HelpNode& parent); // none: the page has brought them
};
// GetRow uses the tab's number as the index, so the rows must stand in the order of HelpTab:
// Favorites is 3 and finds the fourth row.
constexpr TabRow kRows[] = {{text::SymbolsTab, ListProducts},
                            {text::ListsTab, ListOwnLists},
                            {text::IndicatorsTab, ListIndicators},
                            {text::FavoritesTab, ListFavorites},
                            {text::MenuTab, nullptr}};

const TabRow& GetRow(HelpTab tab) { return kRows[static_cast<int>(tab)]; }
} // namespace

class CHelpDlg::CFoldButton : public CWnd
{
public:
    explicit CFoldButton(CHelpDlg& dialog) : dialog_(dialog) {}

protected:
    void OnPaint() override
    {
        CPaintDC dc(*this);
        const CRect client = GetClientRect();
        const CPoint middle = client.CenterPoint();
        constexpr int kHalf = 4;
        // The sign turns the arrow: folded, tip is 2, so the base lies left of the middle and the
        // point right of it; unfolded, tip is -2 and the arrow points left.
        const int tip = dialog_.isFolded_ ? kHalf / 2 : -kHalf / 2;
        dc.FillSolidRect(client, GetSysColor(COLOR_BTNFACE));
        dc.SelectObject(kNullPen);
        dc.SelectObject(CBrush{GetSysColor(COLOR_WINDOWTEXT)});
        dc.Polygon(
            {{middle.x - tip, middle.y - kHalf}, {middle.x - tip, middle.y + kHalf}, {middle.x + tip, middle.y}});
    }
    void OnLButtonDown(Keys, CPoint) override
    {
        dialog_.SetFolded(!dialog_.isFolded_);
        SendMessage(dialog_.owner_.GetSafeHwnd(), HPN_FOLDED(dialog_.isFolded_));
    }
    std::optional<ToolTip> OnToolHitTest(CPoint) override
    {
        return ToolTip{GetClientRect(), dialog_.isFolded_ ? text::Unfold : text::Fold};
    }

private:
    CHelpDlg& dialog_;
};

CHelpDlg::CHelpDlg(CWnd& owner) : owner_(owner), fold_(std::make_unique<CFoldButton>(*this))
{
    On(kTabs, TCN_SELCHANGE, &CHelpDlg::OnTabChosen);
    On(kTree, TVN_ITEMEXPANDING, &CHelpDlg::OnExpanding);
    On(kTree, TVN_SELCHANGED, &CHelpDlg::OnSelected);
    On(kTree, TVN_DBLCLK, &CHelpDlg::OnDoubleClick);
}

CHelpDlg::~CHelpDlg() = default;

bool CHelpDlg::OnCreate()
{
    return tabs_.Create(*this, {.kind = ControlKind::TabControl, .id = kTabs.value}) &&
           tree_.Create(*this, {.kind = ControlKind::TreeView, .id = kTree.value}) &&
           fold_->Create({.parent = this, .id = kFold, .style = WS_CHILD | WS_VISIBLE});
}

void CHelpDlg::OnSize(CSize size)
{
    constexpr int kEdge = 2, kTabHeight = 26;
    // The arrow's strip begins here. At a width of 200 the tree ends at 186 and the strip takes
    // the remaining 14; folded, the strip begins at 0 and takes all there is.
    const int right = isFolded_ ? 0 : std::max(0, size.cx - (offersFolding_ ? kFoldedWidth : 0));
    tabs_.MoveWindow({0, kEdge, isFolded_ ? 0 : size.cx, kTabHeight});
    tree_.MoveWindow({kEdge, kTabHeight + kEdge, std::max(kEdge, right), std::max(kTabHeight + kEdge, size.cy)});
    fold_->MoveWindow({right, isFolded_ ? 0 : kTabHeight, size.cx, std::max(kTabHeight, size.cy)});
}

void CHelpDlg::OfferFolding(bool offer)
{
    offersFolding_ = offer;
    fold_->ShowWindow(offer);
    OnSize(GetClientRect().Size());
}

void CHelpDlg::SetFolded(bool folded)
{
    isFolded_ = folded;
    fold_->Invalidate();
    OnSize(GetClientRect().Size());
}

// --- Tabs

void CHelpDlg::SetTabs(std::vector<HelpTab> tabs, HelpTab selected)
{
    // Without this, each call for another page would rebuild the tree and close its open branches.
    if (tabs == kinds_ && selected == shown_) return;
    isFilling_ = true;
    while (tabs_.GetItemCount() > 0)
        tabs_.DeleteItem(0);
    kinds_ = std::move(tabs);
    for (const HelpTab tab : kinds_)
        tabs_.InsertItem(GetRow(tab).name);
    shown_ = selected;
    tabs_.SetCurSel(static_cast<int>(std::ranges::find(kinds_, selected) - kinds_.begin()));
    isFilling_ = false;
    Fill();
}

void CHelpDlg::OnTabChosen(int place)
{
    if (isFilling_ || place < 0 || place >= std::ssize(kinds_) || kinds_[place] == shown_) return;
    shown_ = kinds_[place];
    Fill();
    SendMessage(owner_.GetSafeHwnd(), HPN_TABCHOSEN(shown_));
}

void CHelpDlg::Refill(HelpTab tab)
{
    if (tab == shown_) FillAnew(tree_, [this] { Fill(); });
}

void CHelpDlg::SetPageMenu(HelpNodes menu, const CString& code)
{
    if (menu == menu_ && code == code_) return;
    menu_ = std::move(menu);
    code_ = code;
    if (shown_ == HelpTab::Menu) Fill();
}

// --- The tree

void CHelpDlg::Fill()
{
    isFilling_ = true;
    tree_.DeleteAllItems();
    // The keys are handles of the items just deleted, so the old nodes must go with them.
    nodes_.clear();
    const auto list = GetRow(shown_).list;
    Insert(list ? list({}) : menu_, {});
    // Still under isFilling_: reported as a choice, the selection would send the page to the item
    // it already stands for.
    if (shown_ == HelpTab::Menu) SelectCode();
    isFilling_ = false;
}

void CHelpDlg::Insert(const HelpNodes& nodes, HTREEITEM parent)
{
    constexpr int kFolder = 0, kOpenFolder = 1, kLeaf = 2;
    static const CImageList pictures(bitmap::HelpTree);
    for (const HelpNode& node : nodes) {
        const HTREEITEM item = tree_.InsertItem(node.text, 0, parent);
        nodes_[item.value] = node;
        SetTreeImage(tree_,
                     item,
                     pictures.GetImage(node.IsFolder() ? kFolder : kLeaf),
                     pictures.GetImage(node.IsFolder() ? kOpenFolder : kLeaf));
        // A folder gets its sign before anything below it is known; otherwise it could not be
        // opened, and OnExpanding is what lists it.
        if (node.IsFolder()) tree_.SetHasChildren(item, true);
        Insert(node.below, item);
    }
}

const HelpNode* CHelpDlg::FindNode(HTREEITEM item) const
{
    const auto found = nodes_.find(item.value);
    return found == nodes_.end() ? nullptr : &found->second;
}

// One branch is open at a time, so a long list never hides the others.
void CHelpDlg::OnExpanding(HTREEITEM item)
{
    const HelpNode* const node = FindNode(item);
    if (!node || isFilling_) return;
    for (const HTREEITEM beside : tree_.GetChildItems(tree_.GetParentItem(item)))
        if (beside != item) tree_.Expand(beside, false);
    const auto list = GetRow(shown_).list;
    // A folder that has children is not listed again before the next Fill. The Menu tab needs no
    // listing here, since Fill has inserted all its levels.
    if (!list || !tree_.GetChildItems(item).empty()) return;
    const HelpNodes below = list(HelpNode(*node));
    Insert(below, item);
    if (below.empty()) tree_.SetHasChildren(item, false);
}

void CHelpDlg::OnSelected(HTREEITEM item)
{
    const HelpNode* const node = FindNode(item);
    // The node is sent as a copy: the owner's answer may change the page and refill the tree,
    // which clears nodes_ while the message is still being handled.
    if (node && !isFilling_) SendMessage(owner_.GetSafeHwnd(), HPN_CHOSEN(HelpNode(*node)));
}

// The first click has shown a symbol where the page takes it. Whoever clicks once more wants to see it in any case.
void CHelpDlg::OnDoubleClick(HTREEITEM item)
{
    const HelpNode* const node = FindNode(item);
    CMainFrame* const frame = GetOwnerFrame(*this);
    if (node && node->kind == HelpNode::Kind::Symbol && frame) frame->GetSymbolInput().OpenSymbol(CString(node->value));
}

void CHelpDlg::SelectCode()
{
    for (const auto& [handle, node] : nodes_) {
        // Without a code nothing is selected; otherwise each item that has none would match the
        // empty code_.
        if (code_.empty() || node.code != code_) continue;
        for (HTREEITEM parent = tree_.GetParentItem({handle}); parent; parent = tree_.GetParentItem(parent))
            tree_.Expand(parent);
        return tree_.SelectItem({handle});
    }
}

// The tree opens its folders by signs.
bool CHelpDlg::PreTranslateMessage(const Msg& msg)
{
    const auto* const typed = msg.Get(WM_CHAR);
    // These characters open and close branches in a tree view, so they stay with the tree. Other
    // keys go to BeginSymbol, by which a typed code reaches the symbol input.
    const bool isSign = typed && CString("+-*").find(std::get<CString>(*typed)) != CString::npos;
    return !isSign && BeginSymbol(GetOwnerFrame(*this), msg);
}

void CHelpDlg::OnContextMenu(CPoint onScreen)
{
    const HelpNode* const node = FindNode(tree_.GetSelectedItem());
    CMainFrame* const frame = GetOwnerFrame(*this);
    if (!node || node->kind != HelpNode::Kind::Symbol || !frame) return;
    const CStaticKey key(node->value);
    if (!key.IsKnown()) return;
    const HelpNode* const folder = FindNode(tree_.GetParentItem(tree_.GetSelectedItem()));
    // A symbol below a list takes the list's value along, so that a page opened from the menu can
    // step to the neighbours.
    const bool isInList = folder && folder->kind == HelpNode::Kind::List;
    frame->SetMenuSymbol(CPaneWnd::JoinSymbolText(node->value, isInList ? folder->value : CString()));
    const CMenu menu = frame->GetSymbolMenu().CreateSymbolMenuForStock(key);
    if (!menu.IsEmpty()) menu.TrackPopupMenu(onScreen, *frame);
}
