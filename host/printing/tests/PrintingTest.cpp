/*
 * Drives printing, preview and picture saving through the real main window with simulated input,
 * and checks the sheet layout on a printer DC alone. The fixture selects the file printer, so that
 * jobs end as a PDF in the writable folder. Commands with modal dialogs return only when these are
 * closed, so their answers are queued beforehand with RunWith. Where a window appears in the midst
 * of printing, a timer or a wait inside the draw function finds it.
 */
#include "resources/dialogs/Printing.h"
#include "kyCommon/ProgressDlg.h"
#include "pages/ChildFrame.h"
#include "pages/View.h"
#include "panes/PaneFrame.h"
#include "printing/PreviewView.h"
#include "printing/PrintDialog.h"
#include "printing/PrintInfo.h"
#include "resources/commands/Pages.h"
#include "resources/commands/Panes.h"
#include "resources/dialogs/Files.h"
#include "resources/dialogs/Pages.h"
#include "resources/texts/Printing.h"
#include "resources/texts/Services.h"
#include "testing/FrameFixture.h"
#include "ui/Printing.h"

namespace
{
class Printing : public FrameFixture
{
protected:
    Printing()
    {
        GetPrinterSettings().printer = kFilePrinter;
        LogIn();
    }
    // The settings are shared by the whole program and would otherwise carry over into the next
    // test.
    ~Printing() override { GetPrinterSettings() = {}; }

    CKYPreviewView& Preview()
    {
        Run(cmd::PrintPreview);
        return *Frame().GetPrintPreview();
    }
    // The steps run in turn while the command waits in its dialogs, so their order must be that of
    // the dialogs.
    void RunWith(CommandId command, std::vector<std::function<void()>> steps)
    {
        input::During(std::move(steps), [&] { Frame().ExecuteCommand(command); });
    }
    static void PressOk() { input::PressKey(VK_RETURN); }
    // The name is captured by value, since the step runs after this function has returned.
    static std::function<void()> Name(const CString& file)
    {
        return [file] {
            input::Type(file);
            PressOk();
        };
    }

    const CString pdf = GetWritableFolder() + "/out.pdf";
};

TEST_F(Printing, ThePreviewLeavesTheProgramAsItWasHoweverItEnds)
{
    const std::pair<const char*, std::function<void()>> ends[] = {
        {"Escape", [] { input::PressKey(VK_ESCAPE); }},
        {"Escape in its bar",
         [&] {
             // With the focus in a control of the bar, the key does not go to the preview directly
             // but must still end it.
             Frame().GetPrintPreview()->GetBar().GetDlgItem(dialog::PreviewBar::Zoom)->SetFocus();
             input::PressKey(VK_ESCAPE);
         }},
        {"button", [&] { Frame().GetPrintPreview()->GetBar().GetDlgItem(dialog::PreviewBar::Close)->Click(); }},
        {"closing the window", [&] { input::Close(Frame()); }},
        {"another page", [&] { Open("C"); }},
        {"logout", [&] { LogOut(), LogIn(); }},
        {"end of the program", [&] { Restart(); }},
    };
    for (const auto& [name, end] : ends) {
        SCOPED_TRACE(name);
        Preview();
        // Tabs must not be switched beneath an open preview.
        EXPECT_FALSE(Frame().ExecuteCommand({cmd::SelectWorkspaceTab.first + 1}));
        end();
        input::Settle();
        EXPECT_FALSE(Frame().GetPrintPreview());
        // The focus must be back in the active page. The next round then opens a new preview,
        // which would fail if this one had left its guard held.
        EXPECT_TRUE(CChildFrame::Of(*GetFocus()) == Frame().MDIGetActive());
        EXPECT_TRUE(Frame().GetCommandFace(cmd::PrintPreview).IsEnabled());
    }
}

TEST_F(Printing, ClicksStepThroughTheZoomsAndStopAtBothEnds)
{
    CKYPreviewView& preview = Preview();
    input::SavePicture(Frame(), "PrintPreview");
    const auto click = [&](input::Button button) {
        // At high zooms the sheet is larger than the window, so the click goes to the middle of
        // its visible part.
        input::Click(preview, Intersect(preview.GetSheetRect(), preview.GetClientRect()).CenterPoint(), button);
        EXPECT_EQ(preview.GetBar().GetDlgItem(dialog::PreviewBar::Zoom)->GetWindowText(),
                  Format("%d%%", preview.GetZoom()));
        return preview.GetZoom();
    };
    // The repeated 25 shows that a further click at the lowest zoom changes nothing; the repeated
    // 500 below shows the same for the highest.
    for (const int zoom : {25, 25})
        EXPECT_EQ(click(input::Button::Right), zoom);
    for (const int zoom : {50, 75, 100, 125, 150, 200, 300, 400, 500, 500})
        EXPECT_EQ(click(input::Button::Left), zoom);
}

TEST_F(Printing, SettingUpTurnsTheSheetOfThePreview)
{
    CKYPreviewView& preview = Preview();
    EXPECT_LT(preview.GetSheetRect().Width(), preview.GetSheetRect().Height());
    // The sheet starts upright. Choosing landscape and pressing OK must turn it in the preview
    // that is already open.
    input::During({[] { input::SavePicture(*GetActiveWindow(), "PrintDialog"); },
                   [] { InDialog(dialog::Print::Landscape).Click(); },
                   PressOk},
                  [&] { preview.ExecuteCommand(cmd::SetUpPrinter); });
    EXPECT_GT(preview.GetSheetRect().Width(), preview.GetSheetRect().Height());
}

// Also on a machine without any printer.
TEST_F(Printing, APageBecomesAFileOrHeIsToldWhyNot)
{
    CString told;
    const auto readBox = [&] { told = input::AnswerBox(DialogResult::Ok); };
    // The program is at rest while it prints, so the box must be looked for.
    CTimer reader(&Frame(), [&] {
        const auto* const box = dynamic_cast<CDialog*>(GetActiveWindow());
        // The print dialog is a dialog too, but it has a printer list; the message box has none.
        if (box && !box->GetDlgItem(dialog::Print::Printer)) readBox();
    });
    // Nobody can create a file in /proc, so saving is sure to fail. The timer starts only after
    // the name is confirmed, or it might answer the file dialog.
    RunWith(cmd::PrintPage, {PressOk, [&] { Name("/proc/out.pdf")(), reader.Start(50); }});
    reader.Stop();
    EXPECT_EQ(told, Format(text::NotSaved, "/proc/out.pdf"));

    // Printing must not depend on the window being visible, and must leave it enabled.
    Frame().SetWindowPlacement({ShowState::Minimized, Frame().GetWindowPlacement().normal});
    RunWith(cmd::PrintPage, {PressOk, Name(pdf)});
    EXPECT_TRUE(FileExists(pdf));
    EXPECT_TRUE(Frame().IsWindowEnabled());
}

TEST(Sheet, AWindowFillsItsWidthAndIsNotCutOff)
{
    const CPrintInfo info{.sheet = PrinterSettings().GetSheetSize()};
    // The widths need quite different scales, at which rounding to whole dots would leave a gap or
    // cut something off.
    for (const int width : {1600, 2560, 5120}) {
        CPrinterDC dc(info.sheet);
        FitToSheet(dc, info, {width, 1400});
        // Only the last 100 pixels are black. Finding black near the right edge of the room thus
        // proves that the area reaches it and is not cut off.
        dc.FillSolidRect({width - 100, 0, width, 1400}, RGB(0, 0, 0));
        const CBitmap picture = dc.GetPicture(info.sheet);
        // The picture may be smaller than the sheet. At a ratio of 2, dot 1000 is found at pixel
        // 500.
        const int shrunk = info.sheet.cx / picture.GetSize().cx;
        const CPoint nearRightEdge{(info.GetRoom().right - 50) / shrunk, (info.GetRoom().top + 50) / shrunk};
        EXPECT_EQ(picture.GetPixel(nearRightEdge), RGB(0, 0, 0)) << width;
    }
}

TEST(Sheet, EachBearsTheTimeOfItsFigures)
{
    const CPrintInfo info{.sheet = PrinterSettings().GetSheetSize()};
    const auto draw = [&info] {
        CPrinterDC dc(info.sheet);
        DrawHeaderAndFooter(dc, info, {});
        return dc.GetPicture({1000, 1000}).ToFile("BMP");
    };
    const CString first = draw();
    const CTime drawn = CTime::GetCurrentTime();
    // The clock must have moved on, or equal pictures would prove nothing. Both use the same info,
    // whose time was set when it was made.
    ASSERT_TRUE(Await([drawn] { return CTime::GetCurrentTime() > drawn; }));
    EXPECT_TRUE(draw() == first);
}

TEST_F(Printing, WhoStopsDuringTheLastSheetHasNoFile)
{
    // PrintAndTell asks for no file, so the path is set here.
    GetPrinterSettings().file = pdf;
    constexpr int kSheets = 2;
    PrintAndTell(Frame(), {}, kSheets, [](CDC&, int sheet) {
        EXPECT_TRUE(Await([] { return dynamic_cast<CProgressDlg*>(GetActiveWindow()) != nullptr; }));
        // The close message is posted and handled only after this function has returned true. Even
        // with the last sheet drawn, stopping must leave no file.
        if (sheet == kSheets) PostMessage(GetActiveWindow()->GetSafeHwnd(), WM_CLOSE());
        return true;
    });
    EXPECT_FALSE(FileExists(pdf));
    EXPECT_TRUE(Frame().IsWindowEnabled());
}

TEST_F(Printing, TheListOfPageNumbersIsPrintedFromItsDialogUnlessHeStopsIt)
{
    // Stopping comes first, since the other round leaves a file behind and the check for none
    // would then fail.
    for (const bool stops : {true, false}) {
        bool isStopped = false;
        const std::function<void()> close = [&] {
            CWnd* const window = GetActiveWindow();
            if (!window || window == &Frame() || !window->IsWindowEnabled()) return;
            const bool showsProgress = dynamic_cast<CProgressDlg*>(window) != nullptr;
            // The progress window is closed only in the round that stops. The list's own dialog is
            // closed once the job was stopped or the file exists, so it stays open while printing
            // goes on.
            if (showsProgress ? !stops : !isStopped && !FileExists(pdf)) return;
            isStopped |= showsProgress;
            input::Close(*window);
        };
        CTimer closer(&Frame(), [&close] { close(); });
        RunWith(
            cmd::PageNumberList,
            {[] { PostMessage(GetActiveWindow()->GetSafeHwnd(), WM_COMMAND({dialog::PageNumberList::Print.value})); },
             PressOk,
             [&] { Name(pdf)(), closer.Start(50); }});
        ASSERT_EQ(FileExists(pdf), !stops);
    }
    CString bytes;
    ASSERT_TRUE(ReadFile(pdf, bytes));
    EXPECT_TRUE(bytes.starts_with("%PDF"));
}

TEST_F(Printing, APictureShowsThePageOrItsPaneAndIsNotLostSilently)
{
    const auto name = [](const CString& path) {
        return [path] {
            InDialog(dialog::ChoosePictureFile::Name).SetWindowText(path);
            input::SavePicture(*GetActiveWindow(), "PictureFileDialog");
            PressOk();
        };
    };
    const auto load = [](const CString& path) {
        CString bytes;
        EXPECT_TRUE(ReadFile(path, bytes));
        EXPECT_TRUE(bytes.starts_with("BM"));
        return CBitmap(bytes);
    };
    CkyView& view = *Frame().GetActivePageView();
    // The name has no ending, and the file must get .bmp.
    RunWith(cmd::SavePicture, {name(GetWritableFolder() + "/页面")});
    const CBitmap page = load(GetWritableFolder() + "/页面.bmp");
    EXPECT_EQ(page.GetSize(), view.GetClientRect().Size());
    const CPoint middle = view.GetClientRect().CenterPoint();
    EXPECT_EQ(page.GetPixel(middle), input::PixelOf(view, middle));

    // An ending in capitals is kept. The bare name also shows that the folder was remembered.
    RunWith(cmd::SavePanePicture, {name("pane.BMP")}); // in the folder of the last one
    const CWnd& place = *dynamic_cast<CPageViewWnd&>(*view.GetContentWindow()).GetActivePaneFrame();
    EXPECT_EQ(load(GetWritableFolder() + "/pane.BMP").GetSize(), place.GetClientRect().Size());

    CString told;
    const auto readBox = [&](DialogResult answer) { return [&told, answer] { told = input::AnswerBox(answer); }; };
    // The file exists by now, so the user is asked first. No leads back to the file dialog, where
    // the second name fails and its message is the last one read.
    RunWith(cmd::SavePicture, {name("页面"), readBox(DialogResult::No), name("/proc/a"), readBox(DialogResult::Ok)});
    EXPECT_EQ(told, Format(text::NotSaved, "/proc/a.bmp"));
}
} // namespace
