// The controls of dialogs and bars. They are windows like others: with an id, told and asked in the same way. A
// control's click is the command of its id; everything else it tells its parent by notices.
//
// A member of a dialog takes the template's control over and has its window when OnInitDialog runs:
//
//     CComboBox servers_{this, Item::Server};
#pragma once

#include "core/Color.h"
#include "core/Resource.h"
#include "ui/ToolTip.h"
#include "ui/Wnd.h"

class CBitmap;
class CDC;
class CDialog;

inline constexpr Message<void()> EN_SETFOCUS{256};
inline constexpr Message<void()> EN_KILLFOCUS{512};
inline constexpr Message<void()> EN_CHANGE{768}; // also when the program changed the text
inline constexpr Message<void()> CBN_CLOSEUP{8}; // its list has gone, whether he has made a choice or not
// For a choice by the user, never for one by the program, in this order.
inline constexpr Message<void()> CBN_SELCHANGE{1};
inline constexpr Message<void()> CBN_SELENDOK{9};

inline constexpr Message<void(int position)> SLN_POSITION{1};

// What a control with the style ownerDrawn has to draw: an item of its list, the field of a box, the face of a button.
struct DrawnItem {
    int index = -1; // -1: none, or a button
    CRect rect;     // all of the context
    bool isField = false;
    bool isSelected = false; // a button: it is pressed or checked
    bool isDisabled = false;
    bool hasFocus = false;
};

class CControl : public CWnd
{
public:
    // Anywhere but in a dialog's template.
    bool Create(CWnd& parent, const ControlTemplate& item);

    CSize GetBestSize() const; // as its content needs
    bool IsTabStop() const override;
    const ControlStyle& GetStyle() const { return style_; }
    ControlKind GetKind() const { return kind_; }

protected:
    CControl() = default;
    CControl(CDialog* dialog, int id);

    // Makes the toolkit's control and hands it to the window.
    virtual void OnCreateControl(const ControlTemplate& item) = 0;
    // With the style ownerDrawn. The usual look is there already, to be drawn over.
    virtual void DrawItem(CDC&, const DrawnItem&) {}
    virtual int GetItemHeight(int) const { return 0; } // 0: as its font needs
    bool OnCreate() final;
    void OnEnable(bool enable) override;
    void OnSetFocus() override { NotifyParent(EN_SETFOCUS()); }
    void OnKillFocus() override { NotifyParent(EN_KILLFOCUS()); }

private:
    friend class OwnerDrawing;
    const ControlTemplate* item_ = nullptr; // while it is made
    ControlKind kind_{};
    ControlStyle style_;
};

// An object for a template's control that no member operates; null for a placeholder.
std::unique_ptr<CControl> NewControl(ControlKind kind);

class CStatic : public CControl
{
public:
    CStatic() = default;
    CStatic(CDialog* dialog, ControlId<CStatic> id) : CControl(dialog, id.value) {}

    void SetWindowText(const CString& text) override;
    CString GetWindowText() const override;
    void SetBitmap(const CBitmap& picture);

protected:
    void OnCreateControl(const ControlTemplate& item) override;
    void OnLButtonDown(Keys keys, CPoint at) override; // the name of a field leads there
    void OnLButtonUp(Keys keys, CPoint at) override;   // a link is clicked like a button
};

// Push buttons, check boxes and radio buttons. A push button may have a picture beside its text, and an arrow when it
// opens a menu; only the program checks it.
class CButton : public CControl
{
public:
    CButton() = default;
    CButton(CDialog* dialog, ControlId<CButton> id) : CControl(dialog, id.value) {}

    void Click(); // as the user does
    void SetCheck(bool checked);
    bool GetCheck() const;

    // The letter after "&" presses it together with Alt.
    void SetWindowText(const CString& text) override;
    CString GetWindowText() const override;
    void SetBitmap(const CBitmap& picture);

protected:
    void OnCreateControl(const ControlTemplate& item) override;
    std::optional<ToolTip> OnToolHitTest(CPoint) override;
};

class CEdit : public CControl
{
public:
    CEdit() = default;
    CEdit(CDialog* dialog, ControlId<CEdit> id) : CControl(dialog, id.value) {}

    void SetWindowText(const CString& text) override;
    CString GetWindowText() const override;

    void SetLimitText(int length); // in bytes of the code page
    void SetReadOnly(bool readOnly);
    void SetRange(int least, int most); // an edit with arrows
    void SetSel(int from, int to);      // characters; to -1: up to the end
    void SelectAll() { SetSel(0, -1); }
    bool IsAllSelected() const; // or empty: what he types next is all of it
    void ReplaceSel(const CString& text);
    void AppendLine(const CString& text); // and shows it

    // Of an edit with one line.
    void SetColors(COLORREF text, COLORREF background);
    void RemoveFrame();

protected:
    void OnCreateControl(const ControlTemplate& item) override;
};

void GoToField(CWnd& field); // what he types there replaces the line that stands in it

class CComboBox : public CControl
{
public:
    CComboBox() = default;
    CComboBox(CDialog* dialog, ControlId<CComboBox> id) : CControl(dialog, id.value) {}

    int AddString(const CString& text, std::int64_t data = 0); // its place
    void ResetContent();
    int GetCount() const;
    CString GetLBText(int index) const;
    std::int64_t GetItemData(int index) const;
    int FindStringExact(const CString& text) const; // -1: none
    int FindItemData(std::int64_t data) const;

    int GetCurSel() const; // -1: none
    void SetCurSel(int index);
    bool IsDropped() const; // its list is open
    bool TakesText() const; // it has an edit

    void SetWindowText(const CString& text) override; // of one with an edit
    CString GetWindowText() const override;

protected:
    void OnCreateControl(const ControlTemplate& item) override;
    virtual void OnSelEndOk() { NotifyParent(CBN_SELENDOK()); }
};

class CProgressCtrl : public CControl
{
public:
    CProgressCtrl() = default;
    CProgressCtrl(CDialog* dialog, ControlId<CProgressCtrl> id) : CControl(dialog, id.value) {}

    void SetRange(int least, int most); // both 0: it runs without end
    void SetPos(int position);

protected:
    void OnCreateControl(const ControlTemplate& item) override;
};

class CSliderCtrl : public CControl
{
public:
    CSliderCtrl() = default;
    CSliderCtrl(CDialog* dialog, ControlId<CSliderCtrl> id) : CControl(dialog, id.value) {}

    void SetRange(int least, int most);
    void SetPos(int position);
    int GetPos() const;

protected:
    void OnCreateControl(const ControlTemplate& item) override;
};
