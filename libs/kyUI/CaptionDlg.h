// The base of small floating dialogs that have buttons of their own in their caption. It draws that and its border
// itself, and is moved and sized by them. The template's controls stand below the caption.
#pragma once

#include "kyUI/Buttons.h"
#include "ui/ClickAside.h"
#include "ui/Dialog.h"
#include "ui/FrameDrag.h"

class COwnerDrawCaptionDlg : public CXTResizeDialog, public ILeavesKeyboard
{
public:
    static constexpr int kCaptionHeight = 24;

    explicit COwnerDrawCaptionDlg(DialogId id, CWnd* owner = nullptr);
    ~COwnerDrawCaptionDlg() override;

    void SetWindowText(const CString& text) override;
    CRect GetCaptionRect() const; // without its buttons
    CRect GetContentRect() const; // what the template describes
    bool IsCaptionActive() const { return isActive_ && IsWindowEnabled(); }
    bool LeavesKeyboard(const CWnd& clicked) const override; // a button of the caption

protected:
    // In OnInitDialog, after the base's, from left to right. A click is its command.
    CKYIconButton& AddCaptionButton(CommandId command, const CBitmap& picture, const CString& tip);
    // One that Tab reaches too, after what was created before it. Space and Enter press it.
    CKYIconButton& AddCaptionStop(CommandId command, const CBitmap& picture, const CString& tip);
    // While its pin is in, the window stands above those of all programs.
    void SetPinned(CKYIconButton& pin, bool isPinned);

    virtual void DrawCaption(bool active, CDC& dc);
    virtual void DrawCaptionBackground(bool active, CDC& dc);
    virtual void DrawCaptionIcon(bool active, CDC& dc);
    virtual void DrawCaptionText(bool active, CDC& dc);
    void RepaintCaption();

    const DialogTemplate* FindTemplate() const override;
    bool OnInitDialog() override;
    void OnSize(CSize size) override;
    void OnEraseBkgnd(CDC& dc) override;
    void OnActivate(bool active) override;
    void OnEnable(bool) override { RepaintCaption(); }
    bool OnSetCursor(CPoint at) override;
    void OnLButtonDown(Keys keys, CPoint at) override;
    void OnMouseMove(Keys, CPoint at) override { drag_.Follow(ClientToScreen(at)); }
    void OnLButtonUp(Keys, CPoint) override;
    void OnCaptureLost() override { drag_.End(); }

private:
    CKYIconButton& AddButton(std::unique_ptr<CKYIconButton> button, CommandId command, const CString& tip);

    mutable DialogTemplate framed_{};
    mutable std::vector<ControlTemplate> controls_;
    std::vector<std::unique_ptr<CKYIconButton>> buttons_;
    CBitmap icon_;
    CFrameDrag drag_;
    bool isActive_ = false;
};
