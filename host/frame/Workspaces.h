// A main window shows one of several workspaces. Each is a child frame with one document, in a slot of its own, and has
// a tab in the status bar.
#pragma once

#include "pages/PageDocTemplate.h"

class CChildViewWnd;
class CkyView;
class CListID;
class CMainFrame;

inline constexpr int kWorkspaceCount = 4; // for the customer's pages; the special ones follow
inline constexpr int kReportSlot = 4;
inline constexpr int kTradeSlot = 5;
inline constexpr int kFirstWebSlot = 6;
inline constexpr int kSlotCount = 9;
inline constexpr int kNoSlot = -1;

enum class TabKind { None, Page, Report, Trade, Web };

// Other workspaces that show the same page, perhaps on another monitor.
std::vector<CkyDoc*> FindOthersWithPage(const CkyDoc& document);

class CWorkspaces : public CCmdTarget
{
public:
    explicit CWorkspaces(CMainFrame& frame);

    // Each shows nothing and has no way back afterwards; the first one is active.
    bool OpenEmpty();
    CPageDocTemplate& GetTemplate() { return template_; }

    // --- Null for a slot that does not exist.
    CChildFrame* FindChildFrame(int slot) const;
    CkyDoc* GetDocument(int slot) const;
    CkyDoc* GetActiveChildDocument() const { return GetDocument(GetActiveChildIndex()); }
    CkyView* GetActivePageView() const;
    CChildViewWnd* GetActiveContent() const;

    int GetActiveChildIndex() const;
    int GetPrevChildIndex() const { return previous_; }   // before the customer's last switch
    int GetLastPageSlot() const { return lastPageSlot_; } // of his own workspaces the last one in front

    // --- A special workspace can be used while it has a tab. It opens its link when he first looks at it.
    void ShowSlotTab(int slot, const CString& caption, const CString& link);
    void RemoveSlotTab(int slot); // with what it shows, unless that outlasts his login
    TabKind GetPageTabKind(int slot) const;
    bool IsSlotAvailable(int slot) const { return GetPageTabKind(slot) != TabKind::None; }
    void OfferSpecialWorkspaces(); // those of the configuration
    void RemoveSpecialWorkspaces();
    bool OpenSpecialWorkspacePage(int slot);

    // True when the slot is the active one afterwards.
    bool ActivateChildFrame(int slot);
    // As the customer does it: a workspace that is still empty gets its start page.
    bool SwitchWorkspace(int slot);
    void UsePageWorkspace(); // before he gets a page of his own
    // Where he was last. A special one comes to the front with its tab, unless he has gone elsewhere by then.
    void ReturnTo(int slot);
    int GetSlotToReturnTo() const { return awaited_ == kNoSlot ? GetActiveChildIndex() : awaited_; }

    // What is saved without a question.
    void AutoSaveAll();
    void KeepAllPages() const; // see KeptPages.h

private:
    void Select(int slot) { SwitchWorkspace(slot); }
    bool IsActive(int slot) const { return slot == GetActiveChildIndex(); }
    void SelectByPageKey(int slot);
    void Refresh();
    void StepBack();
    void CopyPage();
    bool ShowsPage() const;
    bool ShowsSystemPage() const;
    void OnOpeningPage();
    void OnChildActivated(int slot);
    void OnTitleChanged(int slot, const CString& title);
    void OnPageRenamed(const CString& from, const CString& to);
    bool OnSetSymbol(const CString& symbol);
    bool OnSetSymbolList(const CListID& list);

    CMainFrame& frame_;
    CPageDocTemplate template_;
    int previous_ = kNoSlot;
    int lastPageSlot_ = 0;
    int awaited_ = kNoSlot;
    std::array<CString, kSlotCount> specialLinks_;
};
