// Boxes in which the customer enters a symbol. While he types, a list offers the recent symbols that fit, and after a
// pause what a search on another thread has found. Enter and a choice from the list execute the box: its parent hears
// NC_EXECUTE and reads the text. Escape puts back what stood there, and leads back to where he has begun to type.
#pragma once

#include "kyUtil/JobWorker.h"
#include "symbols/SymbolDropList.h"
#include "symbols/SymbolSearchTask.h"
#include "ui/Timer.h"

// To the parent: the box has lost the keyboard, and not to a dialog of its own.
inline constexpr Message<void()> SBN_LEFT{101};

class CSymbolComboBox : public CWnd
{
public:
    ~CSymbolComboBox() override;

    // As high as its font needs.
    bool Create(CWnd& parent, int id, int width);
    int GetBestHeight() const;
    int GetWidthFor(const CString& text) const;
    void SetColors(COLORREF text, COLORREF background, COLORREF frame);

    // The program's text opens no list.
    void SetWindowText(const CString& text) override;
    CString GetWindowText() const override { return edit_.GetWindowText(); }
    // Takes the keyboard, and goes on as if the customer had typed this: behind what he is typing in it already.
    void BeginTyping(const CString& text);
    void SelectAll(); // and takes the keyboard
    void Leave();     // gives it back to the window that the box serves
    bool IsEditing() const { return edit_.HasFocus(); }
    bool IsChanged() const { return GetWindowText() != accepted_; } // by the customer, who has not executed it yet

    // Suffixes, "TW": no other symbols are offered. None: all are.
    void SetAllowedExchanges(std::vector<CString> exchanges) { allowedExchanges_ = std::move(exchanges); }
    const CKYSymbolEditComboBoxList& GetList() const { return list_; }

    bool PreTranslateMessage(const Msg& msg) override; // before the frame takes its keys

protected:
    CSymbolComboBox();

    virtual std::vector<int> GetSearchExchanges() const = 0;
    virtual void OnLeft() { NotifyParent(SBN_LEFT()); }
    void Execute();

    bool OnCreate() override;
    void OnDestroy() override;
    void OnSize(CSize size) override;
    void OnEnable(bool enable) override;
    void OnPaint() override;
    void OnEraseBkgnd(CDC&) override {}
    void OnSetFocus() override { edit_.SetFocus(); }
    void OnLButtonDown(Keys, CPoint at) override;

private:
    bool TakeKey(const Key& key);
    void MoveInList(int rows);
    void Confirm();
    void GoBack();
    void LeadTo(CWnd& window);
    CWnd& GetServed() const;
    void ShowMore();

    void OnEditChanged();
    void OnEditEntered();
    void OnEditLeft();
    void OpenList();
    void CloseList();
    void StartSymbolSearch();
    void OnSymbolsFound(CSymbolSearchResult result);
    void ShowCandidates(const CString& text, const std::vector<CString>& found);
    std::vector<CString> GetRecentMatches(const CString& text) const;
    bool IsAllowed(const CString& symbol) const;

    CEdit edit_;
    CKYSymbolEditComboBoxList list_;
    CTimer pause_{this, &CSymbolComboBox::StartSymbolSearch};
    CJobWorker worker_;

    std::vector<CString> allowedExchanges_;
    COLORREF background_;
    COLORREF frame_;

    CString accepted_;    // what the program has set, or the customer has executed
    bool isOpen_ = false; // the list; it is seen while it has entries
    bool isSettingText_ = false;
    bool isInDialog_ = false;
    bool awaitsKeyboard_ = false; // he has begun to type
    WndPtr<CWnd> begunIn_;        // none: in the box, into which he has clicked
};

// The box inside a pane. To leave it with another text executes it too.
class CKYSymbolEditComboBox : public CSymbolComboBox
{
public:
    void SetSearchExchanges(std::vector<int> exchanges) { exchanges_ = std::move(exchanges); } // none: the usual ones
    void SetExecuteOnKillFocus(bool execute) { executesOnKillFocus_ = execute; }

protected:
    std::vector<int> GetSearchExchanges() const override;
    void OnLeft() override;

private:
    std::vector<int> exchanges_;
    bool executesOnKillFocus_ = true;
};

// The box of a main window's bars. It searches the customer's own exchanges, and then all others that he may see.
class CTSAPSymbolComboBox : public CSymbolComboBox
{
protected:
    std::vector<int> GetSearchExchanges() const override;
};
