// Shows a set of pages: the current one, and along its left edge a tab for each. A page gets its windows when it is
// first shown. Which page is current and which place active is kept in the model alone.
#pragma once

#include "model/Owned.h"
#include "pages/ChildViewWnd.h"
#include "panes/PaneHost.h"
#include "panes/PaneMessages.h"
#include "ui/Timer.h"

struct ListSort;
class CDialog;
class CMainFrame;
class CModeData;
class CPageSplitWnd;
class CPageTabBar;
class PageData;
struct PagePane;
struct TabMenu;
enum class PasteChoice;

inline constexpr int kMaxPages = 16;

class CPageViewWnd : public CChildViewWnd, public IPaneHost
{
public:
    CPageViewWnd();
    ~CPageViewWnd() override;

    void InitialUpdate() override;
    void OnShowStateChanged(bool show) override;

    // --- Pages. Null where there is none.
    PageModel* GetPageModel() const override { return model_; }
    void SetPageModified(PageChange change) override;
    PageData* GetCurrentPage() const;
    CPageSplitWnd* GetCurrentSplitWnd() const;
    CPageTabBar& GetTabBar() const { return *tabBar_; }
    void ImportPages(const CString& path); // of a page file or a link file, behind the current one

    // --- The places of the current page. Null where there is none.
    int GetPaneCount() const;
    CPaneFrame* GetPaneFrame(int index) const;
    std::vector<CPaneFrame*> GetPaneFrames() const;
    CPaneFrame* GetActivePaneFrame() const override;
    CPaneWnd* GetActivePaneWnd() const override;
    bool ActivatePaneFrameOf(CPaneFrame& frame) override;
    bool IsSplitterTracking() const override;
    bool IsPaneMaximized() const;
    bool CanMaximizePane() const;
    void ApplySystemFonts();

    // --- Symbols. WM_SETSYMBOL and WM_SETSYMBOLLIST go to the active pane and to those that follow it.
    CString GetSymbolText() const override;
    CString GetSymbolListText() const override;
    bool CanAcceptSymbol(const CString& symbol) const override;
    void LinkSymbol(CPaneWnd& sender, const SymbolLink& link) override;
    void PublishSymbol(CPaneWnd& sender, const CString& symbol) override;
    void LinkSymbolList(CPaneWnd& sender, const CListID& list) override;
    // This place alone takes the list and the symbol of these settings.
    void ShowSameAs(CPaneFrame& frame, const CModeData& settings);

    // --- Printing: the whole page, or the active pane on as many sheets as it asks for.
    bool BeginPrinting(CPrintInfo& info) override;
    void PrintDraw(CDC& dc, const CPrintInfo& info) override;
    void EndPrinting() override;

    // --- Keys.
    bool HandleCodeInput(const CString& code) override;
    bool PreTranslateMessage(const Msg& msg) override;

protected:
    virtual bool FollowsLink() const { return true; } // a link's symbol and list go to its panes
    // The current page gets other places, with new panes. False: it could not be shown.
    bool ReplacePlaces(CSize size, std::vector<Owned<PagePane>> places);

    std::vector<CCmdTarget*> GetSubTargets() override;
    bool OnCreate() override;
    void OnDestroy() override;
    void OnSize(CSize) override { LayOut(); }
    void OnEraseBkgnd(CDC& dc) override;
    void OnSetFocus() override;
    bool OnFunctionKey(const Key& key) override;

private:
    // The window.
    CMainFrame* GetMainFrame() const;
    CPageSplitWnd* FindSplitWnd(const PageData* page) const;
    bool AreTabsShown() const;
    CRect GetLayoutRect() const;
    void LayOut();
    void OnColorsChanged();
    void ShowCurrentPage();
    void SetPanesVisible(const CPageSplitWnd& split, bool visible);
    void OnActiveFrameChanged();
    bool OnKey(const Key& key);
    void ActivateNextFrame(int step);
    bool LeadsTabOn() { return GetPaneCount() > 1 && !IsPaneMaximized(); }
    // False also when the page was closed meanwhile.
    bool Run(CDialog& dialog);
    bool Confirm(const CString& question, const CString& title, unsigned buttons);
    bool CheckTabLimit(int added);

    // Places.
    void HandlePlaces();
    bool CanDivide() const;
    bool CanSplit(int way) const;
    void Split(int way);
    bool CanDeletePlace() const;
    void DeletePlace();
    bool CanRestorePositions() const;
    void OnPlacesChanged();
    void ToggleMaximize();
    void ToggleLock();
    void RestoreSystemPage();

    // The clipboard.
    void HandleClipboard();
    bool CanCopy() const;
    void Copy();
    bool CanPaste() const;
    void PasteSpecial();
    void Paste(PasteChoice choice);
    bool FitPaste(PagePane& pasted, PasteChoice choice);

    // Pages.
    void HandlePages();
    int GetPageCount() const;
    std::vector<CString> GetPageNames() const;
    bool CanEditPages() const;
    bool CanAddPage() const;
    bool CanEditSeveralPages() const;
    void OnTabMenuOpening(TabMenu& menu);
    void OnTabSelected(int index);
    void ShowPage(int index);
    void OnPagesChanged();
    void OnPageRenamed(const CString& from, const CString& to);
    void InsertEmptyPage();
    void ChoosePagesToImport();
    void InsertPages(std::vector<Owned<PageData>> pages);
    void DeletePage();
    void RenamePage();
    void OrderPages();
    void ToggleTabs();
    void SetUpRotation();
    void UpdateRotation();
    void Rotate();
    void ShowNextPage();

    // Symbols.
    class CSpreading;
    void HandleSymbols();
    bool OpenSymbolUrl(const CString& symbol, const CString& list);
    bool OnSetSymbol(const CString& symbol);
    bool OnSetSymbolList(const CListID& list);
    void ApplySortColumn(const ListSort& sort);
    void OnPageSymbol(const CString& symbol, PageSymbol use);
    void SyncPagePanes(const CPaneWnd& sender, const CString& symbol);
    void SyncAllPages(const CString& symbol, const CListID* list);
    void SyncShownPage(const CPageSplitWnd& split, const CString& symbol, const CListID* list);

    // Groups of places that follow each other.
    void HandleGroups();
    bool CanLinkPanes() const;
    bool IsActivePaneLinked() const;
    void LinkPanes();
    void UnlinkPanes();
    void PruneLoneSyncIDs();
    void ToggleGroupMarks();
    void ToggleLinkPages();

    PageModel* model_ = nullptr;                // the document's
    std::vector<Owned<PageData>> deletedPages_; // for their windows
    // Of the pages that were shown, in no order. Those of deleted pages stay, without windows: one of their panes may
    // be at work.
    std::vector<std::unique_ptr<CPageSplitWnd>> splits_;
    CPageSplitWnd* shown_ = nullptr;
    const std::unique_ptr<CPageTabBar> tabBar_;
    CTimer rotation_{this, &CPageViewWnd::Rotate};
    WndPtr<CPaneWnd> printedPane_; // alone
    bool isSpreadingSymbol_ = false;
};
