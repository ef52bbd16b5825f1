// Notices that come up in the corner of the screen without taking the keyboard, one above the other. As long as there
// is room each stands in the first place where it covers nothing that he sees and works in: no open menu, no dialog
// that waits for an answer, nothing else that asks for it. When that changes they take their places anew, the oldest
// first. Each is built of items; once it is shown, it can hold child windows too.
//
//     auto popup = std::make_unique<CPopup>(CSize{282, 176});
//     popup->Add({.rect = {5, 0, 282, 25}, .text = text::FillReport, .bold = true});
//     const CRect title = popup->Add({.rect = {8, 70, 274, 171}, .text = report.title, .fitsHeight = true});
//     popup->Add({.rect = {261, 4, 277, 20}, .picture = CBitmap(icon::Close), .id = kClose});
//     CPopup::Show(std::move(popup), *this, {.duration = 15'000});
#pragma once

#include "ui/Bitmap.h"
#include "ui/DC.h"
#include "ui/Timer.h"
#include "ui/Wnd.h"

#include <memory>

class CPopup;

struct PopupItem {
    CRect rect;
    CString text;
    CBitmap picture; // in the upper left corner of the rectangle
    int id = 0;      // what the owner is told when it is clicked; 0: it cannot be
    bool isLink = false;
    bool bold = false;
    bool fitsHeight = false; // its lower edge follows the text
    COLORREF color;
    std::optional<COLORREF> background;
    std::optional<COLORREF> border;
    unsigned align = DT_LEFT | DT_WORDBREAK;
    CFont font;
};

// To a popup's owner: the item that was clicked, or 0 once the popup is closed.
inline constexpr Message<void(CPopup& popup, int item)> WM_POPUPNOTIFY{0x274D};

struct PopupShow {
    int duration = 0;             // until it closes by itself, in milliseconds; 0: it stays
    int animation = 256;          // how long it takes to come and to go
    int opacity = 238;            // of 255
    std::optional<CPoint> corner; // its lower right one; none: beside and above the others
};

class CPopup : public CWnd
{
public:
    explicit CPopup(CSize size);
    ~CPopup() override;

    // Answers with its place, which the next one may stand below.
    CRect Add(PopupItem item);
    const std::vector<PopupItem>& GetItems() const { return items_; }

    // The popup ends with its window, and that with its owner's at the latest.
    static CPopup& Show(std::unique_ptr<CPopup> popup, CWnd& owner, const PopupShow& show);
    void Close();
    bool IsClosing() const { return isClosing_; }
    // While it is shown: another text in the same place. It stays for that long from now on, or until it is closed.
    void Change(std::size_t item, const CString& text, int duration);

    // He works in that window, or in that part of one.
    static void KeepClearOf(CWnd& window);

    // Until that ends none is seen; those that would have come up meanwhile come then.
    static void HoldBack(bool held);

    // All that are shown, the oldest first.
    static const std::vector<CPopup*>& GetShown();

protected:
    void OnPaint() override;
    void OnEraseBkgnd(CDC&) override {}
    void OnMouseMove(Keys, CPoint) override;
    void OnMouseLeave() override;
    bool OnSetCursor(CPoint at) override;
    void OnLButtonDown(Keys, CPoint at) override;
    void OnLButtonUp(Keys, CPoint at) override;
    void OnDestroy() override;

private:
    class Watch;

    const PopupItem* FindAt(CPoint at) const;
    std::optional<CPoint> FindCorner(const std::vector<CRect>& taken) const;
    CPoint ChooseCorner(const std::vector<CRect>& work, const std::vector<CPopup*>& others) const;
    static void Arrange();
    void StandAt(CPoint corner);
    void Appear();
    void Fade();

    CSize size_;
    std::vector<PopupItem> items_;
    PopupShow show_;
    HWND owner_;
    CPoint corner_;
    double shown_ = 0; // from 0 to 1 while it comes, and back while it goes
    bool isClosing_ = false;
    std::int64_t since_ = 0; // it has been there
    bool isPressed_ = false;
    CTimer animation_{this, &CPopup::Fade};
    CTimer end_{this, &CPopup::Close};
};
