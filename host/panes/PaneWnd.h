// The base of everything that a tab of a place shows. A kind of pane is a class with a record and a class of settings
// (model/ModeData.h); its frame makes it. It hears WM_RVNOTIFY and WM_KYSNEWS from its creation on, and must not act on
// them unless IsReady. WM_SETSYMBOL and the other messages of panes/PaneMessages.h are for each kind to handle.
#pragma once

#include "panes/PaneHost.h"
#include "panes/PaneMessages.h"
#include "ui/Wnd.h"

class CColorSet;
class CMenu;
class CModeData;
class CPaneDescriptor;
class CStockList;
class CToolMgr;
class CToolWnd;
enum class SymbolPage;

class CPaneWnd : public CWnd
{
public:
    CPaneWnd();
    ~CPaneWnd() override;

    // Hidden and without a size. The tab outlives the window, and has the settings of this kind by now.
    bool Create(CPaneFrame& frame, CPaneDescriptor& tab, int kind);

    // --- Its life.
    // When it is first shown, with its size. A kind loads its data, and then calls the base.
    virtual void OnInitialUpdate();
    // Its tab is left, or shown again. A kind subscribes only while it is active.
    virtual void Activate(bool active) { isActive_ = active; }
    // Its page is covered by another, or shown again. The second is told to ready panes alone.
    virtual void OnViewShown(bool) {}
    virtual void OnViewShownReady(bool) {}
    // Its page is about to end: it is never ready again.
    virtual void Suspend() { isSuspended_ = true; }
    bool IsReady() const { return isInitialized_ && !isSuspended_; }
    bool IsActive() const { return isActive_; }

    // --- Where it lies. Without a window there is nothing.
    CPaneFrame* GetPaneFrame() const { return frame_; }
    virtual CWnd* GetPageView() const;
    IPaneHost* GetHost() const;
    CToolMgr* GetToolMgr();            // that of its main window
    bool IsCurrentPane() const;        // its frame shows it
    virtual bool IsActivePane() const; // and that is the active one of the page
    bool IsPageLocked() const;
    bool IsSystemPage() const;
    bool HasSeveralPanes() const;
    void ActivateFrame();

    // --- Its settings.
    int GetPaneModeKind() const { return kind_; }
    virtual CPaneDescriptor* GetPaneDescriptor() const { return tab_; } // null for one that stands in no place
    CModeData* GetCurrentModeData() const;
    virtual bool CanEditSettings() const { return GetCurrentModeData() != nullptr; }
    // A changed copy of its settings, such as the base's command for them gets from the kind's sheet. A kind that has
    // more to do than to draw again overrides it.
    virtual void ApplyModeSetting(const CModeData& changed);
    // Size or faces in its settings are others now. The base carries out the commands for the size.
    virtual void OnFontChanged() { Invalidate(); }
    virtual void SetPageModified(PageChange change);

    // --- Its title. Current: in full, as the tab in front shows it.
    enum class Title { Current, Other };
    virtual CString GetTitle(Title) const;
    CString GetKindName() const;
    virtual void RefreshFrameTitles();

    // --- Symbols and lists. Texts are empty where it has none.
    virtual CString GetSymbolId() const { return {}; }
    virtual CStockList* GetStockList() const { return nullptr; }
    virtual CString GetListText() const; // "type,id"
    CString GetSymbolLinkText() const { return JoinSymbolText(GetSymbolId(), GetListText()); }
    // "symbol|list", or the symbol alone; empty without a symbol.
    static CString JoinSymbolText(const CString& symbol, const CString& listText);
    virtual bool CanTakeSymbol(const CString& symbol) const;
    void GiveList(const CListID& list); // before it is ready, it finds it in its settings

    // The customer has picked a symbol here: the page follows, and the commands for a symbol mean this one.
    void SelectSymbol(const CString& symbol, const CListID* list, const CString& alias = {});
    virtual void LinkSymbol(const SymbolLink& link);
    // To the panes that follow this one; an empty symbol is that of its settings.
    void PublishSymbol(CString symbol = {});
    void LinkSymbolList();
    // It has gone to another symbol: the other tabs of its place follow if they are to, and so does its group.
    void ShareSymbol();
    // The other tabs of the active place follow its symbol and list, if they are to.
    void SyncActiveFrame();

    // --- Its chart, on which the tools work.
    virtual CToolWnd* GetToolWindow() const { return nullptr; }
    void ShowToolWindow(bool show); // it has become the active pane, or is so no longer
    bool CancelToolMode();          // back to the pointer. False: no other tool was active

    // --- Keys. True: taken.
    virtual bool WantsKeyMessage(const Msg& msg) const;           // before a letter begins a symbol
    virtual bool HandleShortcut(const CString&) { return false; } // a typed code such as "*24"
    enum class HotKey { PassOn, Taken, Refused };
    virtual HotKey OnHotKey(int) { return HotKey::PassOn; }
    virtual bool CopySelection() { return false; } // instead of the whole place

    // --- While a bar between places is dragged, panes do not draw.
    bool IsSplitterTracking() const;
    void SetDeferredUpdate() { hasDeferredUpdate_ = true; }
    virtual void OnSplitterTracking(bool tracking);

    // --- Printed alone. Most kinds are one sheet that shows what they paint, as large as the paper allows.
    virtual std::optional<int> GetPrintScale() const { return {}; } // dots for a pixel, of one that has its own sheets
    // Prepares them, for a room of so many of its pixels. 0: the customer gave up.
    virtual int GetPrintPageCount(CSize) { return 1; }
    virtual void PrintDraw(CDC& dc, int) { DrawTo(dc); } // that sheet, from 1
    virtual void OnPrintEnd() {}

    bool PreTranslateMessage(const Msg& msg) override;

protected:
    bool OnCreate() override;
    void OnDestroy() override;
    void PostNcDestroy() override;

    // OnPaint draws these three, in this order.
    void OnPaint() override;
    void OnEraseBkgnd(CDC&) override {}
    virtual void DrawBackground(CDC& dc); // the ground of the color scheme
    virtual void DrawBody(CDC&) {}
    virtual void DrawOverlay(CDC&) {}
    const CColorSet& GetColors() const;

    // Makes the place active and shows the menu, without the items that lead nowhere. Nothing while tabs or pages
    // rotate.
    void ShowContextMenu(CMenu menu, CPoint onScreen);
    virtual void PruneContextMenu(CMenu& menu);
    void OnContextMenu(CPoint onScreen) override; // the kinds that it can become

    // News came while it was hidden; a kind that sets it reloads when it is activated.
    bool dirtyWhileHidden_ = false;

private:
    bool StandsStill() const;
    void AppendPageParamMenu(CMenu& menu) const; // for those who make the pages that come with the program
    void OnColorsChanged() { Invalidate(); }
    void OnUsualFontsChanged();

    bool CanOpenSymbolPage(SymbolPage page);
    void OpenSymbolPage(SymbolPage page);

    void OnSettings();
    void EditSystemPageSettings();

    bool HasFonts() const;
    bool CanStepFont(bool up) const;
    void StepFont(int steps);
    void ResetFontSize();
    void SetFontSize(int size);

    CPaneFrame* frame_ = nullptr;
    CPaneDescriptor* tab_ = nullptr;
    int kind_ = 0;
    std::tuple<int, CString, CString> usualFonts_; // of the system parameters, as it knows them
    bool isInitialized_ = false;
    bool isSuspended_ = false;
    bool isActive_ = false;
    bool hasDeferredUpdate_ = false;
};
