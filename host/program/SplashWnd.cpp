#include "program/SplashWnd.h"

#include "KYLog/KYLog.h"
#include "base/AppSettings.h"
#include "core/Thread.h"
#include "edition/Edition.h"
#include "resources/pictures/Strips.h"
#include "resources/texts/Frame.h"
#include "resources/texts/Program.h"
#include "ui/DC.h"
#include "ui/Screen.h"

#include <cstdlib>

namespace
{
// "20,280"
CPoint ReadPlace(const CString& text)
{
    const std::vector<CString> parts = Split(text, ",");
    return parts.size() == 2 ? CPoint{ToInt(parts[0]), ToInt(parts[1])} : CPoint{};
}

// What a slow disk has not taken yet would be lost.
void WatchTheEnd(const CEvent& done)
{
    constexpr int kPatience = 60'000;
    do {
        if (done.Wait(kPatience)) return;
    } while (IsWorkingBeside());
    MainLog.Error("The program does not come to its end, and is stopped");
    std::_Exit(EXIT_FAILURE);
}
} // namespace

CSplashWnd::CSplashWnd(Occasion occasion)
{
    if (occasion == Occasion::Start) {
        const CPoint at = ReadPlace(text::StartPicturePlace);
        picture_ = CBitmap(bitmap::Start);
        text_ = Format("%s\n%s %s", CString(text::VersionNumber), CString(text::ApplicationTitle), kEdition.version);
        textRect_ = {at.x, at.y - 14, at.x + 236, at.y + 25};
        textColor_ = RGB(0, 0, 255);
    } else {
        const CPoint at = ReadPlace(text::ExitPicturePlace);
        picture_ = CBitmap(bitmap::Exit);
        watchdog_ = CWorkerThread(WatchTheEnd);
        text_ = text::Saving;
        textRect_ = {at.x, at.y, at.x + 220, at.y + 20};
        textColor_ = RGB(0x9D, 0x0A, 0x0E);
    }
}

std::unique_ptr<CSplashWnd> CSplashWnd::Show(Occasion occasion)
{
    if (!GetAppSettings().showsSplash) return nullptr;
    auto splash = std::make_unique<CSplashWnd>(occasion);
    splash->Open();
    return splash;
}

void CSplashWnd::Open()
{
    const std::vector<Monitor> monitors = GetMonitors();
    if (picture_.IsEmpty() || monitors.empty()) return;
    const CPoint middle = monitors.front().rect.CenterPoint();
    const CSize size = picture_.GetSize();
    const CPoint at{middle.x - size.cx / 2, middle.y - size.cy / 2};
    Create({.rect = {at.x, at.y, at.x + size.cx, at.y + size.cy}, .style = WS_POPUP, .topmost = true});
    ShowWindow(true);
    UpdateWindow();
}

void CSplashWnd::OnPaint()
{
    CPaintDC dc(*this);
    dc.DrawBitmap({0, 0}, picture_);
    dc.SetBkMode(TRANSPARENT);
    dc.SetTextColor(textColor_);
    dc.DrawText(text_, textRect_, DT_VCENTER | DT_WORDBREAK);
}
