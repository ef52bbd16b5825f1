/*
 * Carries out the print, preview and picture commands of a view. BeginPrinting prepares the
 * content window and sets info_ and printed_, DrawSheet then draws sheets by number, and
 * EndPrinting closes the job. Print does all this in one go, while a preview keeps the job open
 * until EndPreview. Dialogs and fetching may destroy the view and this object with it, so window
 * pointers held in locals are checked before members are used again. Pictures need no job: the
 * window is drawn into memory and saved.
 */
#include "printing/ViewPrinting.h"

#include "KYSaveBmp/SaveBmp.h"
#include "base/UserFolders.h"
#include "core/File.h"
#include "frame/MainFrame.h"
#include "kyCommon/FileDialog.h"
#include "pages/Doc.h"
#include "pages/PageViewWnd.h"
#include "pages/View.h"
#include "panes/PaneFrame.h"
#include "panes/PaneWnd.h"
#include "printing/PreviewView.h"
#include "printing/PrintDialog.h"
#include "resources/commands/Pages.h"
#include "resources/commands/Panes.h"
#include "resources/dialogs/Files.h"
#include "resources/texts/Printing.h"
#include "resources/texts/Services.h"
#include "ui/Bitmap.h"
#include "ui/MessageBox.h"

namespace
{
constexpr int kModulesWithoutPrint[] = {kStartModule, 3, 23};
constexpr int kModulesWithoutPicture[] = {2, 22, 23};
constexpr const char* kPictureSection = "Setting";
constexpr const char* kPictureFolder = "LastDirectory";

class CKYImageFileDialog : public CFileDialog
{
    using Item = dialog::ChoosePictureFile;

public:
    CKYImageFileDialog(CWnd* owner, const CString& folder, PrintScope scope)
        : CFileDialog(Item::Id,
                      {.purpose = Purpose::Save,
                       .title = text::SavePicture,
                       .filter = text::PictureFiles,
                       .folder = folder,
                       .name = "*.bmp"},
                      owner),
          choice_(scope == PrintScope::Pane ? 1 : 0)
    {
    }
    PrintScope GetScope() const { return choice_ == 1 ? PrintScope::Pane : PrintScope::All; }

private:
    void DoDataExchange(CDataExchange& dx) override { dx(Item::All, choice_); }
    bool OnInitDialog() override
    {
        // Keeps the two scope buttons at the bottom left when the dialog is resized.
        SetResize(kBottomLeft, {Item::All.value, Item::Pane.value});
        return CFileDialog::OnInitDialog();
    }

    // The place of the button in its group, 0 for the view and 1 for the pane, not the value of a
    // PrintScope.
    int choice_;
};
} // namespace

bool IsPrintPreview(CWnd& window)
{
    const CMainFrame* const frame = GetOwnerFrame(window);
    return frame && frame->GetPrintPreview();
}

// The commands are bound together with the test that enables them. Both print commands lead to the
// same handler.
CViewPrinting::CViewPrinting(CkyView& view) : view_(view)
{
    using Me = CViewPrinting;
    On(cmd::PrintPreview, &Me::Preview).When(&Me::CanPrint);
    On(cmd::PrintPage, &Me::Print).When(&Me::CanPrint);
    On(cmd::Print, &Me::Print).When(&Me::CanPrint);
    On(cmd::SavePicture, [this] { SavePicture(PrintScope::All); }).When(&Me::CanSavePicture);
    On(cmd::SavePanePicture, [this] { SavePicture(PrintScope::Pane); }).When(&Me::CanSavePicture);
}

CViewPrinting::~CViewPrinting() = default;

bool CViewPrinting::CanPrint() const
{
    const std::optional<int> module = view_.GetDocument().GetModuleNumber();
    // A document without a module number is not excluded.
    return HasContent() && !(module && std::ranges::count(kModulesWithoutPrint, *module) > 0);
}

bool CViewPrinting::CanSavePicture() const
{
    const CkyDoc& document = view_.GetDocument();
    const std::optional<int> module = document.GetModuleNumber();
    return HasContent() && document.GetWebAddress().empty() &&
           !(module && std::ranges::count(kModulesWithoutPicture, *module) > 0);
}

bool CViewPrinting::HasContent() const
{
    const CMainFrame* const frame = GetOwnerFrame(view_);
    return view_.GetContentWindow() && frame && !frame->IsFullScreenNoToolbar();
}

// Null when the content is not a page. The two functions below then answer null and false.
CPageViewWnd* CViewPrinting::GetPage() const { return dynamic_cast<CPageViewWnd*>(view_.GetContentWindow()); }
CPaneWnd* CViewPrinting::GetActivePane() const { return GetPage() ? GetPage()->GetActivePaneWnd() : nullptr; }
bool CViewPrinting::IsActivePaneMaximized() const { return GetPage() && GetPage()->IsPaneMaximized(); }

// --- Printing

// False also when the view has ended meanwhile.
bool CViewPrinting::AskForSettings(CWnd& owner, bool toPrint)
{
    const CPaneWnd* const pane = GetActivePane();
    const WndPtr<CkyView> view(&view_);
    // While a pane is maximized the whole page is not offered, and the dialog falls back to the
    // pane.
    CKYPrintDialog dialog(&owner,
                          {.scope = scope_, .offersAll = !IsActivePaneMaximized(), .offersPane = pane != nullptr});
    // The view is tested after the dialog has run. If it is gone, scope_ may be gone too and must
    // not be written.
    if (!(toPrint ? dialog.AskToPrint() : dialog.Ask()) || !view) return false;
    scope_ = dialog.GetScope();
    return true;
}

// A table may fetch its quotes behind a dialog, during which the view may end.
bool CViewPrinting::BeginPrinting()
{
    const WndPtr<CkyView> view(&view_);
    const WndPtr<CChildViewWnd> content(view_.GetContentWindow());
    // The preview starts without asking, so a maximized pane overrides the last choice here as
    // well. A new info also takes the present time for all its sheets.
    CPrintInfo info{.scope = IsActivePaneMaximized() ? PrintScope::Pane : scope_,
                    .sheet = GetPrinterSettings().GetSheetSize()};
    // The order matters: view_ may be used again only once the view is known to have survived.
    // Content that was exchanged meanwhile is refused too.
    if (!content || !content->BeginPrinting(info) || !view || content.get() != view_.GetContentWindow()) return false;
    info_ = info;
    printed_ = content;
    return true;
}

bool CViewPrinting::DrawSheet(CDC& dc, int page)
{
    if (!printed_ || !printed_->GetSafeHwnd()) return false;
    info_.page = page;
    // Drawn before the content, which may change the scale of the DC.
    DrawHeaderAndFooter(dc, info_, GetOwnerFrame(view_)->GetWindowText());
    printed_->PrintDraw(dc, info_);
    return true;
}

void CViewPrinting::EndPrinting()
{
    // The pointer is emptied before the call, so a second EndPrinting does nothing. SetUpPreview
    // relies on this when it ends the job and then the preview.
    if (const WndPtr<CChildViewWnd> content = std::exchange(printed_, {})) content->EndPrinting();
}

void CViewPrinting::Print()
{
    CSingleDBChecker guard;
    if (!guard.Check(&view_)) return;
    if (!AskForSettings(view_, true) || !BeginPrinting()) return;
    const WndPtr<CkyView> view(&view_);
    // The lambda checks its own pointer to the view before it touches this object, which may end
    // between two sheets.
    PrintAndTell(view_, view_.GetDocument().GetTitle(), info_.pageCount, [this, view](CDC& dc, int page) {
        return view && DrawSheet(dc, page);
    });
    if (view) EndPrinting();
}

// --- The preview

CKYPreviewView* CViewPrinting::GetPreview() const { return preview_.get(); }

void CViewPrinting::Preview()
{
    CSingleDBChecker guard;
    if (!guard.Check(&view_)) return;
    if (!BeginPrinting()) return;
    auto preview = std::make_unique<CKYPreviewView>(*this);
    if (!preview->Create(*GetOwnerFrame(view_))) {
        // The job has already begun and must be closed if no preview will do so.
        EndPrinting();
        ShowMessage(&view_, text::CommandFailed, MB_ICONEXCLAMATION);
        return;
    }
    // The local guard would end with this function. It hands over to the member, which holds until
    // EndPreview.
    guard.Release();
    previewGuard_.Check(&view_);
    // The window now owns the preview; preview_ merely watches it.
    preview_ = &GiveToWindow(std::move(preview));
    preview_->SetFocus();
}

void CViewPrinting::SetUpPreview()
{
    // A local copy, so that isOpen still works if this object has ended during the dialog.
    const WndPtr<CKYPreviewView> preview = preview_;
    const auto isOpen = [&preview] { return preview && preview->GetSafeHwnd(); };
    if (!AskForSettings(*preview, false) || !isOpen()) return;
    // The old job must end before one with the new sheet size begins. Cancelling the dialog
    // returns earlier and leaves the preview as it was.
    EndPrinting();
    const bool goesOn = BeginPrinting();
    if (!isOpen()) return;
    if (goesOn) preview->Restart();
    else EndPreview();
}

void CViewPrinting::EndPreview()
{
    // Emptied first, so that a call arriving while the window is destroyed returns at once.
    const WndPtr<CKYPreviewView> preview = std::exchange(preview_, {});
    if (!preview) return;
    EndPrinting();
    previewGuard_.Release();
    preview->DestroyWindow();
    view_.SetFocus();
}

// --- Pictures

void CViewPrinting::SavePicture(PrintScope scope)
{
    CSingleDBChecker guard;
    if (!guard.Check(&view_)) return;
    const WndPtr<CkyView> view(&view_);
    CSettingsKey settings = GetUserSettings(kPictureSection);
    CKYImageFileDialog dialog(&view_, settings.GetText(kPictureFolder), scope);
    if (dialog.DoModal() != DialogResult::Ok || !view) return;

    CPaneFrame* const place = GetPage() ? GetPage()->GetActivePaneFrame() : nullptr;
    // Without an active pane the whole view is saved, whatever was chosen.
    CWnd& shown = place && dialog.GetScope() == PrintScope::Pane ? static_cast<CWnd&>(*place) : view_;
    const CRect area = shown.GetClientRect();
    if (area.IsEmpty()) return void(ShowMessage(&view_, text::PictureFailed, MB_ICONSTOP));
    CMemDC dc(area.Size());
    shown.DrawTo(dc);
    const CString& path = dialog.GetPathName();
    // The folder is remembered only after a success, so a place that cannot be written is not
    // offered next time.
    if (SaveDIB(CBitmap(dc, area), path)) settings.Set(kPictureFolder, GetFolderOf(path) + "/");
    else ShowMessage(&view_, Format(text::NotSaved, path), MB_ICONSTOP);
}
