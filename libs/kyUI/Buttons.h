// Small buttons that stand among a window's own drawing and wear its colors. A click is the command of the id; they
// leave the keyboard where it is. Dialogs have CButton, which can carry a picture too.
#pragma once

#include "ui/Bitmap.h"
#include "ui/Wnd.h"

struct KindLook;

// A picture, a caption (the window's text), or both side by side.
class CKYIconButton : public CWnd
{
public:
    CKYIconButton();
    ~CKYIconButton() override;

    bool Create(CWnd& parent, int id, const CRect& rect = {});

    void SetBitmap(const CBitmap& picture);
    void SetBitmap(BitmapId strip, int image);
    void SetWindowText(const CString& text) override;
    void SetToolTip(CString text) { tip_ = std::move(text); }

    void ColorSetChange(int colorKind);
    void SetBkColor(COLORREF ground);  // where it stands on something else than the kind's ground
    enum class Style { Flat, Framed }; // a flat one has its frame only under the mouse
    void SetXButtonStyle(Style style);
    void SetState(bool pressed); // looks pressed until told otherwise

protected:
    struct Colors {
        COLORREF face;
        COLORREF text;
        COLORREF border;
    };
    virtual Colors GetColors() const;
    virtual const CBitmap& GetPicture() const { return picture_; }
    virtual bool LooksPressed() const { return isLamp_ || (isHot_ && HasCapture()); }
    virtual void DrawFace(CDC& dc, const CRect& rect, const Colors& colors);
    virtual void OnClicked();

    void OnPaint() override;
    void OnEraseBkgnd(CDC&) override {}
    void OnEnable(bool enable) override;
    void OnMouseMove(Keys, CPoint at) override { SetHot(GetClientRect().Contains(at)); }
    void OnMouseLeave() override { SetHot(false); }
    void OnLButtonDown(Keys, CPoint) override;
    void OnLButtonUp(Keys, CPoint at) override;
    void OnCaptureLost() override { Invalidate(); }
    bool OnSetCursor(CPoint) override;
    std::optional<ToolTip> OnToolHitTest(CPoint) override;

private:
    void SetHot(bool hot);

    CBitmap picture_;
    CString tip_;
    const KindLook* look_;
    std::optional<COLORREF> ground_;
    Style style_ = Style::Flat;
    bool isHot_ = false;
    bool isLamp_ = false;
};

// It does not flip by itself: the owner sets the new state when he gets the command.
class CKYTwoStateBtn : public CKYIconButton
{
public:
    // In a strip with two rows the checked picture lies below the other; with one row the button looks pressed.
    void InitBitmap(BitmapId strip, CSize cell, int image);
    void SetCheck(bool checked);
    bool GetCheck() const { return isChecked_; }

protected:
    const CBitmap& GetPicture() const override;
    bool LooksPressed() const override;

private:
    CBitmap checkedPicture_;
    bool isChecked_ = false;
};

class CKYTwoStateTextBtn : public CKYTwoStateBtn
{
public:
    using CKYIconButton::Colors;
    CKYTwoStateTextBtn() { SetXButtonStyle(Style::Framed); }
    void SetColors(const Colors& on, const Colors& off); // in place of the kind's

protected:
    Colors GetColors() const override;

private:
    std::optional<std::pair<Colors, Colors>> colors_;
};

// One of several, of which the owner keeps one checked. The keyboard reaches it, and Enter or Space presses it.
class CKYModeIcon : public CKYTwoStateBtn
{
public:
    CKYModeIcon() { SetXButtonStyle(Style::Framed); }
    bool IsTabStop() const override { return true; }
    bool PreTranslateMessage(const Msg& msg) override;

protected:
    Colors GetColors() const override;
    void OnSetFocus() override { Invalidate(); }
    void OnKillFocus() override { Invalidate(); }
};

// Draws its sign itself, so that it fits every size and every ground.
class CVariantButton : public CKYIconButton
{
public:
    enum class Sign { Close, Left, Right, Up, Down, Rotate };
    explicit CVariantButton(Sign sign = Sign::Close) : sign_(sign) {}

protected:
    void DrawFace(CDC& dc, const CRect& rect, const Colors& colors) override;

private:
    const Sign sign_;
};
