// What one workspace shows: a link, and for a page link its set of pages. A workspace keeps its document for life; the
// document opens one link after the other and remembers the way back.
#pragma once

#include "model/PageLink.h"
#include "pages/NavHistory.h"
#include "ui/Document.h"

class CChildFrame;
class CChildViewWnd;
class CkyView;
class CPageArea;
class PageData;
class PageModel;

enum class ModifiedLevel {
    None = 0,
    Minor = 1, // symbols, the active place: saved without a question
    Major = 2, // places, tabs and their settings
};

inline constexpr const char* kModuleStartLink = "module://0"; // of a workspace that shows nothing yet
inline constexpr const char* kNewPageLink = "page://";
// Marks within a link: it is a help page; it takes the place of the current entry of the history.
inline constexpr const char* kHelpMark = ";ZelkHELP";
inline constexpr const char* kReplaceMark = ";ReplaceCurNav";

inline constexpr int kStartModule = 0;

class CkyDoc : public CDocument
{
public:
    CkyDoc();
    ~CkyDoc() override;

    // --- Opening. False: the document keeps what it held, and why is told (kyCommon/ErrorState.h). Its window shows
    // the new contents only after UpdateView; CPageDocTemplate does both.
    bool OnOpenDocument(const CString& link) override;
    bool OnNewDocument() override; // with one empty place
    void NewFromLayout(const CPageArea& layout);
    void OpenFromPageModel(const PageModel& pages); // a copy, as a page that was never saved
    void UpdateView();
    // Whether this program has a window for such a link. Menus leave the others out.
    static bool CanShowLink(const CPageLink& link);

    // --- What it shows.
    const CPageLink& GetLink() const { return link_; }
    const CString& GetLinkPath() const { return link_.GetUrlPath(); }
    PageModel* GetPageModel() const { return pages_.get(); } // null unless the link is a page's
    PageData* GetCurrentPage() const;
    std::optional<int> GetModuleNumber() const; // none unless the link is a module's
    CString GetWebAddress() const;              // empty unless the link is a web page's
    // Of a page that comes with the program, for this monitor; otherwise empty.
    const CString& GetSystemFileName() const { return systemFile_; }
    bool IsHelp() const { return isHelp_; }
    bool IsStartModule() const { return GetModuleNumber() == kStartModule; }
    bool IsSystemPage() const;
    bool IsNewPage() const; // never saved
    bool IsPageEditable() const;
    void SetTitleAndHistory(const CString& title);
    void FollowRename(const CString& from, const CString& to); // of a page file, or of a folder with some
    // Its window has gone on to this link by itself: a web page that was clicked, another symbol.
    enum class History { Append, Replace };
    void FollowLink(const CString& link, History history);

    // --- Changes. The level only rises until it is set to None.
    ModifiedLevel GetModifiedLevel() const { return modified_; }
    void SetModifiedLevel(ModifiedLevel level);

    // --- Saving.
    bool OnSaveDocument(const CString& path); // false: why is told
    // These ask for a name where one is needed and before they replace what another workspace has saved since, and show
    // the customer a failure.
    bool DoFileSave();
    bool DoSaveAs();
    bool AutoSave();                                // if he wants that. False: changes are still unsaved
    bool SaveSilently();                            // as far as he need not be asked, and without a word
    bool SaveModified() override;                   // also the pages that he left unsaved
    bool IsAnswered() const { return isAnswered_; } // by this, and he has changed nothing since
    bool WriteLinkFile(const CString& path) const;  // false: why is told; a new page has no link

    // --- Drawings. Another workspace, or another program, may show the same page.
    bool SaveDrawings();       // into the page as it is stored now. False: it has to be saved as a whole
    void TakeOthersDrawings(); // whatever has changed there since it was read or written here
    void TakeDrawings(const PageDrawings& before, const PageDrawings& after); // whatever has changed between these

    // --- Back and forward.
    CNavHistory& GetHistory() { return history_; }
    const CNavHistory& GetHistory() const { return history_; }
    void SaveCurrentState(); // before another link is opened
    bool Go(int steps);      // back when negative
    void GoHome();

    // --- Its windows; null while there are none.
    CkyView* GetView() const;
    CChildViewWnd* GetContentWindow() const;
    CChildFrame* GetChildFrame() const;
    CMDIFrameWnd* GetMainFrame() const;

private:
    // All that a link brings. It is complete before the document gives up what it holds.
    struct Contents {
        CPageLink link;
        bool isHelp = false;
        CString systemFile;
        std::unique_ptr<PageModel> pages;
    };
    std::optional<Contents> Describe(const CString& linkText) const; // without its pages
    std::optional<Contents> Load(const CString& linkText) const;
    void OpenRepaired(const Contents& contents);
    void Take(Contents contents);
    void ShowPageNames() const;
    void OnSaved(bool isMerged);
    void NoteStored();              // what the file holds now is what he sees here
    bool IsStoredElsewhere() const; // since what he sees here was read or written
    std::optional<PageModel> TakeOthersEdits() const;
    std::optional<std::size_t> FindOtherDivision() const;
    bool MayReplaceUnasked() const;
    CString FindTitle() const;
    HWND GetMainHwnd() const;
    void ShowFailure(TextId message, const CString& name) const;

    void HandleSaving();
    bool CanSave() const;
    void SaveAsSeen();
    void SaveLayout();
    bool SaveInPlace();
    void DropOutdatedChanges();
    bool HasUnsavedWork() const;
    bool SaveUnasked(bool (CkyDoc::*save)()); // false: he must be asked
    bool SaveShownPage();
    bool SaveLeftPages();
    bool AskToSave(std::optional<std::size_t> other); // what stands there by now, when only one of both can stay

    void HandleHistory();
    bool HasPlaceInHistory() const;
    CString GetRecordedLink() const;
    void AddToHistory();
    void UpdateHistory();
    bool CanGoBack() const { return history_.CanGo(-1); }
    bool CanGoForward() const { return history_.CanGo(1); }
    void GoBackTo(int place) { Go(-place - 1); }
    void GoForwardTo(int place) { Go(place + 1); }
    std::unique_ptr<PageModel> LoadAsLeft(const CNavRecord& record) const;
    void ShowAsLeft(ModifiedLevel level);

    CNavHistory history_;
    CPageLink link_;
    ModifiedLevel modified_ = ModifiedLevel::None;
    bool isAnswered_ = false;
    std::unique_ptr<PageModel> pages_;
    // A click in a pane may open another link: what that pane holds must outlive the click.
    std::unique_ptr<PageModel> retiredPages_;
    CString systemFile_;
    std::size_t source_ = 0;                  // tells what the file held when it was last what he sees here
    PageDrawings drawn_;                      // of the file too
    std::shared_ptr<const PageModel> before_; // as he saw it here then
    bool isHelp_ = false;
};

CString MakeUntitledTitle(); // with the next number that none of his pages has
