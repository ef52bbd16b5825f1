// An icon in the desktop's notification area. A desktop may have none: everything works as before then, and nobody sees
// the icon.
#pragma once

#include "ui/Bitmap.h"
#include "ui/Message.h"

#include <memory>
#include <vector>

class CWnd;

enum class TrayClick { Left, Double, Right };

// To the icon's owner, with the icon's id.
inline constexpr Message<void(int icon, TrayClick click)> WM_TRAYICON{0x273D};

class CTrayIcon
{
public:
    CTrayIcon();
    ~CTrayIcon();

    void Create(CWnd& owner, int id, const CBitmap& icon, const CString& toolTip);
    void Hide();
    bool IsCreated() const { return icon_ != nullptr; }

    // Until that ends nobody sees any icon of the program.
    static void HoldBack(bool held);

    void SetIcon(const CBitmap& icon); // also ends the animation
    void SetToolTip(const CString& text);
    // One picture after the other, each for so many milliseconds.
    void Animate(std::vector<CBitmap> pictures, int period);
    bool IsAnimated() const;
    void ShowBalloon(const CString& title, const CString& text);

private:
    class Icon;
    std::unique_ptr<Icon> icon_;
};
