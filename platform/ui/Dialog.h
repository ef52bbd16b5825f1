// Dialogs made of the resources' templates: modal, modeless, or as pages inside other windows.
#pragma once

#include "ui/Controls.h"

#include <initializer_list>

enum class DialogResult { Ok = 1, Cancel = 2, Retry = 4, Yes = 6, No = 7 };

// Carries values between a dialog's controls and its members, in one direction at a time.
class CDataExchange
{
public:
    struct Range {
        int least;
        int most;
    };

    void operator()(ControlId<CEdit> id, CString& text, int longest = -1); // in bytes of the code page
    void operator()(ControlId<CEdit> id, int& number, Range range);
    void operator()(ControlId<CButton> id, bool& checked);
    void operator()(ControlId<CButton> firstOfGroup, int& place); // radio buttons, -1: none
    void operator()(ControlId<CComboBox> id, int& place);

    bool IsSaving() const { return isSaving_; }
    // Ends the exchange: the user is told, and the control gets the focus back.
    [[noreturn]] void Refuse(int id, const CString& message);

private:
    friend class CDialog;
    struct Refusal {
        CWnd* control;
        CString message;
    };

    CDataExchange(CDialog& dialog, bool isSaving) : dialog_(dialog), isSaving_(isSaving) {}
    template <class Control>
    Control& Get(int id) const;

    CDialog& dialog_;
    bool isSaving_;
};

class CDialog : public CWnd
{
public:
    explicit CDialog(DialogId id, CWnd* owner = nullptr);
    ~CDialog() override;

    // Shows the dialog and answers when it ends; its owner is disabled meanwhile. Everything else goes on: the owner
    // may be gone afterwards. It also waits for the end of those that have opened later, over other windows.
    DialogResult DoModal();
    // Beside the owner or, with a template for a page, inside it.
    bool CreateModeless(bool isShown = true);
    void SetOwner(CWnd* owner) { owner_ = owner; } // for its next window
    void EndDialog(DialogResult result);

    // False: a value was refused. Aloud, the user was told and can mend it.
    enum class Refusing { Aloud, Silently };
    bool FromControls(Refusing how = Refusing::Aloud);
    void ToControls();

    template <class Control>
    Control* GetDlgItem(ControlId<Control> id) const
    {
        return dynamic_cast<Control*>(CWnd::GetDlgItem(id.value));
    }

protected:
    virtual void DoDataExchange(CDataExchange&) {}
    // False: the dialog has set the focus itself.
    virtual bool OnInitDialog() { return true; }
    // Whether an answer leaves nothing to be done behind DoModal, which may only go on after other dialogs.
    virtual bool IsDoneBy(DialogResult answer) const { return answer == DialogResult::Cancel; }
    virtual void OnOK();
    virtual void OnCancel() { EndDialog(DialogResult::Cancel); }

    bool OnCreate() override;
    void OnClose() override { OnCancel(); }
    void OnDestroy() override;
    bool PreTranslateMessage(const Msg& msg) override;

    CSize GetTemplateSize() const { return size_; }
    // A dialog whose form depends on its content, such as a message box, makes its own.
    virtual const DialogTemplate* FindTemplate() const { return FindResource(id_); }

private:
    friend class CControl;
    class Loop;

    bool CreateFromTemplate(CWnd* owner);
    void LinkLabels();
    void SetFirstFocus();
    void GiveOwnerBack();

    DialogId id_;
    CWnd* owner_;
    std::map<int, CControl*> members_;
    const DialogTemplate* template_ = nullptr; // while it is made
    CSize size_;
    Loop* loop_ = nullptr;
    std::vector<HWND> disabled_; // while he has to answer it
    std::int64_t answered_ = 0;  // beneath another one: when he has pressed that
    DialogResult result_ = DialogResult::Cancel;
    bool hasEnded_ = false;
};

// The keys of a dialog for any window with controls: Tab, arrows within a group, Enter and Escape. True: taken.
bool IsDialogMessage(CWnd& dialog, const Msg& msg);

// Which part of a change of the dialog's size each edge of a control follows.
struct Anchor {
    double left;
    double top;
    double right;
    double bottom;
};
inline constexpr Anchor kBottomLeft{0, 1, 0, 1};
inline constexpr Anchor kBottomRight{1, 1, 1, 1};
inline constexpr Anchor kTopRight{1, 0, 1, 0};
inline constexpr Anchor kWide{0, 0, 1, 0};
inline constexpr Anchor kWhole{0, 0, 1, 1};

class CXTResizeDialog : public CDialog
{
public:
    using CDialog::CDialog;

protected:
    // Call it in OnInitDialog. A control without an anchor stays where it is.
    void SetResize(Anchor anchor, std::initializer_list<int> ids);
    void OnSize(CSize size) override;

private:
    struct Item {
        int id;
        Anchor anchor;
        CRect rect;
    };
    std::vector<Item> items_;
};
